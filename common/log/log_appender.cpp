/*
 * Appends one line to a log that several programs may write at once. The order matters: take all
 * locks, move the file from before the session, open, roll when too large, then write. The locks
 * last until the function returns, so no other holder sees a half-finished move or roll.
 */
#include "log_appender.h"

#include "platform/append_file.h"
#include "platform/named_lock.h"

#include <QFile>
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
    // QFile::rename does not overwrite, so the older rolled file has to go first. Only one
    // generation is kept.
    QFile::remove(rolled);
    QFile::rename(target.path, rolled);
}

void append(const LogTarget &target, const std::function<QString()> &text)
{
    std::vector<std::unique_ptr<platform::NamedLock>> locks;
    for (const QString &name : target.lockNames) {
        locks.push_back(std::make_unique<platform::NamedLock>(name, LockMilliseconds));
        if (!locks.back()->isHeld())
            return;
    }
    moveIntoSession(target);

    auto file = std::make_unique<platform::AppendFile>(target.path);
    qint64 size = file->size();
    // Tested before writing, so the last line may carry a file past the limit. It is closed first
    // because Windows does not rename a file that is held open without sharing for that.
    if (size > LargestFile) {
        file.reset();
        roll(target);
        file = std::make_unique<platform::AppendFile>(target.path);
        // Measured again: a new file gives 0 and gets its header, while a file that could not be
        // renamed keeps its size and gets none.
        size = file->size();
    }
    if (!file->isOpen())
        return;
    QByteArray bytes;
    if (size == 0)
        bytes += target.header.toUtf8() + LineEnd;
    bytes += text().toUtf8() + LineEnd;
    file->write(bytes);
}

} // namespace

void appendLogLine(const LogTarget &target, const std::function<QString()> &text)
{
    try {
        append(target, text);
    } catch (...) {
        // A program never fails because its log does.
    }
}
