#include "append_file.h"

#include <QFile>
#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace platform {

AppendFile::AppendFile(const QString &path)
    : m_file(open(QFile::encodeName(path).constData(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0666))
{
}

AppendFile::~AppendFile()
{
    if (isOpen())
        close(int(m_file));
}

qint64 AppendFile::size() const
{
    return lseek(int(m_file), 0, SEEK_END);
}

bool AppendFile::write(const QByteArray &bytes)
{
    for (qsizetype done = 0; done < bytes.size();) {
        const ssize_t count = ::write(int(m_file), bytes.constData() + done, size_t(bytes.size() - done));
        if (count < 0 && errno != EINTR)
            return false;
        done += std::max<ssize_t>(count, 0);
    }
    return true;
}

} // namespace platform
