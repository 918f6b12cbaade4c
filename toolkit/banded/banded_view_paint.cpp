/*
 * Paints the viewport of a BandedView from the places in m_columnLayout, the row positions in
 * m_scroller and the colours in m_look. A paint event first calls arrange(), then draws rows,
 * footers and headers in that order, with the drop mark and the afterPaint handler on top. Cells,
 * headers and footers go the same way: a CellPaint is filled in, offered to a handler, and drawn
 * by default unless the handler marks it done. A failure passed to paintingFailed() is told later
 * through the event loop. The last methods measure texts and fit a column's width to them.
 */
#include "banded_view.h"

#include "toolkit/core/call_handler.h"

#include <QApplication>
#include <QPaintEvent>
#include <QPainter>
#include <QStyle>

namespace toolkit {
namespace {

constexpr int DropMarkWidth = 2;

// A span ends just before its right, so {10, 30} becomes a rectangle of width 20 whose last pixel
// column is 29.
QRect rectOf(const Span &span, int top, int height)
{
    return QRect(span.left, top, span.width(), height);
}

// Keeps what is painted inside a rectangle; only where something would reach beyond it, as clipping costs time.
class Clip
{
public:
    // Without need the painter is not kept, and that null pointer also tells the destructor that
    // there is nothing to restore.
    Clip(QPainter &painter, const QRect &rect, bool isNeeded)
        : m_painter(isNeeded ? &painter : nullptr)
    {
        if (m_painter) {
            m_painter->save();
            // Intersecting lets clips nest: the clip of a cell narrows that of the rows' area,
            // where replacing it would let a cell paint over header and footer.
            m_painter->setClipRect(rect, Qt::IntersectClip);
        }
    }
    ~Clip()
    {
        if (m_painter)
            m_painter->restore();
    }
    // A copy would restore the painter a second time for a single save.
    Clip(const Clip &) = delete;
    Clip &operator=(const Clip &) = delete;

private:
    QPainter *m_painter;
};

} // namespace

// Focus in a child widget counts as focus of the view, so the look stays the focused one while a
// child has the keyboard. With no focus widget in the application the view is drawn as unfocused.
void BandedView::refreshLook()
{
    const QWidget *focus = QApplication::focusWidget();
    m_look = BandedLook(palette(), focus && (focus == this || isAncestorOf(focus)));
    viewport()->update();
}

void BandedView::paintEvent(QPaintEvent *event)
{
    arrange();
    QPainter painter(viewport());
    painter.setRenderHint(QPainter::SmoothPixmapTransform); // icons at 150 %
    painter.fillRect(event->rect(), m_look.background);
    paintRows(painter, event->rect());
    // Must come after the rows: the footers draw their upper line on the last pixel row of the
    // rows' area, where a row painted later would cover it.
    paintFooters(painter);
    paintHeaders(painter);
    // A negative mark means that there is none. The line is centred on the mark: at 100 it covers
    // the pixel columns 99 and 100.
    if (m_headerMouse.dropMark() >= 0)
        painter.fillRect(
            m_headerMouse.dropMark() - DropMarkWidth / 2, 0, DropMarkWidth, viewport()->height(), m_look.accent);
    if (handlers.afterPaint)
        paintSafely([&] { handlers.afterPaint(painter); });
    // A picture that ends with no failure waiting to be told ends a series of failing ones, so the
    // next failure is reported again.
    if (!m_paintFailure)
        m_paintingFails = false;
}

// Told later, as whoever hears of it may open a box, which must not happen inside a picture; and only when pictures
// begin to fail, as that box makes the next one.
void BandedView::paintingFailed(const std::exception_ptr &failure) const
{
    // Several failures in one picture replace each other here, so the last one is told.
    m_paintFailure = failure;
    const auto tell = [this] {
        const std::exception_ptr told = std::exchange(m_paintFailure, nullptr);
        // The flag is set before the handler runs. Pictures that fail while its box is open
        // therefore find it set and stay quiet.
        if (!std::exchange(m_paintingFails, true))
            callHandler([&] { std::rethrow_exception(told); });
    };
    // Queued with the view as its context, the call is dropped if the view is destroyed before the
    // event loop gets to it. The cast is needed as invokeMethod() takes a non-const object.
    QMetaObject::invokeMethod(const_cast<BandedView *>(this), tell, Qt::QueuedConnection);
}

// Tells whether the handler did the whole painting. The cell is passed by reference, so a handler
// may also change just its text, colours or rectangle and leave done unset; the caller's default
// drawing then uses the changed values. Saving and restoring keeps the handler's pen, font or clip
// from reaching what is painted next.
bool BandedView::isPaintedBy(const std::function<void(CellPaint &)> &handler, CellPaint &cell)
{
    if (!handler)
        return false;
    cell.painter->save();
    paintSafely([&] { handler(cell); });
    cell.painter->restore();
    return cell.done;
}

// --- Rows ---

void BandedView::paintRows(QPainter &painter, const QRect &dirty)
{
    const QRect area = rowsRect();
    if (m_rows.rowCount() == 0) {
        painter.setPen(m_look.mutedText);
        painter.drawText(area, Qt::AlignCenter | Qt::TextWordWrap, m_options.noDataText);
        return;
    }
    // Needed without condition, as the last row may begin on the area's last pixel row and reach
    // far below it.
    Clip clip(painter, area, true);
    int top = area.top() + m_scroller.yOf(m_scroller.topRow());
    for (int row = m_scroller.topRow(); row < m_rows.rowCount() && top <= area.bottom(); ++row) {
        const QRect rect(area.left(), top, area.width(), heightOf(row));
        // Rows outside the dirty part are not painted, but their height is still added below,
        // since each row's top follows from the heights before it. A row without height is passed
        // over.
        if (!rect.isEmpty() && rect.intersects(dirty))
            paintRow(painter, row, rect);
        top += rect.height();
    }
}

// Paints in layers, where later ones cover earlier ones: the cells with their lines, the band
// edges, the focus frame, the indicator, and last the frame that marks the row as a drop target.
void BandedView::paintRow(QPainter &painter, int row, const QRect &rect)
{
    const QColor line = m_options.lineColour.isValid() ? m_options.lineColour : m_look.line;
    QRect focusFrame;
    for (const ColumnLayout::Place &place : m_columnLayout.places()) {
        if (place.seen.width() <= 0)
            continue;
        // The cell is laid out in its whole width and only clipped to what is seen, so its text
        // does not shift while it slides below a fixed band. A column at {40, 140} beside a left
        // band that ends at 100 is painted from 40 and shows from 100 on.
        const QRect whole = rectOf(place.span, rect.top(), rect.height());
        const QRect seen = rectOf(place.seen, rect.top(), rect.height());
        Clip clip(painter, seen, whole != seen);
        CellPaint cell = cellToPaint(painter, row, place.column, whole);
        if (!isPaintedBy(handlers.paintCell, cell)) {
            painter.fillRect(cell.rect, cell.background);
            paintContent(cell);
        }
        // The lines are drawn after the handler, so cells it painted have them too, and along the
        // whole rectangle, as the handler may have changed cell.rect.
        if (m_options.horizontalLines)
            BandedLook::drawBottomLine(painter, whole, line);
        if (m_options.verticalLines)
            BandedLook::drawRightLine(painter, whole, line);
        // Only remembered here: drawn at once, the frame would be cut by this cell's clip and
        // covered by the band edges.
        if (cell.focused && m_look.isFocused)
            focusFrame = seen;
    }
    paintBandEdges(painter, rect.top(), rect.height());
    if (!focusFrame.isEmpty())
        BandedLook::drawFrame(painter, focusFrame, m_look.accent);
    if (m_options.indicatorWidth > 0)
        paintIndicator(painter, row, QRect(0, rect.top(), m_options.indicatorWidth, rect.height()));
    if (m_dropTarget.row == row)
        BandedLook::drawFrame(painter, rect, m_look.accent);
}

CellPaint BandedView::cellToPaint(QPainter &painter, int row, int column, const QRect &rect) const
{
    CellPaint cell;
    cell.painter = &painter;
    cell.row = row;
    cell.column = column;
    cell.rect = rect;
    cell.text = m_rows.text(row, column);
    cell.font = font();
    cell.textColour = isEnabled() ? m_look.text : m_look.mutedText;
    cell.alignment = m_columns[column].alignment | Qt::AlignVCenter;
    cell.focused = row == focusedRow() && column == focusedColumn();
    cell.selected = isSelected(row, column);
    cell.hot = m_hot.row == row && m_hot.column == column;
    // The number of leading characters that match the search, ignoring case: with "be" searched
    // for, "Berlin" gets 2. Other cells than the focused one are not marked.
    if (cell.focused && cell.text.startsWith(m_searchText, Qt::CaseInsensitive))
        cell.marked = int(m_searchText.size());
    // The first match wins: a selected row keeps its selection colour below the mouse, and a cell
    // that is focused but not selected gets no colour for that.
    cell.background = cell.selected && cell.focused ? m_look.focusedCell
        : cell.selected                             ? m_look.selectedRow
        : m_options.hotTracking && m_hot.row == row ? m_look.hotRow
                                                    : m_look.background;
    return cell;
}

void BandedView::paintContent(const CellPaint &cell) const
{
    m_look.drawText(cell);
}

void BandedView::paintIndicator(QPainter &painter, int row, const QRect &rect)
{
    painter.fillRect(rect, m_look.header);
    m_look.drawHeaderBorder(painter, rect);
    if (row == focusedRow())
        m_look.drawExpandButton(painter, rect, false, true);
}

// --- Headers and footers ---

void BandedView::paintHeaders(QPainter &painter)
{
    if (!m_options.header)
        return;
    const QRect strip(0, 0, viewport()->width(), m_headerHeight);
    // The whole strip is filled first, so that the space to the right of the last column looks
    // like a header too.
    painter.fillRect(strip, m_look.header);
    BandedLook::drawBottomLine(painter, strip, m_look.edge);
    for (const ColumnLayout::Place &place : m_columnLayout.places()) {
        if (place.seen.width() <= 0)
            continue;
        const QRect whole = rectOf(place.span, 0, m_headerHeight);
        const QRect seen = rectOf(place.seen, 0, m_headerHeight);
        Clip clip(painter, seen, whole != seen);
        CellPaint header = headerToPaint(painter, place.column, whole);
        if (!isPaintedBy(handlers.paintHeader, header))
            drawHeader(header);
    }
    paintBandEdges(painter, 0, m_headerHeight);
    if (m_options.indicatorWidth > 0)
        m_look.drawHeaderBorder(painter, QRect(0, 0, m_options.indicatorWidth, m_headerHeight));
}

CellPaint BandedView::headerToPaint(QPainter &painter, int column, const QRect &rect) const
{
    // The mouse over a cell of the column does not light up its header, and while a header is
    // dragged none is lit.
    const bool isHot = m_hot.column == column && (m_hot.part == HitPart::Header || m_hot.part == HitPart::FilterButton)
        && !m_headerMouse.isDragging();
    CellPaint header;
    header.painter = &painter;
    header.column = column;
    header.rect = rect;
    header.text = m_columns[column].caption;
    header.font = font();
    header.textColour = m_look.text;
    header.alignment = m_columns[column].alignment | Qt::AlignVCenter;
    header.hot = isHot;
    header.selected = column == focusedColumn();
    header.background = m_headerMouse.pressedColumn() == column ? m_look.pressedHeader
        : isHot                                                 ? m_look.hotHeader
                                                                : m_look.header;
    return header;
}

// Works on a copy whose rectangle shrinks as parts are placed: filter button and sort mark take
// their room from the right, the glyph from the left, and the caption gets the rest. The order
// counts, as the sort mark stands to the left of the button only because the button was taken off
// first.
void BandedView::drawHeader(const CellPaint &header) const
{
    QPainter &painter = *header.painter;
    const BandedColumn &column = m_columns[header.column];
    painter.fillRect(header.rect, header.background);
    m_look.drawHeaderBorder(painter, header.rect);

    CellPaint caption = header;
    const QRect filter = filterButtonRect(header.column);
    if (!filter.isEmpty()) {
        // Only the horizontal place comes from filterButtonRect(); top and height follow the
        // header's rectangle, which a handler may have changed.
        const QRect button(filter.left(), header.rect.top(), filter.width(), header.rect.height());
        m_look.drawFilterButton(painter, button, column.filtered, m_hot.part == HitPart::FilterButton && header.hot);
        caption.rect.setRight(button.left() - 1);
    }
    if (column.sort != SortOrder::None) {
        // Moving the left side by width - SortMarkWidth - 2 and the right side by -2 leaves
        // exactly SortMarkWidth, two pixels from the end.
        const QRect mark = caption.rect.adjusted(caption.rect.width() - BandedLook::SortMarkWidth - 2, 0, -2, 0);
        m_look.drawSortMark(painter, mark, column.sort);
        caption.rect.setRight(mark.left() - 1 + BandedLook::TextMargin / 2);
    }
    if (!column.glyph.isNull()) {
        const int size = glyphSize();
        column.glyph.paint(&painter,
            QRect(caption.rect.left() + BandedLook::TextMargin, caption.rect.top(), size, caption.rect.height()));
        caption.rect.setLeft(caption.rect.left() + BandedLook::TextMargin + size);
    }
    m_look.drawText(caption);
}

// Shown where it may be wanted: below the mouse, at the focused column, and where a filter is on.
QRect BandedView::filterButtonRect(int column) const
{
    const BandedColumn &settings = m_columns[column];
    // A negative row with a matching column means that the mouse is over the header and not over a
    // cell.
    const bool isHot = m_hot.column == column && m_hot.row < 0;
    if (!settings.filterable || !(settings.filtered || isHot || column == focusedColumn()))
        return {};
    const QRect header = headerRect(column); // a column that stands alone is wider than its settings say
    return header.adjusted(header.width() - BandedLook::FilterButtonWidth - 3, 0, -3, 0);
}

void BandedView::paintFooters(QPainter &painter)
{
    if (!m_options.footer)
        return;
    // QRect::bottom() is the last pixel row inside, so the strip begins one below it.
    const QRect strip(0, rowsRect().bottom() + 1, viewport()->width(), footerHeight());
    painter.fillRect(strip, m_look.header);
    for (const ColumnLayout::Place &place : m_columnLayout.places()) {
        if (place.seen.width() <= 0)
            continue;
        CellPaint footer;
        footer.painter = &painter;
        footer.column = place.column;
        footer.rect = rectOf(place.span, strip.top(), strip.height());
        footer.text = m_rows.footerText(place.column);
        footer.font = font();
        footer.textColour = m_look.text;
        footer.background = m_look.header;
        footer.alignment = Qt::AlignRight | Qt::AlignVCenter;
        Clip clip(painter, rectOf(place.seen, strip.top(), strip.height()), place.seen != place.span);
        if (!isPaintedBy(handlers.paintFooter, footer)) {
            painter.fillRect(footer.rect, footer.background);
            BandedLook::drawRightLine(painter, footer.rect, m_look.line);
            m_look.drawText(footer);
        }
    }
    paintBandEdges(painter, strip.top(), strip.height());
    // The line above belongs to the rows, whose last one may end before it.
    BandedLook::drawBottomLine(painter, strip.translated(0, -strip.height()), m_look.edge);
}

// Each edge is one pixel wide and lies to the right of what it closes off: with a left band {20,
// 120} it stands at 119, with a right band {400, 480} at 399, just before its first column. An
// empty band has no edge.
void BandedView::paintBandEdges(QPainter &painter, int top, int height)
{
    const Span left = m_columnLayout.bandSpan(Band::Left);
    const Span right = m_columnLayout.bandSpan(Band::Right);
    if (left.width() > 0)
        BandedLook::drawRightLine(painter, rectOf(left, top, height), m_look.edge);
    if (right.width() > 0)
        BandedLook::drawRightLine(painter, QRect(right.left - 1, top, 1, height), m_look.edge);
}

void BandedView::updateRow(int row)
{
    viewport()->update(rowRect(row));
}

void BandedView::updateHeader()
{
    viewport()->update(0, 0, viewport()->width(), headerHeight());
}

// Lines are measured one by one and the widest counts: lines of 40 and 65 pixels give 65 plus a
// margin on both sides.
int BandedView::widthOfText(const QString &text) const
{
    int widest = 0;
    for (const QString &line : text.split(QLatin1Char('\n')))
        widest = qMax(widest, fontMetrics().horizontalAdvance(line));
    return widest + 2 * BandedLook::TextMargin;
}

int BandedView::contentWidth(int row, int column) const
{
    return widthOfText(m_rows.text(row, column));
}

int BandedView::glyphSize() const
{
    return style()->pixelMetric(QStyle::PM_SmallIconSize, nullptr, this);
}

// The filter button is counted for a filterable column even while it is not shown, so the caption
// still has room when it appears.
int BandedView::headerContentWidth(int column) const
{
    const BandedColumn &settings = m_columns[column];
    return widthOfText(settings.caption) + (settings.sort != SortOrder::None ? BandedLook::SortMarkWidth : 0)
        + (settings.filterable ? BandedLook::FilterButtonWidth : 0) + (settings.glyph.isNull() ? 0 : glyphSize());
}

// Measures the header and only the rows now in view, so the time does not grow with the number of
// rows; a longer text further down may still be cut off. With a minimum of 30, a header of 80 and
// a widest cell of 120 the width becomes 121.
void BandedView::bestFit(int column)
{
    arrange();
    int width = qMax(m_columns[column].minimumWidth, headerContentWidth(column));
    for (int row = m_scroller.topRow(); row <= m_scroller.lastSeenRow(); ++row)
        width = qMax(width, contentWidth(row, column));
    m_columns.change(column).width = width + 1; // the line at its edge
}

} // namespace toolkit
