// What the grid does with the mouse and the keys, beyond what every banded view does.
#include "grid_view.h"
#include "group_by_box.h"
#include "toolkit/banded/typed_text.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QScopeGuard>

namespace toolkit {
namespace {

// Qt numbers Home, End, the four arrows, PageUp and PageDown in one unbroken run, so two
// comparisons cover them. Tab lies outside and never extends a range.
bool isMoveKey(int key)
{
    return key >= Qt::Key_Home && key <= Qt::Key_PageDown;
}

} // namespace

// --- Keys ---

bool GridView::event(QEvent *event)
{
    // Escape first ends what goes on in a cell, and only then a dialog around the grid.
    if (event->type() == QEvent::ShortcutOverride) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        // Accepting this event makes Qt send Escape as an ordinary key press instead of trying
        // shortcuts first. With nothing open and no record being edited, it stays free for them.
        if (key == Qt::Key_Escape && (m_editing.isOpen() || m_data.isEditing()))
            event->accept();
    }
    return BandedView::event(event);
}

bool GridView::focusNextPrevChild(bool next)
{
    // Qt asks this instead of sending Tab as a key.
    constexpr int Tab = 9;
    // True tells Qt that the focus has been dealt with. If the key is not used, the normal focus
    // chain goes on, and so Tab can leave the grid.
    if (m_options.tabMovesCells && hasFocus() && pressKey(Tab, next ? Qt::NoModifier : Qt::ShiftModifier))
        return true;
    return BandedView::focusNextPrevChild(next);
}

bool GridView::useKey(QKeyEvent &event)
{
    // A handler called on the way may delete the view, so the guard below resets the flag only if
    // the view still exists.
    const QPointer<GridView> self(this);
    // Read by moveFocus(), which may be reached through several calls. It has to be false again
    // after each key, or a later move by the program would extend the range.
    m_extendsRange = isMoveKey(event.key()) && event.modifiers() & Qt::ShiftModifier;
    const auto done = qScopeGuard([self] {
        if (self)
            self->m_extendsRange = false;
    });
    const int row = focusedRow();
    // Keys that a group has no use for go on to the keys of records, so Home, End or Tab work in
    // group rows too.
    if (m_data.row(row).isGroup && useGroupKey(event, row))
        return true;
    return useRecordKey(event) || BandedView::useKey(event);
}

bool GridView::useGroupKey(QKeyEvent &event, int row)
{
    const bool expanded = m_data.row(row).expanded;
    switch (event.key()) {
    case Qt::Key_Left:
        // A collapsed group passes the focus to the group around it. At the outermost level
        // parentOf() is negative and nothing happens, but the key still counts as used.
        if (expanded)
            m_data.setExpanded(row, false);
        else if (m_data.rows().parentOf(row) >= 0)
            moveFocus(m_data.rows().parentOf(row), -1);
        return true;
    case Qt::Key_Right:
        // The row after an expanded group is the first one inside it.
        if (expanded)
            moveFocus(row + 1, -1);
        else
            m_data.setExpanded(row, true);
        return true;
    case Qt::Key_Plus:
        m_data.setExpanded(row, true);
        return true;
    case Qt::Key_Minus:
        m_data.setExpanded(row, false);
        return true;
    case Qt::Key_Space:
    case Qt::Key_Return:
    case Qt::Key_Enter:
        toggleGroup(row);
        return true;
    default:
        return false;
    }
}

bool GridView::useRecordKey(QKeyEvent &event)
{
    const bool control = event.modifiers() & Qt::ControlModifier;
    const QList<int> visible = columns().visible();
    switch (event.key()) {
    case Qt::Key_Home:
        // Home goes to the first visible column of the row, with Ctrl also to the first row. If no
        // column is visible, -1 leaves the column as it is.
        moveFocus(control ? 0 : focusedRow(), visible.value(0, -1));
        return true;
    case Qt::Key_End:
        moveFocus(control ? m_data.rowCount() - 1 : focusedRow(), visible.isEmpty() ? -1 : visible.last());
        return true;
    case Qt::Key_Down:
        return event.modifiers() & Qt::AltModifier ? dropDown(event) : goDown();
    case Qt::Key_F4:
        return dropDown(event);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return m_options.edits && goDown();
    case Qt::Key_Tab:
        return m_options.tabMovesCells && goToNextCell(event.modifiers() & Qt::ShiftModifier ? -1 : 1);
    case Qt::Key_Backtab:
        return m_options.tabMovesCells && goToNextCell(-1);
    case Qt::Key_Escape:
        return cancelStep();
    case Qt::Key_F2:
        return m_editing.open();
    case Qt::Key_Insert:
        // Insert with a modifier is left alone, as Shift+Insert and Ctrl+Insert are common
        // clipboard keys. The editor is asked last, only when a record may really be inserted.
        if (!m_options.inserts || event.modifiers() != Qt::NoModifier || !m_editing.accept())
            return false;
        m_data.insertRecord();
        return true;
    case Qt::Key_Delete:
        if (!m_options.deletes)
            return false;
        // Discards instead of accepting: an invalid text must not keep its own record from being
        // deleted.
        m_editing.discard();
        m_data.removeRecord();
        return true;
    case Qt::Key_Space:
        // Cells without a widget change by being opened, so Space does that. In the others it goes
        // on below and counts as typed text.
        if (m_options.edits && !editor(focusedColumn()).widget())
            return m_editing.open();
        break;
    default:
        break;
    }
    // Ctrl can be part of writing a character, as AltGr arrives as Ctrl+Alt on Windows. It is
    // taken for a command only when the key writes nothing.
    const bool types = writesText(event);
    if (control && !types)
        return useClipboardKey(event.key());
    const bool clears = event.key() == Qt::Key_Backspace;
    return m_options.edits && (types || clears) && m_editing.openWith(event);
}

