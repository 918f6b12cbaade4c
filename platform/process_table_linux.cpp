#include "process_table.h"

#include <QDir>
#include <QFile>
#include <poll.h>
#include <signal.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace platform {
namespace {

constexpr int EndingTakesAtMost = 2000; // ms

QByteArray readProcFile(qint64 id, const char *name)
{
    QFile file(QStringLiteral("/proc/%1/%2").arg(id).arg(QLatin1String(name)));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

bool isSurelyGone(qint64 id)
{
    return kill(pid_t(id), 0) != 0 && errno == ESRCH;
}

// The program's file may be hidden from other users; the first word of the command line is not.
QString programPath(qint64 id)
{
    QString path = QFile::symLinkTarget(QStringLiteral("/proc/%1/exe").arg(id));
    if (path.isEmpty())
        return QString::fromLocal8Bit(readProcFile(id, "cmdline").split('\0').constFirst());
    // A program whose file an update has replaced runs on under this name.
    const QLatin1String replaced(" (deleted)");
    if (path.endsWith(replaced))
        path.chop(replaced.size());
    return path;
}

// Programs whose folders have been moved (see StandardFolders) are a world of their own: tests that run beside
// each other, or beside a user's programs, never find one another's processes.
bool sharesOurFolders(qint64 id)
{
    static const QByteArray own = "KORVO_FOLDERS=" + qgetenv("KORVO_FOLDERS");
    for (const QByteArray &variable : readProcFile(id, "environ").split('\0')) {
        if (variable.startsWith("KORVO_FOLDERS="))
            return variable == own;
    }
    return !qEnvironmentVariableIsSet("KORVO_FOLDERS");
}

class SystemProcessTable : public ProcessTable
{
public:
    Found find(qint64 id) const override
    {
        const QByteArray stat = readProcFile(id, "stat");
        // "id (name) state …": the name may hold blanks and parentheses itself.
        const QList<QByteArray> fields = stat.mid(stat.lastIndexOf(')') + 2).split(' ');
        constexpr int StartTime = 19;
        if (fields.size() <= StartTime)
            return {isSurelyGone(id) ? State::Gone : State::Unknown, {}};
        // 'Z' has ended, and only its parent has not asked for the result yet.
        if (fields.constFirst() == "Z" || fields.constFirst() == "X")
            return {State::Gone, {}};
        return {State::Running, {id, fields[StartTime].toULongLong(), programPath(id)}};
    }

    std::vector<Process> processes() const override
    {
        std::vector<Process> all;
        const QStringList entries = QDir(QStringLiteral("/proc")).entryList(QDir::Dirs | QDir::NoDotAndDotDot);
        for (const QString &entry : entries) {
            bool isNumber = false;
            const qint64 id = entry.toLongLong(&isNumber);
            if (!isNumber || !sharesOurFolders(id))
                continue;
            if (Found found = find(id); found.state == State::Running)
                all.push_back(std::move(found.process));
        }
        return all;
    }

    bool end(const Process &process) override
    {
        // The handle is taken before the process is looked at, so that a reused number is never hit.
        const int handle = int(syscall(SYS_pidfd_open, pid_t(process.id), 0));
        if (handle < 0)
            return errno == ESRCH;
        bool gone = true;
        if (const Found found = find(process.id); found.state == State::Running && found.process == process) {
            pollfd waiting{handle, POLLIN, 0};
            gone = syscall(SYS_pidfd_send_signal, handle, SIGKILL, nullptr, 0) == 0
                && poll(&waiting, 1, EndingTakesAtMost) == 1;
        }
        close(handle);
        return gone;
    }
};

} // namespace

ProcessTable &ProcessTable::system()
{
    static SystemProcessTable table;
    return table;
}

} // namespace platform
