#pragma once

#include "banded_columns.h"

#include <vector>

namespace toolkit {

// A stretch of the viewport from left to just before right.
struct Span
{
    int left = 0;
    int right = 0;

    int width() const { return right - left; }
    bool contains(int x) const { return x >= left && x < right; }
    bool operator==(const Span &) const = default;
};

// Where the visible columns stand in the viewport: the left band at its left, the right band at its right edge,
// the scrolling one between and, moved by the scroll bar, partly below them. A column that stands alone fills them all.
class ColumnLayout
{
public:
    struct Place
    {
        int column = -1;
        Band band = Band::Scrolling;
        Span span; // the whole column, also what lies below a fixed band
        Span seen; // what its band leaves to see; empty when scrolled away
    };

    // The area's left edge leaves room for row indicators.
    void arrange(const BandedColumns &columns, Span area, int scrolled);

    // From left to right.
    const std::vector<Place> &places() const { return m_places; }
    const Place *placeOf(int column) const;
    const Place *placeAt(int x) const;
    Span bandSpan(Band band) const { return m_bands[size_t(band)]; }
    // How wide the scrolling band would have to be to need no scrolling.
    int scrollingWidth() const { return m_scrollingWidth; }

    // The column whose width changes when its edge at x is dragged, or none.
    const Place *edgeAt(int x) const;
    // True when columns are moving below the right band: its columns then grow to the left.
    bool rightBandIsDocked() const { return m_bands[size_t(Band::Scrolling)].width() < m_scrollingWidth; }

private:
    int widthOf(Band band) const;
    bool hidesTheScrollingBand(const Span &area) const;
    void placeBands(const Span &area);
    void placeColumns(int scrolled);

    std::vector<Place> m_places;
    Span m_bands[3];
    int m_scrollingWidth = 0;
    bool m_isFilled = false; // by a single column, which cannot be made narrower
};

} // namespace toolkit
