#pragma once

#include "stored_image.h"

// The icons that the host client may bring along: files named after the objects, in the folder "mirvalicons" beside the
// program. Once it is loaded, icons come from nowhere else.
class IconLibrary
{
public:
    void load(); // stays unloaded without the folder
    void unload();
    bool isLoaded() const { return !m_folder.isEmpty(); }

    // Of the object, else of its parameter, its type, or the default icon.
    QImage find(const QString &type, const QString &parameter, const QString &code);

private:
    const StoredImage &resource(const QString &name);

    QString m_folder;
    QHash<QString, StoredImage> m_read;
};
