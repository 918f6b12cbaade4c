#pragma once

#include <QStringList>

namespace platform {

// Folders that belong to the operating system.
struct SystemFolders
{
    QStringList trees; // with all that lies in them
    QStringList folders; // themselves only: programs live in folders below them

    static SystemFolders ofSystem();
};

} // namespace platform
