#pragma once

#include "icon_folder.h"
#include "icon_library.h"
#include "stored_image.h"

#include <QFuture>
#include <QObject>

class XmlNode;

enum tUIImageType {
    ImgIcon, // small, from the icon files beside the program
    ImgImage, // any size: a file, an address, or what the host places for an object
};

// Turns objects of the host, files and addresses into pictures, and keeps them in memory. Icons come from files beside
// the program. For an image the host may have to be asked, which takes its time: never ask for one while painting.
//
// Some objects are drawn or come from elsewhere: "J1;PATHFILE" is a file, "J1;PATHDIR" a folder, "J1;COL" a colour,
// "J4;BAR" and "J4;PIE" small charts. What is not found is a null image. Main thread.
class TUIGetImage
{
public:
    // Folders with a separator at their end.
    QString DirIcon;
    QString DirImage;
    QString DefaultImageName = QStringLiteral("Default"); // icon file of a type or parameter without its own
    bool CacheActive = false;

    TUIGetImage() = default;
    ~TUIGetImage();
    TUIGetImage(const TUIGetImage &) = delete;
    TUIGetImage &operator=(const TUIGetImage &) = delete;

    // The one of this program, which its start configures.
    static TUIGetImage &shared();

    // Without allowCached the picture is read again.
    QImage GetImage(
        const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType, bool allowCached = true);

    // The icon of a menu entry, node or group: what its attribute "i" or "I" names (a file, or an object as
    // "type;parameter;code"), else the icon of its object.
    QImage iconFor(const XmlNode &node, const ObjectKey &object);

    // The file's bytes, or those of a gray copy; empty when there is none. Path becomes the file's name.
    QByteArray GetImageStream(const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType,
        QString &Path, bool allowCached, bool Monochrome);

    // The picture and its gray copy side by side, in a square of that size (its own when negative).
    QImage GetGlyph(const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType, int Dim);
    QImage GetHotTrackedImage(
        const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType, bool HotTracked);

    // "LOAD" or "UNLOAD" the host client's icon library.
    void DLLLibraryCall(const QString &Param);

    // Reads all icons of a type, or all pictures of a folder, in the background.
    void PreLoadIcons(const QString &StartDir);
    void PreLoadImages(const QString &StartDir);

    void ClearImageCache() { m_images.clear(); }
    void ClearIconCache();

private:
    QString pictureFile(const QString &code) const;
    QImage findIcon(const ObjectKey &object, bool allowCached);
    QImage findPicture(const ObjectKey &object, bool allowCached, bool askHost);
    StoredImage findStored(ObjectKey object, tUIImageType kind, bool allowCached);
    const StoredImage *cached(ImageCache &cache, const QString &key, bool allowCached) const;
    QImage keep(ImageCache &cache, const QString &key, const StoredImage &image);
    void preload(const QString &folder, const QString &type, ImageCache &cache);

    ImageCache m_images;
    ImageCache m_icons;
    IconFolder m_iconFolder;
    IconLibrary m_library;
    QObject m_watchers; // owns those that wait for preloads
    QList<QFuture<ImageCache>> m_preloads;
};
