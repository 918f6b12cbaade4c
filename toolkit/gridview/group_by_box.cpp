/*
 * Draws the groups as a row of chips and turns mouse gestures on them into signals. Painting, hit
 * testing and the drop mark share chipRect(), so what is seen and what is hit agree. A press
 * stores the chip, moving far enough makes it a drag that sets the drop mark, and the release
 * reads both and emits at most one signal. Gestures leave m_groups alone: a new order shows only
 * after setGroups().
 */
#include "group_by_box.h"

#include "toolkit/core/call_handler.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <utility>

namespace toolkit {
namespace {

constexpr int Gap = 6;
constexpr int CloseWidth = 16;
constexpr int DropMarkWidth = 2;

} // namespace

GroupByBox::GroupByBox(QWidget *parent)
    : QWidget(parent)
{
    // Without tracking, moves would arrive only while a button is down and m_hot could not follow
    // the pointer.
    setMouseTracking(true);
}

void GroupByBox::setGroups(const QList<Group> &groups)
{
    m_groups = groups;
    // Both are indexes into the old list. Clearing m_pressed also ends a running press, so its
    // release emits nothing.
    m_hot = m_pressed = -1;
    update();
}

void GroupByBox::setHint(const QString &hint)
{
    if (std::exchange(m_hint, hint) != hint)
        update();
}

void GroupByBox::setMargin(int margin)
{
    if (std::exchange(m_margin, margin) == margin)
        return;
    updateGeometry();
    update();
}

QSize GroupByBox::sizeHint() const
{
    return {100, fontMetrics().height() + 10 + 2 * m_margin};
}

// --- Places ---

QRect GroupByBox::chipRect(int place) const
{
    // The left edge is the sum of what comes before: with widths of 80 and 100, place 1 starts at
    // 6 + 80 + 6 = 92. A place of -1 gives a null rectangle; one past the end is not allowed.
    int left = Gap;
    for (int i = 0; i <= place; ++i) {
        const int text = fontMetrics().horizontalAdvance(m_groups.at(i).caption);
        const int width = text + BandedLook::TextMargin + BandedLook::SortMarkWidth + CloseWidth;
        if (i == place)
            return {left, m_margin, width, height() - 2 * m_margin - 1};
        left += width + Gap;
    }
    return {};
}

QRect GroupByBox::closeRect(int place) const
{
    const QRect chip = chipRect(place);
    return chip.adjusted(chip.width() - CloseWidth, 0, 0, 0);
}

int GroupByBox::chipAt(const QPoint &point) const
{
    for (int place = 0; place < m_groups.size(); ++place) {
        if (chipRect(place).contains(point))
            return place;
    }
    return -1;
}

int GroupByBox::placeAt(const QPoint &point) const
{
    int place = 0;
    // Counts the chips whose middle lies left of the point. With middles at 50 and 150, x = 100
    // gives 1 and x = 200 gives 2, the place behind the last chip.
    while (place < m_groups.size() && point.x() > chipRect(place).center().x())
        ++place;
    return place;
}

void GroupByBox::showDropMark(int place)
{
    if (std::exchange(m_dropMark, place) != place)
        update();
}

// --- Mouse ---

bool GroupByBox::event(QEvent *event)
{
    bool result = true;
    callHandler([&] { result = QWidget::event(event); });
    return result;
}

void GroupByBox::mousePressEvent(QMouseEvent *event)
{
    m_pressPoint = event->position().toPoint();
    m_pressed = event->button() == Qt::LeftButton ? chipAt(m_pressPoint) : -1;
    m_dragging = false;
}

void GroupByBox::mouseMoveEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    if (m_pressed < 0) {
        if (std::exchange(m_hot, chipAt(point)) != m_hot)
            update();
        return;
    }
    // Once passed, the distance stays passed: moving back to the start does not turn the drag into
    // a click again.
    m_dragging = m_dragging || (point - m_pressPoint).manhattanLength() >= QApplication::startDragDistance();
    if (m_dragging) {
        showDropMark(rect().contains(point) ? placeAt(point) : -1);
        setCursor(rect().contains(point) ? Qt::SizeHorCursor : Qt::ForbiddenCursor);
    }
}

