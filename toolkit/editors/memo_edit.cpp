/*
 * Runs each user input (keys, input method, paste and drop) through asUser, which lets the base
 * class change the text, cuts what exceeds the limit and then emits typed at most once. Changes by
 * the program do not pass through it, so they are neither cut nor reported.
 */
#include "memo_edit.h"

#include <QKeyEvent>
#include <QTextDocument>
#include <algorithm>

namespace toolkit {

MemoEdit::MemoEdit(QWidget *parent)
    : QPlainTextEdit(parent)
{
    setTabChangesFocus(true);
    setFrameStyle(QFrame::NoFrame);
    setContextMenuPolicy(Qt::NoContextMenu);
}

template<typename Body>
void MemoEdit::asUser(Body body)
{
    // Ctrl+V is a key press with an insertion inside.
    if (m_inUserEvent) {
        body();
        return;
    }
    m_inUserEvent = true;
    const int revision = document()->revision();
    const int lengthBefore = document()->characterCount();
    body();
    // Reset before typed goes out, so that input caused by a handler counts as a new event.
    m_inUserEvent = false;
    // One character of the document is its end.
    const int excess = document()->characterCount() - std::max(lengthBefore, m_limit + 1);
    if (m_limit > 0 && excess > 0) {
        // Cuts before the caret, thus the end of what was just inserted. With a limit of 10, 8
        // characters and 5 pasted, the counts are 9 and then 14, so 14 - 11 = 3 go. A text already
        // over the limit may keep its length but not grow. Joining the edit block makes insertion
        // and cut one undo step.
        QTextCursor cursor = textCursor();
        cursor.joinPreviousEditBlock();
        cursor.movePosition(QTextCursor::PreviousCharacter, QTextCursor::KeepAnchor, excess);
        cursor.removeSelectedText();
        cursor.endEditBlock();
    }
    // The revision also shows a replacement of equal length, which the character count would miss.
    if (document()->revision() != revision)
        emit typed();
}

void MemoEdit::keyPressEvent(QKeyEvent *event)
{
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    asUser([&] {
        if (isReturn && event->modifiers() & Qt::ControlModifier)
            insertPlainText(QStringLiteral("\n"));
        else
            QPlainTextEdit::keyPressEvent(event);
    });
}

void MemoEdit::inputMethodEvent(QInputMethodEvent *event)
{
    asUser([&] { QPlainTextEdit::inputMethodEvent(event); });
}

void MemoEdit::insertFromMimeData(const QMimeData *source)
{
    asUser([&] { QPlainTextEdit::insertFromMimeData(source); });
}

} // namespace toolkit