// The list of the cell, or where nothing can be edited the one that filters by the column.
bool GridView::dropDown(const QKeyEvent &event)
{
    // Where editing is on, this answer is final: the filter list is not tried, even if the cell
    // does not open.
    if (m_options.edits)
        return m_editing.openWith(event);
    if (focusedColumn() < 0 || !columns()[focusedColumn()].filterable)
        return false;
    m_filterUi.openList(focusedColumn());
    return true;
}

bool GridView::useClipboardKey(int key)
{
    if (key == Qt::Key_A)
        selectAll();
    else if (key == Qt::Key_C)
        copySelection();
    else if (key == Qt::Key_V && m_options.edits)
        paste(QGuiApplication::clipboard()->text());
    else
        return false;
    return true;
}

// Also from the last row: there the record is finished, and a new one may follow.
bool GridView::goDown()
{
    // With ten rows, the focus moves on from row 8 to row 9; from row 9 the steps below apply.
    if (focusedRow() < m_data.rowCount() - 1) {
        moveFocus(focusedRow() + 1, -1);
        return true;
    }
    // A refusal still uses up the key, so that the base class does not act on it as well.
    if (!m_editing.accept())
        return true;
    LocalTable *table = m_data.table();
    // Has to be read before finishEditing(), which ends the insert state. A new record that
    // nothing was written into gets no successor, or holding the key down would add one empty
    // record after another.
    const bool untouched = table && table->state() == LocalTable::State::Insert && !table->isModified();
    m_data.finishEditing();
    if (m_options.appends && !untouched)
        m_data.insertRecord();
    // Moves to the row that has the focus already, to scroll it into view and make the focused
    // cell the range.
    moveFocus(focusedRow(), -1);
    return true;
}

// To the next visible column, and from the last one on to the next row. False at the very end.
bool GridView::goToNextCell(int step)
{
    const QList<int> visible = columns().visible();
    // Without a focused column indexOf() gives -1: a step forward then lands on place 0, a step
    // back on -2 and so in the row above.
    const qsizetype place = visible.indexOf(focusedColumn()) + step;
    if (place >= 0 && place < visible.size() && !m_data.row(focusedRow()).isGroup) {
        moveFocus(-1, visible.at(place));
        return true;
    }
    // Of five columns, a step forward from place 4 in row 2 gives place 5, so it goes to row 3 and
    // the first column. Group rows have no cells and are passed row by row.
    const int row = focusedRow() + step;
    if (visible.isEmpty() || row < 0)
        return false;
    if (row >= m_data.rowCount()) {
        if (!m_options.appends)
            return false;
        // Answers true after a refusal too, so the result says nothing here; moveFocus() asks the
        // editor again before it changes the column.
        goDown();
        moveFocus(-1, visible.first());
        return true;
    }
    moveFocus(row, step > 0 ? visible.first() : visible.last());
    return true;
}

// One step back: the text of the open cell, then all changes of the record, then the selection.
bool GridView::cancelStep()
{
    m_editing.discard();
    // Without a record in editing or a range of several cells the answer is false, and the key
    // goes on to the base class.
    if (m_data.isEditing())
        m_data.cancelEditing();
    else if (!m_range.isEmpty() && !m_range.isOneCell())
        selectRange({});
    else
        return false;
    return true;
}

void GridView::toggleGroup(int row)
{
    if (m_editing.accept())
        m_data.setExpanded(row, !m_data.row(row).expanded);
}

// --- Mouse ---

