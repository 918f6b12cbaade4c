// What the values of the table look like to the user.
#include "common/card/object_types.h"
#include "common/text/dates_and_times.h"
#include "common/text/numbers.h"
#include "data/value_forms.h"
#include "db_grid.h"
#include "toolkit/core/format_settings.h"

#include <cmath>

namespace {

// A number among cells of other types has no format of its own: as many decimals as it is written with.
QString numberWithThousands(const QString &text)
{
    // Separators come from the current format settings, so the same text can be read differently
    // under other settings.
    const toolkit::FormatSettings &settings = toolkit::FormatSettings::current();
    // Already grouped, so it is left as it was written.
    if (text.contains(settings.thousandsSeparator))
        return text;
    const qsizetype separator = text.indexOf(settings.decimalSeparator);
    // With "," as decimal separator "1234,50" has it at 4 and a size of 7: 7 - 4 - 1 = 2 decimals
    // and the mask "#,##0.00". Without a separator the mask is "#,##0".
    const qsizetype decimals = separator < 0 ? 0 : text.size() - separator - 1;
    const QString mask = decimals == 0 ? QStringLiteral("#,##0")
                                       : QString(QStringLiteral("#,##0.") + QString(decimals, QLatin1Char('0')));
    return toolkit::formatNumber(mask, UI_StrToFloatDef(text, 0));
}

} // namespace

// Sets how a column's values are shown. The column needs a tColumnInfo, as it is read at once.
// Each displayText gets the text and changes it in place; where it assigns nothing, the text
// stays.
void tSchedaDbGrid::connectTexts(int column)
{
    const tColumnInfo *info = columnInfo(column);
    toolkit::GridItem &item = data().item(column);
    if (UI_IsNumericType(info->fOgg)) {
        item.kind = toolkit::ValueKind::Number;
        item.displayText = [this, column](int record, QString &text) {
            if (isOverflow(data().table()->number(record, column)))
                text = OverflowMark;
        };
    } else if (UI_IsDateType(info->fOgg)) {
        item.kind = toolkit::ValueKind::Date;
        if (info->fOgg == QLatin1String("D8*DMYY"))
            item.dateDigits = QStringLiteral("ddMMyyyy");
        item.displayText = [type = info->fOgg](int, QString &text) { text = UI_ServerDateToDisplay(text, type); };
    } else if (info->fOgV) {
        // The type may differ from record to record, so it is asked for at each call and no kind
        // is set for the column. The captured info must live as long as this function; an empty
        // text stays empty instead of becoming 0.
        item.displayText = [this, info](int record, QString &text) {
            const QString type = m_shown->objectType(record, *info);
            if (UI_IsDateType(type))
                text = UI_ServerDateToDisplay(text, type);
            else if (UI_IsNumericType(type) && !text.isEmpty())
                text = isOverflow(UI_StrToFloatDef(text, 0)) ? OverflowMark : numberWithThousands(text);
        };
    }
}

// Empty for a column without a tColumnInfo and for a negative record, which CompileVariables then
// treats as no type.
QString tSchedaDbGrid::DBGridGetObject(int record, int column) const
{
    const tColumnInfo *info = columnInfo(column);
    return info && record >= 0 ? m_shown->objectType(record, *info) : QString();
}

// Among cells of other types a number is kept as a text.
double tSchedaDbGrid::numberIn(int record, int column) const
{
    // NaN means that the table holds no number here; then the cell's text is converted, and what
    // cannot be read counts as 0.
    const double number = m_shown->number(record, column);
    return std::isnan(number) ? UI_StrToFloatDef(m_shown->cellText(record, column), 0) : number;
}

QString tSchedaDbGrid::DBGridGetFieldValue(int record, int column) const
{
    return record >= 0 && column >= 0 ? m_shown->cellText(record, column) : QString();
}
