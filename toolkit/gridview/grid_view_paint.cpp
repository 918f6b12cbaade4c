// The rows of groups with their totals, and the cells that have an editor of their own kind.
#include "grid_view.h"

#include <QPainter>
#include <algorithm>

namespace toolkit {
namespace {

// A button's width and a gap, so that the button of an inner group begins to the right of the one
// above it.
constexpr int GroupIndent = BandedLook::ExpandButtonSize + 3;
constexpr int TotalMargin = 3;
// Kept free to the left of each total's text, so that a caption does not run right up to it.
constexpr int CaptionGap = 12;

} // namespace

void GridView::paintContent(const CellPaint &cell) const
{
    const CellEditor *own = m_editing.ownEditorOf(cell.column);
    if (own)
        own->paint(cell, look(), m_rowSource.value(cell.row, cell.column));
    else
        BandedView::paintContent(cell);
}

void GridView::paintIndicator(QPainter &painter, int row, const QRect &rect)
{
    // Only the focused record can be in editing, so all other rows keep the usual indicator.
    if (row != focusedRow() || !m_data.isEditing()) {
        BandedView::paintIndicator(painter, row, rect);
        return;
    }
    // A record that is not stored yet.
    painter.fillRect(rect, look().header);
    look().drawHeaderBorder(painter, rect);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(look().accent);
    // QRectF gives the exact middle: a square of 20 pixels has it at 10, where QRect would round
    // down to 9.
    painter.drawEllipse(QRectF(rect).center(), 3, 3);
    painter.restore();
}

void GridView::paintRow(QPainter &painter, int row, const QRect &rect)
{
    QRect own = rect;
    if (groupFooterHeight() > 0) {
        // The rectangle covers the row and the footers below it. Only its upper part belongs to
        // the row itself.
        own.setHeight(m_rowSource.ownHeight(row));
        QRect footer(rect.left(), own.bottom() + 1, rect.width(), groupFooterHeight());
        // One row can end several groups, such as a sub-group and the group around it. With a row
        // from 100 to 119 and footers of 20, these start at 120 and 140. Each head is the row
        // number of the group it closes.
        for (int head : m_rowSource.groupsEndingAt(row)) {
            paintGroupFooter(painter, head, footer);
            footer.translate(0, footer.height());
        }
    }
    if (m_data.row(row).isGroup)
        paintGroupRow(painter, row, own);
    else
        BandedView::paintRow(painter, row, own);
}

// --- Group rows ---

QString GridView::groupCaption(int row) const
{
    const GridRow group = m_data.row(row);
    // The level is the index among the grouped items: level 0 is the first column grouped by.
    const int column = m_data.groupedItems().at(std::size_t(group.level));
    const QString value = m_rowSource.text(row, column).simplified();
    // A group of empty values gets the filter's word for blanks, so that its caption still names
    // something: "City: Berlin (12)" has its counterpart for records without a city.
    const QString shown = value.isEmpty() ? filterBlank() : value;
    return QStringLiteral("%1: %2 (%3)").arg(columns()[column].caption.simplified(), shown).arg(group.recordCount);
}

QRect GridView::expandButtonRect(int row, const QRect &rect) const
{
    // With an indicator 12 wide, the outermost button begins at 15, and each level adds
    // GroupIndent.
    const int left = options().indicatorWidth + m_data.row(row).level * GroupIndent + TotalMargin;
    return {left, rect.top(), BandedLook::ExpandButtonSize, rect.height()};
}

HitPart GridView::partOfCell(const BandedHit &hit) const
{
    if (!m_data.row(hit.row).isGroup)
        return HitPart::Cell;
    // Uses the same rectangle as paintGroupRow(), so that the button reacts where it is drawn,
    // over the full height given.
    return expandButtonRect(hit.row, rowRect(hit.row)).contains(hit.point) ? HitPart::ExpandButton : HitPart::Row;
}

void GridView::paintGroupRow(QPainter &painter, int row, const QRect &rect)
{
    const GridRow shown = m_data.row(row);
    CellPaint group;
    group.painter = &painter;
    group.row = row;
    group.column = m_data.groupedItems().at(std::size_t(shown.level));
    group.rect = rect;
    group.text = groupCaption(row);
    group.font = font();
    group.textColour = look().text;
    group.focused = row == focusedRow();
    group.selected = isSelected(row, -1);
    group.hot = hotHit().row == row;
    // Inner groups get a higher number for the mixture: 4 at level 0, 8 at level 1, 12 at level 2.
    // Focus or selection replaces the mixture.
    group.background = group.focused || group.selected
        ? look().selectedRow
        : mixedColour(look().background, look().accent, 4 + 4 * shown.level);
    // A handler that paints the group takes over background, button, totals and caption. The line
    // and the indicator below are drawn in either case.
    if (!isPaintedBy(gridHandlers.paintGroup, group)) {
        painter.fillRect(rect, group.background);
        const QRect button = expandButtonRect(row, rect);
        const bool hot = group.hot && hotHit().part == HitPart::ExpandButton;
        look().drawExpandButton(painter, button, shown.expanded, hot);
        // The totals come before the caption, which needs to know the room they leave. When they
        // belong in footers the list is empty, and the caption has the whole row.
        const std::vector<Span> totals = m_options.groupFooters ? std::vector<Span>() : paintTotals(group);
        group.rect.setLeft(button.right() + 1);
        paintCaption(group, totals);
    }
    if (options().horizontalLines)
        BandedLook::drawBottomLine(painter, rect, options().lineColour.isValid() ? options().lineColour : look().line);
    if (options().indicatorWidth > 0)
        paintIndicator(painter, row, QRect(0, rect.top(), options().indicatorWidth, rect.height()));
}

// Each total of a group stands below its column, so far as fixed bands leave it to see. Answers what their texts cover,
// from left to right.
std::vector<Span> GridView::paintTotals(const CellPaint &strip)
{
    std::vector<Span> covered;
    for (const ColumnLayout::Place &place : columnLayout().places()) {
        const bool isSummed = std::any_of(m_data.totals().begin(), m_data.totals().end(),
            [&place](const GridTotal &total) { return total.item == place.column && total.group != TotalKind::None; });
        // A column can be scrolled out of sight or lie behind fixed bands; then there is nothing
        // to draw and no room to keep free.
        if (!isSummed || place.seen.width() <= 0)
            continue;
        CellPaint cell = strip;
        cell.column = place.column;
        // The row has to be that of the group itself, which paintGroupFooter() passes too, not the
        // row above the footer.
        cell.text = m_data.groupTotalText(strip.row, place.column);
        cell.textColour = look().text;
        cell.alignment = Qt::AlignRight | Qt::AlignVCenter;
        cell.rect = QRect(place.seen.left, strip.rect.top(), place.seen.width(), strip.rect.height());
        if (!isPaintedBy(handlers.paintFooter, cell))
            look().drawText(cell);
        // Also reserved when a handler has painted the cell. A text of 50 in a cell ending at 299
        // covers 237 to 300: the 12 of the gap on the left, and a right side that is exclusive.
        const int textWidth = std::min(place.seen.width(), fontMetrics().horizontalAdvance(cell.text));
        covered.push_back({cell.rect.right() - textWidth - CaptionGap, cell.rect.right() + 1});
    }
    return covered;
}

// In the first room between the totals that holds all of it, else in the widest one.
void GridView::paintCaption(CellPaint caption, const std::vector<Span> &totals) const
{
    const int needed = fontMetrics().horizontalAdvance(caption.text) + 2 * BandedLook::TextMargin;
    Span room;
    int left = caption.rect.left();
    // Takes a wider room only while the present one is too narrow, so the first that fits stays.
    // For a caption of 100 starting at 30, with totals at 110 to 160 and 300 to 350, the room of
    // 80 gives way to the one of 140 from 160 on, and later ones are ignored.
    const auto offer = [&](int right) {
        if (room.width() < needed && right - left > room.width())
            room = {left, right};
    };
    for (const Span &total : totals) {
        offer(total.left);
        // Spans may overlap because of the gap on their left, so the start must never go back.
        left = std::max(left, total.right);
    }
    offer(caption.rect.right() + 1);
    caption.rect.setLeft(room.left);
    // The span's right side is exclusive, that of QRect belongs to the rectangle.
    caption.rect.setRight(room.right - 1);
    look().drawText(caption);
}

// --- Group footers ---

void GridView::paintGroupFooter(QPainter &painter, int row, const QRect &rect)
{
    CellPaint strip;
    strip.painter = &painter;
    strip.row = row;
    strip.column = m_data.groupedItems().at(std::size_t(m_data.row(row).level));
    strip.rect = rect;
    strip.text = tr("Total %1").arg(groupCaption(row));
    strip.font = font();
    strip.textColour = look().mutedText;
    strip.background = look().header;
    // Unlike in a group row, the handler is then responsible for the bottom line too.
    if (isPaintedBy(gridHandlers.paintGroupFooter, strip))
        return;
    painter.fillRect(rect, strip.background);
    const std::vector<Span> totals = paintTotals(strip);
    // Narrowed only after paintTotals(), which takes the strip for its cells. The caption begins
    // behind the indicator and is not indented by level.
    strip.rect.setLeft(options().indicatorWidth);
    paintCaption(strip, totals);
    BandedLook::drawBottomLine(painter, rect, look().line);
}

} // namespace toolkit
