#pragma once

#include <functional>

namespace toolkit {

// Where a list of rows is scrolled to: the first row seen, and how much of it is hidden above the edge. Looks
// only at rows near the view, so that a million rows of any height cost no more than a hundred.
class RowScroller
{
public:
    using Height = std::function<int(int row)>;

    explicit RowScroller(Height height)
        : m_height(std::move(height))
    {
    }

    // Keeps the position where it still fits.
    void setExtent(int rowCount, int viewHeight);

    int topRow() const { return m_top.row; }
    // From the upper edge of the view; negative above it. Only for rows in or next to the view.
    int yOf(int row) const;
    // -1 below the last row.
    int rowAt(int y) const;
    // The last row of which something is seen; -1 without rows.
    int lastSeenRow() const;

    void scrollBy(int pixels);
    void scrollToTop(int row);
    void scrollToBottom(int row);
    // The least way that brings the whole row into view.
    void show(int row);

    // The scroll bar counts parts of rows, not pixels: nobody has to know the sum of all heights.
    int barValue() const { return toBar(m_top); }
    int barMaximum() const { return toBar(m_end); }
    int barPage() const;
    int barStep() const { return partsOfRow(); }
    void setBarValue(int value);

private:
    struct Position
    {
        int row = 0;
        int hidden = 0;
        bool operator==(const Position &) const = default;
    };
    bool isBehind(const Position &one, const Position &other) const;
    Position positionAbove(int row, int pixels) const;
    int toBar(const Position &position) const;
    int partsOfRow() const;
    void moveTo(const Position &position);

    Height m_height;
    int m_rowCount = 0;
    int m_viewHeight = 0;
    Position m_top;
    Position m_end; // the last row stands at the lower edge
};

} // namespace toolkit
