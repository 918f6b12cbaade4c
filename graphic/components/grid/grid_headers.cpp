// What stands above, between and below the records.
#include "common/card/object_types.h"
#include "common/text/dates_and_times.h"
#include "common/text/fields.h"
#include "data/column_code.h"
#include "data/expression_solver.h"
#include "data/value_forms.h"
#include "db_grid.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/table/field_types.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

using toolkit::CellPaint;

namespace {

// Supplies what surrounds the records: captions with rows of data below them, group rows and
// footer totals. prepareHeaderRows fills the texts that paintHeaderCell later draws, so it has to
// run again when the columns or header values change. Sizing and painting of the header take their
// heights from the same methods and so agree. Footers of formula columns are solved anew from the
// totals of the other columns.
constexpr BgrColour Axis(0x459E27);
constexpr BgrColour SelectedGroup(0xDF967A);
constexpr BgrColour GroupRow(0xF4F4F4);
constexpr BgrColour LevelTint(0xFF0000);
// The strong line is part of heightOfHeaderRows, so it has its own room below the last header row.
constexpr int HeaderEdge = 2;

// A group may well hold nothing to divide by.
double solvedNumber(const QString &formula)
{
    try {
        const double number = toolkit::numberOfText(tExpressionSolver().SolveComplexExpression(formula));
        // Not-a-number counts as 0, like a formula that throws; an infinite result is passed on to
        // the caller's overflow test.
        return std::isnan(number) ? 0 : number;
    } catch (const std::exception &) {
        return 0;
    }
}

} // namespace

void tSchedaDbGrid::paintHeaderCell(CellPaint &cell) const
{
    const tColumnInfo *info = columnInfo(cell.column);
    if (!info)
        return;
    if (info->fFill == QLatin1String("SERIE"))
        cell.textColour = DisplayPalette::current().red.toQColor();
    else if (info->fFill == QLatin1String("ASSE"))
        cell.textColour = Axis.toQColor();
    if (m_headerRows.empty())
        return;

    // The first rows of the data stand below the caption, with a strong line between them and the others.
    QRect row(cell.rect.left(), cell.rect.bottom() + 1 - heightOfHeaderRows(), cell.rect.width(), 0);
    cell.rect.setBottom(row.top() - 1);
    for (const HeaderRow &shown : m_headerRows) {
        row.setHeight(heightOfHeaderRow(shown));
        // A copy is drawn, so the caption in cell keeps its own text, font and colours.
        CellPaint value = cell;
        value.rect = row;
        value.text = shown.texts.value(cell.column);
        value.font = font();
        value.textColour = look().text;
        value.background = look().background;
        cell.painter->fillRect(row, value.background);
        look().drawText(value);
        toolkit::BandedLook::drawBottomLine(*cell.painter, row, look().line);
        toolkit::BandedLook::drawRightLine(*cell.painter, row, look().line);
        row.translate(0, row.height());
    }
    cell.painter->fillRect(row.left(), row.top(), row.width(), HeaderEdge, look().mutedText);
}

// The texts of the header's rows by column. Computed columns have no value in a row of the document.
void tSchedaDbGrid::prepareHeaderRows()
{
    for (HeaderRow &row : m_headerRows) {
        // Starting from empty texts makes it harmless to prepare the rows again.
        row.texts = QStringList(columns().count());
        qsizetype next = 0;
        for (const auto &info : m_shown->documentColumns()) {
            if (!info->fFormula.isEmpty())
                continue;
            // The counter moves on even if the grid lacks the column, so later values stay with
            // their own columns. With A, a computed B and C, the second value belongs to C.
            // Missing values at the end become empty texts.
            const QString value = row.values.value(next++).trimmed();
            if (const int column = columnOf(codeOfField(info->fCod)); column >= 0)
                row.texts[column] = headerText(*info, column, value);
        }
    }
}

