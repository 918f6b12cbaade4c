// What the user does in a grid, as the section's targets hear of it.
#include "common/card/object_types.h"
#include "common/files/dropped_files.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "db_grid.h"

#include <QDropEvent>
#include <QMimeData>
#include <QUrl>

using toolkit::BandedHit;
using toolkit::HitPart;

// Passes the user's clicks, keys, focus moves, marks and drops on to the section. connectEvents
// installs handlers on the data and the view, and these reach ProcessEvent directly or through
// DBGridRowChanged, DBGridColChanged, DBGridKeyEnter and takeDrop. ProcessEvent returns what the
// section's ExecuteEvent answers, or false when no data are shown or no callback is set. A target
// may destroy the grid while it runs, so callers that go on with the grid afterwards hold a
// QPointer and test it. Marks are kept as record keys beside the ordinary selection.
bool tSchedaDbGrid::ProcessEvent(tSchedaEventType event, int column, const QString &cargo, const QStringList &dragList)
{
    return guarded("tSchedaDBGrid.ProcessEvent", QStringLiteral("Generico"), m_place.windowCode, [&] {
        return m_shown && Callbacks.section.ExecuteEvent
            && Callbacks.section.ExecuteEvent(event, CompileVariables(column), cargo, false, dragList);
    });
}

void tSchedaDbGrid::connectEvents()
{
    // Other sections may hold changes that belong to the present record: the user then stays with it.
    const auto ask = [this](tSchedaEventType event) {
        // Both the event itself and the general sevOnChange must be allowed. The exception leaves
        // rowFocused or itemFocused before the change is reported.
        const auto &isAllowed = Callbacks.section.EventAllowed;
        if (isAllowed && (!isAllowed(event) || !isAllowed(sevOnChange)))
            throw toolkit::SilentAbort();
    };
    data().events.rowFocused = [this, ask](int previous, int row) {
        // While m_ownChanges is above zero the grid is moving the focus itself, so nobody is asked
        // and nothing is sent from here. Code that moves it that way calls DBGridRowChanged itself
        // when it is done.
        if (m_ownChanges > 0 || previous == row)
            return;
        ask(sevOnChangeRow);
        DBGridRowChanged();
    };
    data().events.itemFocused = [this, ask](int, int) {
        if (m_ownChanges > 0)
            return;
        ask(sevOnChangeCol);
        DBGridColChanged();
    };
    // The opened text belongs to one cell, so it must not stay when the focus goes elsewhere.
    connect(&data(), &toolkit::GridData::focusChanged, this, &tSchedaDbGrid::closeLongText);
    handlers.mouseDown = [this](const BandedHit &hit, Qt::MouseButton button, Qt::KeyboardModifiers modifiers) {
        Callbacks.card.SetMousePos(QCursor::pos()); // popups open there
        if (button == Qt::LeftButton)
            markRows(hit, modifiers);
    };
    handlers.click = [this](const BandedHit &hit, Qt::KeyboardModifiers) {
        // This comes before the test for a cell, so a click on a group row or beside the cells
        // also puts the open text away.
        closeLongText();
        if (!hit.isOnCell() || data().row(hit.row).isGroup)
            return;
        showLongText(hit);
        const tColumnInfo *info = columnInfo(hit.column);
        // A button with a function runs it and sends no sevOnClick. With no function runButton
        // returns false, and the click is reported like that of an ordinary cell.
        if (info && info->fOgg == QLatin1String("J4BTN") && runButton(hit.column))
            return;
        ProcessEvent(sevOnClick, hit.column);
    };
    // A header that does not sort selects its column.
    handlers.headerClick = [this](int column) {
        if (m_settings.sorts)
            return;
        focusCell(-1, column);
        // The range counts columns by their place among the visible ones, not by their index: with
        // 4, 2 and 7 visible, column 2 has place 1.
        const int place = int(columns().visible().indexOf(column));
        selectRange({place, 0, place, data().rowCount() - 1});
    };
    handlers.doubleClick = [this](const BandedHit &hit, Qt::KeyboardModifiers) {
        if (hit.isOnCell() && !data().row(hit.row).isGroup)
            DBGridKeyEnter();
    };
    handlers.keyDown = [this](int &key, Qt::KeyboardModifiers modifiers) {
        constexpr int Return = 13, Escape = 27;
        // Escape is used up here only while a long text is open; otherwise the key keeps its value
        // for the caller.
        if (key == Escape && toolkit::isAlive(fServiceInPlaceEditor)) {
            key = 0;
            closeLongText();
        }
        if (key == Return && modifiers == Qt::NoModifier && !data().row(focusedRow()).isGroup) {
            key = 0;
            DBGridKeyEnter();
        }
    };
    handlers.startDrag = [this](const BandedHit &hit, QMimeData &data) { startDragOf(hit, data); };
    handlers.dragOver = [this](const BandedHit &, const QDropEvent &, bool &accept) { accept = acceptDrops(); };
    handlers.drop = [this](const BandedHit &hit, const QDropEvent &event) {
        takeDrop(hit, Callbacks.section.GetDroppedString(event.source()),
            Callbacks.section.GetDraggedVariables(event.source()));
    };
    handlers.filesDropped = [this](const BandedHit &hit, const QStringList &paths) {
        // GetDroppedFileNames reads mime data, so the plain paths are first wrapped as file URLs.
        // Files bring no dragged variables, hence the empty list.
        QList<QUrl> files;
        for (const QString &path : paths)
            files << QUrl::fromLocalFile(path);
        QMimeData dropped;
        dropped.setUrls(files);
        takeDrop(hit, GetDroppedFileNames(dropped), {});
    };
}

