#include "folder_task.h"

#include "local_path.h"
#include "platform/file_operations.h"
#include "update/common/system_error_text.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;
namespace FileOperations = platform::FileOperations;

namespace {

StepResult copyFolder(
    const QString &source, const QString &target, bool replaceTarget, const ProtectedFolders &protectedFolders)
{
    if (QFileInfo(target).isDir() && !replaceTarget)
        return {false, u"The directory: "_s + target + u" Already Exist"_s};
    if (protectedFolders.IsProtectedFolder(target))
        return {false, u"Unable to copy in "_s + target};
    if (const platform::FileOutcome copied = FileOperations::copyTree(source, target); !copied) {
        return {false,
            u"Unable to Copy Directory: "_s + source + u"\r\ninto : "_s + target + u"\r\n"_s + copied.path + u' '
                + GetSystemErrorText(copied.systemError)};
    }
    return {true, u"Directory Copy Completed successfully - "_s + source + u" -> "_s + target};
}

StepResult deleteFolder(const QString &folder, const ProtectedFolders &protectedFolders)
{
    if (protectedFolders.IsProtectedFolder(folder))
        return {false, u"Unable to delete "_s + folder};
    const std::vector<platform::FileOutcome> left = FileOperations::deleteTree(folder);
    if (!left.empty()) {
        return {false,
            u"Unable to delete "_s + folder + u" - "_s + left.front().path + u' '
                + GetSystemErrorText(left.front().systemError)};
    }
    return {true, u"Directory "_s + folder + u" succesfully removed "_s};
}

} // namespace

StepResult CopyOrDeleteFolder(
    const QString &DirInp, const QString &DirOut, bool ReplaceTarget, const ProtectedFolders &protectedFolders)
{
    const QString target = DirOut.trimmed();
    const bool isDeletion = target.isEmpty() || target == u"\\"_s || target == u"DELETE"_s;
    try {
        // "/" is the root here, never an empty text: the table of protected folders refuses it.
        if (DirInp.trimmed().isEmpty() || DirInp.trimmed() == u"\\"_s)
            return {false, u"The first parameter (DirInp) is empty"_s};
        if (!QFileInfo(localPath(DirInp)).isDir())
            return {false, u"Directory :"_s + localPath(DirInp) + u" Does Not Exist"_s};
        return isDeletion ? deleteFolder(localPath(DirInp), protectedFolders)
                          : copyFolder(localPath(DirInp), localPath(DirOut), ReplaceTarget, protectedFolders);
    } catch (const std::exception &error) {
        if (isDeletion)
            return {false, u"Error removing Directory: "_s + DirInp};
        return {false,
            u"Error copying Directory: "_s + DirInp + u"\r\ninto : "_s + DirOut + u"\r\n"_s
                + QString::fromUtf8(error.what())};
    }
}
