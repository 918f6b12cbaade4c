#pragma once

#include "toolkit/editors/cell_editor.h"

#include <map>
#include <memory>

namespace toolkit {

class GridView;

// The cell editors of a grid, and the one of them that is open over the focused cell.
class GridEditing
{
public:
    explicit GridEditing(GridView &view);
    ~GridEditing();

    void setEditor(int column, std::unique_ptr<CellEditor> editor);
    CellEditor &editorOf(int column);
    const CellEditor *ownEditorOf(int column) const;
    void clear();

    // Opens the focused cell, or ticks its box; false when it may not be edited. Cells that the focus only passes
    // keep their popup closed.
    bool open(bool withPopup = true);
    // The same, and then goes on as if the key had been pressed in the editor: typing replaces the old text.
    bool openWith(const QKeyEvent &key);
    bool isOpen() const { return m_column >= 0; }
    int column() const { return m_column; }

    // Brings the text into the record and closes the cell. False when it is not valid: the cell then stays open.
    bool accept();
    void discard();
    // Writes a text into the focused record as if it had been typed there; false when the cell may not be edited.
    bool write(int column, const QString &text);

    // What is typed has to be in the record now; SilentAbort when it is not valid.
    void collect();
    // After the program has changed the record or moved the focus below an open cell.
    void follow();
    // Over its cell, wherever that has moved to.
    void place();

private:
    bool isAllowed(int column);
    bool isOnItsRecord() const;
    bool tick(int column, CellEditor &editor);
    QString textToEdit(int column, CellEditor &editor);
    void readAgain(CellEditor &editor);
    void openText(int column, CellEditor &editor);
    void show(int column, CellEditor &editor);
    void close();
    bool useKey(QKeyEvent &key);
    void noteEdited();
    void putInto(int column, const QString &text);
    void refuse(const QString &message);

    GridView &m_view;
    std::map<int, std::unique_ptr<CellEditor>> m_editors;
    std::unique_ptr<CellEditor> m_common; // for all columns without one of their own
    int m_column = -1;
    qint64 m_record = 0; // the key of its record, 0 for a new one
    int m_place = -1; // of the record in the table
    QMetaObject::Connection m_edited;
    bool m_accepting = false;
};

} // namespace toolkit