// Shows a header value as its column shows its data: dates by their type, numbers by the column's
// format, and numbers out of range as OverflowMark. Empty values, those of fOgV columns and other
// texts come back unchanged.
QString tSchedaDbGrid::headerText(const tColumnInfo &info, int column, const QString &value) const
{
    if (value.isEmpty() || info.fOgV)
        return value;
    if (UI_IsDateType(info.fOgg))
        return UI_ServerDateToDisplay(value, info.fOgg);
    const StoredValue stored = storedValue(valueFormOf(info.fOgg, info.fLun), info.fOgg, value);
    if (!UI_IsNumericType(info.fOgg) || stored.isBad)
        return value; // a word among numbers
    const double number = stored.value.toDouble();
    return isOverflow(number) ? OverflowMark : toolkit::formatNumber(m_shown->field(column).display.format, number);
}

// A height of zero or less means the usual height of a row.
int tSchedaDbGrid::heightOfHeaderRow(const HeaderRow &row) const
{
    return row.height > 0 ? row.height : defaultRowHeight();
}

int tSchedaDbGrid::heightOfHeaderRows() const
{
    // Without header rows there is no strong line either, so the sum is 0.
    int height = m_headerRows.empty() ? 0 : HeaderEdge;
    for (const HeaderRow &row : m_headerRows)
        height += heightOfHeaderRow(row);
    return height;
}

int tSchedaDbGrid::heightOfHeader() const
{
    if (m_headerRows.empty())
        return 0; // as the captions need it
    // The caption with the most line breaks decides for the whole header: two breaks make three
    // lines, which at a font height of 15 need 45 + 8 = 53 pixels, plus the header rows.
    int lines = 1;
    for (int column = 0; column < columns().count(); ++column)
        lines = std::max(lines, int(columns()[column].caption.count(QLatin1Char('\n'))) + 1);
    return lines * fontMetrics().height() + 8 + heightOfHeaderRows();
}

void tSchedaDbGrid::paintGroupCell(CellPaint &cell) const
{
    cell.text = GetGroupCaption(cell.row);
    const int level = data().row(cell.row).level;
    // Each deeper level is tinted ten percent more: the outermost has plain GroupRow, level 2 has
    // 20 percent of LevelTint. Focus or selection replaces the tint altogether.
    const BgrColour background =
        cell.focused || cell.selected ? SelectedGroup : UI_MixColors(GroupRow, LevelTint, level * 10);
    cell.background = background.toQColor();
}

QString tSchedaDbGrid::GetGroupCaption(int row) const
{
    const toolkit::GridRow group = data().row(row);
    // The level of a group row is its index in the grouped columns, so it must be below their
    // number; at would throw otherwise.
    const int column = data().groupedItems().at(size_t(group.level));
    const QString value = data().displayText(group.record, column).simplified();
    // A group of empty values gets the filter's word for blanks, so that its row is not left
    // without a name.
    const QString shown = value.isEmpty() ? toolkit::filterBlank() : value;
    return m_settings.groupTitles ? QString(columns()[column].caption.simplified() + QStringLiteral(": ") + shown)
                                  : shown;
}

// Totals of computed columns are computed from the totals of the others.
QString tSchedaDbGrid::CalculateFooterValue(int column, int groupRow, const QString &text) const
{
    const tColumnInfo *info = columnInfo(column);
    // A count is already a plain number, even under a date or formula column, so it must not be
    // converted like the column's values.
    if (!info || text.isEmpty() || isCounted(column))
        return text;
    if (UI_IsDateType(info->fOgg))
        return UI_ServerDateToDisplay(text, info->fOgg);
    if (info->fFormula.isEmpty() || !UI_IsNumericType(info->fOgg))
        return text;
    // Adding up the computed values would be wrong for ratios: rows of 10/2 and 30/3 add up to 15,
    // while their totals give 40/5 = 8.
    const QString formula = SubstituteSummaryFieldsValue(info->fFormula, groupRow);
    if (formula.isEmpty())
        return text; // the others have no totals
    const double number = solvedNumber(formula);
    return isOverflow(number) ? OverflowMark : toolkit::formatNumber(m_shown->field(column).display.format, number);
}

// Looks at the footer kind of the column's totals; one count among them is enough.
bool tSchedaDbGrid::isCounted(int column) const
{
    const auto &totals = data().totals();
    return std::any_of(totals.begin(), totals.end(), [column](const toolkit::GridTotal &total) {
        return total.item == column && total.footer == toolkit::TotalKind::Count;
    });
}