void GridView::pressRows(const BandedHit &hit, QMouseEvent &event)
{
    if (hit.row < 0)
        return;
    const int place = int(columns().visible().indexOf(hit.column));
    // A right click outside the range goes on and moves the focus like any other.
    if (event.button() == Qt::RightButton && m_range.contains(place, hit.row))
        return; // the menu that follows is for the whole selection
    if (hit.part == HitPart::ExpandButton) {
        toggleGroup(hit.row);
        return;
    }
    const QPointer<GridView> self(this);
    m_extendsRange = event.modifiers() & Qt::ShiftModifier;
    const auto done = qScopeGuard([self] {
        if (self)
            self->m_extendsRange = false;
    });
    // Kept before moveFocus() replaces the range. If it began in row 3, a Shift click on the
    // indicator of row 7 selects rows 3 to 7 in all visible columns.
    const int top = m_extendsRange && !m_range.isEmpty() ? m_range.top : hit.row;
    moveFocus(hit.row, hit.part == HitPart::Cell ? hit.column : -1);
    // The focus may have been refused; then the row that was clicked must not be selected.
    if (hit.part == HitPart::Indicator && focusedRow() == hit.row)
        selectRows(top, hit.row);
    const bool isThere = hit.part == HitPart::Cell && focusedRow() == hit.row && focusedColumn() == hit.column;
    // A first click normally just moves the focus. It opens the cell as well when an editor is
    // open already, as openAtOnce() may have done in moveFocus(), or when the cell's editor wants
    // the click at this point.
    if (isThere && event.button() == Qt::LeftButton
        && (m_editing.isOpen() || editor(hit.column).takesClick(cellRect(hit.row, hit.column), hit.point)))
        m_editing.open();
}

void GridView::doubleClickRows(const BandedHit &hit)
{
    if (m_data.row(hit.row).isGroup) {
        // A press on the button toggles the group in pressRows(); doing it here as well would undo
        // that.
        if (hit.part != HitPart::ExpandButton)
            toggleGroup(hit.row);
    } else if (hit.part == HitPart::Cell && editor(hit.column).widget()) {
        m_editing.open();
    }
}

// Selects without moving the focus, which would ask the program about each row on the way.
void GridView::dragAcrossRows(const BandedHit &hit)
{
    const int place = int(columns().visible().indexOf(hit.column));
    // Movements within one cell end here, before accept() is asked. Dragging from place 1, row 2
    // to place 3, row 5 gives 1, 2, 3, 5, with the first corner fixed.
    const bool isStill = place == m_range.right && hit.row == m_range.bottom;
    if (m_range.isEmpty() || hit.row < 0 || place < 0 || isStill || !m_editing.accept())
        return;
    selectRange({m_range.left, m_range.top, place, hit.row});
}

void GridView::clickHeader(int column, Qt::KeyboardModifiers modifiers)
{
    // The program's handler is asked first and may prevent the sorting. The editor comes last, so
    // that its text is not accepted for a click that does nothing.
    if (!tell(handlers.headerClick, column) || !m_options.sorts || !m_editing.accept())
        return;
    sortBy(column, modifiers);
}

void GridView::sortBy(int column, Qt::KeyboardModifiers modifiers)
{
    // Worked out before clearSorting(), which would make the column look unsorted, so that a
    // second click could not build on its present order.
    const SortOrder next = orderAfterClick(m_data.sortOrder(column), modifiers);
    const auto &grouped = m_data.groupedItems();
    const bool isGrouped = std::find(grouped.begin(), grouped.end(), column) != grouped.end();
    GridUpdate update(m_data);
    // A plain click replaces the sorting by other columns. A grouped column leaves them alone, as
    // does a click with any modifier.
    if (!isGrouped && modifiers == Qt::NoModifier)
        m_data.clearSorting();
    m_data.setSort(column, next);
}

void GridView::pressFilterButton(int column)
{
    if (m_editing.accept())
        m_filterUi.openList(column);
}

bool GridView::takesHeader(int, const QPoint &point) const
{
    // The point counts from the viewport, the box lies above it. With the viewport at 40 and the
    // box at 0, a point at -15 becomes 25 in the view and in the box.
    const QPoint inBox = m_groupByBox->mapFrom(this, viewport()->mapTo(this, point));
    const bool isOverBox = m_options.groupByBox && m_groupByBox->rect().contains(inBox);
    // Although const, this moves the drop mark along with the dragged header; -1 takes the mark
    // away once the header is no longer over the box.
    m_groupByBox->showDropMark(isOverBox ? m_groupByBox->placeAt(inBox) : -1);
    return isOverBox;
}

void GridView::takeHeader(int column, const QPoint &point)
{
    m_groupByBox->showDropMark(-1);
    const QPoint inBox = m_groupByBox->mapFrom(this, viewport()->mapTo(this, point));
    // The place is worked out again from the point where the header was dropped. If the editor
    // refuses, the grouping stays as it was.
    if (m_editing.accept())
        m_data.groupBy(column, m_groupByBox->placeAt(inBox));
}

} // namespace toolkit
