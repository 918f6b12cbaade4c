/*
 * Turns icons of the desktop into small images, for a few fixed numbers or for an existing path.
 * The style and the icon provider supply the icons; only the gray dot is drawn here. A null image
 * means that there is nothing to show.
 */
#include "shell_icons.h"

#include "common/files/files_and_folders.h"
#include "platform/native_path.h"

#include <QApplication>
#include <QFileIconProvider>
#include <QPainter>
#include <QStyle>

namespace {

constexpr int Size = 16;

QImage grayDot()
{
    QImage picture(Size, Size, QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::gray);
    // Begins at 3 and is 11 across, so it covers pixels 3 to 13 of 0 to 15.
    painter.drawEllipse(3, 3, 11, 11);
    return picture;
}

QImage pictureOf(const QIcon &icon)
{
    return icon.pixmap(Size, Size).toImage();
}

} // namespace

QImage GetSystemIcon(int index)
{
    constexpr int ClosedFolder = 4;
    constexpr int OpenFolder = 5;
    if (index == -1)
        return grayDot();
    if (index == ClosedFolder)
        return pictureOf(QApplication::style()->standardIcon(QStyle::SP_DirClosedIcon));
    if (index == OpenFolder)
        return pictureOf(QApplication::style()->standardIcon(QStyle::SP_DirOpenIcon));
    return {};
}

QImage GetFileSystemIcon(const QString &parameter, const QString &path)
{
    // Only exactly "PATHDIR" asks for a folder. The checks take the path as it was given;
    // QFileInfo needs the native form.
    const bool exists = parameter == QLatin1String("PATHDIR") ? UI_DirectoryExists(path) : UI_FileExists(path);
    return exists ? pictureOf(QFileIconProvider().icon(QFileInfo(platform::NativePath::toNative(path)))) : QImage();
}
