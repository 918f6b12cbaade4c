#pragma once

#include <QString>

namespace platform {

// Names for files and folders that are still being written. They tell which process writes, so that what a
// killed one left behind is known and can go.

// A new name at every call; without a folder.
QString unfinishedName();
bool isUnfinishedName(const QString &name);

// An unfinished name beside the target, from where it can be renamed in one step. The first call for a folder
// clears away what dead processes of this machine left there.
QString unfinishedPathFor(const QString &target);
void clearLeftovers(const QString &folder);

} // namespace platform
