#include "grid_rows.h"

#include <QHash>
#include <algorithm>

namespace toolkit {

GridRow GridRows::at(int row) const
{
    if (row < 0 || row >= count())
        return {};
    const auto &[position, group] = m_rows[std::size_t(row)];
    const int record = m_records[std::size_t(position)];
    if (group < 0)
        return {.record = record, .level = m_levels};
    const Group &head = m_groups[std::size_t(group)];
    return {record, head.level, true, isExpanded(head), head.count};
}

// The first row that shows this position or a later one.
int GridRows::firstRowAt(int position) const
{
    const auto found = std::lower_bound(
        m_rows.begin(), m_rows.end(), position, [](const Row &row, int wanted) { return row.position < wanted; });
    return int(found - m_rows.begin());
}

int GridRows::rowOf(int record) const
{
    if (record < 0 || record >= int(m_positions.size()) || m_positions[std::size_t(record)] < 0)
        return -1;
    return firstRowAt(m_positions[std::size_t(record)] + 1) - 1;
}

int GridRows::groupOf(int row) const
{
    return row < 0 || row >= count() ? -1 : m_rows[std::size_t(row)].group;
}

int GridRows::rowOfGroupAt(int group) const
{
    if (group < 0)
        return -1;
    // Groups that begin with the same record have their heads one below the other.
    for (int row = firstRowAt(m_groups[std::size_t(group)].first); groupOf(row) >= 0; ++row) {
        if (groupOf(row) == group)
            return row;
    }
    return -1;
}

int GridRows::parentOf(int row) const
{
    if (row < 0 || row >= count() || m_groups.empty())
        return -1;
    if (groupOf(row) >= 0)
        return rowOfGroupAt(m_groups[std::size_t(groupOf(row))].parent);
    const int position = m_rows[std::size_t(row)].position;
    const auto behind = std::upper_bound(m_groups.begin(), m_groups.end(), position,
        [](int wanted, const Group &group) { return wanted < group.first; });
    return rowOfGroupAt(int(behind - m_groups.begin()) - 1);
}

std::vector<int> GridRows::recordsOf(int row) const
{
    if (row < 0 || row >= count())
        return {};
    const int group = groupOf(row);
    const auto first = m_records.begin() + m_rows[std::size_t(row)].position;
    return {first, first + (group < 0 ? 1 : m_groups[std::size_t(group)].count)};
}

int GridRows::rowOfGroup(std::size_t hash) const
{
    const auto found =
        std::find_if(m_groups.begin(), m_groups.end(), [hash](const Group &group) { return group.hash == hash; });
    return found == m_groups.end() ? -1 : rowOfGroupAt(int(found - m_groups.begin()));
}

void GridRows::build(std::vector<int> records, int recordCount, const Levels &levels, const ValueHash &valueHash)
{
    m_records = std::move(records);
    m_positions.assign(std::size_t(recordCount), -1);
    for (std::size_t position = 0; position < m_records.size(); ++position)
        m_positions[std::size_t(m_records[position])] = int(position);

    m_levels = int(levels.size());
    buildGroups(levels, valueHash);
    m_rows.clear();
    if (m_levels > 0)
        appendRows(m_rows, 0, int(m_groups.size()));
    else
        appendRecords(m_rows, 0, int(m_records.size()));
}

void GridRows::buildGroups(const Levels &levels, const ValueHash &valueHash)
{
    m_groups.clear();
    std::vector<int> open(levels.size(), -1); // by level: the group around the present record
    const auto closeFrom = [&](int level, int position) {
        for (; level < m_levels && open[std::size_t(level)] >= 0; ++level) {
            Group &group = m_groups[std::size_t(open[std::size_t(level)])];
            group.count = position - group.first;
            group.next = int(m_groups.size());
        }
    };

    for (int position = 0; position < int(m_records.size()); ++position) {
        const int record = m_records[std::size_t(position)];
        const auto isSameAsBefore = [&](int level) {
            const std::vector<int> &places = *levels[std::size_t(level)];
            return position > 0
                && places[std::size_t(record)] == places[std::size_t(m_records[std::size_t(position) - 1])];
        };
        int level = 0;
        while (level < m_levels && isSameAsBefore(level))
            ++level;
        closeFrom(level, position);
        for (; level < m_levels; ++level) {
            const int parent = level > 0 ? open[std::size_t(level) - 1] : -1;
            const std::size_t outside = parent < 0 ? 0 : m_groups[std::size_t(parent)].hash;
            open[std::size_t(level)] = int(m_groups.size());
            m_groups.push_back({level, parent, position, 0, 0, qHashMulti(outside, level, valueHash(level, record))});
        }
    }
    closeFrom(0, int(m_records.size()));
}

void GridRows::appendRecords(std::vector<Row> &rows, int position, int count) const
{
    const std::size_t first = rows.size();
    rows.resize(first + std::size_t(count));
    for (int i = 0; i < count; ++i)
        rows[first + std::size_t(i)] = {position + i, -1};
}

void GridRows::appendRows(std::vector<Row> &rows, int group, int endGroup) const
{
    while (group < endGroup) {
        const Group &head = m_groups[std::size_t(group)];
        rows.push_back({head.first, group});
        if (!isExpanded(head)) {
            group = head.next;
            continue;
        }
        if (head.level == m_levels - 1)
            appendRecords(rows, head.first, head.count);
        ++group;
    }
}

void GridRows::setExpanded(int row, bool expanded, bool withInner)
{
    const int group = groupOf(row);
    if (group < 0)
        return;
    const Group &head = m_groups[std::size_t(group)];
    for (int i = group; i < (withInner ? head.next : group + 1); ++i) {
        if (expanded == m_expanded)
            m_exceptions.remove(m_groups[std::size_t(i)].hash);
        else
            m_exceptions.insert(m_groups[std::size_t(i)].hash);
    }

    std::vector<Row> renewed;
    appendRows(renewed, group, head.next);
    const auto begin = m_rows.begin() + row;
    const auto end = m_rows.begin() + firstRowAt(head.first + head.count);
    m_rows.insert(m_rows.erase(begin, end), renewed.begin(), renewed.end());
}

void GridRows::setAllExpanded(bool expanded)
{
    m_expanded = expanded;
    m_exceptions.clear();
    if (m_levels > 0) {
        m_rows.clear();
        appendRows(m_rows, 0, int(m_groups.size()));
    }
}

} // namespace toolkit
