#pragma once

#include <QSet>
#include <functional>
#include <vector>

namespace toolkit {

// What stands in one row of the grid: a record, or the head of a group of records.
struct GridRow
{
    int record = -1; // of a group its first one, whose values the group's row answers
    int level = 0; // depth of the group; records stand below the deepest one
    bool isGroup = false;
    bool expanded = false;
    int recordCount = 1; // of a group all below it
};

// The rows of a grid: the records that pass the filter in their order, under the heads of their groups, without
// what closed groups hide.
class GridRows
{
public:
    int count() const { return int(m_rows.size()); }
    GridRow at(int row) const; // record -1 outside
    int levels() const { return m_levels; }

    // The row of the record, or of the closed group that hides it; -1 when the filter does.
    int rowOf(int record) const;
    // The row of the group around this row, -1 at the top.
    int parentOf(int row) const;
    // All records below a group's row, also those in closed groups; of a record's row that one.
    std::vector<int> recordsOf(int row) const;
    // All records that pass the filter, in their order.
    const std::vector<int> &records() const { return m_records; }
    int recordCount() const { return int(m_positions.size()); } // with those that the filter hides

    // Groups are known again, after any change of the data, by a hash of their value and of those around them.
    struct Group
    {
        int level;
        int parent; // place in groups(), -1 at the top
        int first; // where its records begin in records()
        int count;
        int next; // the first group behind it that is not inside it
        std::size_t hash;
    };
    const std::vector<Group> &groups() const { return m_groups; } // each before those inside it
    int groupOf(int row) const; // place in groups(), -1 for a record
    int rowOfGroup(std::size_t hash) const; // -1 when hidden or gone

    // Each level brings, by record, the place of its value in the column that it groups by.
    using Levels = std::vector<const std::vector<int> *>;
    using ValueHash = std::function<std::size_t(int level, int record)>;
    void build(std::vector<int> records, int recordCount, const Levels &levels, const ValueHash &valueHash);

    // Leaves all rows before it where they are. Without the inner groups these stay as they were.
    void setExpanded(int row, bool expanded, bool withInner);
    void setAllExpanded(bool expanded);

private:
    struct Row
    {
        int position; // in m_records: the record, or the first one of the group
        int group; // -1 for a record
    };

    void buildGroups(const Levels &levels, const ValueHash &valueHash);
    bool isExpanded(const Group &group) const { return m_expanded != m_exceptions.contains(group.hash); }
    void appendRows(std::vector<Row> &rows, int group, int endGroup) const;
    void appendRecords(std::vector<Row> &rows, int position, int count) const;
    int firstRowAt(int position) const;
    int rowOfGroupAt(int group) const;

    std::vector<int> m_records;
    std::vector<int> m_positions; // by record, -1 when the filter hides it
    std::vector<Group> m_groups;
    std::vector<Row> m_rows;
    int m_levels = 0;

    bool m_expanded = false; // how a group stands that is no exception
    QSet<std::size_t> m_exceptions;
};

} // namespace toolkit
