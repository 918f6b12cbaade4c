#pragma once

#include "banded_columns.h"
#include "banded_handlers.h"

class QPalette;

namespace toolkit {

// Colours, measures and small drawings that banded views and their painting handlers share. All colours come from
// the palette, so that a dark one works as well. Lines and edges fall on whole pixels of the screen at any scale.
class BandedLook
{
public:
    static constexpr int TextMargin = 6;
    static constexpr int SortMarkWidth = 14;
    static constexpr int FilterButtonWidth = 18;
    static constexpr int ExpandButtonSize = 16;

    BandedLook(const QPalette &palette, bool isFocused);

    bool isFocused;
    QColor background;
    QColor text;
    QColor mutedText;
    QColor line; // between cells
    QColor edge; // around bands, headers and footers
    QColor header;
    QColor hotHeader;
    QColor pressedHeader;
    QColor accent;
    QColor hotRow;
    QColor selectedRow;
    QColor focusedCell;

    // The cell's text in its own font and colour, cut with dots where it is too long.
    void drawText(const CellPaint &cell) const;
    void drawHeaderBorder(QPainter &painter, const QRect &rect) const;
    void drawSortMark(QPainter &painter, const QRect &rect, SortOrder order) const;
    void drawFilterButton(QPainter &painter, const QRect &rect, bool filtered, bool hot) const;
    void drawExpandButton(QPainter &painter, const QRect &rect, bool expanded, bool hot) const;

    // One pixel wide, just inside the rectangle's right or lower edge.
    static void drawRightLine(QPainter &painter, const QRect &rect, const QColor &colour);
    static void drawBottomLine(QPainter &painter, const QRect &rect, const QColor &colour);
    static void drawFrame(QPainter &painter, const QRect &rect, const QColor &colour);
};

// Percent of the second colour, the rest of the first.
QColor mixedColour(const QColor &first, const QColor &second, int percent);

} // namespace toolkit
