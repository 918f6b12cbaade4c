#pragma once

#include <QString>
#include <QStringList>

// All entries below the folder whose names hold no dot, as full paths: first those of a folder, then those of its
// sub-folders, by name. Plain files are among them. Folders with a dot are not listed, but searched; hidden ones are
// neither.
QStringList entriesWithoutExtension(const QString &folder);

// Writes the list, one path a line; false when that fails.
bool writeListing(const QString &path, const QStringList &entries);
