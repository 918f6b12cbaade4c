/*
 * Resolves an object of type, parameter and code to a picture by sorting it into a kind: drawn
 * chart or colour, system icon, icon file, or picture from a file, address or host. GetImage()
 * decodes for display, with findIcon() and findPicture() behind it; GetImageStream() hands out
 * bytes through findStored(), which follows rules of its own. Both ways share the caches m_icons
 * and m_images, which are used only while CacheActive is set. Background preloads fill the same
 * caches, but their results are merged only through a watcher's signal, so the worker never
 * touches them.
 */
#include "image_provider.h"

#include "common/card/object_key.h"
#include "common/paint/chart_bitmaps.h"
#include "common/xml/xml_attributes.h"
#include "glyph_effects.h"
#include "image_names.h"
#include "image_preload.h"
#include "platform/native_path.h"
#include "remote_images.h"
#include "shell_icons.h"

#include <QCoreApplication>
#include <QFutureWatcher>
#include <QtConcurrentRun>

namespace {

bool is(const ObjectKey &object, const char *type, const char *parameter)
{
    return object.type.compare(QLatin1String(type), Qt::CaseInsensitive) == 0
        && object.parameter.compare(QLatin1String(parameter), Qt::CaseInsensitive) == 0;
}

bool isFile(const ObjectKey &object)
{
    return is(object, "J1", "PATHFILE");
}

bool isChart(const ObjectKey &object)
{
    return is(object, "J4", "BAR") || is(object, "J4", "PIE");
}

// Dots of a colour stand under the names of the colours; their icons belong to an object of their own.
QString iconOfColourName(const QString &name)
{
    static const QHash<QString, QString> codes = {
        {QStringLiteral("ROSSO"), QStringLiteral("000011")},
        {QStringLiteral("VERDE"), QStringLiteral("000012")},
        {QStringLiteral("GIALLO"), QStringLiteral("000010")},
        {QStringLiteral("GRIGIO"), QStringLiteral("000046")},
        {QStringLiteral("BLU"), QStringLiteral("000014")},
        {QStringLiteral("AZZURRO"), QStringLiteral("000014")},
        {QStringLiteral("ARANCIO"), QStringLiteral("000013")},
    };
    return codes.value(name.toUpper());
}

QImage chart(const ObjectKey &object)
{
    // The caller has made sure that the object is a bar or a pie; whatever is not a bar is drawn
    // as a pie.
    const auto draw = is(object, "J4", "BAR") ? &UI_CreateChartBitmap : &UI_CreatePieBitmap;
    return draw(object.code, QSize(100, 20), BgrColour(0x808080), 0);
}

QImage colourField(const QString &colour)
{
    QImage picture(16, 16, QImage::Format_RGB32);
    picture.fill(UI_StrToColor(colour).toQColor());
    return picture;
}

// Cleans the last part of a path; an address stays as it is.
QString withCleanFileName(const QString &path)
{
    if (isPictureAddress(path))
        return path;
    // Only the part after the last separator is cleaned, so the folders keep their names and the
    // separators survive.
    const qsizetype name = fileNameStart(path);
    QString fileName = path.mid(name);
    while (fileName.endsWith(QLatin1Char(' ')))
        fileName.chop(1);
    return path.left(name) + UI_NormalizeStringForFileSystemInt(fileName, true, true);
}

bool hasPictureEnding(const QString &path)
{
    // Four characters cover both lengths of ending: ".png" becomes "PNG" once the point is
    // removed, and "jpeg" becomes "JPEG".
    return isHandledImage(path.right(4).toUpper().remove(QLatin1Char('.')));
}

// Objects of the system itself ("J1" …) keep their codes; those of the host become names of files.
void cleanForIconFolder(ObjectKey &object)
{
    if (object.type.size() > 1 && object.type[0] == QLatin1Char('J') && object.type[1].isDigit())
        return;
    for (QString *part : {&object.type, &object.parameter, &object.code})
        *part = UI_NormalizeStringForFileSystem(*part, true);
}

// Icons of object types ("OG" and the type's own codes) are asked from the host by these codes alone.
void shiftObjectTypes(ObjectKey &object)
{
    // Each round moves the parts one place to the left: OG;VO;COD_AGG becomes VO;COD_AGG without a
    // code. The code is emptied each time, so even OG;OG;OG comes to an end.
    while (object.type == QLatin1String("OG"))
        object = {.type = object.parameter, .parameter = object.code};
    // Here the parameter only marks the kind, and the code moves into its place: VO;*CNTT;X
    // becomes VO;X.
    if (object.parameter == QLatin1String("*CNTT") || object.parameter == QLatin1String("OG"))
        object = {.type = object.type, .parameter = object.code};
}

// An address is copied to this machine first.
StoredImage readExisting(QString file)
{
    if (isPictureAddress(file))
        ImageUrlToFile(file);
    return GenericImageExists(file) ? StoredImage::fromFile(file) : StoredImage();
}

StoredImage askHostFirst(const ObjectKey &object, bool askHost)
{
    const QString answer = askHost ? serverImage(object.type, object.parameter, object.code) : QString();
    // Only an object that is itself a file has a path to fall back on when the host gives no
    // answer.
    return readExisting(answer.isEmpty() && isFile(object) ? object.code : answer);
}

} // namespace

