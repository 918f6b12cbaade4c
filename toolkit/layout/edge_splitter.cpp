/*
 * Lets the user drag the inner border of a docked widget. The bar joins the same layout at the
 * same edge, a drag resizes the widget beside it, and arrange() then moves the bar and the other
 * children to match. Each move is measured from the position and size at the press, so rounding
 * and limits do not add up.
 */
#include "edge_splitter.h"

#include <QMouseEvent>
#include <QPainter>

namespace toolkit {

EdgeSplitter::EdgeSplitter(QWidget *beside)
    : QWidget(beside->parentWidget())
    , m_beside(beside)
{
    AlignLayout &layout = AlignLayout::of(beside->parentWidget());
    m_edge = layout.edgeOf(beside);
    resize(Thickness, Thickness);
    setCursor(isUpright() ? Qt::SplitHCursor : Qt::SplitVCursor);
    // Equal ranks keep the order of arrival, so the bar comes after its widget, on the inner side.
    layout.dock(this, m_edge, layout.rankOf(beside));
    beside->installEventFilter(this);
}

bool EdgeSplitter::eventFilter(QObject *watched, QEvent *event)
{
    // These two also arrive while the parent itself is hidden, unlike Show and Hide.
    if (event->type() == QEvent::ShowToParent || event->type() == QEvent::HideToParent)
        setVisible(event->type() == QEvent::ShowToParent);
    return QWidget::eventFilter(watched, event);
}

void EdgeSplitter::mousePressEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton || !m_beside)
        return;
    // Global, because the bar and its local coordinates move during the drag.
    m_grip = event->globalPosition().toPoint();
    m_sizeAtPress = isUpright() ? m_beside->width() : m_beside->height();
}

void EdgeSplitter::mouseMoveEvent(QMouseEvent *event)
{
    if (!(event->buttons() & Qt::LeftButton) || !m_beside)
        return;
    const QPoint way = event->globalPosition().toPoint() - m_grip;
    // At the right and bottom the widget grows against the axis: from 100, a way of -20 gives 120.
    int size = m_sizeAtPress
        + (isUpright() ? way.x() : way.y()) * (m_edge == AlignLayout::Right || m_edge == AlignLayout::Bottom ? -1 : 1);
    const int room = isUpright() ? parentWidget()->width() : parentWidget()->height();
    // A room of 200 allows up to 187. The inner maximum keeps the upper bound from falling below
    // the lower one, which std::clamp does not allow.
    size = std::clamp(size, SmallestSize, std::max(SmallestSize, room - Thickness - SmallestSize));
    m_beside->resize(isUpright() ? size : m_beside->width(), isUpright() ? m_beside->height() : size);
    AlignLayout::of(parentWidget()).arrange();
    emit moved();
}

void EdgeSplitter::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(underMouse() ? QPalette::Mid : QPalette::Window));
}

} // namespace toolkit
