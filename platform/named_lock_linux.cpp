#include "named_lock.h"

#include "standard_folders.h"

#include <QFile>
#include <QHash>
#include <algorithm>
#include <chrono>
#include <fcntl.h>
#include <mutex>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace platform {

using Clock = std::chrono::steady_clock;

// One a name and process. File locks hold between processes only (threads share the open file), hence the mutex.
// The file stays open: a lock is then two system calls.
struct NamedLock::Shared
{
    QByteArray path;
    std::timed_mutex threads;
    int file = -1;

    ~Shared() { close(); }

    bool open()
    {
        if (file < 0)
            file = ::open(path.constData(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
        return file >= 0;
    }

    void close()
    {
        if (file >= 0)
            ::close(file);
        file = -1;
    }

    // Somebody may have cleaned the temporary folder: the others then lock a new file.
    bool wasDeleted() const
    {
        struct stat info;
        return fstat(file, &info) != 0 || info.st_nlink == 0;
    }

    bool lockFile(Clock::time_point end)
    {
        // A try for a lock cannot be given a time limit, so ask again, first often, then calmly.
        auto pause = std::chrono::microseconds(20);
        while (open()) {
            if (flock(file, LOCK_EX | LOCK_NB) == 0) {
                if (!wasDeleted())
                    return true;
                close();
                continue;
            }
            if (Clock::now() >= end)
                return false;
            std::this_thread::sleep_for(pause);
            pause = std::min(pause * 2, std::chrono::microseconds(2000));
        }
        return false;
    }
};

NamedLock::NamedLock(const QString &name, int milliseconds)
{
    static std::mutex tableLock;
    static QHash<QString, std::shared_ptr<Shared>> table;
    {
        std::lock_guard guard(tableLock);
        std::shared_ptr<Shared> &entry = table[name];
        if (!entry) {
            entry = std::make_shared<Shared>();
            QString fileName = name;
            std::replace_if(
                fileName.begin(), fileName.end(), [](QChar c) { return c == QLatin1Char('/') || c.isNull(); },
                QLatin1Char('_'));
            entry->path = QFile::encodeName(
                StandardFolders::temporary() + QStringLiteral("/") + fileName + QStringLiteral(".lock"));
        }
        m_shared = entry;
    }
    const auto end = Clock::now() + std::chrono::milliseconds(milliseconds);
    if (!m_shared->threads.try_lock_until(end))
        return;
    m_held = m_shared->lockFile(end);
    if (!m_held)
        m_shared->threads.unlock();
}

NamedLock::~NamedLock()
{
    if (!m_held)
        return;
    flock(m_shared->file, LOCK_UN);
    m_shared->threads.unlock();
}

} // namespace platform
