/*
 * Turns mouse events on the header into a click, a change of width, or a move or hiding of a
 * column. press() chooses between sizing and a mere press, move() turns the press into a drag once
 * the mouse has gone far enough, and release() carries out what findDrop() last found. cancel()
 * ends any of these without telling a handler.
 */
#include "header_mouse.h"

#include "banded_view.h"

#include <QApplication>
#include <QPainter>

namespace toolkit {
namespace {

// Pulled further than this out of the strip, the header no longer moves but leaves.
constexpr int PullOut = 20;

// The header as it goes with the mouse: the places below it shine through. A cross tells that letting go now hides
// the column.
QPixmap draggedPicture(const QPixmap &header, const BandedLook &look, bool hides)
{
    QPixmap picture(header.size());
    picture.setDevicePixelRatio(header.devicePixelRatio());
    picture.fill(Qt::transparent);
    // The painter works in logical units: a picture of 200 by 60 pixels at a ratio of 2 has a
    // rectangle of 100 by 30.
    const QRect rect(QPoint(), header.deviceIndependentSize().toSize());
    QPainter painter(&picture);
    painter.setOpacity(hides ? 0.6 : 0.8);
    painter.drawPixmap(0, 0, header);
    painter.setOpacity(1);
    BandedLook::drawFrame(painter, rect, hides ? look.mutedText : look.accent);
    if (hides) {
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(look.text, 1.8, Qt::SolidLine, Qt::RoundCap));
        const QRectF cross(rect.center().x() - 4, rect.center().y() - 4, 9, 9);
        painter.drawLine(cross.topLeft(), cross.bottomRight());
        painter.drawLine(cross.topRight(), cross.bottomLeft());
    }
    return picture;
}

} // namespace

void HeaderMouse::press(int column, const QPoint &point)
{
    m_start = point;
    // The edge is asked first and may belong to another column than the one below the mouse, as it
    // can be gripped from a few pixels beyond. If that column cannot be sized, the press counts
    // for the header.
    const ColumnLayout::Place *edge = m_view.columnLayout().edgeAt(point.x());
    if (edge && m_view.options().sizesColumns && m_view.columns()[edge->column].sizable) {
        m_action = Action::Sizing;
        m_column = edge->column;
        m_startWidth = m_view.columns()[m_column].width;
        // Kept for the whole drag, as the new width may itself dock or undock the right band.
        m_growsLeft = edge->band == Band::Right && m_view.columnLayout().rightBandIsDocked();
    } else if (column >= 0) {
        m_action = Action::Pressed;
        m_column = column;
        m_view.updateHeader();
    }
}

void HeaderMouse::move(const QPoint &point)
{
    if (m_action == Action::Sizing) {
        // Measured from the start of the drag and not from the last event. From a width of 100
        // with a minimum of 40, pulling in by 80 gives 40, and coming back to 50 gives 50.
        const int wider = m_growsLeft ? m_start.x() - point.x() : point.x() - m_start.x();
        m_view.columns().change(m_column).width = qMax(m_view.columns()[m_column].minimumWidth, m_startWidth + wider);
    }
    if (m_action == Action::Pressed && (point - m_start).manhattanLength() >= QApplication::startDragDistance())
        startMoving();
    if (m_action == Action::Moving)
        findDrop(point);
}

void HeaderMouse::startMoving()
{
    const bool mayMove = m_view.options().movesColumns && m_view.columns()[m_column].movable;
    // The action stays Pressed, so letting go still counts as a click.
    if (!mayMove && !canHide())
        return;
    m_action = Action::Moving;
    const QPixmap header = m_view.viewport()->grab(m_view.headerRect(m_column));
    m_movingPicture = draggedPicture(header, m_view.look(), false);
    m_hidingPicture = draggedPicture(header, m_view.look(), true);
    m_ghost = new QLabel(&m_view);
    m_ghost->setAttribute(Qt::WA_TransparentForMouseEvents);
    m_ghost->show();
}

// The last visible column must stay, or no header would be left.
bool HeaderMouse::canHide() const
{
    return m_view.options().hidesColumns && m_view.columns()[m_column].hidable && m_view.columns().visible().size() > 1;
}

