#include "file_task.h"

#include "local_path.h"
#include "service_log.h"
#include "update/common/system_error_text.h"

#include <QDir>
#include <QFileInfo>

using namespace Qt::StringLiterals;
using platform::FileOutcome;
using platform::FileProblem;
namespace FileOperations = platform::FileOperations;

namespace {

const QString lineEnd = u"\r\n"_s;

// Clears the read-only attribute where that is allowed; answers why the file cannot be written, empty when it can.
QString makeWritable(const QString &path, bool ignoreReadOnly, const QString &verb, const QString &colon)
{
    if (!FileOperations::isReadOnly(path))
        return {};
    if (!ignoreReadOnly)
        return u"Unable to "_s + verb + u" read-only file"_s + colon + path;
    if (!FileOperations::setReadOnly(path, false))
        return u"Unable to remove read-only attribute on file"_s + colon + path;
    return {};
}

} // namespace

FileTask::FileTask(const Request &request, FileSurroundings &surroundings)
    : m_request(request)
    , m_source(localPath(request.source))
    , m_target(localPath(request.target))
    , m_surroundings(surroundings)
{
}

StepResult FileTask::CopyOrDeleteFile()
{
    try {
        if (m_request.source.trimmed().isEmpty())
            return {false, u"The first parameter (FileInp) is empty"_s};
        if (const QFileInfo source(m_source); !source.isFile() && !source.isSymLink())
            return {false, u"The file: "_s + m_source + u" Does Not Exist"_s};
        return m_request.target.trimmed().isEmpty() ? deleteOnly() : copy();
    } catch (const std::exception &error) {
        return {false,
            u"Error copying file: "_s + m_source + lineEnd + u"into : "_s + m_target + lineEnd
                + QString::fromUtf8(error.what())};
    }
}

StepResult FileTask::deleteOnly()
{
    if (m_surroundings.protectedFolders.IsProtectedFolder(QFileInfo(m_source).path()))
        return {false, u"Unable to delete "_s + m_source};
    const QString refusal = makeWritable(m_source, m_request.ignoreReadOnly, u"delete"_s, u": "_s);
    if (!refusal.isEmpty())
        return {false, refusal};

    const FileOutcome deleted = FileOperations::deleteFile(m_source);
    if (deleted)
        return {true, u"File "_s + m_source + u" succesfully removed "_s};
    if (deleted.problem == FileProblem::Locked && m_request.scheduleLocked) {
        m_surroundings.restartList.add({m_source});
        return {true, u"File "_s + m_source + u" succesfully removed (MOVEFILE_DELAY_UNTIL_REBOOT)"_s};
    }
    return {false, u"Unable to delete file: "_s + m_source + u' ' + GetSystemErrorText(deleted.systemError)};
}

StepResult FileTask::copy()
{
    const QString refusal = targetRefusal();
    if (!refusal.isEmpty())
        return {false, refusal};

    const QString done = u"File Copy operation completed successfully - "_s + m_source + u" -> "_s + m_target;
    if (isOntoItself())
        return {true, done};

    // Of a link its file is copied: the link itself may lead nowhere from the target's folder.
    const auto existing = m_request.replaceTarget ? FileOperations::Existing::Replace : FileOperations::Existing::Keep;
    const FileOutcome copied = FileOperations::copyFile(QFileInfo(m_source).canonicalFilePath(), m_target, existing);
    if (!copied)
        return copyFailed(copied);
    const StepResult deleted = m_request.deleteSource ? deleteCopied() : StepResult{true, {}};
    return deleted.done ? StepResult{true, deleted.text + done} : deleted;
}

QString FileTask::targetRefusal() const
{
    const QString folder = QFileInfo(m_target).path();
    const ProtectedFolders &protectedFolders = m_surroundings.protectedFolders;
    if (protectedFolders.IsProtectedFolder(folder))
        return u"Unable to copy in "_s + folder;
    if (m_request.deleteSource && protectedFolders.IsProtectedFolder(QFileInfo(m_source).path()))
        return u"Unable to delete "_s + m_source;
    if (QFileInfo(m_target).isFile()) {
        if (!m_request.replaceTarget)
            return u"The file: "_s + m_target + u" Already Exist"_s;
        const QString refusal = makeWritable(m_target, m_request.ignoreReadOnly, u"copy on"_s, u": "_s);
        if (!refusal.isEmpty())
            return refusal;
    }
    return QDir().mkpath(folder) ? QString() : u"Unable to create dir: "_s + folder;
}

bool FileTask::isOntoItself() const
{
    const QFileInfo source(m_source), target(m_target);
    return source.fileName() == target.fileName() && resolvedPath(source.path()) == resolvedPath(target.path());
}

StepResult FileTask::copyFailed(const FileOutcome &outcome)
{
    if (outcome.problem == FileProblem::Locked && m_request.scheduleLocked) {
        m_surroundings.restartList.add({m_source, m_target, m_request.replaceTarget});
        return {true, scheduled};
    }
    return {false,
        u"Unable to Copy file: "_s + m_source + lineEnd + u"into : "_s + m_target + lineEnd
            + GetSystemErrorText(outcome.systemError)};
}

StepResult FileTask::deleteCopied()
{
    const QString refusal = makeWritable(m_source, m_request.ignoreReadOnly, u"delete"_s, u" : "_s);
    if (!refusal.isEmpty())
        return {false, refusal};
    const FileOutcome written = FileOperations::writeToDisk(m_target);
    const FileOutcome deleted = written ? FileOperations::deleteFile(m_source) : written;
    if (deleted.problem == FileProblem::Locked && m_request.scheduleLocked)
        m_surroundings.restartList.add({m_source});
    else if (!deleted) // the copy is there, which is what the client asked for
        return {true,
            u"Unable to delete file: "_s + m_source + lineEnd + GetSystemErrorText(deleted.systemError) + lineEnd};
    return {true, u"File "_s + m_source + u" succesfully removed"_s + lineEnd};
}

void finishScheduledFiles(FileSurroundings &surroundings)
{
    const QList<RestartList::Entry> entries = surroundings.restartList.entries();
    for (const RestartList::Entry &entry : entries) {
        const FileTask::Request request{.source = entry.source,
            .target = entry.target,
            .ignoreReadOnly = true,
            .replaceTarget = entry.replaceTarget,
            .deleteSource = true};
        const bool isDone = entry.isOutdated() || FileTask(request, surroundings).CopyOrDeleteFile().done;
        logStep(u"Left from the last run: "_s + entry.source + u' ' + entry.target + (isDone ? u" done"_s : u""_s));
        // What is still locked waits for the next start.
        if (!isDone && QFileInfo::exists(entry.source))
            continue;
        try {
            surroundings.restartList.remove(entry);
        } catch (const std::exception &error) { // a full disk must not keep the service from starting
            logStep(QString::fromUtf8(error.what()));
        }
    }
}