// --- Marks ---

void tSchedaDbGrid::clearMarks()
{
    m_marked.clear();
    // Zero means that there is no last mark; markRows tests for it before it looks for the start
    // of a range.
    m_lastMarked = 0;
    viewport()->update();
}

// With Ctrl a row keeps its mark whatever is selected next; with Shift all rows up to the last mark get one.
void tSchedaDbGrid::markRows(const BandedHit &hit, Qt::KeyboardModifiers modifiers)
{
    if (hit.part == HitPart::Corner && !modifiers.testFlag(Qt::ControlModifier)) {
        selectAll();
        return;
    }
    if (hit.part == HitPart::Corner) {
        // Ctrl on the corner switches all marks at once, and the first row decides: if its record
        // has no mark, every record gets one, else all marks go. The count is tested first because
        // an empty grid has no first row.
        const bool mark = data().rowCount() > 0 && !isMarked(data().row(0).record);
        clearMarks();
        for (int record = 0; mark && record < data().recordCount(); ++record)
            m_marked.insert(m_shown->keyOf(record));
        return;
    }
    if (hit.part != HitPart::Indicator) {
        // A click on a record's cell leaves the marks alone; one on a group row or outside the
        // cells removes them.
        if (!hit.isOnCell() || data().row(hit.row).isGroup)
            clearMarks();
        return;
    }
    if (!modifiers.testFlag(Qt::ControlModifier) || data().row(hit.row).isGroup)
        return;
    // Keys are stored instead of row numbers, so a mark stays with its record when sorting or
    // grouping moves the row.
    const qint64 key = m_shown->keyOf(data().row(hit.row).record);
    if (m_marked.remove(key)) {
        if (m_lastMarked == key)
            m_lastMarked = 0;
    } else {
        // With the last mark on row 3, Ctrl+Shift on an unmarked row 7 marks rows 3 to 7. Without
        // Shift, or when the last marked record has no row any more, the range starts at the
        // clicked row and covers just that one.
        const int last = m_lastMarked ? data().rows().rowOf(m_shown->recordOfKey(m_lastMarked)) : -1;
        const int from = modifiers.testFlag(Qt::ShiftModifier) && last >= 0 ? last : hit.row;
        for (int row = std::min(from, hit.row); row <= std::max(from, hit.row); ++row) {
            if (!data().row(row).isGroup)
                m_marked.insert(m_shown->keyOf(data().row(row).record));
        }
        m_lastMarked = key;
    }
    viewport()->update();
}

// --- Texts that are too long for their cells ---

void tSchedaDbGrid::closeLongText()
{
    if (toolkit::isAlive(fServiceInPlaceEditor))
        fServiceInPlaceEditor->leave();
}

