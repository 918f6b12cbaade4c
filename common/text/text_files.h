#pragma once

#include <QString>

// Text files in the code page of the host link. Paths may be stored ones, with "\".

// Replaces the file with the text as it is. False when that fails: the former file is then still there.
bool UI_SaveTextToFile(const QString &fileName, const QString &text);

// All lines, joined by CR LF; empty when the file cannot be read.
QString UI_LoadTextFromFile(const QString &fileName);
