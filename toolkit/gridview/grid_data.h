#pragma once

#include "grid_filter.h"
#include "grid_rows.h"
#include "grid_summaries.h"
#include "toolkit/core/raise_event.h"

#include <QObject>
#include <optional>

namespace toolkit {

// What the program around a grid takes part in. Handlers may throw, SilentAbort for instance, move the focus
// themselves, or destroy the grid.
struct GridEvents
{
    // Before the focus goes to another row, also when the table's cursor moves: may refuse it.
    std::function<void(int row, bool &allow)> rowFocusing;
    // The previous row as it is now, -1 for none or gone. SilentAbort undoes the move.
    std::function<void(int previous, int row)> rowFocused;
    std::function<void(int previous, int item)> itemFocused;
    std::function<void()> groupingChanged;
    std::function<void()> filterChanged;
};

// The grid without a window: filters, sorts, groups and sums the records of a table, and keeps its focus in step with
// the table's cursor. What changes is worked out at the next look, so several changes cost one; within an update the
// view hears of them at its end. Rows, records and items are numbers from 0, -1 is none. Main thread.
class GridData : public QObject, private TableListener
{
    Q_OBJECT

public:
    explicit GridData(QObject *parent = nullptr);
    ~GridData() override;

    // The table shown. Items stay as they are, and find their fields in another table by name.
    void setTable(LocalTable *table);
    LocalTable *table() const { return m_items.table(); }
    void setTableEnabled(bool enabled); // while off, the grid shows no rows and follows nothing
    bool isTableEnabled() const { return m_tableEnabled; }
    // Reads all again: after changes to items, or to what their handlers answer.
    void refresh();

    // One item for each field of the table. Creating or clearing them ends grouping, sorting, totals and filter.
    void createItems();
    void clearItems();
    int itemCount() const { return m_items.count(); }
    GridItem &item(int item) { return m_items.at(item); }
    // -1 when there is none. Grouping, sorting or summing by an item that is not there does nothing.
    int findItem(const QString &fieldName) const { return m_items.find(fieldName); }
    TableField *field(int item) const { return m_items.field(item); }

    // Records in the table's order, whatever is filtered, sorted or grouped.
    int recordCount() const { return m_items.recordCount(); }
    QVariant value(int record, int item) const { return m_items.value(record, item); }
    QString dataText(int record, int item) const { return m_items.dataText(record, item); }
    QString displayText(int record, int item) const { return m_items.displayText(record, item); }
    int recordOfText(int item, const QString &dataText) const; // the first one

    // Rows as they stand on the screen.
    const GridRows &rows() const;
    int rowCount() const { return rows().count(); }
    GridRow row(int row) const { return rows().at(row); }
    // The row of a record, opening the groups around it; -1 when the filter hides it.
    int showRecord(int record);
    // A focus inside a closing group first goes to the group's row; where that is refused, the group stays open.
    void setExpanded(int row, bool expanded, bool withInner = false);
    void expandAll();
    void collapseAll();
    // The next row, from this one on and around, whose text in the item begins so; case does not count.
    int findRow(int item, const QString &beginning, int fromRow) const;

    // The focus. A record's row moves the table's cursor, a group's row puts it on the group's first record; moves of
    // the cursor bring the focus to the record's row or to the closed group that hides it, and to none when the filter
    // does. Leaving a record posts it. The answer is whether the row has the focus.
    int focusedRow() const;
    bool focusRow(int row);
    int focusedRecord() const { return row(focusedRow()).record; }
    bool focusRecord(int record); // opens the groups around it
    int focusedItem() const { return m_focusedItem; }
    void focusItem(int item);

    // Editing, step by step as the table does it. A new record stands last in the group that has the focus, with the
    // group's values, and moves to its place when it is posted.
    bool isEditing() const { return table() && table()->isEditing(); }
    void insertRecord();
    void removeRecord(); // the focused one; a group is no record
    void finishEditing(); // as leaving the record does
    void cancelEditing();

    // Grouping: columns by level, the outermost first.
    void groupBy(int item, int level); // moves an item that is grouped already
    void ungroup(int item);
    void clearGrouping();
    const std::vector<int> &groupedItems() const { return m_grouped; }