// Opens the whole text beside its cell, but only where the cell cannot show it: cut off in
// one-line mode, or a long text type while memo rows are off. Picture cells are left out because
// their value is a code.
void tSchedaDbGrid::showLongText(const BandedHit &hit)
{
    const tColumnInfo *info = columnInfo(hit.column);
    const int record = data().row(hit.row).record;
    if (!info || UI_IsJ4Type(DBGridGetObject(record, hit.column)))
        return;
    const QString text = data().displayText(record, hit.column);
    const int room = columns()[hit.column].width - 2 * toolkit::BandedLook::TextMargin;
    const bool isCut =
        m_settings.oneLine && (text.contains(QLatin1Char('\n')) || fontMetrics().horizontalAdvance(text) > room);
    const bool isMemo = UI_IsLongTextType(info->fOgg, info->fLun) && !m_settings.memoRows;
    if (text.isEmpty() || (!isCut && !isMemo))
        return;
    fServiceInPlaceEditor = new tServiceInPlaceEdit(*this, text);
    // The cell's rectangle is in viewport coordinates and the area's in its own widget's, so both
    // are turned into screen coordinates before they are compared.
    const QWidget *area = parentWidget() ? parentWidget() : this;
    const auto onScreen = [](const QWidget *widget, const QRect &rect) {
        return QRect(widget->mapToGlobal(rect.topLeft()), rect.size());
    };
    fServiceInPlaceEditor->showBeside(
        onScreen(viewport(), cellRect(hit.row, hit.column)), onScreen(area, area->rect()));
}

// --- Default actions ---

// The function of a button stands behind its picture in the value.
bool tSchedaDbGrid::runButton(int column)
{
    // The record is the focused one, while the column is the one that was clicked.
    const int record = data().focusedRecord();
    const QString function = UI_ExtractString(DBGridGetFieldValue(record, column), 5, QLatin1Char(';'), true).trimmed();
    if (function.isEmpty())
        return false;
    Callbacks.card.ExecuteFunction(SubstituteFieldsValue(function, record), {}, m_place.section, {}, {});
    return true;
}

// Return and double click both end here. The section's targets come first; the default action
// follows only if they returned false and the grid still exists.
void tSchedaDbGrid::DBGridKeyEnter()
{
    guarded("tSchedaDBGrid.DBGridKeyEnter", QStringLiteral("Generico"), m_place.windowCode, [&] {
        const QPointer<tSchedaDbGrid> self(this);
        const int column = focusedColumn();
        if (ProcessEvent(sevOnDblClick, column) || !toolkit::isAlive(self))
            return;
        const tColumnInfo *info = columnInfo(column);
        const int record = data().focusedRecord();
        const QString type = DBGridGetObject(record, column);
        if (!info || type.isEmpty() || UI_IsNumericType(type) || UI_IsJ4Type(type))
            return;
        // A column with fOgF gives that text with the record's fields filled in; otherwise the
        // cell's own value is used.
        const QString value =
            info->fOgF.isEmpty() ? DBGridGetFieldValue(record, column) : SubstituteFieldsValue(info->fOgF, record);
        // The first two characters of the type are handed over apart from the rest: V2RADIO
        // becomes V2 and RADIO.
        Callbacks.card.ExecuteDefaultDblClick({type.left(2), type.mid(2), value}, m_place.section);
    });
}

// --- Drag and drop ---

void tSchedaDbGrid::startDragOf(const BandedHit &hit, QMimeData &carried)
{
    // Emptied before the tests, so that a drag which starts outside the records' cells does not
    // carry the value of an earlier one.
    fGridDraggedValue.clear();
    const int record = data().row(hit.row).record;
    if (!hit.isOnCell() || record < 0 || data().row(hit.row).isGroup)
        return;
    const QString type = DBGridGetObject(record, hit.column);
    // A V2RADIO cell holding 1 gives TIP.1=V2|PAR.1=RADIO|COD.1=1|. The places are filled in a
    // single arg call, so a percent sign within a value is not taken for another place.
    fGridDraggedValue = QStringLiteral("TIP.1=%1|PAR.1=%2|COD.1=%3|")
                            .arg(type.left(2), type.mid(2), DBGridGetFieldValue(record, hit.column));
    carried.setText(data().displayText(record, hit.column));
}

void tSchedaDbGrid::takeDrop(const BandedHit &hit, const QString &cargo, const QStringList &dragList)
{
    if (!acceptDrops())
        return;
    const QPointer<tSchedaDbGrid> self(this);
    // The row under the drop gets the focus first, so that targets find its record as the present
    // one. The events of that move may destroy the grid, hence the test before sevOnDrop.
    if (hit.isOnCell() && hit.row != focusedRow())
        focusCell(hit.row, hit.column);
    // A drop outside the cells is still reported, with column -1.
    if (toolkit::isAlive(self))
        ProcessEvent(sevOnDrop, hit.isOnCell() ? hit.column : -1, cargo, dragList);
}
