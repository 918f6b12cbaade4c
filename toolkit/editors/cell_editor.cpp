#include "cell_editor.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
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

void CellEditor::markEdited()
{
    m_modified = true;
    emit edited();
}

bool CellEditor::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress && keyFilter) {
        // A copy: closing the editor takes the filter away while it runs.
        const auto filter = keyFilter;
        return filter(static_cast<QKeyEvent &>(*event));
    }
    if (event->type() == QEvent::FocusOut && focusLost) {
        const auto reason = static_cast<QFocusEvent *>(event)->reason();
        // Another window came to the front, or the editor's own popup opened: the cell stays open.
        if (reason != Qt::PopupFocusReason && reason != Qt::ActiveWindowFocusReason) {
            const auto lost = focusLost;
            lost();
        }
    }
    return QObject::eventFilter(watched, event);
}

} // namespace toolkit
