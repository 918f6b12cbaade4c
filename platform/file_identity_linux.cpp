#include "file_identity.h"

#include <QFile>
#include <sys/stat.h>

namespace platform {

// The time of the last change alone would not do: the system's clock for it ticks only every few milliseconds. The
// number of the device is left out, since it may be another one after the next start of the system.
QString fileIdentity(const QString &path)
{
    struct stat status;
    if (stat(QFile::encodeName(path).constData(), &status) != 0)
        return {};
    return QStringLiteral("%1:%2.%3")
        .arg(quint64(status.st_ino))
        .arg(qint64(status.st_ctim.tv_sec))
        .arg(qint64(status.st_ctim.tv_nsec));
}

} // namespace platform
