#pragma once

#include <QString>

// The one reading of a path in a request: full, with this machine's separators, without "." and "..". What is tested
// against protected folders and what is worked on have to be the same. Network paths still begin with "//".
QString localPath(const QString &text);

// Where the path really leads, through all links; its last parts need not exist yet. Empty when that cannot be told.
QString resolvedPath(const QString &path);
