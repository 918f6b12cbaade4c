#include "pictures.h"

#include <QDir>
#include <QImage>
#include <QPainter>
#include <QWidget>

QString savePictureOf(QWidget &widget, const QString &name, qreal scale)
{
    const QString folder = qEnvironmentVariable("KORVO_PICTURES", QDir::tempPath());
    QDir().mkpath(folder);
    QImage picture(widget.size() * scale, QImage::Format_ARGB32_Premultiplied);
    picture.setDevicePixelRatio(scale);
    picture.fill(Qt::white);
    widget.render(&picture);
    const QString path = QDir(folder).filePath(name + QStringLiteral(".png"));
    picture.save(path);
    return path;
}
