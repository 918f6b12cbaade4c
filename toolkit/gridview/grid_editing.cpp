#include "grid_editing.h"

#include "grid_view.h"
#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"
#include "toolkit/core/raise_event.h"
#include "toolkit/core/virtual_keys.h"
#include "toolkit/editors/text_cell_editors.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScopeGuard>
#include <QToolTip>

namespace toolkit {

GridEditing::GridEditing(GridView &view)
    : m_view(view)
    , m_common(std::make_unique<TextCellEditor>())
{
}

GridEditing::~GridEditing() = default;

// --- Editors ---

void GridEditing::setEditor(int column, std::unique_ptr<CellEditor> editor)
{
    if (m_column == column)
        close();
    m_editors[column] = std::move(editor);
}

CellEditor &GridEditing::editorOf(int column)
{
    const auto own = m_editors.find(column);
    return own != m_editors.end() && own->second ? *own->second : *m_common;
}

const CellEditor *GridEditing::ownEditorOf(int column) const
{
    const auto own = m_editors.find(column);
    return own == m_editors.end() ? nullptr : own->second.get();
}

void GridEditing::clear()
{
    close();
    m_editors.clear();
}

// --- Opening ---

bool GridEditing::isAllowed(int column)
{
    const int row = m_view.focusedRow();
    if (!m_view.gridOptions().edits || column < 0 || row < 0 || m_view.data().row(row).isGroup)
        return false;
    bool allow = true;
    raiseEvent(&m_view, m_view.gridHandlers.editing, column, allow);
    return allow && m_view.focusedRow() == row && m_view.focusedColumn() == column;
}

bool GridEditing::open(bool withPopup)
{
    const int column = m_view.focusedColumn();
    if (!isOpen() && !isAllowed(column))
        return false;
    CellEditor &editor = editorOf(column);
    if (!editor.widget())
        return tick(column, editor);
    if (!isOpen())
        openText(column, editor);
    if (withPopup)
        editor.openPopup();
    return true;
}

void GridEditing::openText(int column, CellEditor &editor)
{
    const TableField *field = m_view.data().field(column);
    const int limit = field ? field->size() : 0;
    if (limit > 0 || &editor == m_common.get())
        editor.setTypingLimit(limit);
    raiseEvent(&m_view, m_view.gridHandlers.openEditor, column, editor);
    editor.setText(textToEdit(column, editor));
    editor.setModified(false);
    show(column, editor);
}

QString GridEditing::textToEdit(int column, CellEditor &editor)
{
    const int record = m_view.data().focusedRecord();
    const TableField *field = m_view.data().field(column);
    QString text = editor.editsShownText() || !field ? m_view.data().displayText(record, column) : field->text();
    raiseEvent(&m_view, m_view.gridHandlers.openText, column, editor, text);
    return text;
}

bool GridEditing::tick(int column, CellEditor &editor)
{
    LocalTable *table = m_view.data().table();
    const QVariant next = editor.toggled(m_view.data().value(m_view.data().focusedRecord(), column));
    if (!next.isValid())
        return false;
    table->edit();
    m_view.data().field(column)->setValue(next);
    raiseEvent(&m_view, m_view.gridHandlers.edited, column, editor);
    return true;
}

void GridEditing::show(int column, CellEditor &editor)
{
    m_column = column;
    m_record = m_view.data().table()->bookmark();
    m_place = m_view.data().table()->currentRecord();
    editor.keyFilter = [this](QKeyEvent &key) { return useKey(key); };
    m_edited =
        QObject::connect(&editor, &CellEditor::edited, &m_view, [this] { callHandler([this] { noteEdited(); }); });

    QWidget *widget = editor.widget();
    widget->setParent(m_view.viewport());
    CellPaint cell;
    cell.font = m_view.font();
    cell.alignment = m_view.columns()[column].alignment;
    editor.dressAs(cell);
    place();
    widget->show();
    widget->setFocus();
    editor.selectAll();
}

bool GridEditing::openWith(const QKeyEvent &key)
{
    // Only text can be typed.
    if (m_view.focusedColumn() < 0 || !editorOf(m_view.focusedColumn()).widget() || !open())
        return false;
    const CellEditor &editor = editorOf(m_column);
    if (editor.isPopupOpen() && key.text().isEmpty())
        return true; // F4 has what it wants
    // A long text is typed in its popup.
    const QWidget *popup = QApplication::activePopupWidget();
    QWidget *target = popup && popup->focusWidget() ? popup->focusWidget() : editorOf(m_column).widget();
    QKeyEvent again(QEvent::KeyPress, key.key(), key.modifiers(), key.text());
    QCoreApplication::sendEvent(target, &again);
    return true;
}

void GridEditing::place()
{
    if (!isOpen())
        return;
    QWidget *widget = editorOf(m_column).widget();
    const ColumnLayout::Place *place = m_view.columnLayout().placeOf(m_column);
    const QRect row = m_view.rowRect(m_view.focusedRow()) & m_view.rowsRect();
    QRect cell;
    if (place)
        cell = QRect(place->seen.left, row.top(), place->seen.width(), row.height()).adjusted(1, 1, -1, -1);
    // Scrolled away it keeps the keyboard, and the next key brings it back.
    if (cell.isEmpty())
        cell.moveTopLeft(QPoint(-10000, -10000));
    widget->setGeometry(cell);
}

// --- Keys and typing ---

bool GridEditing::useKey(QKeyEvent &key)
{
    CellEditor &editor = editorOf(m_column);
    const int pressed = virtualKeyOf(key.key(), key.modifiers());
    int code = pressed;
    raiseEvent(&m_view, m_view.gridHandlers.editorKeyDown, m_column, editor, code, key.modifiers());
    if ((code == 0 && pressed != 0) || !isOpen())
        return true;
    if (code != pressed) {
        m_view.pressKey(code, key.modifiers());
        return true;
    }
    m_view.showRow(m_view.focusedRow());
    m_view.showColumn(m_column);
    if (editor.isPopupOpen() || editor.keepsKey(key))
        return false;

    switch (key.key()) {
    case Qt::Key_Escape:
        if (!editor.isModified())
            break;
        discard();
        if (m_view.gridOptions().editsAtOnce)
            open(false);
        return true;
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_Home:
    case Qt::Key_End:
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Insert:
        break;
    default:
        // What the editor has no use for comes to the grid by itself.
        return false;
    }
    const bool isTab = key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab;
    const bool forward = key.key() == Qt::Key_Tab;
    // At the very end of the grid Tab goes on to what stands behind it.
    if (!m_view.pressKey(pressed, key.modifiers()) && isTab && accept())
        m_view.BandedView::focusNextPrevChild(forward);
    return true;
}

void GridEditing::noteEdited()
{
    if (!isOpen())
        return;
    LocalTable *table = m_view.data().table();
    if (table)
        table->edit();
    raiseEvent(&m_view, m_view.gridHandlers.edited, m_column, editorOf(m_column));
}

// --- Closing ---

bool GridEditing::accept()
{
    if (!isOpen())
        return true;
    // A handler of this very step asks again, for instance by moving the focus.
    if (m_accepting)
        return false;
    CellEditor &editor = editorOf(m_column);
    if (!editor.isModified()) {
        close();
        return true;
    }

    const QPointer<GridView> view(&m_view);
    m_accepting = true;
    const auto done = qScopeGuard([this, view] {
        if (view)
            m_accepting = false;
    });
    CellInput input;
    input.text = editor.text();
    raiseEvent(&m_view, m_view.gridHandlers.validate, m_column, input);
    if (!isOpen())
        return true;
    if (!isOnItsRecord()) {
        // The handler went on to another record, which this text does not belong to.
        close();
        return true;
    }
    if (!input.valid) {
        refuse(input.message);
        return false;
    }
    try {
        putInto(m_column, input.text);
    } catch (const Error &error) {
        refuse(errorText(error));
        return false;
    }
    close();
    return true;
}

void GridEditing::collect()
{
    // While a handler looks at the text, the text is its matter.
    if (isOpen() && !m_accepting && editorOf(m_column).isModified() && !accept())
        throw SilentAbort();
}

void GridEditing::follow()
{
    if (!isOpen() || m_accepting)
        return;
    CellEditor &editor = editorOf(m_column);
    const bool isOnRecord = isOnItsRecord();
    if (isOnRecord && m_view.focusedColumn() == m_column) {
        if (!editor.isModified())
            callHandler([&] { readAgain(editor); });
        return;
    }
    // Only the column has changed: what is typed still belongs to the record.
    if (isOnRecord)
        callHandler([this] { accept(); });
    close();
}

bool GridEditing::isOnItsRecord() const
{
    const LocalTable *table = m_view.data().table();
    if (!table)
        return false;
    // A new record gets its key when it is posted, at the place where it stands.
    return table->bookmark() == m_record || (m_record == 0 && table->currentRecord() == m_place);
}

void GridEditing::readAgain(CellEditor &editor)
{
    const QString text = textToEdit(m_column, editor);
    if (text == editor.text())
        return;
    editor.setText(text);
    editor.selectAll();
}

void GridEditing::discard()
{
    close();
}

void GridEditing::close()
{
    if (!isOpen())
        return;
    CellEditor &editor = editorOf(m_column);
    m_column = -1;
    editor.keyFilter = nullptr;
    QObject::disconnect(m_edited);
    QWidget *widget = editor.widget();
    if (widget->hasFocus() || editor.isPopupOpen())
        m_view.setFocus();
    widget->hide();
}

void GridEditing::refuse(const QString &message)
{
    QWidget *widget = editorOf(m_column).widget();
    widget->setFocus(); // a click elsewhere may have taken it
    editorOf(m_column).selectAll();
    if (!message.isEmpty())
        QToolTip::showText(widget->mapToGlobal(QPoint(0, widget->height())), message, widget);
}

bool GridEditing::write(int column, const QString &text)
{
    if (!accept())
        return false;
    m_view.data().focusItem(column);
    if (!isAllowed(column))
        return false;
    putInto(column, text);
    return true;
}

void GridEditing::putInto(int column, const QString &text)
{
    LocalTable *table = m_view.data().table();
    TableField *field = m_view.data().field(column);
    // A handler may have written it already, and even posted the record.
    if (!table || !field || field->text() == text)
        return;
    table->edit();
    field->setText(text);
}

} // namespace toolkit
