#include "console_session_linux.h"

#include <QDir>
#include <QProcess>
#include <sys/stat.h>

namespace platform {
namespace {

QString askLoginManager(const QStringList &question)
{
    QProcess program;
    program.start(QStringLiteral("loginctl"), question + QStringList{QStringLiteral("--value")});
    return program.waitForFinished() && program.exitCode() == 0 ? QString::fromLatin1(program.readAll()).trimmed()
                                                                : QString();
}

bool leadsToScreen(const QByteArray &variable)
{
    // Not "DISPLAY=host:10", which a remote login has.
    return variable.startsWith("DISPLAY=:") || variable.startsWith("WAYLAND_DISPLAY=");
}

// Only the programs of a desktop know its screen: any of them will do.
QByteArrayList environmentOfDesktop(uid_t user)
{
    const QDir processes(QStringLiteral("/proc"));
    for (const QString &id : processes.entryList({QStringLiteral("[0-9]*")}, QDir::Dirs)) {
        QFile file(processes.filePath(id) + QStringLiteral("/environ"));
        struct stat status;
        if (stat(qPrintable(file.fileName()), &status) != 0 || status.st_uid != user || !file.open(QIODevice::ReadOnly))
            continue;
        QByteArrayList environment = file.readAll().split('\0');
        environment.removeAll(QByteArray());
        if (std::any_of(environment.cbegin(), environment.cend(), leadsToScreen))
            return environment;
    }
    return {};
}

} // namespace

QByteArrayList ConsoleSession::displayVariables() const
{
    QByteArrayList variables;
    for (const QByteArray &variable : environment) {
        if (leadsToScreen(variable) || variable.startsWith("XAUTHORITY=") || variable.startsWith("XDG_RUNTIME_DIR=")
            || variable.startsWith("DBUS_SESSION_BUS_ADDRESS="))
            variables += variable;
    }
    return variables;
}

std::optional<ConsoleSession> activeConsoleSession()
{
    const QString session = askLoginManager(
        {QStringLiteral("show-seat"), QStringLiteral("seat0"), QStringLiteral("--property=ActiveSession")});
    if (session.isEmpty())
        return {};
    bool isNumber = false;
    const uint user =
        askLoginManager({QStringLiteral("show-session"), session, QStringLiteral("--property=User")}).toUInt(&isNumber);
    if (!isNumber)
        return {};
    const QByteArrayList environment = environmentOfDesktop(user);
    if (environment.isEmpty())
        return {};
    return ConsoleSession{user, environment};
}

} // namespace platform
