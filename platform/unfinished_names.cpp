#include "unfinished_names.h"

#include "file_operations.h"
#include "process_table.h"

#include <QCoreApplication>
#include <QDir>
#include <QMutex>
#include <QSet>
#include <QSysInfo>
#include <atomic>

namespace platform {
namespace {

const QLatin1String prefix(".korvo-");

// Folders may lie on a share: another machine's processes cannot be asked whether they live.
QString machineMark()
{
    static const QString mark = QString::number(qHash(QSysInfo::machineHostName(), 0), 36);
    return mark;
}

// ".korvo-<machine>-<process>-<its start>-<count>"
QString ownMark()
{
    static const QString mark = [] {
        const ProcessTable::Found own = ProcessTable::system().find(QCoreApplication::applicationPid());
        return QStringLiteral("%1%2-%3-%4-").arg(prefix, machineMark()).arg(own.process.id).arg(own.process.startTime);
    }();
    return mark;
}

bool isLeftover(const QString &name)
{
    const QStringList parts = name.split(u'-');
    if (!isUnfinishedName(name) || parts.size() != 5 || parts[1] != machineMark())
        return false;
    const Process writer{parts[2].toLongLong(), parts[3].toULongLong(), {}};
    return !ProcessTable::system().isRunning(writer);
}

} // namespace

QString unfinishedName()
{
    static std::atomic<unsigned> count = 0;
    return ownMark() + QString::number(++count);
}

bool isUnfinishedName(const QString &name)
{
    return name.startsWith(prefix);
}

QString unfinishedPathFor(const QString &target)
{
    const QString folder = QFileInfo(QDir::cleanPath(target)).absolutePath();
    clearLeftovers(folder);
    return QDir(folder).filePath(unfinishedName());
}

void clearLeftovers(const QString &folder)
{
    static QMutex mutex;
    static QSet<QString> cleared;
    {
        const QMutexLocker lock(&mutex);
        if (cleared.contains(folder))
            return;
        cleared.insert(folder);
    }
    const QDir entries(
        folder, prefix + QStringLiteral("*"), QDir::NoSort, QDir::AllEntries | QDir::Hidden | QDir::System);
    for (const QString &name : entries.entryList()) {
        if (!isLeftover(name))
            continue;
        const QString path = entries.filePath(name);
        if (QFileInfo(path).isDir())
            FileOperations::deleteTree(path);
        else
            FileOperations::deleteFile(path, FileOperations::ReadOnly::Override);
    }
}

} // namespace platform
