#pragma once

#include "common/card/object_key.h"

// The icon files beside the program: type\parameter\code.PNG (or .GIF), with more general ones to fall back on.

// The file for an object, empty when there is none. defaultName is the file of a type or parameter without its own.
QString findIconFile(const QString &folder, const ObjectKey &object, const QString &defaultName);

// False also for names without a file part and on servers that do not answer.
bool GenericImageExists(const QString &fileName);
// Looks for the ".GIF" beside a missing ".PNG" and then changes the name.
bool IconExists(QString &fileName);
