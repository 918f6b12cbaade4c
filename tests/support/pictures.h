#pragma once

#include <QString>

class QWidget;

// Saves what the widget shows, with the lists and dialogs open over a window, as build/pictures/<name>.png, so that
// anyone can look at it; answers the path.
QString savePictureOf(QWidget &widget, const QString &name, qreal scale = 1);
