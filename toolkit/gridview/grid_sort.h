#pragma once

#include "grid_items.h"
#include "toolkit/banded/banded_columns.h"

#include <map>
#include <span>

namespace toolkit {

// Texts in the order in which people look for them: case and accents count only between texts that are else the same.
QByteArray sortForm(const QByteArray &utf8);

// The different values of a column in ascending order, blank ones first, and where each record stands among them.
// Sorting, grouping, filtering and the list of values to filter by all work on these places.
struct ColumnValues
{
    ColumnValues(const GridItems &items, int item);

    std::vector<int> places; // by record
    std::vector<int> samples; // by place: a record with that value
};

struct SortKey
{
    int item = -1;
    SortOrder order = SortOrder::Ascending;
};

// Sorts records by columns, and keeps what it found out about a column until the data changes.
class GridSort
{
public:
    const ColumnValues &valuesOf(const GridItems &items, int item);
    void forget() { m_columns.clear(); }

    // Records with equal values keep their order.
    void sort(const GridItems &items, std::span<int> records, const std::vector<SortKey> &keys);

private:
    std::map<int, ColumnValues> m_columns;
};

} // namespace toolkit
