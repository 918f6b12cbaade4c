/*
 * Turns what the user picks in the header list, the dialog and the bar into a new filter for the
 * view's GridData. Choices for one column go through filterColumn(), which swaps that column's
 * conditions in a copy of the tree, and then setRoot(); the dialog for all columns goes straight
 * to setRoot(). The bar's switch, recent filters and clearing set the filter on the data directly.
 * The list reports places only, so the column and values stored by the last openList() must stay
 * as they were until the user has chosen.
 */
#include "grid_filter_ui.h"

#include "filter_bar.h"
#include "filter_dialog.h"
#include "filter_list.h"
#include "grid_view.h"

namespace toolkit {
namespace {

// The conditions on one column, as a group that the user can change.
FilterNode conditionsOn(const FilterNode &root, int item)
{
    FilterNode found;
    for (const FilterNode &node : root.nodes) {
        // A group counts as the column's own when nothing is left of it without that column.
        // Otherwise the loose conditions at the top are gathered: from "A > 1 and B = 2 and A <
        // 9", column A gets "A > 1 and A < 9".
        const bool isGroupOnItem = node.isGroup() && withoutItem(node, item).nodes.empty();
        if (isGroupOnItem)
            return node;
        if (node.item == item)
            found.nodes.push_back(node);
    }
    return found;
}

bool mentions(const FilterNode &node, int item)
{
    return node.item == item || std::any_of(node.nodes.begin(), node.nodes.end(), [item](const auto &inner) {
        return mentions(inner, item);
    });
}

} // namespace

GridFilterUi::GridFilterUi(GridView &view)
    : m_view(view)
{
}

bool GridFilterUi::isFiltered(int column) const
{
    return mentions(m_view.data().filter().root, column);
}

void GridFilterUi::setRoot(const FilterNode &root)
{
    // Built afresh, so a filter that was switched off becomes active again and a text set for the
    // old conditions goes. rememberFilter() is given nothing to remember, so the data must have
    // the new filter first.
    GridFilter filter;
    filter.root = root;
    m_view.data().setFilter(filter);
    m_view.data().rememberFilter();
}

void GridFilterUi::filterColumn(int column, const FilterNode &node)
{
    FilterNode root = withoutItem(m_view.data().filter().root, column);
    // A default node is an empty group: with it the old conditions go and nothing takes their
    // place.
    if (!node.isGroup() || !node.nodes.empty())
        root.nodes.push_back(node.nodes.size() == 1 ? node.nodes.front() : node);
    setRoot(root);
}

// --- The list below a header ---

void GridFilterUi::openList(int column)
{
    m_listColumn = column;
    m_listValues = m_view.data().filterValues(column);
    const FilterNode present = conditionsOn(m_view.data().filter().root, column);
    QStringList texts;
    QList<bool> checked;
    for (const FilterValue &value : m_listValues) {
        texts.append(value.value.isValid() ? value.text : QLatin1Char('(') + filterBlank() + QLatin1Char(')'));
        // Only Equal and InList tick values; a column filtered by, say, Less opens with no box
        // ticked by that condition.
        checked.append(std::any_of(present.nodes.begin(), present.nodes.end(), [&](const FilterNode &node) {
            return (node.op == FilterOperator::Equal && node.value == value.value)
                || (node.op == FilterOperator::InList && node.value.toList().contains(value.value));
        }));
    }

    // Made once and used for all columns. The connections therefore read m_listColumn when the
    // signal comes; a captured column would stay the first one opened.
    if (!m_list) {
        m_list = new FilterList(&m_view);
        QObject::connect(m_list, &FilterList::valuesChosen, &m_view,
            [this](const QList<int> &places) { filterByValues(m_listColumn, places); });
        QObject::connect(m_list, &FilterList::allChosen, &m_view, [this] { filterColumn(m_listColumn, {}); });
        QObject::connect(m_list, &FilterList::conditionWanted, &m_view, [this] { openConditions(m_listColumn); });
    }
    const QRect header = m_view.headerRect(column);
    m_list->open(QRect(m_view.viewport()->mapToGlobal(header.topLeft()), header.size()), texts, checked);
}

void GridFilterUi::filterByValues(int column, const QList<int> &places)
{
    FilterNode node;
    node.item = column;
    QVariantList values;
    QStringList texts;
    for (int place : places) {
        // The places count in the values of the last openList(), in the order in which they were
        // shown.
        const FilterValue &value = m_listValues.at(std::size_t(place));
        values.append(value.value);
        texts.append(value.value.isValid() ? value.text : filterBlank());
    }
    // One value becomes Equal, several an InList. With no places the list is empty, and no record
    // passes.
    node.op = values.size() == 1 ? FilterOperator::Equal : FilterOperator::InList;
    node.value = values.size() == 1 ? values.first() : QVariant(values);
    node.text = texts.join(QLatin1String("; "));
    filterColumn(column, node);
}

// --- The dialog ---

void GridFilterUi::openConditions(int column)
{
    GridData &data = m_view.data();
    QList<FilterColumn> offered;
    for (int item = 0; item < data.itemCount(); ++item) {
        // The same number indexes the data's items and the view's columns, so the two must run in
        // step. A column asked for by number is offered even when it is not filterable.
        if (item == column || (column < 0 && m_view.columns()[item].filterable))
            offered.append({item, m_view.columns()[item].caption.simplified(), data.item(item).kind});
    }
    if (offered.isEmpty())
        return;
    FilterNode present = column < 0 ? data.filter().root : conditionsOn(data.filter().root, column);
    // Gives the dialog one condition to start from. This is a copy, so the filter stays as it is
    // unless the dialog is accepted.
    if (present.nodes.empty())
        present.nodes.emplace_back().item = offered.first().item;

    auto *dialog = new FilterDialog(offered, present, &m_view);
    dialog->setWindowTitle(column < 0 ? QString() : offered.first().caption);
    // open() returns at once, so the column is captured by value for when the answer comes.
    QObject::connect(dialog, &QDialog::accepted, &m_view, [this, dialog, column] {
        if (column < 0)
            setRoot(dialog->root());
        else
            filterColumn(column, dialog->root());
    });
    dialog->open();
}

// --- The bar ---

int GridFilterUi::barHeight() const
{
    // A filter that is switched off still has its conditions and keeps the bar, from which it can
    // be switched on again.
    return m_bar && !m_view.data().filter().isEmpty() ? m_bar->sizeHint().height() : 0;
}

void GridFilterUi::placeBar(const QRect &place)
{
    if (!m_bar)
        return;
    m_bar->setGeometry(place);
    m_bar->setVisible(!place.isEmpty());
}

void GridFilterUi::showFilter()
{
    GridData &data = m_view.data();
    // The bar is first made when there is a filter to show; once made, it is also brought up to
    // date after the filter is cleared.
    if (!m_bar && data.filter().isEmpty())
        return;
    if (!m_bar) {
        m_bar = new FilterBar(&m_view);
        QObject::connect(m_bar, &FilterBar::activated, &m_view, [&data](bool active) {
            GridFilter filter = data.filter();
            filter.active = active;
            data.setFilter(filter);
        });
        QObject::connect(m_bar, &FilterBar::recentChosen, &m_view, [&data](int place) {
            // The cast turns a negative place into a huge one, so this one test stops both ends.
            // The copy keeps setFilter() from working on a reference into the recent filters.
            if (std::size_t(place) < data.recentFilters().size())
                data.setFilter(GridFilter(data.recentFilters().at(std::size_t(place))));
        });
        QObject::connect(m_bar, &FilterBar::changeWanted, &m_view, [this] { openConditions(-1); });
        QObject::connect(m_bar, &FilterBar::cleared, &m_view, [&data] { data.setFilter({}); });
    }
    // Kept in the order of recentFilters(), because recentChosen brings back a place in it.
    QStringList recent;
    for (const GridFilter &filter : data.recentFilters())
        recent.append(data.filterText(filter));
    m_bar->showFilter(data.filterText(), data.filter().active, recent);
}

} // namespace toolkit
