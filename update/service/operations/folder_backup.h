#pragma once

#include "protected_folders.h"
#include "step_result.h"

struct BackupOrder
{
    QString source;
    QString backupFolder;
    bool deleteAfter = false;
    QString keepName; // a file directly in the source that stays when it is emptied
    QString zipName;
};

// Zips a folder tree and, where asked for, empties the folder once the archive is complete. An earlier archive of that
// name is there until the new one takes its place.
StepResult eseguiBackup(const BackupOrder &order, const ProtectedFolders &protectedFolders);
