#pragma once

#include <QString>

// Shows a file in the program that the user has for it, and tells him when that cannot be done.
bool UI_OpenDocument(const QString &fileName);
