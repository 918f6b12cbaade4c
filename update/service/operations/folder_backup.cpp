#include "folder_backup.h"

#include "common/files/zip_archive.h"
#include "local_path.h"
#include "platform/file_operations.h"
#include "service_log.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

QString refusalOf(
    const QString &source, const QString &archive, bool deleteAfter, const ProtectedFolders &protectedFolders)
{
    // The user's backups may lie on a share.
    const QString folder = QFileInfo(archive).path();
    if (protectedFolders.IsProtectedFolder(folder, ProtectedFolders::Network::Allowed))
        return u"Unable to copy in "_s + folder;
    if (!deleteAfter)
        return {};
    const bool wouldDeleteItself = resolvedPath(archive).startsWith(source + u'/');
    return wouldDeleteItself || protectedFolders.IsProtectedFolder(source) ? u"Unable to delete "_s + source
                                                                           : QString();
}

// What is locked may stay: the archive is good all the same.
void emptyFolder(const QString &folder, const QString &keepName)
{
    const auto left = platform::FileOperations::deleteTree(folder, {.sparedFile = keepName});
    for (const platform::FileOutcome &file : left)
        logStep(u"Not removed after the backup: "_s + file.path + u' ' + file.errorText());
}

} // namespace

StepResult eseguiBackup(const BackupOrder &order, const ProtectedFolders &protectedFolders)
{
    const QString name = u"eseguiBackup: "_s;
    try {
        // Of a link the folder behind it is meant, also where it is emptied.
        const QString source = resolvedPath(localPath(order.source));
        const QString archive = localPath(order.backupFolder + u'/' + order.zipName);
        const QString refusal = refusalOf(source, archive, order.deleteAfter, protectedFolders);
        if (!refusal.isEmpty())
            return {false, refusal};
        if (order.source.trimmed().isEmpty() || !QFileInfo(source).isDir())
            return {false, name + u"No source "_s + order.source};

        writeZipArchive(archive, source);
        logStep(u"result backup: 0"_s);
        if (order.deleteAfter)
            emptyFolder(source, order.keepName);
        return {true, name + u"OK"_s};
    } catch (const std::exception &error) {
        return {false, name + QString::fromUtf8(error.what())};
    }
}
