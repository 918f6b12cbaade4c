#pragma once

#include <algorithm>

namespace toolkit {

// A rectangle of cells, from where it began to where it ends, in any direction. Columns count by their place among
// the visible ones, rows as they stand on the screen, heads of groups included.
struct CellRange
{
    int left = -1;
    int top = -1;
    int right = -1;
    int bottom = -1;

    bool operator==(const CellRange &) const = default;
    bool isEmpty() const { return left < 0 || top < 0 || right < 0 || bottom < 0; }
    bool isOneCell() const { return !isEmpty() && left == right && top == bottom; }
    bool contains(int place, int row) const
    {
        const CellRange range = normalized();
        return !isEmpty() && place >= range.left && place <= range.right && row >= range.top && row <= range.bottom;
    }
    CellRange normalized() const
    {
        return {std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)};
    }
};

} // namespace toolkit