TUIGetImage::~TUIGetImage()
{
    // The workers ask for this between files and then end early. They hold copies of what they
    // need and no pointer to this object, so nothing has to wait for them here.
    for (QFuture<ImageCache> &preload : m_preloads)
        preload.cancel();
}

TUIGetImage &TUIGetImage::shared()
{
    static TUIGetImage provider;
    return provider;
}

QImage TUIGetImage::GetImage(
    const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType, bool allowCached)
{
    ObjectKey object{.type = Tipo.trimmed(), .parameter = Para.trimmed(), .code = Codi.trimmed()};
    // Must come before the lookups, since files for such codes are stored under the doubled name.
    NormalizzaCodicePerNomiRiservati(object.code);
    // A file named "rosso" becomes the icon VO;COD_AGG;000011, even when an image was asked for.
    if (const QString icon = isFile(object) ? iconOfColourName(object.code) : QString(); !icon.isEmpty()) {
        object = {.type = QStringLiteral("VO"), .parameter = QStringLiteral("COD_AGG"), .code = icon};
        ImageType = ImgIcon;
    }
    // A chart without a code is drawn only as an image. As an icon it goes on to the icon files,
    // like any other object.
    if (isChart(object) && (!object.code.isEmpty() || ImageType == ImgImage))
        return chart(object);

    if (ImageType == ImgImage) {
        const bool isIconFile = is(object, "J4", "ICO");
        // Both carry a file name in their code, which may still lack its folder and ending. The
        // host is not asked for J4;ICO.
        if (isIconFile || isFile(object))
            object.code = pictureFile(object.code);
        return findPicture(object, allowCached, !isIconFile);
    }
    if (isFile(object))
        return GetFileSystemIcon(object.parameter.toUpper(), withCleanFileName(object.code));
    if (is(object, "J1", "PATHDIR"))
        return GetFileSystemIcon(object.parameter.toUpper(), object.code);
    if (is(object, "J1", "COL"))
        return colourField(object.code);
    // An asterisk cannot stand in a Windows file name, and cleanForIconFolder() leaves "J1" codes
    // as they are, so it is replaced here.
    if (is(object, "J1", "KEY") && object.code.startsWith(QLatin1Char('*')))
        object.code[0] = QLatin1Char('-');
    cleanForIconFolder(object);
    return findIcon(object, allowCached);
}

// A file without the ending of a picture is an icon file.
QString TUIGetImage::pictureFile(const QString &code) const
{
    const QString file = withCleanFileName(code);
    if (isPictureAddress(file) || hasPictureEnding(file))
        return file;
    const QString icon = DirIcon + UI_NormalizeStringForFileSystem(file, true);
    const QString gif = icon + QStringLiteral(".gif");
    // The PNG is returned without a check; whether it exists shows when the caller reads it.
    return GenericImageExists(gif) ? gif : icon + QStringLiteral(".png");
}

