#pragma once

#include "toolkit/banded/banded_look.h"

#include <QObject>
#include <QVariant>
#include <functional>

class QKeyEvent;
class QWidget;

namespace toolkit {

// What edits the cells of a column, and paints them while they are closed. One object serves all cells of its
// column: the view opens it over one of them, reads the text and closes it again.
class CellEditor : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // The content of a closed cell, on its painted background.
    virtual void paint(const CellPaint &cell, const BandedLook &look, const QVariant &value) const;

    // The next value of a cell that changes at a click without being opened; invalid for all others.
    virtual QVariant toggled(const QVariant &value) const;
    // Whether a click at this point of the cell does that.
    virtual bool takesClick(const QRect &, const QPoint &) const { return false; }

    // The open editor, or none for cells that are not opened. It stays hidden between two cells.
    virtual QWidget *widget() { return nullptr; }
    virtual QString text() const { return {}; }
    virtual void setText(const QString &text);
    virtual void selectAll() { }
    virtual void setTypingLimit(int) { }
    // Takes over font and alignment, so that nothing jumps when the cell opens.
    virtual void dressAs(const CellPaint &) { }
    // True when the text starts as the cell shows it, false for the one that the record holds.
    virtual bool editsShownText() const { return false; }
    // Cells whose whole content stands in a popup show it as soon as they are opened.
    virtual void openPopup() { }
    virtual bool isPopupOpen() const { return false; }

    // Changed since the cell was entered. Handlers may write it: only a modified text goes into the record.
    bool isModified() const { return m_modified; }
    void setModified(bool modified) { m_modified = modified; }

    // Keys that move within the text; the view takes all others that move in the grid.
    virtual bool keepsKey(const QKeyEvent &key) const;

    // Set by the view while the editor is open: sees each key before the editor does and may use it up. The keys of
    // an open list belong to the list.
    std::function<bool(QKeyEvent &key)> keyFilter;

signals:
    // By the user's hand. Comes when the widget is done with the event: a handler may close or delete the editor.
    void edited();

protected:
    // Brings the keys of a widget of this editor to the view.
    void watch(QWidget *widget);
    // Ends a watched widget, whose last events still pass here.
    void end(QWidget *widget);
    void markEdited();
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool m_modified = false;
};

} // namespace toolkit
