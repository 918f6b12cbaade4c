#pragma once

#include "service_message.h"

// Makes the requests that the programs of this system send to the upgrade service. The service carries them out with
// full rights, refuses protected folders, and answers when it is done.
namespace ServiceRequests {

struct FileCopy
{
    QString source;
    QString target = {};
    bool deleteSource = false;
    bool replaceTarget = true;
    bool ignoreReadOnly = true;
    bool scheduleLocked = false; // what is locked now is done when the service next starts
};
// Raises toolkit::Error without a target: the service would take that for a deletion.
ServiceMessage copyFile(const FileCopy &copy);
ServiceMessage deleteFile(const QString &path, bool ignoreReadOnly = true, bool scheduleLocked = false);

ServiceMessage copyFolder(const QString &source, const QString &target, bool replaceTarget = true);
ServiceMessage deleteFolder(const QString &folder);

struct Backup
{
    QString source;
    QString folder;
    QString archiveName;
    bool emptySource = false;
};
ServiceMessage backUp(const Backup &backup);

struct ProgramRun
{
    QString program; // file name alone
    QString parameters;
    QString folder;
    bool wait = true; // the answer then tells how the program ended
};
ServiceMessage runProgram(const ProgramRun &run);

struct RemoteFile
{
    QString remoteName; // follows the address as it is
    QString localPath;
};
struct UpdateDownload
{
    QString address;
    RemoteFile package;
    RemoteFile version;
    RemoteFile checksum;
};
ServiceMessage downloadUpdate(const UpdateDownload &download);
ServiceMessage downloadState();

} // namespace ServiceRequests
