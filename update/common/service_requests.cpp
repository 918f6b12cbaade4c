#include "service_requests.h"

#include "service_names.h"
#include "toolkit/core/error.h"
#include "toolkit/core/format_settings.h"

#include <QDateTime>
#include <QDir>

using namespace Qt::StringLiterals;

namespace ServiceRequests {
namespace {

ServiceMessage request(QLatin1String key, const QMap<QString, QString> &values)
{
    const QString mask = toolkit::FormatSettings::current().shortDateFormat + u" hh:nn:ss"_s;
    ServiceMessage message{toolkit::formatDate(mask, QDateTime::currentDateTime()), values};
    message.values[ServiceNames::request] = key;
    return message;
}

QString flag(bool set)
{
    return set ? u"S"_s : u"N"_s;
}

QString folderText(const QString &folder)
{
    const QString text = folder.trimmed();
    const bool complete = text.isEmpty() || text.endsWith(u'/') || text.endsWith(u'\\');
    return complete ? text : text + QDir::separator();
}

void demandTarget(const QString &target)
{
    if (target.trimmed().isEmpty())
        throw toolkit::Error(u"There is no target to copy to."_s);
}

ServiceMessage fileRequest(const FileCopy &copy)
{
    return request(ServiceNames::copyFile,
        {{ServiceNames::sourceFile, copy.source.trimmed()}, {ServiceNames::targetFile, copy.target.trimmed()},
            {ServiceNames::deleteSource, flag(copy.deleteSource)},
            {ServiceNames::replaceTarget, flag(copy.replaceTarget)},
            {ServiceNames::ignoreReadOnly, flag(copy.ignoreReadOnly)},
            {ServiceNames::scheduleLocked, flag(copy.scheduleLocked)}});
}

} // namespace

ServiceMessage copyFile(const FileCopy &copy)
{
    demandTarget(copy.target);
    return fileRequest(copy);
}

ServiceMessage deleteFile(const QString &path, bool ignoreReadOnly, bool scheduleLocked)
{
    return fileRequest({.source = path, .ignoreReadOnly = ignoreReadOnly, .scheduleLocked = scheduleLocked});
}

ServiceMessage copyFolder(const QString &source, const QString &target, bool replaceTarget)
{
    demandTarget(target);
    return request(ServiceNames::copyFolder,
        {{ServiceNames::sourceFolder, folderText(source)}, {ServiceNames::targetFolder, folderText(target)},
            {ServiceNames::replaceTarget, flag(replaceTarget)}});
}

ServiceMessage deleteFolder(const QString &folder)
{
    return request(ServiceNames::copyFolder,
        {{ServiceNames::sourceFolder, folderText(folder)}, {ServiceNames::targetFolder, QString()},
            {ServiceNames::replaceTarget, flag(true)}});
}

ServiceMessage backUp(const Backup &backup)
{
    return request(ServiceNames::backup,
        {{ServiceNames::backupSource, folderText(backup.source)},
            {ServiceNames::backupFolder, folderText(backup.folder)}, {ServiceNames::archiveName, backup.archiveName},
            {ServiceNames::keptName, QString()}, {ServiceNames::emptySource, flag(backup.emptySource)},
            {ServiceNames::answer, flag(false)}});
}

ServiceMessage runProgram(const ProgramRun &run)
{
    return request(ServiceNames::runOther,
        {{ServiceNames::program, run.program.trimmed()}, {ServiceNames::parameters, run.parameters.trimmed()},
            {ServiceNames::programFolder, folderText(run.folder)}, {ServiceNames::wait, flag(run.wait)}});
}

ServiceMessage downloadUpdate(const UpdateDownload &download)
{
    return request(ServiceNames::downloadUpdate,
        {{ServiceNames::address, download.address}, {ServiceNames::remoteName, download.package.remoteName},
            {ServiceNames::localFile, download.package.localPath},
            {ServiceNames::remoteVersion, download.version.remoteName},
            {ServiceNames::localVersion, download.version.localPath},
            {ServiceNames::remoteChecksum, download.checksum.remoteName},
            {ServiceNames::localChecksum, download.checksum.localPath},
            // Older services waited between the parts of a transfer; the values still have to be numbers.
            {ServiceNames::bufferSize, u"8"_s}, {ServiceNames::pause, u"1000"_s},
            {ServiceNames::connectionKind, u"3"_s}});
}

ServiceMessage downloadState()
{
    return request(ServiceNames::downloadState, {});
}

} // namespace ServiceRequests
