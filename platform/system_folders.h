#pragma once

#include <QStringList>

namespace platform {

// Folders that belong to the operating system.
struct SystemFolders
{
    QStringList trees; // with all that lies in them
    QStringList folders; // themselves only: what lies below them may belong to programs and users

    static SystemFolders ofSystem();
};

} // namespace platform
