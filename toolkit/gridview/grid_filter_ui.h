#pragma once

#include "grid_filter.h"

#include <QPointer>
#include <QRect>

namespace toolkit {

class FilterBar;
class FilterList;
class GridView;

// How users filter a grid: the list that drops from a header, the dialog for conditions, and the bar below the rows
// that shows the filter while there is one.
class GridFilterUi
{
public:
    explicit GridFilterUi(GridView &view);

    void openList(int column);
    // For one column, or for all with column -1.
    void openConditions(int column);

    bool isFiltered(int column) const;
    void showFilter();
    int barHeight() const;
    void placeBar(const QRect &place);

private:
    void filterByValues(int column, const QList<int> &places);
    // Replaces the conditions on a column; an empty group takes them away.
    void filterColumn(int column, const FilterNode &node);
    void setRoot(const FilterNode &root);

    GridView &m_view;
    FilterList *m_list = nullptr;
    FilterBar *m_bar = nullptr;
    int m_listColumn = -1;
    std::vector<FilterValue> m_listValues;
};

} // namespace toolkit
