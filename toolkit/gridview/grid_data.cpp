#include "grid_data.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/raise_event.h"

#include <QHash>
#include <algorithm>

namespace toolkit {

GridData::GridData(QObject *parent)
    : QObject(parent)
{
}

GridData::~GridData()
{
    if (table())
        table()->removeListener(this);
}

void GridData::setTable(LocalTable *table)
{
    if (this->table())
        this->table()->removeListener(this);
    m_items.setTable(table);
    if (table && m_tableEnabled)
        table->addListener(this);
    m_focus = {};
    changeData();
}

void GridData::setTableEnabled(bool enabled)
{
    if (enabled == m_tableEnabled)
        return;
    m_tableEnabled = enabled;
    setTable(table());
}

void GridData::refresh()
{
    m_items.setTable(table());
    changeData();
}

void GridData::createItems()
{
    clearItems();
    m_items.createAll();
    changeData();
}

void GridData::clearItems()
{
    m_grouped.clear();
    m_sorting.clear();
    m_summaries.clear();
    m_filter = {};
    m_recentFilters.clear();
    m_focusedItem = -1;
    m_items.clear();
    changeData();
}

int GridData::recordOfText(int item, const QString &dataText) const
{
    for (int record = 0; record < recordCount(); ++record) {
        if (this->dataText(record, item) == dataText)
            return record;
    }
    return -1;
}

const GridRows &GridData::rows() const
{
    if (m_rowsAreStale)
        buildRows();
    return m_rows;
}

std::vector<int> GridData::recordsToShow() const
{
    const int count = m_tableEnabled ? recordCount() : 0;
    const int edited = isEditing() ? table()->currentRecord() : -1; // stays in sight whatever is typed
    std::vector<char> passes(std::size_t(count), true);
    if (m_filter.active && !m_filter.isEmpty() && count > 0)
        passes = passingRecords(m_filter.root, m_items, m_sort);
    std::vector<int> records;
    records.reserve(std::size_t(count));
    for (int record = 0; record < count; ++record) {
        if (passes[std::size_t(record)] || record == edited)
            records.push_back(record);
    }
    return records;
}

void GridData::buildRows() const
{
    // First of all: a handler that throws does so once, not at every look, and leaves the rows as they were.
    m_rowsAreStale = false;

    std::vector<int> records = recordsToShow();
    std::vector<SortKey> groupKeys;
    GridRows::Levels levels;
    for (int item : m_grouped) {
        groupKeys.push_back({item, sortOrder(item)});
        levels.push_back(&m_sort.valuesOf(m_items, item).places);
    }

    // A new record, the last of all, keeps the last place in its group until it is posted.
    const bool hasNewRecord = !records.empty() && table()->state() == LocalTable::State::Insert;
    const std::span<int> all(records);
    m_sort.sort(m_items, all.first(all.size() - (hasNewRecord ? 1 : 0)), m_sorting);
    m_sort.sort(m_items, all, groupKeys);

    m_rows.build(std::move(records), recordCount(), levels,
        [this](int level, int record) { return qHash(m_items.dataBytes(record, m_grouped[std::size_t(level)])); });
    m_focusedRow = locateFocus();
}

void GridData::changeData()
{
    m_sort.forget();
    changeRows();
}

void GridData::changeRows()
{
    m_summaries.forget();
    m_rowsAreStale = true;
    m_untold.rows = true;
    settle();
}

// Tells what has changed, unless an update holds it back.
void GridData::settle()
{
    if (m_updates > 0)
        return;
    const Untold untold = std::exchange(m_untold, {});
    if (untold.rows) {
        rows();
        emit rowsChanged();
        followFocus();
    }
    if (untold.grouping)
        raiseEvent(this, events.groupingChanged);
    if (untold.filter)
        raiseEvent(this, events.filterChanged);
}

void GridData::endUpdate()
{
    if (m_updates > 0 && --m_updates == 0)
        settle();
}

void GridData::endAllUpdates()
{
    m_updates = std::min(m_updates, 1);
    endUpdate();
}

GridUpdate::~GridUpdate()
{
    if (isAlive(m_data))
        callHandler([this] { m_data->endUpdate(); });
}

// After groups were opened or closed.
void GridData::groupsMoved()
{
    m_focusedRow = locateFocus();
    m_untold.rows = true;
    settle();
}

int GridData::showRecord(int record)
{
    int row = rows().rowOf(record);
    if (!m_rows.at(row).isGroup)
        return row;
    for (; m_rows.at(row).isGroup; row = m_rows.rowOf(record))
        m_rows.setExpanded(row, true, false);
    groupsMoved();
    return rows().rowOf(record);
}

void GridData::setExpanded(int row, bool expanded, bool withInner)
{
    const Focus group = focusOn(row);
    if (!group.group)
        return;
    if (!expanded && isWithin(focusedRow(), row) && !focusRow(row))
        return;
    // Leaving a record may have moved the group.
    m_rows.setExpanded(rowOf(group), expanded, withInner);
    groupsMoved();
}

void GridData::expandAll()
{
    rows();
    m_rows.setAllExpanded(true);
    groupsMoved();
}

void GridData::collapseAll()
{
    int top = focusedRow();
    while (m_rows.parentOf(top) >= 0)
        top = m_rows.parentOf(top);
    if (top >= 0 && !focusRow(top))
        return;
    m_rows.setAllExpanded(false);
    groupsMoved();
}

int GridData::findRow(int item, const QString &beginning, int fromRow) const
{
    const int count = rowCount();
    for (int i = 0; i < count; ++i) {
        const int row = (std::max(fromRow, 0) + i) % count;
        const GridRow found = m_rows.at(row);
        if (!found.isGroup && displayText(found.record, item).startsWith(beginning, Qt::CaseInsensitive))
            return row;
    }
    return -1;
}

void GridData::groupBy(int item, int level)
{
    if (!m_items.has(item))
        return;
    finishEditing();
    std::erase(m_grouped, item);
    m_grouped.insert(m_grouped.begin() + std::clamp(level, 0, int(m_grouped.size())), item);
    m_untold.grouping = true;
    changeRows();
}

void GridData::ungroup(int item)
{
    finishEditing();
    if (std::erase(m_grouped, item) == 0)
        return;
    m_untold.grouping = true;
    changeRows();
}

void GridData::clearGrouping()
{
    finishEditing();
    if (m_grouped.empty())
        return;
    m_grouped.clear();
    m_untold.grouping = true;
    changeRows();
}

void GridData::setSort(int item, SortOrder order)
{
    if (!m_items.has(item))
        return;
    finishEditing();
    const auto known =
        std::find_if(m_sorting.begin(), m_sorting.end(), [item](const SortKey &key) { return key.item == item; });
    if (order == SortOrder::None) {
        if (known != m_sorting.end())
            m_sorting.erase(known);
    } else if (known != m_sorting.end()) {
        known->order = order;
    } else {
        m_sorting.push_back({item, order});
    }
    changeRows();
}

void GridData::clearSorting()
{
    finishEditing();
    m_sorting.clear();
    changeRows();
}

SortOrder GridData::sortOrder(int item) const
{
    for (const SortKey &key : m_sorting) {
        if (key.item == item)
            return key.order;
    }
    const bool isGrouped = std::find(m_grouped.begin(), m_grouped.end(), item) != m_grouped.end();
    return isGrouped ? SortOrder::Ascending : SortOrder::None;
}

void GridData::setTotal(const GridTotal &total)
{
    if (!m_items.has(total.item))
        return;
    m_summaries.set(total);
    m_untold.rows = true;
    settle();
}

void GridData::clearTotals()
{
    m_summaries.clear();
    m_untold.rows = true;
    settle();
}

QVariant GridData::footerValue(int item) const
{
    return m_summaries.footer(m_items, rows(), item);
}

QString GridData::footerText(int item) const
{
    const GridTotal *total = m_summaries.find(item);
    return total ? GridSummaries::text(m_items, *total, total->footer, footerValue(item)) : QString();
}

QVariant GridData::groupTotal(int row, int item) const
{
    return m_summaries.group(m_items, rows(), m_rows.groupOf(row), item);
}

QString GridData::groupTotalText(int row, int item) const
{
    const GridTotal *total = m_summaries.find(item);
    return total ? GridSummaries::text(m_items, *total, total->group, groupTotal(row, item)) : QString();
}

void GridData::setFilter(const GridFilter &filter)
{
    if (filter == m_filter)
        return;
    finishEditing();
    m_filter = filter;
    m_untold.filter = true;
    changeRows();
}

void GridData::rememberFilter()
{
    constexpr std::size_t remembered = 10;
    if (m_filter.isEmpty())
        return;
    std::erase(m_recentFilters, m_filter);
    m_recentFilters.insert(m_recentFilters.begin(), m_filter);
    m_recentFilters.resize(std::min(m_recentFilters.size(), remembered));
}

std::vector<FilterValue> GridData::filterValues(int item) const
{
    if (!m_items.field(item))
        return {};
    const ColumnValues &values = m_sort.valuesOf(m_items, item);
    const FilterNode others = withoutItem(m_filter.active ? m_filter.root : FilterNode(), item);
    const std::vector<char> passes = passingRecords(others, m_items, m_sort);
    std::vector<char> isUsed(values.samples.size());
    for (std::size_t record = 0; record < passes.size(); ++record)
        isUsed[std::size_t(values.places[record])] |= passes[record];

    std::vector<FilterValue> result;
    for (std::size_t place = 0; place < values.samples.size(); ++place) {
        if (!isUsed[place])
            continue;
        const int record = values.samples[place];
        const QString text = dataText(record, item);
        if (text.isEmpty())
            result.push_back({{}, filterBlank()});
        else
            result.push_back({m_items.holdsNumbers(item) ? value(record, item) : text, displayText(record, item)});
    }
    if (m_items.at(item).filterValues)
        m_items.at(item).filterValues(result);
    return result;
}

} // namespace toolkit