QImage TUIGetImage::findIcon(const ObjectKey &object, bool allowCached)
{
    // With a library loaded, neither the cache nor the icon folder is consulted, not even when the
    // library has no picture.
    if (m_library.isLoaded())
        return m_library.find(object.type, object.parameter, object.code);
    const QString key = ImageCache::keyOf(object.type, object.parameter, object.code);
    if (const StoredImage *image = cached(m_icons, key, allowCached))
        return image->picture();
    // Otherwise the old folder listings would hide icon files that were added since they were
    // read.
    if (!CacheActive || !allowCached)
        m_iconFolder.forget();
    const QString file = m_iconFolder.find(DirIcon, object, DefaultImageName);
    if (file.isEmpty())
        return keep(m_icons, key, StoredImage()); // so that it is not searched again

    // Most objects share the icon of their type: its file is read and decoded once.
    const QString fileKey = ImageCache::keyOf(QString(), QString(), file);
    // The file's path serves as a second key beside the object's. When two objects both end at
    // OG\OG\OG, the second finds the image under the path and only adds its own key.
    const StoredImage *read = cached(m_icons, fileKey, allowCached);
    // Copied before keep() inserts into the cache that the pointer leads into.
    const StoredImage image = read ? *read : StoredImage::fromFile(file);
    keep(m_icons, fileKey, image);
    return keep(m_icons, key, image);
}

QImage TUIGetImage::findPicture(const ObjectKey &object, bool allowCached, bool askHost)
{
    const QString key = ImageCache::keyOf(object.type, object.parameter, object.code);
    if (const StoredImage *image = cached(m_images, key, allowCached))
        return image->picture();

    // The code itself is read when it is an existing file, an address given as J1;PATHFILE, or
    // when the host must not be asked. Other addresses are downloaded, and the rest is asked from
    // the host.
    QString file = object.code;
    if (askHost && isPictureAddress(file) && !isFile(object))
        DownloadUrlImage(file, object.parameter);
    else if (askHost && !isPictureAddress(file) && !(isFile(object) && GenericImageExists(file)))
        file = serverImage(object.type, object.parameter, object.code);
    const StoredImage image = readExisting(file);
    // Unlike a missing icon, a missing picture is not kept, so the next call tries again.
    return image.bytes().isEmpty() ? QImage() : keep(m_images, key, image);
}

// Null means that the caller has to read the image itself. The pointer leads into the cache and
// must not be used after the cache has changed.
const StoredImage *TUIGetImage::cached(ImageCache &cache, const QString &key, bool allowCached) const
{
    if (!CacheActive)
        return nullptr;
    // Removing the entry makes the search below fail, and the image read afterwards takes its
    // place.
    if (!allowCached)
        cache.remove(key);
    return cache.find(key);
}

QImage TUIGetImage::keep(ImageCache &cache, const QString &key, const StoredImage &image)
{
    const QImage picture = image.picture(); // before it is copied, so that the copy has it decoded
    if (CacheActive)
        cache.insert(key, image);
    return picture;
}

QImage TUIGetImage::iconFor(const XmlNode &node, const ObjectKey &object)
{
    QString icon = GetAttributeString(node, QStringLiteral("i"));
    if (icon.isEmpty())
        icon = GetAttributeString(node, QStringLiteral("I"));
    // A name without semicolons is a file and goes the way of images, so an ending is added in
    // pictureFile() where it lacks one, and the host may be asked.
    if (!icon.isEmpty() && !icon.contains(QLatin1Char(';')))
        return GetImage(QStringLiteral("J1"), QStringLiteral("PATHFILE"), icon, ImgImage);
    const ObjectKey shown = icon.isEmpty() ? object : ObjectKey::fromText(icon);
    return shown.isBlank() ? QImage() : GetImage(shown.type, shown.parameter, shown.code, ImgIcon);
}

QByteArray TUIGetImage::GetImageStream(const QString &Tipo, const QString &Para, const QString &Codi,
    tUIImageType ImageType, QString &Path, bool allowCached, bool Monochrome)
{
    const ObjectKey object{.type = Tipo.trimmed(), .parameter = Para.trimmed(), .code = Codi.trimmed()};
    const StoredImage image = findStored(object, ImageType, allowCached);
    // Without a file name, as for a drawn chart, the caller gets the trimmed code instead.
    Path = image.fileName().isEmpty() ? object.code : image.fileName();
    // The grey copy has to be decoded and encoded again, while the plain answer is the stored
    // bytes unchanged.
    return Monochrome ? StoredImage::fromPicture(ToGrayScale(image.picture())).bytes() : image.bytes();
}

