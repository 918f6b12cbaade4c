/*
 * Makes windows known between programs through local sockets whose file names carry class, process
 * id and start time. An instance listens under such a name and takes a connection as the wish to
 * close. The static calls list the folder, drop names whose owner is gone and leave out this
 * process. Closing connects to the windows found, waits for them to go, and ends the processes of
 * those that stay.
 */
#include "window_presence.h"

#include "process_table.h"
#include "standard_folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QLocalSocket>
#include <QThread>

namespace platform {
namespace {

// Where programs of one desktop meet: a service's program that runs there with another account finds it too.
QString meetingFolder()
{
    const QString desktop = qEnvironmentVariable("XDG_RUNTIME_DIR");
    const bool moved = qEnvironmentVariableIsSet("KORVO_FOLDERS");
    return moved || desktop.isEmpty() ? StandardFolders::temporary() : desktop;
}

// "korvo-window-<class>-<process>-<its start>"
QString namesOf(const QString &className)
{
    // The closing dash keeps a search for class TfmA from also finding the windows of TfmAB.
    return QStringLiteral("korvo-window-%1-").arg(className);
}

struct Announcement
{
    QString path;
    Process owner;

    bool stands() const { return QFile::exists(path) && ProcessTable::system().isRunning(owner); }
};

std::vector<Announcement> announcementsOf(const QString &className)
{
    std::vector<Announcement> found;
    if (className.isEmpty())
        return found;
    // Qt counts sockets among the system entries, so without QDir::System they would not be
    // listed.
    const QDir folder(meetingFolder(), namesOf(className) + u'*', QDir::Name, QDir::AllEntries | QDir::System);
    for (const QString &name : folder.entryList()) {
        // "korvo-window-TfmKorvogo-412-9087" gives id 412 as part 3 and start 9087 as part 4. A
        // dash in the class name would shift both.
        const QStringList parts = name.split(u'-');
        const Process owner{parts.value(3).toLongLong(), parts.value(4).toULongLong(), {}};
        const Announcement announcement{folder.filePath(name), owner};
        if (!announcement.stands())
            QFile::remove(announcement.path);
        else if (owner.id != QCoreApplication::applicationPid())
            found.push_back(announcement);
    }
    return found;
}

} // namespace

WindowPresence::WindowPresence(const QString &className, std::function<void()> close)
{
    const Process own = ProcessTable::system().find(QCoreApplication::applicationPid()).process;
    const QString name = namesOf(className) + QStringLiteral("%1-%2").arg(own.id).arg(own.startTime);
    QObject::connect(&m_server, &QLocalServer::newConnection, &m_server, [this, close = std::move(close)] {
        while (QLocalSocket *caller = m_server.nextPendingConnection())
            caller->deleteLater();
        close();
    });
    // A failed listen is logged and nothing more: the object lives on, but other programs do not
    // find it.
    if (!m_server.listen(QDir(meetingFolder()).filePath(name)))
        qWarning("%s cannot be announced: %s", qPrintable(className), qPrintable(m_server.errorString()));
}

bool WindowPresence::exists(const QString &className)
{
    return !announcementsOf(className).empty();
}

bool WindowPresence::closeAll(const QString &className, int milliseconds)
{
    std::vector<Announcement> windows = announcementsOf(className);
    // The limit holds for one connection, and the clock below starts after the last. With 5000 ms
    // and two windows the calls may take up to 10 s before the 5 s of waiting begin.
    for (const Announcement &window : windows) {
        QLocalSocket call;
        call.connectToServer(window.path);
        call.waitForConnected(milliseconds);
    }
    QElapsedTimer time;
    time.start();
    const auto haveGone = [&] {
        std::erase_if(windows, [](const Announcement &window) { return !window.stands(); });
        return windows.empty();
    };
    while (!haveGone() && time.elapsed() < milliseconds)
        QThread::msleep(20);
    for (const Announcement &window : windows)
        ProcessTable::system().end(window.owner);
    // A fresh listing also counts windows that were announced during the wait.
    return !exists(className);
}

} // namespace platform
