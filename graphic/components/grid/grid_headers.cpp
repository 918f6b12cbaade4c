// What stands above, between and below the records.
#include "common/card/object_types.h"
#include "common/text/dates_and_times.h"
#include "common/text/fields.h"
#include "data/expression_solver.h"
#include "data/value_forms.h"
#include "db_grid.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/table/field_types.h"

#include <QPainter>

using toolkit::CellPaint;

namespace {

constexpr BgrColour Axis(0x459E27);
constexpr BgrColour SelectedGroup(0xDF967A);
constexpr BgrColour GroupRow(0xF4F4F4);
constexpr BgrColour LevelTint(0xFF0000);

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

    // The first rows of the data stand below the caption.
    const int height = defaultRowHeight();
    QRect row(cell.rect.left(), cell.rect.bottom() + 1 - int(m_headerRows.size()) * height, cell.rect.width(), height);
    cell.rect.setBottom(row.top() - 1);
    for (const QStringList &values : m_headerRows) {
        CellPaint value = cell;
        value.rect = row;
        value.text = values.value(valuePlaceOf(cell.column));
        value.font = font();
        value.textColour = look().text;
        value.background = look().background;
        cell.painter->fillRect(row, value.background);
        look().drawText(value);
        toolkit::BandedLook::drawBottomLine(*cell.painter, row, look().line);
        toolkit::BandedLook::drawRightLine(*cell.painter, row, look().line);
        row.translate(0, height);
    }
}

// Where a column's value stands among those of a row: computed columns have none there.
int tSchedaDbGrid::valuePlaceOf(int column) const
{
    int place = 0;
    for (const auto &info : m_shown->columns()) {
        if (info.get() == columnInfo(column))
            return place;
        place += info->fFormula.isEmpty();
    }
    return -1;
}

int tSchedaDbGrid::heightOfHeader() const
{
    if (m_headerRows.empty())
        return 0; // as the captions need it
    int lines = 1;
    for (int column = 0; column < columns().count(); ++column)
        lines = std::max(lines, int(columns()[column].caption.count(QLatin1Char('\n'))) + 1);
    return lines * fontMetrics().height() + 8 + int(m_headerRows.size()) * defaultRowHeight();
}

void tSchedaDbGrid::paintGroupCell(CellPaint &cell) const
{
    cell.text = GetGroupCaption(cell.row);
    const int level = data().row(cell.row).level;
    const BgrColour background =
        cell.focused || cell.selected ? SelectedGroup : UI_MixColors(GroupRow, LevelTint, level * 10);
    cell.background = background.toQColor();
}

QString tSchedaDbGrid::GetGroupCaption(int row) const
{
    const toolkit::GridRow group = data().row(row);
    const int column = data().groupedItems().at(size_t(group.level));
    const QString value = data().displayText(group.record, column).simplified();
    const QString shown = value.isEmpty() ? toolkit::filterBlank() : value;
    return m_settings.groupTitles ? QString(columns()[column].caption.simplified() + QStringLiteral(": ") + shown)
                                  : shown;
}

// Totals of computed columns are computed from the totals of the others.
QString tSchedaDbGrid::CalculateFooterValue(int column, int groupRow, const QString &text) const
{
    const tColumnInfo *info = columnInfo(column);
    if (!info || text.isEmpty())
        return text;
    if (UI_IsDateType(info->fOgg))
        return UI_ServerDateToDisplay(text, info->fOgg);
    if (info->fFormula.isEmpty() || !UI_IsNumericType(info->fOgg))
        return text;
    const QString formula = SubstituteSummaryFieldsValue(info->fFormula, groupRow);
    if (formula.isEmpty())
        return text;
    const double number = toolkit::numberOfText(tExpressionSolver().SolveComplexExpression(formula));
    if (number != number)
        return {};
    return isOverflow(number) ? QStringLiteral("---")
                              : toolkit::formatNumber(m_shown->field(column).display.format, number);
}
