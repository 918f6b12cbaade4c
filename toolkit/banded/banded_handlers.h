#pragma once

#include <QColor>
#include <QFont>
#include <QPoint>
#include <QRect>
#include <QString>
#include <functional>

class QDropEvent;
class QMimeData;
class QPainter;

namespace toolkit {

enum class HitPart {
    Nothing,
    Corner, // above the row indicators
    Indicator,
    Header,
    FilterButton,
    Footer,
    Row, // beside or between the cells
    Cell,
    ExpandButton,
    Image
};

// What lies under a point of the viewport.
struct BandedHit
{
    HitPart part = HitPart::Nothing;
    int row = -1;
    int column = -1;
    QPoint point;

    // Part of a row's cell, whatever of it was hit.
    bool isOnCell() const { return part == HitPart::Cell || part == HitPart::ExpandButton || part == HitPart::Image; }
};

// A cell, header or footer cell about to be painted. Handlers may change how it looks, or paint it themselves
// and set done.
struct CellPaint
{
    QPainter *painter = nullptr;
    int row = -1; // -1 in headers and footers
    int column = -1;
    QRect rect; // without the grid lines
    QString text;
    QFont font;
    QColor textColour;
    QColor background;
    Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignVCenter;
    bool wraps = false; // text that is too wide goes on in the next line
    int marked = 0; // characters at its beginning that a search has found
    bool focused = false;
    bool selected = false;
    bool hot = false; // under the mouse
    bool done = false;
};

// What the program around a view takes part in. Each may be empty, throw, or retire the view. Painting handlers
// only paint: a failure there is told after the picture, once, and the cells are then painted without them.
struct BandedHandlers
{
    std::function<void(CellPaint &)> paintCell;
    std::function<void(CellPaint &)> paintHeader;
    std::function<void(CellPaint &)> paintFooter; // also of totals that stand between the rows, which have a row
    std::function<void(QPainter &)> afterPaint; // over the finished viewport
    // The text beside the mouse: at first the cell's text where it is cut off, else empty, which shows none.
    std::function<void(const BandedHit &, QString &text)> hint;

    // Before the focus moves; any button.
    std::function<void(const BandedHit &, Qt::MouseButton, Qt::KeyboardModifiers)> mouseDown;
    // Left button, after the focus has moved or was refused; not after a drag.
    std::function<void(const BandedHit &, Qt::KeyboardModifiers)> click;
    std::function<void(const BandedHit &, Qt::KeyboardModifiers)> doubleClick;
    std::function<void(int column)> headerClick;
    std::function<void(const BandedHit &)> hotCellChanged;

    // Keys by Windows code, before the view's own use of them. Another code stands for another key, 0 for none.
    std::function<void(int &key, Qt::KeyboardModifiers)> keyDown;
    std::function<void(int key, Qt::KeyboardModifiers)> keyUp;

    // By the user's hand: moved to another place or band, hidden, or sized.
    std::function<void(int column)> columnMoved;
    std::function<void(int column)> columnSized;

    // Fills what a drag that starts here carries; empty data starts none.
    std::function<void(const BandedHit &, QMimeData &)> startDrag;
    std::function<void(const BandedHit &, const QDropEvent &, bool &accept)> dragOver;
    std::function<void(const BandedHit &, const QDropEvent &)> drop;
    std::function<void(const BandedHit &, const QStringList &paths)> filesDropped;
};

} // namespace toolkit
