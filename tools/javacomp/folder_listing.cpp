#include "folder_listing.h"

#include <QDir>
#include <QFile>

QStringList entriesWithoutExtension(const QString &folder)
{
    QStringList listed, below;
    const QDir::SortFlags byName = QDir::Name | QDir::IgnoreCase;
    for (const QFileInfo &entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot, byName)) {
        if (!entry.fileName().contains(u'.'))
            listed += entry.filePath();
        if (entry.isDir() && !entry.isSymLink())
            below += entriesWithoutExtension(entry.filePath());
    }
    return listed + below;
}

bool writeListing(const QString &path, const QStringList &entries)
{
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Text))
        return false;
    for (const QString &entry : entries)
        file.write(entry.toLocal8Bit() + '\n');
    return file.flush();
}
