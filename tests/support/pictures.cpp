#include "pictures.h"

#include <QApplication>
#include <QDir>
#include <QImage>
#include <QPainter>
#include <QWidget>

QString savePictureOf(QWidget &widget, const QString &name, qreal scale)
{
    QApplication::processEvents(); // what waits to be arranged
    const QString folder = qEnvironmentVariable("KORVO_PICTURES", QDir::tempPath());
    QDir().mkpath(folder);
    QImage picture(widget.size() * scale, QImage::Format_ARGB32_Premultiplied);
    picture.setDevicePixelRatio(scale);
    picture.fill(Qt::white);
    widget.render(&picture);
    for (QWidget *popup : QApplication::topLevelWidgets()) {
        if (popup->isVisible() && popup->parentWidget() && popup->parentWidget()->window() == &widget)
            popup->render(&picture, widget.mapFromGlobal(popup->mapToGlobal(QPoint())));
    }
    const QString path = QDir(folder).filePath(name + QStringLiteral(".png"));
    picture.save(path);
    return path;
}