void GroupByBox::mouseReleaseEvent(QMouseEvent *event)
{
    // The state is reset before any signal, and the column is copied out of the list, because a
    // receiver may call setGroups() and so replace m_groups.
    const int pressed = std::exchange(m_pressed, -1);
    const int mark = std::exchange(m_dropMark, -1);
    unsetCursor();
    update();
    if (pressed < 0)
        return;
    const QPoint point = event->position().toPoint();
    const int column = m_groups.at(pressed).column;
    // No mark during a drag means that the pointer left the box. Otherwise the mark counts gaps:
    // with group 0 pressed and the mark at 2, the group ends at place 1.
    if (m_dragging && mark < 0)
        emit pulledOut(column);
    else if (m_dragging)
        // Counted without the moved group itself.
        emit moved(column, mark > pressed ? mark - 1 : mark);
    else if (closeRect(pressed).contains(point))
        emit pulledOut(column);
    else if (chipAt(point) == pressed)
        emit clicked(column);
}

void GroupByBox::leaveEvent(QEvent *)
{
    m_hot = -1;
    update();
}

// --- Painting ---

void GroupByBox::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const BandedLook look(palette(), false);
    painter.fillRect(rect(), look.header);
    BandedLook::drawBottomLine(painter, rect(), look.edge);
    if (m_groups.isEmpty()) {
        painter.setPen(look.mutedText);
        painter.drawText(rect().adjusted(Gap + 2, 0, -Gap, -1), Qt::AlignVCenter | Qt::AlignLeft, m_hint);
    }
    for (int place = 0; place < m_groups.size(); ++place)
        paintChip(painter, look, place);
    if (m_dropMark >= 0) {
        // The mark stands in the middle of a gap. QRect::right() is the last pixel inside, hence
        // the extra 1 behind the last chip.
        const int x = m_dropMark < m_groups.size() ? chipRect(m_dropMark).left() - Gap / 2
            : m_groups.isEmpty()                   ? Gap / 2
                                                   : chipRect(m_dropMark - 1).right() + Gap / 2 + 1;
        painter.fillRect(x - DropMarkWidth / 2, m_margin, DropMarkWidth, height() - 2 * m_margin - 1, look.accent);
    }
}

void GroupByBox::paintChip(QPainter &painter, const BandedLook &look, int place)
{
    const Group &group = m_groups.at(place);
    const QRect chip = chipRect(place);
    const bool hot = place == m_hot;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(look.edge, 1));
    painter.setBrush(hot ? look.hotHeader : look.background);
    // Half a pixel inwards puts the pen on pixel centres, which keeps the antialiased straight
    // edges sharp.
    painter.drawRoundedRect(QRectF(chip).adjusted(0.5, 0.5, -0.5, -0.5), 3, 3);

    painter.setPen(look.text);
    painter.drawText(chip.adjusted(BandedLook::TextMargin, 0, 0, 0), Qt::AlignVCenter | Qt::AlignLeft, group.caption);
    const QRect close = closeRect(place);
    const QRect sortMark(
        close.left() - BandedLook::SortMarkWidth, chip.top(), BandedLook::SortMarkWidth, chip.height());
    look.drawSortMark(painter, sortMark, group.order);

    const QPointF middle = QRectF(close).center() - QPointF(1, 0);
    painter.setPen(QPen(hot ? look.text : look.mutedText, 1.3, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(middle + QPointF(-2.5, -2.5), middle + QPointF(2.5, 2.5));
    painter.drawLine(middle + QPointF(-2.5, 2.5), middle + QPointF(2.5, -2.5));
    painter.restore();
}

} // namespace toolkit