void HeaderMouse::findDrop(const QPoint &point)
{
    const QRect header = m_view.headerRect(m_column);
    // The ghost is a child of the view, not of its viewport, so the header's place is mapped
    // first; adding the way gone keeps it below the mouse where it was gripped.
    m_ghost->move(m_view.viewport()->mapTo(&m_view, QPoint(header.left(), 0)) + point - m_start);
    m_drop = Drop::Nowhere;
    m_dropMark = -1;
    if (m_view.takesHeader(m_column, point)) {
        m_drop = Drop::Elsewhere;
    } else if (point.y() < -PullOut || point.y() > m_view.headerHeight() + PullOut) {
        m_drop = canHide() ? Drop::Hide : Drop::Nowhere;
    } else if (m_view.options().movesColumns && m_view.columns()[m_column].movable) {
        findPlace(point.x());
    }
    m_ghost->setPixmap(m_drop == Drop::Hide ? m_hidingPicture : m_movingPicture);
    m_ghost->adjustSize();
    m_view.viewport()->update();
}

// The gap between two headers that is nearest to the mouse.
void HeaderMouse::findPlace(int x)
{
    const BandedColumns &columns = m_view.columns();
    const ColumnLayout::Place *nearest = nullptr;
    for (const ColumnLayout::Place &place : m_view.columnLayout().places()) {
        // Places run from left to right, so the last one that begins at or before x remains. Left
        // of all of them, the first one seen is taken.
        if (place.seen.width() > 0 && (!nearest || x >= place.seen.left))
            nearest = &place;
    }
    if (!nearest)
        return;
    const bool behind = x > nearest->span.left + nearest->span.width() / 2;
    m_drop = Drop::Move;
    m_dropMark = behind ? nearest->seen.right : nearest->seen.left;
    // From the settings and not from the place, whose band reads Scrolling while the fixed bands
    // are given up for lack of room.
    m_dropBand = columns[nearest->column].band;
    QList<int> others = columns.inBand(m_dropBand);
    // Example: in a band of 5, 2, 7, 9, column 2 is dropped behind 7. That is place 3, and as 2
    // itself stood before it, it becomes 2, between 7 and 9.
    const qsizetype place = others.indexOf(nearest->column) + (behind ? 1 : 0);
    const qsizetype own = others.indexOf(m_column);
    // Counted without the moved column itself.
    m_dropPlace = int(own >= 0 && own < place ? place - 1 : place);
}

void HeaderMouse::release(const QPoint &point)
{
    // The state is taken out and cleared before anything is called, so handlers find no drag in
    // progress. A drop other than Nowhere can only come from a move, as findDrop() runs in no
    // other action.
    const Action action = std::exchange(m_action, Action::None);
    const int column = m_column;
    const Drop drop = std::exchange(m_drop, Drop::Nowhere);
    m_dropMark = -1;
    delete m_ghost;
    m_view.viewport()->update();
    if (action == Action::Pressed) {
        m_view.clickHeader(column, QApplication::keyboardModifiers());
    } else if (action == Action::Sizing) {
        m_view.tell(m_view.handlers.columnSized, column);
    } else if (drop == Drop::Elsewhere) {
        m_view.takeHeader(column, point);
    } else if (drop == Drop::Hide) {
        m_view.columns().change(column).visible = false;
        m_view.tell(m_view.handlers.columnMoved, column);
    } else if (drop == Drop::Move) {
        m_view.columns().move(column, m_dropBand, m_dropPlace);
        m_view.tell(m_view.handlers.columnMoved, column);
    }
}

void HeaderMouse::cancel()
{
    // Sizing changes the width while the mouse moves and has to be undone; a move changes no
    // column before release().
    if (m_action == Action::Sizing)
        m_view.columns().change(m_column).width = m_startWidth;
    m_action = Action::None;
    m_drop = Drop::Nowhere;
    m_dropMark = -1;
    delete m_ghost;
    m_view.viewport()->update();
}

} // namespace toolkit
