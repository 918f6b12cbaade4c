/*
 * Keeps the versions and the session's identity for the whole process behind one lock. Getters and
 * setters copy whole records under it, so threads never see the user of one session with the id of
 * another.
 */
#include "program_identity.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <mutex>

namespace {

std::mutex lock;
ProgramVersions graphic;
ProgramVersions program;
SessionIdentity session;

template<typename T>
T read(const T &value)
{
    std::lock_guard guard(lock);
    return value;
}

template<typename T>
void write(T &target, const T &value)
{
    std::lock_guard guard(lock);
    target = value;
}

} // namespace

ProgramVersions graphicVersions()
{
    return read(graphic);
}

void setGraphicVersions(const ProgramVersions &versions)
{
    write(graphic, versions);
}

ProgramVersions programVersions()
{
    return read(program);
}

void setProgramVersions(const ProgramVersions &versions)
{
    write(program, versions);
}

SessionIdentity sessionIdentity()
{
    return read(session);
}

void setSessionIdentity(const SessionIdentity &identity)
{
    write(session, identity);
}

// Worked out once, at the first call, which therefore has to come after the QCoreApplication is
// made. "Client.EXE" stays as it is, "client" becomes "client.exe".
QString programFileName()
{
    static const QString name = [] {
        const QString file = QFileInfo(QCoreApplication::applicationFilePath()).fileName();
        const bool hasEnding = file.endsWith(QLatin1String(".exe"), Qt::CaseInsensitive);
        return hasEnding ? file : file + QStringLiteral(".exe");
    }();
    return name;
}
