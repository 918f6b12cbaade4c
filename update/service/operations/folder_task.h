#pragma once

#include "protected_folders.h"
#include "step_result.h"

// Copies a folder tree, or deletes the source when DirOut is blank, "\" or "DELETE".
StepResult CopyOrDeleteFolder(
    const QString &DirInp, const QString &DirOut, bool ReplaceTarget, const ProtectedFolders &protectedFolders);
