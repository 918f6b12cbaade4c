#include "standard_folders.h"

#include "private_folder.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>

namespace platform::StandardFolders {
namespace {

// Empty when the folders stand where the system puts them.
QString movedTo(const char *name)
{
    const QString root = qEnvironmentVariable("KORVO_FOLDERS");
    return root.isEmpty() ? QString() : root + QLatin1Char('/') + QLatin1String(name);
}

QString existing(const QString &folder)
{
    QDir().mkpath(folder);
    return folder;
}

} // namespace

QString applicationData()
{
    const QString moved = movedTo("AppData");
    return existing(moved.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) : moved);
}

QString commonApplicationData()
{
    const QString moved = movedTo("ProgramData");
    return moved.isEmpty() ? systemWideData() : existing(moved);
}

QString program()
{
    return QCoreApplication::applicationDirPath();
}

QString temporary()
{
    const QString moved = movedTo("Temp");
    return ownerOnlyFolder(moved.isEmpty() ? userTemporaryFolder() : moved);
}

} // namespace platform::StandardFolders
