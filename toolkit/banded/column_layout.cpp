/*
 * Computes where each visible column stands, in viewport pixels. arrange() has to run first and
 * again after a change of widths, area or scrolling: it collects the columns, places the three
 * bands by their total widths, then the columns inside the bands. The lookups only search
 * m_places, and the pointers they return hold until the next arrange().
 */
#include "column_layout.h"

#include <algorithm>

namespace toolkit {
namespace {

// With less room than this between the fixed bands they would hide what they frame: then all columns scroll.
constexpr int LeastScrollingWidth = 60;
constexpr int EdgeReach = 4;

} // namespace

void ColumnLayout::arrange(const BandedColumns &columns, Span area, int scrolled)
{
    m_places.clear();
    // The span carries just the width for now; placeColumns() moves it to its place.
    for (int column : columns.visible())
        m_places.push_back({column, columns[column].band, {0, columns[column].width}, {}});
    m_isFilled = m_places.size() == 1 && m_places.front().span.right < area.width();
    if (m_isFilled)
        m_places.front().span.right = area.width();
    // Only the band in the places changes; the column's own setting stays, so the fixed bands
    // return once there is room.
    if (widthOf(Band::Left) + widthOf(Band::Right) > 0 && hidesTheScrollingBand(area)) {
        for (Place &place : m_places)
            place.band = Band::Scrolling;
    }
    placeBands(area);
    placeColumns(scrolled);
}

int ColumnLayout::widthOf(Band band) const
{
    int width = 0;
    for (const Place &place : m_places)
        width += place.band == band ? place.span.width() : 0;
    return width;
}

// With an area of 300 and fixed bands of 150 and 100 the room is 50. That is too little for 200
// pixels of scrolling columns, but enough for 40, which fit whole.
bool ColumnLayout::hidesTheScrollingBand(const Span &area) const
{
    const int room = area.width() - widthOf(Band::Left) - widthOf(Band::Right);
    return room < std::min(LeastScrollingWidth, widthOf(Band::Scrolling));
}

// Example: area {20, 520}, left 100, right 80. Scrolling columns of 200 put the right band at 320,
// directly behind them; with 500 it docks at 440.
void ColumnLayout::placeBands(const Span &area)
{
    const int rightWidth = widthOf(Band::Right);
    const int leftEnd = area.left + widthOf(Band::Left);
    m_scrollingWidth = widthOf(Band::Scrolling);
    // Without need to scroll, the right band follows the last column instead of standing far away from it.
    const int rightStart = std::max(leftEnd, std::min(area.right - rightWidth, leftEnd + m_scrollingWidth));
    m_bands[size_t(Band::Left)] = {area.left, leftEnd};
    m_bands[size_t(Band::Scrolling)] = {leftEnd, rightWidth > 0 ? rightStart : std::max(leftEnd, area.right)};
    m_bands[size_t(Band::Right)] = {rightStart, rightStart + rightWidth};
}

void ColumnLayout::placeColumns(int scrolled)
{
    // Where the next column of each band begins, indexed by the value of Band, so the order here
    // must match that enum.
    int next[] = {bandSpan(Band::Left).left, bandSpan(Band::Scrolling).left - scrolled, bandSpan(Band::Right).left};
    for (Place &place : m_places) {
        int &x = next[size_t(place.band)];
        place.span = {x, x + place.span.width()};
        x = place.span.right;
        const Span band = bandSpan(place.band);
        // A column scrolled out entirely has both ends clamped to the same edge and so a seen
        // width of 0.
        place.seen = {
            std::clamp(place.span.left, band.left, band.right), std::clamp(place.span.right, band.left, band.right)};
    }
}

const ColumnLayout::Place *ColumnLayout::placeOf(int column) const
{
    for (const Place &place : m_places) {
        if (place.column == column)
            return &place;
    }
    return nullptr;
}

const ColumnLayout::Place *ColumnLayout::placeAt(int x) const
{
    for (const Place &place : m_places) {
        if (place.seen.contains(x))
            return &place;
    }
    return nullptr;
}

const ColumnLayout::Place *ColumnLayout::edgeAt(int x) const
{
    if (m_isFilled)
        return nullptr;
    const Place *found = nullptr;
    for (const Place &place : m_places) {
        // A docked right band is held at its right end, so its columns are sized at their left
        // edges.
        const int edge = place.band == Band::Right && rightBandIsDocked() ? place.span.left : place.span.right;
        const bool seen = edge >= place.seen.left && edge <= place.seen.right && place.seen.width() > 0;
        // Of several columns that end here the last one wins, so that one made very narrow can be widened again.
        if (seen && std::abs(x - edge) <= EdgeReach)
            found = &place;
    }
    return found;
}

} // namespace toolkit
