/*
 * Starts drags out of the view and answers those that pass over it or drop on it. While something
 * is dragged over, asksDragOver() scrolls near the edges and keeps the accepted place in
 * m_dropTarget, until leaving or dropping clears it.
 */
#include "banded_view.h"

#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QUrl>

// Dragging rows out of a view and dropping things on it.

namespace toolkit {
namespace {

QStringList localFiles(const QMimeData &data)
{
    QStringList paths;
    for (const QUrl &url : data.urls()) {
        if (url.isLocalFile())
            paths.append(url.toLocalFile());
    }
    return paths;
}

} // namespace

void BandedView::startDrag(const BandedHit &from)
{
    auto *data = new QMimeData;
    auto *drag = new QDrag(this);
    drag->setMimeData(data);
    // When the handler ends the view, drag goes with it as its child, and data with drag.
    if (!tell(handlers.startDrag, from, *data))
        return;
    if (data->formats().isEmpty()) {
        drag->deleteLater();
        return;
    }
    drag->setPixmap(viewport()->grab(cellRect(from.row, from.column)));
    // Runs its own event loop until the drop; the view is not touched after it.
    drag->exec(Qt::CopyAction | Qt::MoveAction, Qt::CopyAction);
}

void BandedView::dragEnterEvent(QDragEnterEvent *event)
{
    event->setAccepted(asksDragOver(*event));
}

void BandedView::dragMoveEvent(QDragMoveEvent *event)
{
    event->setAccepted(asksDragOver(*event));
}

bool BandedView::asksDragOver(QDropEvent &event)
{
    const QPoint point = event.position().toPoint();
    const BandedHit hit = m_lastHit = hitTest(point);
    bool accept = handlers.filesDropped && !localFiles(*event.mimeData()).isEmpty();
    if (!tell(handlers.dragOver, hit, event, accept))
        return false;
    keepScrolling(point, Qt::Horizontal | Qt::Vertical);
    // A refused place leaves an empty target; the old and the new row are both repainted.
    const BandedHit before = std::exchange(m_dropTarget, accept ? hit : BandedHit());
    updateRow(before.row);
    updateRow(m_dropTarget.row);
    return accept;
}

void BandedView::dragLeaveEvent(QDragLeaveEvent *)
{
    stopScrolling();
    updateRow(std::exchange(m_dropTarget, {}).row);
}

void BandedView::dropEvent(QDropEvent *event)
{
    // A drop brings no leave event of its own, so scrolling and target are ended here.
    dragLeaveEvent(nullptr);
    const BandedHit hit = m_lastHit = hitTest(event->position().toPoint());
    event->acceptProposedAction();
    const QStringList files = localFiles(*event->mimeData());
    if (handlers.filesDropped && !files.isEmpty())
        tell(handlers.filesDropped, hit, files);
    else
        tell(handlers.drop, hit, *event);
}

} // namespace toolkit
