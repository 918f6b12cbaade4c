/*
 * Paints a widget into a picture file in the session's own folder, which is made on the way, so a
 * caller has nothing to prepare.
 */
#include "picture_file.h"

#include "common/system/session_folder.h"
#include "common/text/dates_and_times.h"
#include "common/text/path_parts.h"

#include <QDir>
#include <QImage>
#include <QWidget>

QString pictureFolder()
{
    const QString folder = sessionFolder() + QStringLiteral("/Images/");
    QDir().mkpath(folder);
    return folder;
}

QString savePicture(QWidget &widget, const QString &prefix, PictureFormat format)
{
    const bool isPng = format == PictureFormat::Png;
    const QString path = pictureFolder() + QStringLiteral("I_") + UI_CleanPathPart(prefix, true) + QLatin1Char('_')
        + UI_GetTimeStampText() + QLatin1String(isPng ? ".png" : ".jpg");
    // A widget of 200 by 100 at a ratio of 1.5 needs 300 by 150 pixels. The picture must know the
    // ratio too, so that render draws in the widget's units and fills it.
    QImage picture(widget.size() * widget.devicePixelRatioF(), QImage::Format_RGB32);
    picture.setDevicePixelRatio(widget.devicePixelRatioF());
    picture.fill(Qt::white);
    widget.render(&picture);
    return picture.save(path, isPng ? "PNG" : "JPG") ? path : QString();
}
