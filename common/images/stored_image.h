#pragma once

#include <QByteArray>
#include <QHash>
#include <QImage>
#include <QString>
#include <optional>

// Whether the provider can decode files with this ending, written in capitals without a point.
bool isHandledImage(const QString &extension);

// False also for names without a file part and on servers that do not answer.
bool GenericImageExists(const QString &fileName);

// A picture file as it was read: the bytes and the ending that names their decoder.
class StoredImage
{
public:
    StoredImage() = default;
    static StoredImage fromPicture(const QImage &picture);
    static StoredImage fromFile(const QString &fileName); // empty when it cannot be read

    const QByteArray &bytes() const { return m_bytes; }
    const QString &fileName() const { return m_fileName; }
    // White is transparent, unless the picture brings a transparency of its own. A null image when the bytes cannot be
    // decoded.
    QImage picture() const;

private:
    QString m_fileName;
    QString m_extension;
    QByteArray m_bytes;
    mutable std::optional<QImage> m_small; // icons are painted again and again: decoded once
};

// Pictures by the object, file or address that they show. Only addresses count with their case.
class ImageCache
{
public:
    // Type, parameter and code run together: preloaded files are found by their folders and name.
    static QString keyOf(const QString &type, const QString &parameter, const QString &file);

    const StoredImage *find(const QString &key) const;
    void insert(const QString &key, const StoredImage &image) { m_images.insert(key, image); }
    void add(const ImageCache &others) { m_images.insert(others.m_images); }
    void remove(const QString &key) { m_images.remove(key); }
    void clear() { m_images.clear(); }

private:
    QHash<QString, StoredImage> m_images;
};
