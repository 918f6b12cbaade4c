/*
 * Keeps picture files as bytes and decodes them only when a picture is asked for. The ending
 * chooses the decoder, pure white becomes transparent, and small results are remembered in the
 * object. ImageCache holds such images under keys that must come from keyOf both for storing and
 * for finding. Asking for a picture can change the object although the method is const, so calls
 * from several threads on one object need a lock.
 */
#include "stored_image.h"

#include "common/files/files_and_folders.h"
#include "common/log/log_writer.h"
#include "common/messages/message_service.h"
#include "image_names.h"
#include "platform/native_path.h"
#include "remote_images.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QFile>
#include <QImageReader>

namespace {

// In bytes after decoding, at four for each pixel: 128 by 128 is exactly 65536 and is still kept,
// 129 by 128 is not.
constexpr qsizetype SmallPicture = 64 * 1024;

// The name under which Qt knows a kind. Nothing reads Windows metafiles here.
const QHash<QString, QByteArray> &decoders()
{
    static const QHash<QString, QByteArray> names = {
        {QStringLiteral("BMP"), "bmp"},
        {QStringLiteral("EMF"), {}},
        {QStringLiteral("GIF"), "gif"},
        {QStringLiteral("ICO"), "ico"},
        {QStringLiteral("JPG"), "jpg"},
        {QStringLiteral("PNG"), "png"},
        {QStringLiteral("TIF"), "tiff"},
        {QStringLiteral("TIFF"), "tiff"},
        {QStringLiteral("WMF"), {}},
    };
    return names;
}

// Reads each pixel as 32 bits, so the picture must be converted to such a format first. An alpha
// channel alone does not count: one pixel that is not fully opaque does.
bool bringsTransparency(const QImage &picture)
{
    if (!picture.hasAlphaChannel())
        return false;
    for (int y = 0; y < picture.height(); ++y) {
        const auto *line = reinterpret_cast<const QRgb *>(picture.constScanLine(y));
        for (int x = 0; x < picture.width(); ++x) {
            if (qAlpha(line[x]) != 255)
                return true;
        }
    }
    return false;
}

QImage withTransparentWhite(const QImage &original)
{
    QImage picture = original.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    if (bringsTransparency(picture))
        return picture;
    for (int y = 0; y < picture.height(); ++y) {
        auto *line = reinterpret_cast<QRgb *>(picture.scanLine(y));
        for (int x = 0; x < picture.width(); ++x) {
            // Only opaque pure white matches; 0xfffefefe stays. Zero is the transparent pixel in
            // the premultiplied format.
            if (line[x] == 0xffffffff)
                line[x] = 0;
        }
    }
    return picture;
}

// A box now would let events run in the middle of a caller, which may be painting.
void showLater(const QString &message)
{
    // The message is captured by value because the lambda runs from the event loop, after the
    // caller has returned.
    QMetaObject::invokeMethod(
        QCoreApplication::instance(), [message] { UI_ShowMessage(message); }, Qt::QueuedConnection);
}

// The bytes come by value because QBuffer wants an array that it may change, while the stored ones
// are const. They are shared, not duplicated, as long as nobody writes.
QImage decode(QByteArray bytes, const QString &extension)
{
    const auto decoder = decoders().constFind(extension);
    if (decoder == decoders().constEnd()) {
        LogError(QStringLiteral("Immagine"), QStringLiteral("Generico"), QStringLiteral("0-0"));
        return {};
    }
    // A known kind without a decoder gives a null image without a line in the log, unlike an
    // unknown ending.
    if (decoder->isEmpty())
        return {};
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, *decoder);
    // Otherwise Qt could choose another decoder by looking at the bytes.
    reader.setDecideFormatFromContent(false);
    const QImage picture = reader.read();
    if (picture.isNull() && extension == QLatin1String("GIF"))
        showLater(reader.errorString());
    return picture.isNull() ? picture : withTransparentWhite(picture);
}

} // namespace

bool isHandledImage(const QString &extension)
{
    return decoders().contains(extension);
}

bool GenericImageExists(const QString &fileName)
{
    const QString name = fileName.mid(fileNameStart(fileName));
    // A name that is only an ending, such as ".png", is refused before the disk is asked.
    return !name.isEmpty() && !name.startsWith(QLatin1Char('.')) && UI_FileExists(fileName);
}

StoredImage StoredImage::fromPicture(const QImage &picture)
{
    StoredImage image;
    image.m_extension = QStringLiteral("PNG");
    QBuffer buffer(&image.m_bytes);
    // PNG loses nothing and keeps the alpha channel. The file name stays empty, as no file stands
    // behind the bytes.
    picture.save(&buffer, "PNG");
    return image;
}

StoredImage StoredImage::fromFile(const QString &fileName)
{
    StoredImage image;
    image.m_fileName = fileName;
    image.m_extension = extensionOf(fileName);
    QFile file(platform::NativePath::toNative(fileName));
    if (file.open(QIODevice::ReadOnly))
        image.m_bytes = file.readAll();
    return image;
}

QImage StoredImage::picture() const
{
    if (m_small)
        return *m_small;
    const QImage picture = m_bytes.isEmpty() ? QImage() : decode(m_bytes, m_extension);
    // A null image has zero bytes and is remembered too, so a broken file is not decoded, nor its
    // error shown, at every painting.
    if (picture.sizeInBytes() <= SmallPicture)
        m_small = picture;
    return picture;
}

QString ImageCache::keyOf(const QString &type, const QString &parameter, const QString &file)
{
    const QString key = type + parameter + file;
    if (isPictureAddress(file))
        return key;
    // A path on a server keeps the two backslashes at its beginning.
    const QString rest = key.mid(2).replace(QStringLiteral("\\\\"), QStringLiteral("\\"));
    // With empty type and parameter, "\\srv\img\\a.png" becomes "\\SRV\IMG\A.PNG": the first two
    // characters are left out of the replacement.
    return QString(key.left(2) + rest).toUpper();
}

const StoredImage *ImageCache::find(const QString &key) const
{
    const auto found = m_images.constFind(key);
    // Points into the hash, so it must not be kept across a change of the cache.
    return found == m_images.constEnd() ? nullptr : &*found;
}
