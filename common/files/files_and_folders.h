#pragma once

#include <QString>

// Questions about files and folders whose paths come from hosts, documents and settings: with "\" and in any case, also
// on file servers, which are tried first (see server_paths.h). Copying, moving and deleting is in
// platform/file_operations.h.

bool UI_FileExists(const QString &fileName);
bool UI_DirectoryExists(const QString &folder);

// Whether the file could be written; what stands in it stays.
bool UI_CanWriteFile(const QString &fileName);
bool UI_IsFolderWritable(const QString &folder);

// "http://…", but not "file://…".
bool UI_IsUrl(const QString &text);

// The files of a folder whose names fit ("*.hst"), never its sub-folders.
void UI_DeleteFiles(const QString &folder, const QString &mask);

// A new empty file of a name that nobody has yet, with this ending ("xml"). Whoever asked for it deletes it.
QString UI_CreateTempFileName(const QString &folder, const QString &ending);
