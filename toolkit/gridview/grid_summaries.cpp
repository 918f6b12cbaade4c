#include "grid_summaries.h"

#include "toolkit/core/format_settings.h"

#include <algorithm>
#include <cmath>

namespace toolkit {
namespace {

// Dates are worked out as day numbers.
QVariant valueOf(const GridItems &items, const GridTotal &total, TotalKind kind, const ColumnTotal &worked)
{
    const QVariant value = worked.value();
    if (!value.isValid() || kind == TotalKind::Count || items.at(total.item).kind != ValueKind::Date)
        return value;
    return kind == TotalKind::Sum ? QVariant() : QVariant(QDate::fromJulianDay(qint64(value.toDouble())));
}

} // namespace

void GridSummaries::set(const GridTotal &total)
{
    const auto known =
        std::find_if(m_totals.begin(), m_totals.end(), [&](const GridTotal &t) { return t.item == total.item; });
    const bool isWanted = total.footer != TotalKind::None || total.group != TotalKind::None;
    if (known == m_totals.end()) {
        if (isWanted)
            m_totals.push_back(total);
    } else if (isWanted) {
        *known = total;
    } else {
        m_totals.erase(known);
    }
}

void GridSummaries::clear()
{
    m_totals.clear();
    forget();
}

const GridTotal *GridSummaries::find(int item) const
{
    const auto found =
        std::find_if(m_totals.begin(), m_totals.end(), [&](const GridTotal &t) { return t.item == item; });
    return found == m_totals.end() ? nullptr : &*found;
}

void GridSummaries::forget()
{
    m_worked.clear();
}

const GridSummaries::GroupTotals &GridSummaries::totalsOf(
    const GridItems &items, const GridRows &rows, int item, TotalKind kind)
{
    const auto known = m_worked.find({item, kind});
    if (known != m_worked.end())
        return known->second;

    const std::vector<GridRows::Group> &groups = rows.groups();
    const bool hasTexts = items.at(item).kind == ValueKind::Text;
    GroupTotals totals(groups.size() + 1, ColumnTotal(kind));
    const auto addRecords = [&](ColumnTotal &total, int first, int count) {
        for (int position = first; position < first + count; ++position) {
            const int record = rows.records()[std::size_t(position)];
            const double number = hasTexts ? 0 : items.number(record, item);
            if (hasTexts)
                total.addText(items.dataText(record, item));
            else if (std::isnan(number))
                total.addText({});
            else
                total.addNumber(number);
        }
    };
    if (groups.empty())
        addRecords(totals.back(), 0, int(rows.records().size()));
    // From the last group to the first, so that each is complete before it goes into the one around it.
    for (std::size_t i = groups.size(); i-- > 0;) {
        const GridRows::Group &group = groups[i];
        if (group.level == rows.levels() - 1)
            addRecords(totals[i], group.first, group.count);
        (group.parent < 0 ? totals.back() : totals[std::size_t(group.parent)]).add(totals[i]);
    }
    return m_worked.emplace(std::pair(item, kind), std::move(totals)).first->second;
}

QVariant GridSummaries::footer(const GridItems &items, const GridRows &rows, int item)
{
    const GridTotal *total = find(item);
    return total ? valueOf(items, *total, total->footer, totalsOf(items, rows, item, total->footer).back())
                 : QVariant();
}

QVariant GridSummaries::group(const GridItems &items, const GridRows &rows, int group, int item)
{
    const GridTotal *total = find(item);
    if (!total || group < 0)
        return {};
    return valueOf(items, *total, total->group, totalsOf(items, rows, item, total->group).at(std::size_t(group)));
}

QString GridSummaries::text(const GridItems &items, const GridTotal &total, TotalKind kind, const QVariant &value)
{
    if (!value.isValid())
        return {};
    if (value.typeId() == QMetaType::QDate)
        return formatDate(FormatSettings::current().shortDateFormat, value.toDate());
    if (value.typeId() == QMetaType::QString)
        return value.toString();
    QString format = total.format;
    const TableField *field = items.field(total.item);
    if (format.isEmpty() && kind != TotalKind::Count && field)
        format = field->display.format;
    return formatNumber(format.isEmpty() ? QStringLiteral("#,##0.##") : format, value.toDouble());
}

} // namespace toolkit
