#pragma once

#include "common/card/object_key.h"

#include <QHash>

// The icon files beside the program: type\parameter\code.PNG (or .GIF), with more general ones to fall back on. Most
// objects have no icon of their own, so each folder is read once and not asked for every name.
class IconFolder
{
public:
    // The file for an object, empty when there is none. defaultName is the file of a type or parameter without its own.
    QString find(const QString &root, const ObjectKey &object, const QString &defaultName);

    // Reads the folders again at the next search.
    void forget() { m_folders.clear(); }

private:
    using Files = QHash<QString, QString>; // paths by names in capitals

    QString existing(const QString &path);
    const Files &filesIn(const QString &folder);

    QHash<QString, Files> m_folders;
};
