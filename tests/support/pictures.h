#pragma once

#include <QString>

class QWidget;

// Saves what the widget shows as build/pictures/<name>.png, so that anyone can look at it; answers the path.
QString savePictureOf(QWidget &widget, const QString &name, qreal scale = 1);
