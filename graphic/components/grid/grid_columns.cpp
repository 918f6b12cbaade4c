// What the columns of a grid show, and in which order, groups and bands they stand.
#include "common/card/io_modes.h"
#include "common/card/object_types.h"
#include "common/images/image_provider.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "data/column_code.h"
#include "db_grid.h"
#include "filter_text.h"
#include "toolkit/editors/shown_cell_editors.h"

using toolkit::Band;
using toolkit::SortOrder;
using toolkit::TotalKind;

namespace {

struct Entry
{
    QString code;
    QString option;
};

// Reads lists such as "CODE,D|OTHER": the code comes first, then an option whose meaning the
// caller decides, "H" for groups and "D" for sorting.
std::vector<Entry> entriesOf(const QString &list)
{
    std::vector<Entry> entries;
    for (const QString &entry : entriesUntilEmpty(list, QLatin1Char('|')))
        entries.push_back({UI_ExtractString(entry, 1, QLatin1Char(',')), UI_ExtractString(entry, 2, QLatin1Char(','))});
    return entries;
}

// The case does not matter here. An unknown word gives None, which makes applyTotals pass over the
// entry.
TotalKind totalKindOf(const QString &word)
{
    const struct
    {
        const char *word;
        TotalKind kind;
    } kinds[] = {{"SUM", TotalKind::Sum}, {"MIN", TotalKind::Minimum}, {"MAX", TotalKind::Maximum},
        {"AVG", TotalKind::Average}, {"COUNT", TotalKind::Count}};
    for (const auto &known : kinds) {
        if (word.compare(QLatin1String(known.word), Qt::CaseInsensitive) == 0)
            return known.kind;
    }
    return TotalKind::None;
}

// Counting suits every type, while dates have a smallest and a largest value but no sum or
// average.
bool takesTotal(const tColumnInfo &info, TotalKind kind)
{
    return UI_IsNumericType(info.fOgg) || kind == TotalKind::Count
        || (UI_IsDateType(info.fOgg) && (kind == TotalKind::Minimum || kind == TotalKind::Maximum));
}

} // namespace

// Accepts numbers out of range, so the -1 of columnOf can be passed in directly and gives null.
tColumnInfo *tSchedaDbGrid::columnInfo(int column) const
{
    return column >= 0 && column < int(m_columns.size()) ? m_columns[size_t(column)] : nullptr;
}

int tSchedaDbGrid::columnOf(const QString &code) const
{
    if (!m_shown)
        return -1;
    const int column = m_shown->DBIsamTableGetFieldIndexByName(code);
    return column >= 0 ? column : data().findItem(code); // columns of related tables have no "_" in front
}

// The order of the steps matters. The infos are collected first, because the later steps look them
// up by column number. Visibility and order come before fixing, which counts visible columns from
// both ends, and fitting comes before the totals, which only widen.
void tSchedaDbGrid::PrepareSchedaDBGrid()
{
    guarded("tSchedaDBGrid.PrepareSchedaDBGrid", QStringLiteral("Generico"), m_place.windowCode, [&] {
        createColumns();
        m_columns.clear();
        for (int column = 0; column < columns().count(); ++column)
            m_columns.push_back(m_shown->DBIsamTableGetColumnInfo(columns()[column].tag));
        describeColumns();
        applyGroups();
        applySort();
        PrepareColumnsOrder();
        fixColumns();
        fitColumns();
        applyTotals();
        // Taken after fitting and totals but before the widths of the setup, so these stay the
        // grid's own measures.
        m_fittedWidths.clear();
        for (int column = 0; column < columns().count(); ++column)
            m_fittedWidths.push_back(columns()[column].width);
        applyWidths();
        data().setFilter(filterOfText(m_settings.filter, *this));
        data().refresh();
    });
}

void tSchedaDbGrid::describeColumns()
{
    QStringList codes;
    for (int column = 0; column < columns().count(); ++column) {
        // Columns without info add their code too, so that a position in the list equals the
        // column number.
        codes << codeOfField(columns()[column].tag);
        const tColumnInfo *info = columnInfo(column);
        toolkit::BandedColumn &shown = columns().change(column);
        shown.visible = info && UI_IsVisibleIO(info->fIO);
        if (!info)
            continue;
        // A caption "Net|price" shows on two lines, which headerWidth measures one by one.
        shown.caption = QString(info->fTxt).replace(QLatin1Char('|'), QLatin1Char('\n'));
        shown.alignment = UI_IsNumericType(info->fOgg) ? Qt::AlignRight : Qt::AlignLeft;
        shown.glyph = headerIcon(*info);
        shown.filterable = m_settings.showFilter && !UI_IsLongTextType(info->fOgg, info->fLun);
        if (info->fOgg == QLatin1String("V2SI/NO"))
            setEditor(column, std::make_unique<toolkit::CheckBoxCellEditor>());
        connectTexts(column);
    }
    // Counting starts behind the leading columns, so the key and the mark keep their places.
    int place = FirstDataField;
    for (const auto &info : m_shown->columns()) // related ones stand behind the column that leads to them
        columns().move(m_shown->fieldOf(*info), Band::Scrolling, place++);
    m_styles.setRules(m_settings.styles, codes);
    // Must follow the loop, which hides columns that have no info.
    if (m_settings.showId)
        columns().change(0).visible = true;
}

