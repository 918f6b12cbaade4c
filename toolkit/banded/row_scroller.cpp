/*
 * Keeps a list's scroll position as a first row plus the pixels of it hidden above the edge.
 * Scrolling, showing a row and the scroll bar each work out a new position and hand it to moveTo,
 * which stops it at m_end. Heights are asked afresh from m_height, but m_end is worked out in
 * setExtent alone, so setExtent has to run again when rows, heights or the view change.
 */
#include "row_scroller.h"

#include <QtGlobal>
#include <algorithm>

namespace toolkit {

void RowScroller::setExtent(int rowCount, int viewHeight)
{
    m_rowCount = rowCount;
    m_viewHeight = viewHeight;
    m_end = positionAbove(rowCount, viewHeight);
    // The top row may have shrunk: with 40 pixels hidden and a new height of 30, 29 stay hidden
    // and one is still seen.
    if (m_top.row < rowCount)
        m_top.hidden = std::clamp(m_top.hidden, 0, std::max(0, m_height(m_top.row) - 1));
    moveTo(m_top);
}

int RowScroller::yOf(int row) const
{
    int y = -m_top.hidden;
    for (int above = m_top.row; above < row; ++above)
        y += m_height(above);
    for (int below = row; below < m_top.row; ++below)
        y -= m_height(below);
    return y;
}

int RowScroller::rowAt(int y) const
{
    int bottom = -m_top.hidden;
    for (int row = m_top.row; row < m_rowCount; ++row) {
        bottom += m_height(row);
        if (y < bottom)
            return row;
    }
    return -1;
}

int RowScroller::lastSeenRow() const
{
    const int row = rowAt(m_viewHeight - 1);
    return row < 0 ? m_rowCount - 1 : row;
}

void RowScroller::scrollBy(int pixels)
{
    Position position = m_top;
    position.hidden += pixels;
    // With rows of 20, going 10 up from row 3 with 5 hidden gives -5, then row 2 with 15 hidden.
    while (position.hidden < 0 && position.row > 0)
        position.hidden += m_height(--position.row);
    while (position.row < m_rowCount && position.hidden >= m_height(position.row))
        position.hidden -= m_height(position.row++);
    position.hidden = std::max(0, position.hidden);
    moveTo(position);
}

void RowScroller::scrollToTop(int row)
{
    moveTo({row, 0});
}

void RowScroller::scrollToBottom(int row)
{
    moveTo(positionAbove(row + 1, m_viewHeight));
}

void RowScroller::show(int row)
{
    if (row < 0 || row >= m_rowCount)
        return;
    const Position lowest = positionAbove(row + 1, m_viewHeight);
    // A row higher than the view can't fit, so its upper edge wins.
    if (isBehind(m_top, {row, 0}) || m_height(row) > m_viewHeight)
        moveTo({row, 0});
    else if (isBehind(lowest, m_top))
        moveTo(lowest);
}

int RowScroller::barPage() const
{
    return std::max(1, m_rowCount * partsOfRow() - barMaximum());
}

void RowScroller::setBarValue(int value)
{
    if (value >= barMaximum()) {
        moveTo(m_end); // exactly, not to the part of a row that the bar can tell
        return;
    }
    const int row = value / partsOfRow();
    const int part = value % partsOfRow();
    // With 256 parts a row, value 640 is row 2, part 128: half of its height is hidden.
    moveTo({row, row < m_rowCount ? int(qint64(part) * m_height(row) / partsOfRow()) : 0});
}

bool RowScroller::isBehind(const Position &one, const Position &other) const
{
    return one.row != other.row ? one.row > other.row : one.hidden > other.hidden;
}

// The position that shows this many pixels above the row's upper edge.
RowScroller::Position RowScroller::positionAbove(int row, int pixels) const
{
    // With rows of 20, 50 pixels above row 10 lead to row 7 with 10 hidden. When the rows run out
    // first, the answer is the top of the list.
    while (row > 0 && pixels > 0)
        pixels -= m_height(--row);
    return {row, std::max(0, -pixels)};
}

int RowScroller::toBar(const Position &position) const
{
    const int height = position.hidden > 0 ? m_height(position.row) : 0;
    const int part = height > 0 ? int(qint64(position.hidden) * partsOfRow() / height) : 0;
    return position.row * partsOfRow() + part;
}

int RowScroller::partsOfRow() const
{
    // Keeps row times parts within an int: ten million rows get 107 parts each instead of 256.
    constexpr int MostParts = 1 << 30;
    return std::clamp(MostParts / std::max(1, m_rowCount), 1, 256);
}

void RowScroller::moveTo(const Position &position)
{
    m_top = isBehind(position, m_end) ? m_end : position;
    m_top.row = std::max(0, m_top.row);
}

} // namespace toolkit
