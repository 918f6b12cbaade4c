// Widths of columns that fit their contents. The loader has noted the widest value of each: no table is searched here.
#include "common/card/object_types.h"
#include "data/value_forms.h"
#include "db_grid.h"

namespace {

constexpr int IconWidth = 16;
constexpr int SortMark = toolkit::BandedLook::SortMarkWidth;
constexpr int SampleDate = 8; // any date of eight digits is as wide as the next

int widestLine(const QFontMetrics &metrics, const QString &text)
{
    int widest = 0;
    for (const QString &line : text.split(QLatin1Char('\n')))
        widest = std::max(widest, metrics.horizontalAdvance(line));
    return widest;
}

} // namespace

// Room for the sort mark is reserved even in unsorted columns, so the width need not change when
// the user sorts. A caption of several lines counts by its widest one.
int tSchedaDbGrid::headerWidth(int column, const QString &caption) const
{
    const int icon = columns()[column].glyph.isNull() ? 0 : IconWidth + 4;
    const int button = m_settings.showFilter ? toolkit::BandedLook::FilterButtonWidth : 0;
    return widestLine(fontMetrics(), caption) + icon + button + SortMark + 2 * toolkit::BandedLook::TextMargin;
}

int tSchedaDbGrid::DoBestFitColumn(int column) const
{
    constexpr int Narrowest = 30, Widest = 600;
    const tColumnInfo *info = columnInfo(column);
    const int header = headerWidth(column, columns()[column].caption);
    // Columns without info are measured by their header alone and have no upper limit.
    if (!info)
        return std::max(Narrowest, header);

    // Half a digit plus one pixel for each character of the declared length: with a "0" 8 pixels
    // wide, a length of 10 gives 10 * 5 = 50.
    const int character = fontMetrics().horizontalAdvance(QLatin1Char('0')) / 2 + 1;
    const bool byLength = UI_IsJ4Type(info->fOgg) || (!m_settings.autoFit && !info->fLun.isEmpty());
    int content = 0;
    if (info->fOgg == QLatin1String("J4BTN"))
        content = defaultRowHeight();
    else if (byLength)
        content = info->fLun.toInt() * character;
    else if (info->fAutoFitInfo != afIgnore || !info->fFormula.isEmpty())
        content = widestContent(column, *info);
    // The limits bind the header too: one of 700 pixels is cut to 600.
    return std::clamp(std::max(header, content), Narrowest, Widest);
}

int tSchedaDbGrid::widestContent(int column, const tColumnInfo &info) const
{
    QString text = info.fMaxRecordString;
    // Numbers are measured as displayed, since their format can make them longer than the noted
    // text. The index is tested first because it may lie beyond the present records.
    if (UI_IsNumericType(info.fOgg) && info.fMaxRecordIndex < data().recordCount())
        text = data().displayText(info.fMaxRecordIndex, column);
    else if (UI_IsDateType(info.fOgg))
        text = QString(SampleDate, QLatin1Char('0')) + QStringLiteral("//");
    // The style of the widest record decides the font, as a bold one needs more room.
    const CellLook look =
        info.fMaxRecordIndex < data().recordCount() ? styledLook(info.fMaxRecordIndex, column, {{}, {}}) : CellLook();
    const int width = QFontMetrics(fontOf(look.font)).horizontalAdvance(text);
    const bool hasIcon = info.fOgV && m_settings.cellIcons;
    return width + 2 * toolkit::BandedLook::TextMargin + 2 + (hasIcon ? IconWidth + 4 : 0);
}
