#pragma once

#include "protected_folders.h"
#include "restart_list.h"

// What keeps the work on files within its bounds, shared by all requests.
struct FileSurroundings
{
    ProtectedFolders protectedFolders;
    RestartList restartList;
};
