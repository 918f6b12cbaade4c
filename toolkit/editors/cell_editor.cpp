/*
 * Gives cell editors their defaults and routes the key presses of a watched widget to the view's
 * filter before the widget sees them.
 */
#include "cell_editor.h"

#include "toolkit/core/call_handler.h"

#include <QKeyEvent>
#include <QWidget>

namespace toolkit {

void CellEditor::paint(const CellPaint &cell, const BandedLook &look, const QVariant &) const
{
    look.drawText(cell);
}

QVariant CellEditor::toggled(const QVariant &) const
{
    return {};
}

void CellEditor::setText(const QString &)
{
}

bool CellEditor::keepsKey(const QKeyEvent &) const
{
    return false;
}

void CellEditor::watch(QWidget *widget)
{
    widget->installEventFilter(this);
}

void CellEditor::end(QWidget *widget)
{
    if (!widget)
        return;
    // Taken off first, so that events sent during the deletion do not reach the view.
    widget->removeEventFilter(this);
    delete widget;
}

void CellEditor::markEdited()
{
    // Before the signal, so that a handler can read the mark or take it back.
    m_modified = true;
    emit edited();
}

bool CellEditor::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || !keyFilter)
        return QObject::eventFilter(watched, event);
    // A copy: closing the editor takes the filter away while it runs.
    const auto filter = keyFilter;
    // Stays true if the filter is left by an exception, so the key does not go on to a widget that
    // may be closed.
    bool used = true;
    callHandler([&] { used = filter(static_cast<QKeyEvent &>(*event)); });
    return used;
}

} // namespace toolkit
