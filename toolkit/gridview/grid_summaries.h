#pragma once

#include "grid_items.h"
#include "grid_rows.h"
#include "toolkit/banded/column_total.h"

#include <map>

namespace toolkit {

// The totals that a column shows under the grid and with each group.
struct GridTotal
{
    int item = -1;
    TotalKind footer = TotalKind::None;
    TotalKind group = TotalKind::None;
    QString format = {}; // a mask for numbers; without one as the field shows them
};

// Works out totals over the records that pass the filter, at the first question after a change.
class GridSummaries
{
public:
    void set(const GridTotal &total); // without any kind: removes the item's totals
    void clear();
    const std::vector<GridTotal> &totals() const { return m_totals; } // in the order in which they came
    const GridTotal *find(int item) const;
    void forget();

    QVariant footer(const GridItems &items, const GridRows &rows, int item);
    QVariant group(const GridItems &items, const GridRows &rows, int group, int item);
    static QString text(const GridItems &items, const GridTotal &total, TotalKind kind, const QVariant &value);

private:
    using GroupTotals = std::vector<ColumnTotal>; // by group, the one of all records behind them
    const GroupTotals &totalsOf(const GridItems &items, const GridRows &rows, int item, TotalKind kind);

    std::vector<GridTotal> m_totals;
    std::map<std::pair<int, TotalKind>, GroupTotals> m_worked; // out so far
};

} // namespace toolkit
