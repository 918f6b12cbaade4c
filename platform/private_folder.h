#pragma once

#include <QString>

namespace platform {

// What StandardFolders needs to know of the operating system.

QString systemWideData();
QString userTemporaryFolder();

// Makes the folder when it is missing and answers it; raises std::runtime_error when others could write there.
QString ownerOnlyFolder(const QString &path);

} // namespace platform
