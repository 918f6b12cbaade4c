#pragma once

#include <QWidget>
#include <functional>

// A small window in front of all others that says what takes a while.
class WaitWindow : public QWidget
{
public:
    explicit WaitWindow(const QString &text);
};

// Runs the body on a thread of its own behind a WaitWindow: the program goes on painting, but takes no input. What the
// body throws arrives at the caller.
void waitDuring(const QString &text, const std::function<void()> &body);

// Puts a window into the middle of the screen and has it painted before the caller goes on.
void showInTheMiddle(QWidget &window);
