#include "grid_summaries.h"

#include "toolkit/core/format_settings.h"

#include <algorithm>
#include <cmath>

namespace toolkit {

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
    m_tallies.clear();
}

void GridSummaries::Tally::add(double value)
{
    ++records;
    if (std::isnan(value))
        return;
    minimum = values ? std::min(minimum, value) : value;
    maximum = values ? std::max(maximum, value) : value;
    sum += value;
    ++values;
}

void GridSummaries::Tally::add(const Tally &other)
{
    records += other.records;
    if (!other.values)
        return;
    minimum = values ? std::min(minimum, other.minimum) : other.minimum;
    maximum = values ? std::max(maximum, other.maximum) : other.maximum;
    sum += other.sum;
    values += other.values;
}

QVariant GridSummaries::Tally::total(TotalKind kind, ValueKind valueKind) const
{
    if (kind == TotalKind::Count)
        return records;
    if (kind == TotalKind::None || !values)
        return {};
    const auto shown = [valueKind](double number) {
        return valueKind == ValueKind::Date ? QVariant(QDate::fromJulianDay(qint64(number))) : QVariant(number);
    };
    switch (kind) {
    case TotalKind::Sum:
        return valueKind == ValueKind::Date ? QVariant() : QVariant(sum);
    case TotalKind::Minimum:
        return shown(minimum);
    case TotalKind::Maximum:
        return shown(maximum);
    default:
        return shown(sum / values);
    }
}

const GridSummaries::Tallies &GridSummaries::talliesOf(const GridItems &items, const GridRows &rows, int item)
{
    const auto known = m_tallies.find(item);
    if (known != m_tallies.end())
        return known->second;

    const std::vector<GridRows::Group> &groups = rows.groups();
    Tallies tallies(groups.size() + 1);
    Tally &all = tallies.back();
    const auto addRecords = [&](Tally &tally, int first, int count) {
        for (int position = first; position < first + count; ++position)
            tally.add(items.number(rows.records()[std::size_t(position)], item));
    };
    if (groups.empty())
        addRecords(all, 0, int(rows.records().size()));
    // From the last group to the first, so that each is complete before it goes into the one around it.
    for (std::size_t i = groups.size(); i-- > 0;) {
        const GridRows::Group &group = groups[i];
        if (group.level == rows.levels() - 1)
            addRecords(tallies[i], group.first, group.count);
        (group.parent < 0 ? all : tallies[std::size_t(group.parent)]).add(tallies[i]);
    }
    return m_tallies.emplace(item, std::move(tallies)).first->second;
}

QVariant GridSummaries::footer(const GridItems &items, const GridRows &rows, int item)
{
    const GridTotal *total = find(item);
    return total ? talliesOf(items, rows, item).back().total(total->footer, items.at(item).kind) : QVariant();
}

QVariant GridSummaries::group(const GridItems &items, const GridRows &rows, int group, int item)
{
    const GridTotal *total = find(item);
    if (!total || group < 0)
        return {};
    return talliesOf(items, rows, item).at(std::size_t(group)).total(total->group, items.at(item).kind);
}

QString GridSummaries::text(const GridItems &items, const GridTotal &total, TotalKind kind, const QVariant &value)
{
    if (!value.isValid())
        return {};
    if (value.typeId() == QMetaType::QDate)
        return formatDate(FormatSettings::current().shortDateFormat, value.toDate());
    QString format = total.format;
    const TableField *field = items.field(total.item);
    if (format.isEmpty() && kind != TotalKind::Count && field)
        format = field->display.format;
    return formatNumber(format.isEmpty() ? QStringLiteral("#,##0.##") : format, value.toDouble());
}

} // namespace toolkit
