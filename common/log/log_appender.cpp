#include "log_appender.h"

#include "platform/named_lock.h"

#include <QFile>
#include <QFileInfo>
#include <memory>
#include <vector>

namespace {

constexpr int LockMilliseconds = 10000;
constexpr qint64 LargestFile = 10485760;
constexpr char LineEnd[] = "\r\n";

void moveIntoSession(const LogTarget &target)
{
    // Fails when the session has its file already: then both stay.
    if (target.path != target.pathWithoutSession && QFile::exists(target.pathWithoutSession))
        QFile::rename(target.pathWithoutSession, target.path);
}

void roll(const LogTarget &target)
{
    const QString rolled = target.path + target.rolledEnding;
    QFile::remove(rolled);
    QFile::rename(target.path, rolled);
}

} // namespace

void appendLogLine(const LogTarget &target, const std::function<QString()> &text)
{
    std::vector<std::unique_ptr<platform::NamedLock>> locks;
    for (const QString &name : target.lockNames) {
        locks.push_back(std::make_unique<platform::NamedLock>(name, LockMilliseconds));
        if (!locks.back()->isHeld())
            return;
    }
    moveIntoSession(target);

    QFile file(target.path);
    if (!file.open(QIODevice::Append))
        return;
    if (file.size() > LargestFile) {
        file.close();
        roll(target);
        if (!file.open(QIODevice::Append))
            return;
    }
    QByteArray bytes;
    if (file.size() == 0)
        bytes += target.header.toUtf8() + LineEnd;
    bytes += text().toUtf8() + LineEnd;
    file.write(bytes);
}
