#pragma once

#include <QLocalServer>
#include <QString>
#include <functional>

namespace platform {

// Programs of this system know one another's forms by class name ("TfmKorvogo"). A form announces itself with one of
// these for as long as it stands; what a dead program announced does not count.
class WindowPresence
{
public:
    // The thread that makes it has to run an event loop. `close` is called there when another program wants the form
    // to go.
    WindowPresence(const QString &className, std::function<void()> close);

    // Both see the forms of all other programs on this user's desktop, and may be called on any thread.
    static bool exists(const QString &className);
    // Asks them all to close, and ends the programs of those that still stand after the time. Answers whether none is
    // left.
    static bool closeAll(const QString &className, int milliseconds = 5000);

private:
    QLocalServer m_server; // being called is the wish to close: there is nothing to say
};

} // namespace platform
