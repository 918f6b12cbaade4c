/*
 * Walks a folder tree and collects its pictures in a cache of its own, which is handed back at the
 * end. Nothing is shared with the caller but the stop function, which is held by reference and
 * must outlive the walk.
 */
#include "image_preload.h"

#include "image_names.h"

#include <QDir>

namespace {

class PictureReader
{
public:
    PictureReader(bool onlyIcons, const std::function<bool()> &stop)
        : m_onlyIcons(onlyIcons)
        , m_stop(stop)
    {
    }

    void read(const QDir &folder, const QString &type, const QString &parameter)
    {
        for (const QFileInfo &file : folder.entryInfoList(QDir::Files)) {
            // This leaves the current folder only. The callers go on to their next folders, where
            // the first file asks stop() again; what was read until then is still returned.
            if (m_stop())
                return;
            if (isWanted(extensionOf(file.fileName())))
                pictures.insert(ImageCache::keyOf(type, parameter, file.completeBaseName()),
                    StoredImage::fromFile(file.filePath()));
        }
        // Links are left out, as one that leads back up would make the recursion endless.
        for (const QString &name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
            // Starting without a type, VO\COD_AGG\7.png gets the key of VO;COD_AGG;7. Folders
            // below the parameter keep both names, and only the file's own name still counts.
            const bool isType = type.isEmpty();
            const bool isParameter = !isType && parameter.isEmpty();
            read(QDir(folder.filePath(name)), isType ? name : type, isParameter ? name : parameter);
        }
    }

    ImageCache pictures;

private:
    bool isWanted(const QString &extension) const
    {
        return !m_onlyIcons || extension == QLatin1String("GIF") || extension == QLatin1String("PNG");
    }

    const bool m_onlyIcons;
    const std::function<bool()> &m_stop;
};

} // namespace

ImageCache readPictures(const QString &folder, const QString &type, bool onlyIcons, const std::function<bool()> &stop)
{
    PictureReader reader(onlyIcons, stop);
    reader.read(QDir(folder), type, QString());
    return reader.pictures;
}
