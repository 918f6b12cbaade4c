// The focus of the grid and the cursor of its table: each follows the other.
#include "grid_data.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/raise_event.h"

#include <algorithm>

namespace toolkit {

GridData::Focus GridData::focusOn(int row) const
{
    const GridRow focused = rows().at(row);
    if (focused.record < 0)
        return {};
    const qint64 key = table() ? table()->keyOf(focused.record) : 0;
    return {focused.isGroup ? m_rows.groups()[std::size_t(m_rows.groupOf(row))].hash : 0, key};
}

int GridData::rowOf(const Focus &focus) const
{
    if (focus.group)
        return rows().rowOfGroup(focus.group);
    return table() ? rows().rowOf(table()->recordOfKey(focus.key)) : -1;
}

int GridData::focusedRow() const
{
    rows();
    return m_focusedRow;
}

// Where the focus stands in the present rows.
int GridData::locateFocus() const
{
    if (!table() || m_rows.count() == 0)
        return -1;
    if (m_focus.group) {
        const int row = m_rows.rowOfGroup(m_focus.group);
        if (row >= 0)
            return row;
    }
    const int cursor = table()->currentRecord();
    const bool isGone = m_focus.key > 0 && table()->recordOfKey(m_focus.key) < 0;
    const int row = m_rows.rowOf(cursor);
    if (row >= 0 && !isGone)
        return row;
    if (!isGone && m_focus.key != table()->keyOf(cursor))
        return -1; // the cursor went to a record that the filter hides

    // The focused record was removed or is hidden now: what took its place gets the focus, a record where possible.
    const int place = std::clamp(m_focusedRow, 0, m_rows.count() - 1);
    return m_rows.at(place).isGroup && place > 0 && !m_rows.at(place - 1).isGroup ? place - 1 : place;
}

// After other rows or groups took the focus along.
void GridData::followFocus()
{
    const Focus now = focusOn(focusedRow());
    if (now == m_focus)
        return;
    const int previous = rowOf(m_focus);
    m_focus = now;
    const int row = m_focusedRow;
    if (row >= 0 && m_rows.rowOf(table()->currentRecord()) != row)
        table()->moveTo(m_rows.at(row).record, this);
    emit focusChanged();
    raiseEvent(this, events.rowFocused, previous, row);
}

bool GridData::mayFocus(int row)
{
    bool allow = true;
    raiseEvent(this, events.rowFocusing, row, allow);
    return allow;
}

// Tells of a move that was asked for. SilentAbort undoes it here; whoever moved the cursor puts that back.
void GridData::announceFocus(const Focus &previous)
{
    emit focusChanged();
    const QPointer<GridData> self(this);
    try {
        raiseEvent(this, events.rowFocused, rowOf(previous), focusedRow());
    } catch (const SilentAbort &) {
        if (isAlive(self)) {
            m_focus = previous;
            m_focusedRow = rowOf(previous);
            emit focusChanged();
        }
        throw;
    }
}

bool GridData::focusRow(int row)
{
    if (row == focusedRow() || row < 0 || row >= rowCount())
        return row == focusedRow();
    const Focus wanted = focusOn(row);
    if (!mayFocus(row))
        return false;

    const Focus previous = m_focus;
    const qint64 cursor = table()->bookmark();
    {
        // Posting may sort the record left elsewhere: views hear of that and of the new focus together.
        const GridUpdate update(*this);
        table()->finishEditing();
        row = rowOf(wanted);
        if (row < 0)
            return false;
        table()->moveTo(m_rows.at(row).record, this);
        m_focus = wanted;
        m_focusedRow = row;
    }
    const QPointer<GridData> self(this);
    try {
        announceFocus(previous);
    } catch (const SilentAbort &) {
        if (isAlive(self) && table())
            callHandler([&] { table()->moveTo(table()->recordOfKey(cursor), this); });
        throw;
    }
    return true;
}

bool GridData::focusRecord(int record)
{
    return focusRow(showRecord(record));
}

void GridData::focusItem(int item)
{
    if (item == m_focusedItem)
        return;
    const int previous = std::exchange(m_focusedItem, item);
    emit focusChanged();
    const QPointer<GridData> self(this);
    try {
        raiseEvent(this, events.itemFocused, previous, item);
    } catch (const SilentAbort &) {
        if (isAlive(self)) {
            m_focusedItem = previous;
            emit focusChanged();
        }
        throw;
    }
}

void GridData::finishEditing()
{
    if (table())
        table()->finishEditing();
}

void GridData::insertRecord()
{
    if (table())
        table()->insert();
}

void GridData::removeRecord()
{
    if (table() && focusedRow() >= 0 && !row(m_focusedRow).isGroup)
        table()->remove();
}

void GridData::collectInput()
{
    if (collectTyped)
        collectTyped();
}

void GridData::tableReset()
{
    refresh();
}

void GridData::recordInserted(int record)
{
    const int neighbour = table()->recordOfKey(m_focus.key);
    for (int item : m_grouped) {
        if (TableField *grouped = field(item))
            grouped->setValue(value(neighbour, item));
    }
    const GridUpdate update(*this);
    changeData();
    showRecord(record);
}

void GridData::recordEdited(int record)
{
    emit recordChanged(record);
}

void GridData::recordPosted(int record)
{
    const bool isFocused = !m_focus.group && record == table()->currentRecord() && m_focusedRow >= 0;
    if (isFocused)
        m_focus.key = table()->bookmark(); // a new record has its key now
    const GridUpdate update(*this);
    changeData();
    if (isFocused)
        showRecord(record); // even where it went into a closed group
}

void GridData::recordRemoved(int)
{
    changeData();
}

// Another grid of the table may hear of a removed record first and move the cursor: that notice then brings the focus.
bool GridData::isBehindTable() const
{
    return rows().recordCount() != recordCount();
}

void GridData::cursorMoving(int record)
{
    if (isBehindTable())
        return;
    const int row = rows().rowOf(record);
    if (row >= 0 && row != focusedRow() && !mayFocus(row))
        throw SilentAbort();
}

void GridData::cursorMoved()
{
    if (isBehindTable())
        return;
    const Focus previous = m_focus;
    const int row = rows().rowOf(table()->currentRecord());
    if (row == focusedRow())
        return;
    m_focusedRow = row;
    m_focus = focusOn(row);
    announceFocus(previous);
}

void GridData::tableGone()
{
    m_items.setTable(nullptr);
    m_focus = {};
    m_sort.forget();
    m_summaries.forget();
    m_rowsAreStale = true;
    emit rowsChanged();
}

} // namespace toolkit