// Other rules than GetImage's: the host is asked first, and for icons too.
StoredImage TUIGetImage::findStored(ObjectKey object, tUIImageType kind, bool allowCached)
{
    if (kind == ImgIcon && is(object, "J1", "PATHDIR"))
        return StoredImage::fromPicture(GetFileSystemIcon(object.parameter.toUpper(), object.code));

    // From here on an icon file is treated like any other file, so the rule for names without an
    // ending applies to it too.
    if (is(object, "J4", "ICO"))
        object = {.type = QStringLiteral("J1"), .parameter = QStringLiteral("PATHFILE"), .code = object.code};
    bool askHost = true;
    if (isFile(object)) {
        object.code = withCleanFileName(object.code);
        // Such a name means a PNG in the icon folder: "logo" becomes DirIcon + "logo.png". That
        // path exists on this machine only, so the host is not asked.
        if (kind == ImgImage && extensionOf(object.code).isEmpty()) {
            object.code = DirIcon + UI_NormalizeStringForFileSystem(object.code, true) + QStringLiteral(".png");
            askHost = false;
        }
    } else if (kind == ImgIcon && !isChart(object)) {
        shiftObjectTypes(object);
    }

    ImageCache &cache = kind == ImgImage ? m_images : m_icons;
    // Built only now, because the steps above may have changed the object; an earlier key would
    // belong to another one.
    const QString key = ImageCache::keyOf(object.type, object.parameter, object.code);
    if (const StoredImage *image = cached(cache, key, allowCached))
        return *image;
    const StoredImage image = isChart(object) ? StoredImage::fromPicture(chart(object)) : askHostFirst(object, askHost);
    // A failed search is not kept, so the host is asked again next time.
    if (CacheActive && !image.bytes().isEmpty())
        cache.insert(key, image);
    return image;
}

QImage TUIGetImage::GetGlyph(
    const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType, int Dim)
{
    QImage picture = GetImage(Tipo, Para, Codi, ImageType);
    // The sides are scaled apart, so a picture that is not square is stretched. With 16 the glyph
    // becomes 32 by 16.
    if (Dim >= 0 && !picture.isNull())
        picture = picture.scaled(Dim, Dim, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return GetGlyphEx(picture);
}

QImage TUIGetImage::GetHotTrackedImage(
    const QString &Tipo, const QString &Para, const QString &Codi, tUIImageType ImageType, bool HotTracked)
{
    return ApplyHotTrackEffect(GetImage(Tipo, Para, Codi, ImageType), HotTracked);
}

void TUIGetImage::DLLLibraryCall(const QString &Param)
{
    // Upper and lower case are the same here, and other words do nothing.
    const QString call = Param.toUpper();
    if (call == QLatin1String("LOAD"))
        m_library.load();
    else if (call == QLatin1String("UNLOAD"))
        m_library.unload();
}

void TUIGetImage::PreLoadIcons(const QString &StartDir)
{
    // The folder's name is also the type, so the first level below it names the parameters.
    preload(DirIcon + StartDir, StartDir, m_icons);
}

void TUIGetImage::PreLoadImages(const QString &StartDir)
{
    // An empty name would read the whole image folder. The type is left empty here, so the folders
    // below StartDir name the types.
    if (!StartDir.isEmpty())
        preload(DirImage + StartDir, QString(), m_images);
}

void TUIGetImage::ClearIconCache()
{
    m_icons.clear();
    // The listings must go too, or the next search would still use the old names.
    m_iconFolder.forget();
}

void TUIGetImage::preload(const QString &folder, const QString &type, ImageCache &cache)
{
    if (!CacheActive)
        return;
    // The cache is told by its address: icons are limited to GIF and PNG, images take files of
    // every ending.
    const bool onlyIcons = &cache == &m_icons;
    const QString path = platform::NativePath::toNative(folder);
    // The worker captures the path, type and flag by value and gives its result to the promise,
    // without using this object or its caches.
    const QFuture<ImageCache> reading = QtConcurrent::run([=](QPromise<ImageCache> &promise) {
        promise.addResult(readPictures(
            path, type, onlyIcons, [&promise] { return promise.isCanceled() || QCoreApplication::closingDown(); }));
    });
    m_preloads += reading;
    // Owned by m_watchers, which is declared after the caches and so destroyed before them; no
    // watcher can outlive the cache that it refers to.
    auto *watcher = new QFutureWatcher<ImageCache>(&m_watchers);
    // With the watcher as context, the merge runs in the thread that the watcher belongs to, once
    // its event loop delivers the signal.
    QObject::connect(watcher, &QFutureWatcherBase::finished, watcher, [watcher, &cache] {
        cache.add(watcher->result());
        watcher->deleteLater();
    });
    // Set after connecting, so that a preload that has already finished is still noticed.
    watcher->setFuture(reading);
}
