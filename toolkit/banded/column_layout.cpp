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
    int widths[3] = {0, 0, 0};
    for (int column : columns.visible()) {
        m_places.push_back({column, columns[column].band, {}, {}});
        widths[size_t(columns[column].band)] += columns[column].width;
    }
    const int fixed = widths[size_t(Band::Left)] + widths[size_t(Band::Right)];
    const int room = area.width() - fixed;
    if (fixed > 0 && room < std::min(LeastScrollingWidth, widths[size_t(Band::Scrolling)])) {
        for (Place &place : m_places)
            place.band = Band::Scrolling;
        widths[size_t(Band::Scrolling)] += fixed;
        widths[size_t(Band::Left)] = widths[size_t(Band::Right)] = 0;
    }
    m_scrollingWidth = widths[size_t(Band::Scrolling)];
    const int leftEnd = area.left + widths[size_t(Band::Left)];
    // Without need to scroll, the right band follows the last column instead of standing far away from it.
    const int rightStart =
        std::max(leftEnd, std::min(area.right - widths[size_t(Band::Right)], leftEnd + m_scrollingWidth));
    m_bands[size_t(Band::Left)] = {area.left, leftEnd};
    m_bands[size_t(Band::Scrolling)] = {
        leftEnd, widths[size_t(Band::Right)] ? rightStart : std::max(leftEnd, area.right)};
    m_bands[size_t(Band::Right)] = {rightStart, rightStart + widths[size_t(Band::Right)]};

    int next[3] = {area.left, leftEnd - scrolled, rightStart};
    for (Place &place : m_places) {
        int &x = next[size_t(place.band)];
        place.span = {x, x + columns[place.column].width};
        x = place.span.right;
        const Span band = bandSpan(place.band);
        place.seen.left = std::clamp(place.span.left, band.left, band.right);
        place.seen.right = std::clamp(place.span.right, band.left, band.right);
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
    const Place *found = nullptr;
    for (const Place &place : m_places) {
        const int edge = place.band == Band::Right && rightBandIsDocked() ? place.span.left : place.span.right;
        const bool seen = edge >= place.seen.left && edge <= place.seen.right && place.seen.width() > 0;
        // Of several columns that end here the last one wins, so that one made very narrow can be widened again.
        if (seen && std::abs(x - edge) <= EdgeReach)
            found = &place;
    }
    return found;
}

} // namespace toolkit
