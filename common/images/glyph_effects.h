#pragma once

#include "common/paint/colours.h"

#include <QImage>

// What buttons, lists and cells make of a picture for their states.

QImage ToGrayScale(const QImage &picture);

// The picture and its grey copy side by side, as buttons take it.
QImage GetGlyphEx(const QImage &picture);

// Multiplies each channel with the colour's: white takes the colour, black stays.
QImage Highlight(const QImage &picture, BgrColour colour);

// Tinted while the mouse is over it.
QImage ApplyHotTrackEffect(const QImage &picture, bool hotTracked);
