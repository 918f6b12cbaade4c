#pragma once

#include <QString>

// Writes "jc.bat" into the folder, with a line for each of its Java sources, runs it and waits for its end. How the
// compiler fares is not looked at: it tells the user itself.
void compileFolder(const QString &folder);