QIcon tSchedaDbGrid::headerIcon(const tColumnInfo &info) const
{
    const auto icon = [](const QString &type, const QString &parameter, const QString &code) {
        return QIcon(QPixmap::fromImage(TUIGetImage::shared().GetImage(type, parameter, code, ImgIcon)));
    };
    if (!m_settings.headerIcons)
        return {};
    // Stands before the test of types, so these two fills get their icon even on numeric columns.
    if (info.fFill == QLatin1String("SERIE") || info.fFill == QLatin1String("ASSE"))
        return icon(QStringLiteral("J1"), QStringLiteral("SYSTEM"), info.fFill);
    if (info.fOgg.isEmpty() || info.fOgV || UI_IsNumericType(info.fOgg))
        return {};
    // The type is cut after two characters: "V2SI/NO" asks for type "V2" with parameter "SI/NO".
    return icon(info.fOgg.left(2), info.fOgg.mid(2), {});
}

void tSchedaDbGrid::applyGroups()
{
    int level = 0;
    for (const Entry &entry : entriesOf(m_settings.groups)) {
        const int column = columnOf(entry.code);
        if (column < 0)
            continue;
        // The level rises only for columns that were found: in "A|X|B" without a column X, A gets
        // level 0 and B level 1, with no gap.
        data().groupBy(column, level++);
        if (entry.option == QLatin1String("H"))
            columns().change(column).visible = false;
    }
}

void tSchedaDbGrid::applySort()
{
    for (const Entry &entry : entriesOf(m_settings.sort)) {
        // Any option other than "D", also none, sorts ascending.
        if (const int column = columnOf(entry.code); column >= 0)
            data().setSort(column, entry.option == QLatin1String("D") ? SortOrder::Descending : SortOrder::Ascending);
    }
}

void tSchedaDbGrid::applyTotals()
{
    for (const QString &entry : entriesUntilEmpty(m_settings.totals, QLatin1Char('|'))) {
        // "SUM(PRICE)" gives the word SUM and the code PRICE.
        const TotalKind kind = totalKindOf(entry.section(QLatin1Char('('), 0, 0).trimmed());
        const QString code = entry.section(QLatin1Char('('), 1).section(QLatin1Char(')'), 0, 0);
        // An unknown kind ends the loop before its first step, and the leading columns never get a
        // total.
        for (int column = FirstDataField; column < columns().count() && kind != TotalKind::None; ++column) {
            const tColumnInfo *info = columnInfo(column);
            const bool isMeant =
                code.compare(QLatin1String("*ALL"), Qt::CaseInsensitive) == 0 || column == columnOf(code);
            // With "SUM(*ALL)" takesTotal leaves only the numeric columns. A count gets no format,
            // since it is a number of rows and not a value of the field.
            if (info && isMeant && takesTotal(*info, kind))
                data().setTotal(
                    {column, kind, kind, kind == TotalKind::Count ? QString() : m_shown->field(column).display.format});
        }
    }
    widenForTotals();
}

// Only widens: a total of 90 pixels needs 105, so a column of 80 grows to 105, while a total of 60
// needs 75 and changes nothing.
void tSchedaDbGrid::widenForTotals()
{
    constexpr int Room = 15;
    for (const toolkit::GridTotal &total : data().totals()) {
        const QString text = CalculateFooterValue(total.item, -1, data().footerText(total.item));
        const int needed = fontMetrics().horizontalAdvance(text) + Room;
        if (columns()[total.item].visible && columns()[total.item].width < needed)
            columns().change(total.item).width = needed;
    }
}

// A list of columns shows these alone. Styles of other columns and what the user may not see stay hidden.
void tSchedaDbGrid::PrepareColumnsOrder()
{
    QList<int> listed;
    for (const QString &code : entriesUntilEmpty(m_settings.columns, QLatin1Char('|'))) {
        const int column = columnOf(code);
        const tColumnInfo *info = columnInfo(column);
        // Unknown codes fall out here through their null info. In a repeated code the first place
        // counts.
        if (info && info->fIO != QLatin1String("G") && info->fIO != QLatin1String("N") && !listed.contains(column))
            listed << column;
    }
    if (listed.isEmpty())
        return; // also when the list was made for other data
    // When the id is shown, column 0 keeps its place and visibility and the list starts at 1;
    // otherwise column 0 is hidden like the other columns not listed.
    int place = m_settings.showId ? 1 : 0;
    for (int column = place; column < columns().count(); ++column)
        columns().change(column).visible = listed.contains(column);
    for (const int column : std::as_const(listed))
        columns().move(column, Band::Scrolling, place++);
}

void tSchedaDbGrid::fixColumns()
{
    // A copy taken before the moves, which change the order that the indexes below rely on.
    const QList<int> visible = columns().visible();
    const qsizetype left = std::clamp<qsizetype>(m_settings.fixedLeft, 0, visible.size());
    // The left side takes precedence: of 5 visible columns with 4 fixed left and 3 right, only 1
    // is left for the right.
    const qsizetype right = std::clamp<qsizetype>(m_settings.fixedRight, 0, visible.size() - left);
    for (qsizetype i = 0; i < left; ++i)
        columns().move(visible[i], Band::Left, int(i));
    // Takes the last ones in their order: of 5 visible with 2 on the right, those at 3 and 4.
    for (qsizetype i = 0; i < right; ++i)
        columns().move(visible[visible.size() - right + i], Band::Right, int(i));
}

void tSchedaDbGrid::fitColumns()
{
    for (const int column : columns().visible())
        columns().change(column).width = DoBestFitColumn(column);
}

// Reads entries such as "CODE=120". A width that is zero, negative or no number leaves the fitted
// one, and the limits of DoBestFitColumn do not apply here.
void tSchedaDbGrid::applyWidths()
{
    for (const QString &entry : entriesUntilEmpty(m_settings.widths, QLatin1Char('|'))) {
        const int column = columnOf(entry.section(QLatin1Char('='), 0, 0));
        const int width = entry.section(QLatin1Char('='), 1).toInt();
        if (column >= 0 && width > 0)
            columns().change(column).width = width;
    }
}
