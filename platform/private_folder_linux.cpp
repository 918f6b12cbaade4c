#include "private_folder.h"

#include <QDir>
#include <QFile>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

QString systemWideData()
{
    return QStringLiteral("/var/lib");
}

QString userTemporaryFolder()
{
    // Not from TMPDIR: programs started by others must meet in the same place.
    return QStringLiteral("/tmp/korvo-%1").arg(geteuid());
}

QString ownerOnlyFolder(const QString &path)
{
    const QByteArray name = QFile::encodeName(path);
    if (mkdir(name.constData(), 0700) != 0 && errno == ENOENT) {
        QDir().mkpath(QFileInfo(path).path());
        mkdir(name.constData(), 0700);
    }
    // Anyone can make a folder or a link in /tmp before us and read or change what programs put there.
    struct stat info;
    if (lstat(name.constData(), &info) != 0 || !S_ISDIR(info.st_mode) || info.st_uid != geteuid())
        throw std::runtime_error("The temporary folder " + name.toStdString() + " belongs to somebody else.");
    if (info.st_mode & 077)
        chmod(name.constData(), 0700);
    return path;
}

} // namespace platform
