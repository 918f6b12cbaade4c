#include "native_path.h"

#include <QDir>
#include <QFileInfo>

namespace platform::NativePath {
namespace {

// The name under which the folder holds the part, or the part itself.
QString foundIn(const QString &folder, const QString &part)
{
    const QString path = folder + part;
    if (part == QLatin1String(".") || part == QLatin1String("..") || QFileInfo::exists(path)
        || QFileInfo(path).isSymLink())
        return part;
    const QStringList names = QDir(folder.isEmpty() ? QStringLiteral(".") : folder)
                                  .entryList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot);
    for (const QString &name : names) {
        if (name.compare(part, Qt::CaseInsensitive) == 0)
            return name;
    }
    return part;
}

} // namespace

QString toNative(const QString &stored)
{
    QString path = stored;
    path.replace(QLatin1Char('\\'), QLatin1Char('/'));
    if (QFileInfo::exists(path))
        return path;

    QString result;
    bool exists = true;
    const QStringList parts = path.split(QLatin1Char('/'));
    for (int i = 0; i < parts.size(); ++i) {
        const QString &part = parts.at(i);
        if (exists && !part.isEmpty()) {
            const QString found = foundIn(result, part);
            result += found;
            exists = QFileInfo::exists(result);
        } else {
            result += part;
        }
        if (i + 1 < parts.size())
            result += QLatin1Char('/');
    }
    return result;
}

QString toStored(const QString &native)
{
    QString path = native;
    return path.replace(QLatin1Char('/'), QLatin1Char('\\'));
}

} // namespace platform::NativePath
