/*
 * Turns dropped local files into two lists of equal order, so that the second name belongs to the
 * second path; other links are skipped, and without files the result is "*FILE() *FILENAME()".
 */
#include "dropped_files.h"

#include "platform/native_path.h"

#include <QFileInfo>
#include <QStringList>
#include <QUrl>

QString GetDroppedFileNames(const QMimeData &dropped)
{
    QStringList paths;
    QStringList names;
    for (const QUrl &url : dropped.urls()) {
        if (!url.isLocalFile())
            continue;
        paths.append(platform::NativePath::toStored(url.toLocalFile()));
        names.append(QFileInfo(url.toLocalFile()).fileName());
    }
    return QStringLiteral("*FILE(") + paths.join(u'|') + QStringLiteral(") *FILENAME(") + names.join(u'|') + u')';
}
