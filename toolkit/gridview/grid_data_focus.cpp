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
    const std::size_t group = focused.isGroup ? m_rows.groups()[std::size_t(m_rows.groupOf(row))].hash : 0;
    return {group, table()->keyOf(focused.record)};
}

int GridData::rowOf(const Focus &focus) const
{
    if (focus.group)
        return rows().rowOfGroup(focus.group);
    const int row = table() ? rows().rowOf(table()->recordOfKey(focus.key)) : -1;
    return m_rows.at(row).isGroup ? -1 : row;
}

int GridData::focusedRow() const
{
    rows();
    return m_focusedRow;
}

bool GridData::isWithin(int row, int group) const
{
    while (row >= 0 && row != group)
        row = m_rows.parentOf(row);
    return row >= 0;
}

// Where the focus stands in the present rows.
int GridData::locateFocus() const
{
    if (!table() || m_rows.count() == 0)
        return -1;
    const int cursor = table()->currentRecord();
    const bool isGone = m_focus.key > 0 && table()->recordOfKey(m_focus.key) < 0;
    const bool cursorLeft = !isGone && table()->keyOf(cursor) != m_focus.key;
    if (m_focus.group && !cursorLeft) {
        const int row = m_rows.rowOfGroup(m_focus.group);
        if (row >= 0)
            return row;
    }
    const int row = m_rows.rowOf(cursor);
    if (row >= 0 && !isGone)
        return row;
    if (cursorLeft)
        return -1; // for a record that the filter hides

    // The focused record was removed or is hidden now: what took its place gets the focus, a record where possible.
    const int place = std::clamp(m_focusedRow, 0, m_rows.count() - 1);
    return m_rows.at(place).isGroup && place > 0 && !m_rows.at(place - 1).isGroup ? place - 1 : place;
}

// Takes over where the focus stands now, with the table's cursor in that row; answers where it was announced last.
GridData::Focus GridData::adoptFocus()
{
    const int row = focusedRow();
    const Focus previous = std::exchange(m_focus, focusOn(row));
    if (row < 0)
        return previous;
    if (!isWithin(m_rows.rowOf(table()->currentRecord()), row))
        survive([&] { table()->moveTo(m_rows.at(row).record, this); });
    m_focus.key = table()->bookmark();
    return previous;
}

// After other rows or groups took the focus along.
void GridData::followFocus()
{
    const Focus previous = adoptFocus();
    if (previous == m_focus)
        return;
    emit focusChanged();
    raiseEvent(this, events.rowFocused, rowOf(previous), focusedRow());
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
    if (!mayFocus(row) || !table())
        return false;

    std::optional<CursorMove> move;
    survive([&] { move = moveCursor(wanted); });
    if (!move)
        return false;
    const QPointer<GridData> self(this);
    try {
        announceFocus(move->previous);
    } catch (const SilentAbort &) {
        if (isAlive(self) && table())
            callHandler([&] { table()->moveTo(table()->recordOfKey(move->cursor), this); });
        throw;
    }
    return true;
}

// Leaves the record and goes to the row wanted, unless that is hidden now: posting may have sorted the record left
// elsewhere. Views hear of that and of the new focus together.
std::optional<GridData::CursorMove> GridData::moveCursor(const Focus &wanted)
{
    const GridUpdate update(*this);
    finishEditing();
    adoptFocus();
    const int row = rowOf(wanted);
    if (row < 0)
        return {};
    const qint64 cursor = table()->bookmark();
    survive([&] { table()->moveTo(m_rows.at(row).record, this); });
    m_focusedRow = row;
    return CursorMove{std::exchange(m_focus, focusOn(row)), cursor};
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
        survive([&] { table()->finishEditing(); });
}

void GridData::cancelEditing()
{
    if (table())
        survive([&] { table()->cancel(); });
}

void GridData::insertRecord()
{
    if (table())
        survive([&] { table()->insert(); });
}

void GridData::removeRecord()
{
    if (table() && focusedRow() >= 0 && !row(m_focusedRow).isGroup)
        survive([&] { table()->remove(); });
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

void GridData::recordInserted(int record, int before)
{
    const bool isInGroup = m_rows.rowOf(before) >= 0;
    for (int item : m_grouped) {
        if (TableField *grouped = field(item); grouped && isInGroup)
            grouped->setValue(value(before, item));
    }
    const GridUpdate update(*this);
    changeData();
    showRecord(record);
    focusCursor();
}

void GridData::recordEdited(int record)
{
    emit recordChanged(record);
}

void GridData::recordPosted(int record)
{
    const GridRow focused = m_rows.at(m_focusedRow);
    const bool isFocused = !focused.isGroup && focused.record == record;
    if (m_focus.key == 0)
        m_focus.key = table()->bookmark(); // the new record has its key now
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
    if (!isBehindTable())
        focusCursor();
}

void GridData::focusCursor()
{
    const int row = rows().rowOf(table()->currentRecord());
    const Focus previous = std::exchange(m_focus, focusOn(row));
    if (row >= 0)
        m_focus.key = table()->bookmark();
    m_focusedRow = row;
    if (m_focus != previous)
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
