/*
 * Answers questions about files by converting the path with toNative and asking Qt. The two
 * existence checks have the server tried first, and whether something can be written is found out
 * by opening or creating a file.
 */
#include "files_and_folders.h"

#include "platform/native_path.h"
#include "server_paths.h"
#include "toolkit/core/error.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryFile>

using platform::NativePath::toNative;

bool UI_FileExists(const QString &fileName)
{
    // The server comes first: if it does not answer, the file system is not asked at all.
    return serverPaths().checkPath(fileName) && QFileInfo(toNative(fileName)).isFile();
}

bool UI_DirectoryExists(const QString &folder)
{
    return serverPaths().checkPath(folder) && QFileInfo(toNative(folder)).isDir();
}

bool UI_CanWriteFile(const QString &fileName)
{
    QFile file(toNative(fileName));
    // Asked before opening, because Append creates a missing file; only a file made by this test
    // is removed again.
    const bool wasThere = file.exists();
    const bool writable = file.open(QIODevice::Append);
    if (writable && !wasThere)
        file.remove();
    return writable;
}

bool UI_IsFolderWritable(const QString &folder)
{
    // The test file is deleted at the end of this statement, together with the temporary object.
    return QTemporaryFile(toNative(folder) + QStringLiteral("/chk-XXXXXX.tmp")).open();
}

bool UI_IsUrl(const QString &text)
{
    const qsizetype scheme = text.indexOf(QLatin1String("://"));
    return scheme >= 0 && text.left(scheme).compare(QLatin1String("file"), Qt::CaseInsensitive) != 0;
}

void UI_DeleteFiles(const QString &folder, const QString &mask)
{
    const QDir files(toNative(folder), mask, QDir::NoSort, QDir::Files | QDir::Hidden);
    for (const QString &name : files.entryList())
        QFile::remove(files.filePath(name));
}

QString UI_CreateTempFileName(const QString &folder, const QString &ending)
{
    // "xml" and ".xml" give the same ending.
    const QString point = ending.startsWith(u'.') ? QString() : QStringLiteral(".");
    QTemporaryFile file(toNative(folder) + QStringLiteral("/STY-XXXXXX") + point + ending);
    // The file stays when the object goes, which keeps the name taken.
    file.setAutoRemove(false);
    if (!file.open())
        throw toolkit::Error(folder + QStringLiteral(": ") + file.errorString());
    return file.fileName();
}
