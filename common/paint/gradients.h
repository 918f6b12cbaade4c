#pragma once

#include "colours.h"

class QPainter;
class QRect;

void UI_GradientFill(QPainter &painter, const QRect &area, BgrColour top, BgrColour bottom);

// Two gradients that meet with an edge in the middle, as on a glass button.
void UI_GradientFill(QPainter &painter, const QRect &area, BgrColour top, BgrColour aboveMiddle, BgrColour belowMiddle,
    BgrColour bottom);

// What is true of a section's header or a label; the last one that is true decides the colour.
struct HeaderState
{
    bool loaded = false;
    bool mouseOver = false;
    bool marked = false;
    bool selected = false;
};
void UI_PaintSelectionGradient(QPainter &painter, const QRect &area, const HeaderState &state);
