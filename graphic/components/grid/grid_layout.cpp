// The look that the user has given a grid, as a setup keeps it.
#include "common/card/io_modes.h"
#include "common/text/yes_no.h"
#include "common/xml/xml_attributes.h"
#include "data/column_code.h"
#include "db_grid.h"
#include "filter_text.h"

using toolkit::SortOrder;
using toolkit::TotalKind;

namespace {

// Turns the grid's present arrangement into text attributes of a setup. currentLayout collects
// groups, sorting, totals, columns, widths and filter, naming columns by their codes.
// PrepareUserSetup writes these values as they are, while SaveUserSetup starts from the section's
// current setup and passes each value with its default to SetSetupAttribute. totalWord gives the
// word for a kind of total, or an empty text for kinds it has no word for.
QString totalWord(TotalKind kind)
{
    switch (kind) {
    case TotalKind::Sum:
        return QStringLiteral("SUM");
    case TotalKind::Minimum:
        return QStringLiteral("MIN");
    case TotalKind::Maximum:
        return QStringLiteral("MAX");
    case TotalKind::Average:
        return QStringLiteral("AVG");
    case TotalKind::Count:
        return QStringLiteral("COUNT");
    default:
        return {};
    }
}

} // namespace

GridLayout tSchedaDbGrid::currentLayout() const
{
    // Codes are written because a column's index says nothing once the columns are in another
    // order.
    const auto codeOf = [this](int column) { return codeOfField(columns()[column].tag); };
    QStringList groups, sort, totals, shown, widths;
    for (const int column : data().groupedItems()) {
        groups << codeOf(column);
        const bool descending = data().sortOrder(column) == SortOrder::Descending;
        // Grouped columns open the sort list, in the order of the groups, and carry a mark only
        // when descending.
        sort << (descending ? QString(codeOf(column) + QStringLiteral(",D")) : codeOf(column));
    }
    // Grouped columns are already in the list and are skipped here. Grouping by X descending and
    // sorting by Y ascending gives X,D|Y,A.
    for (const toolkit::SortKey &key : data().sorting()) {
        if (!groups.contains(codeOf(key.item)))
            sort << codeOf(key.item)
                    + (key.order == SortOrder::Descending ? QStringLiteral(",D") : QStringLiteral(",A"));
    }
    for (const toolkit::GridTotal &total : data().totals())
        totals << totalWord(total.footer) + QLatin1Char('(') + codeOf(total.item) + QLatin1Char(')');
    for (const int column : columns().visible()) {
        const QString code = codeOf(column);
        shown << code;
        // Only widths that differ from the fitted ones are kept, as in X=120; the other columns
        // can still be fitted anew. m_fittedWidths needs an entry for each visible column.
        if (columns()[column].width != m_fittedWidths[size_t(column)])
            widths << code + QLatin1Char('=') + QString::number(columns()[column].width);
    }
    const QLatin1Char bar('|');
    // These are texts matched to GridLayout by position, so two of them swapped would still
    // compile and end in the wrong attributes.
    return {groups.join(bar), sort.join(bar), totals.join(bar), shown.join(bar), widths.join(bar),
        textOfFilter(data().filter(), *this)};
}

// Values are written even where they equal a default, so the setup describes the grid without
// reference to another one. The row height is the exception.
void tSchedaDbGrid::PrepareUserSetup(XmlNode setup)
{
    const GridLayout layout = currentLayout();
    const auto write = [&setup](const char *name, const QString &value) {
        SetAttributeString(setup, QString::fromLatin1(name), value);
    };
    write("ShowTotal", UI_BoolToYesNo(options().footer));
    write("ShowGroup", UI_BoolToYesNo(gridOptions().groupByBox));
    write("ShowGroupTitles", UI_BoolToYesNo(m_settings.groupTitles));
    write("ShowFilter", UI_BoolToYesNo(m_settings.showFilter));
    write("Expanded", UI_BoolToYesNo(m_settings.expanded));
    write("KeepSetup", UI_BoolToYesNo(m_settings.keepSetup));
    // Written only if the settings fix a height, but the value is the one that the view has now.
    if (m_settings.rowHeight > 0)
        write("RowHeight", QString::number(options().rowHeight));
    write("DftGroup", layout.groups);
    write("DftTotal", layout.totals);
    write("DftSort", layout.sort);
    write("Columns", layout.columns);
    write("ColsWidth", layout.widths);
    write("Filter", layout.filter);
    write("Formulas", m_settings.formulas);
    const auto count = [this](toolkit::Band band) {
        qsizetype visible = 0;
        // Adds true as 1 and false as 0, so hidden columns of a fixed band are not counted.
        for (const int column : columns().inBand(band))
            visible += columns()[column].visible;
        return QString::number(visible);
    };
    write("FixedLCol", count(toolkit::Band::Left));
    write("FixedRCol", count(toolkit::Band::Right));
    write("GroupState", groupState());
}

// A setup of the user's stands on the section's present one, and says only what is different.
void tSchedaDbGrid::SaveUserSetup(XmlNode setup, const QString &name)
{
    const XmlNode current = Callbacks.section.GetCurrentSetupNode();
    const QString currentName = GetAttributeString(current, QStringLiteral("Name"));
    // Copied first, so that what is not written below, such as ShowGroup or ShowFilter, carries
    // over from the current setup, while the later writes go over the copies. Name and _Global are
    // not taken along.
    for (const QString &attribute : current.attributeNames()) {
        if (attribute != QLatin1String("Name") && attribute != QLatin1String("_Global"))
            setup.setAttribute(attribute, current.attribute(attribute));
    }
    // The same setup is meant if the names are equal, if the name is ?, or if the current one is
    // ** and the new name is empty or **. Saving as B on top of A is a different setup, and B gets
    // A as its Parent.
    const bool sameSetup = !currentName.isEmpty()
        && (name == currentName || name == QLatin1String("?")
            || (currentName == QLatin1String("**") && (name.isEmpty() || name == QLatin1String("**"))));
    if (!currentName.isEmpty() && !sameSetup)
        SetAttributeString(setup, QStringLiteral("Parent"), currentName);

    // The codes of the columns that fIO makes visible, in the grid's own order. Joined with the
    // same bar as layout.columns, they serve as its default, so the two texts can be compared
    // directly.
    QStringList all;
    for (int column = 0; column < columns().count(); ++column) {
        if (const tColumnInfo *info = columnInfo(column); info && UI_IsVisibleIO(info->fIO))
            all << codeOfField(info->fCod);
    }
    const GridLayout layout = currentLayout();
    const auto write = [&](const char *attribute, const QString &value, const QString &defaultValue) {
        // The section receives value, default and sameSetup together; what becomes of the
        // attribute is decided there, not here.
        Callbacks.section.SetSetupAttribute(setup, QString::fromLatin1(attribute), value, defaultValue, sameSetup);
    };
    const QString no = UI_BoolToYesNo(false);
    if (m_settings.rowHeight > 0)
        write("RowHeight", QString::number(options().rowHeight), QStringLiteral("0"));
    write("ShowTotal", UI_BoolToYesNo(options().footer), no);
    write("Expanded", UI_BoolToYesNo(m_settings.expanded), no);
    write("KeepSetup", UI_BoolToYesNo(m_settings.keepSetup), no);
    write("DftGroup", layout.groups, {});
    write("DftTotal", layout.totals, {});
    write("DftSort", layout.sort, {});
    write("Columns", layout.columns, all.join(QLatin1Char('|')));
    write("ColsWidth", layout.widths, {});
    write("Filter", layout.filter, {});
    write("Formulas", m_settings.formulas, {});
}