    // Sorting: within the groups, and of a grouped column its groups.
    void setSort(int item, SortOrder order); // behind those that are sorted already; None takes it out
    void clearSorting();
    const std::vector<SortKey> &sorting() const { return m_sorting; }
    SortOrder sortOrder(int item) const;

    // Totals over all records that pass the filter.
    void setTotal(const GridTotal &total);
    void clearTotals();
    const std::vector<GridTotal> &totals() const { return m_summaries.totals(); }
    QVariant footerValue(int item) const;
    QString footerText(int item) const;
    QVariant groupTotal(int row, int item) const;
    QString groupTotalText(int row, int item) const;

    // The filter. Those that users have set are remembered, the latest first.
    const GridFilter &filter() const { return m_filter; }
    void setFilter(const GridFilter &filter);
    QString filterText() const { return filterText(m_filter); }
    QString filterText(const GridFilter &filter) const { return toolkit::filterText(filter, m_items); }
    void rememberFilter();
    const std::vector<GridFilter> &recentFilters() const { return m_recentFilters; }
    // The values of an item that the filter on other items leaves, in their order.
    std::vector<FilterValue> filterValues(int item) const;

    // Counted. GridUpdate does both for a block of code.
    void beginUpdate() { ++m_updates; }
    void endUpdate();
    void endAllUpdates();

    GridEvents events;
    // For a view: brings what is typed in an open cell into the record. May throw SilentAbort to stay there.
    std::function<void()> collectTyped;

signals:
    // For views. Receivers only take note: they must not throw, nor change the grid.
    void rowsChanged(); // other rows, another order, other totals
    void recordChanged(int record); // values of one that is being edited
    void focusChanged();

private:
    // Runs a step in which the table's handlers may end the grid: the operation around it then ends here too.
    template<typename Step>
    void survive(Step step)
    {
        raiseEvent(this, std::function<void()>(step));
    }

    void collectInput() override;
    void tableReset() override;
    void recordInserted(int record, int before) override;
    void recordEdited(int record) override;
    void recordPosted(int record) override;
    void recordRemoved(int record) override;
    void cursorMoving(int record) override;
    void cursorMoved() override;
    void tableGone() override;

    void changeData();
    void changeRows();
    void settle();
    void buildRows() const;
    std::vector<int> recordsToShow() const;
    void groupsMoved();

    // What has the focus, in terms that outlive changes of the rows.
    struct Focus
    {
        std::size_t group = 0; // hash of the group whose row it is, 0 for a record's row
        qint64 key = -1; // where the table's cursor was: 0 on a new record, -1 for no focus
        bool operator==(const Focus &other) const { return group == other.group && (group != 0 || key == other.key); }
    };
    Focus focusOn(int row) const;
    int rowOf(const Focus &focus) const;
    int locateFocus() const;
    bool isWithin(int row, int group) const;
    struct CursorMove
    {
        Focus previous;
        qint64 cursor; // where the table's cursor was before
    };
    std::optional<CursorMove> moveCursor(const Focus &wanted);
    Focus adoptFocus();
    void followFocus();
    void focusCursor();
    bool mayFocus(int row);
    void announceFocus(const Focus &previous);
    bool isBehindTable() const;

    GridItems m_items;
    bool m_tableEnabled = true;

    std::vector<int> m_grouped;
    std::vector<SortKey> m_sorting;
    GridFilter m_filter;
    std::vector<GridFilter> m_recentFilters;

    // Worked out at the first look after a change.
    mutable GridSort m_sort;
    mutable GridRows m_rows;
    mutable GridSummaries m_summaries;
    mutable bool m_rowsAreStale = false;
    mutable int m_focusedRow = -1;

    Focus m_focus; // as it was last announced
    int m_focusedItem = -1;

    int m_updates = 0;
    struct Untold
    {
        bool rows = false;
        bool grouping = false;
        bool filter = false;
    };
    Untold m_untold; // what the end of the update brings
};

// Holds the views of a grid back for a block of code.
class GridUpdate
{
public:
    explicit GridUpdate(GridData &data)
        : m_data(&data)
    {
        data.beginUpdate();
    }
    ~GridUpdate();
    GridUpdate(const GridUpdate &) = delete;
    GridUpdate &operator=(const GridUpdate &) = delete;

private:
    QPointer<GridData> m_data;
};

} // namespace toolkit
