#pragma once

#include <QPlainTextEdit>

namespace toolkit {

// A text of several lines, in a cell or in a popup. Tab leaves it, Return begins a line.
class MemoEdit : public QPlainTextEdit
{
    Q_OBJECT

public:
    explicit MemoEdit(QWidget *parent = nullptr);

    // For typing and pasting only, 0 is none: a longer text of the program stays whole.
    void setTypingLimit(int characters) { m_limit = characters; }

signals:
    // The user has changed the text, and the edit is done with the event.
    void typed();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void insertFromMimeData(const QMimeData *source) override;

private:
    template<typename Body>
    void asUser(Body body);

    int m_limit = 0;
    bool m_inUserEvent = false;
};

} // namespace toolkit
