#pragma once

#include <QImage>
#include <QString>

// Small pictures that come from the desktop, 16 pixels wide.

// By their numbers in Windows: 4 and 5 are a closed and an open folder, -1 is a gray dot; null for all others.
QImage GetSystemIcon(int index);

// What the desktop shows for a file, or with "PATHDIR" for a folder; null when there is none of that name.
QImage GetFileSystemIcon(const QString &parameter, const QString &path);
