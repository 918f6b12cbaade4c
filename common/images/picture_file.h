#pragma once

#include <QString>

class QWidget;

// Where this run keeps the pictures that it makes or fetches: a folder of its own for each session, private to the
// user. With a separator at its end; made when it is missing.
QString pictureFolder();

enum class PictureFormat { Png, Jpeg };

// Saves what the widget shows as "I_<prefix>_<date>_<time>.png" in that folder. Answers the path, empty when the
// picture could not be written. A picture of the same second is replaced.
QString savePicture(QWidget &widget, const QString &prefix, PictureFormat format = PictureFormat::Png);
