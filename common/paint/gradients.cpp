/*
 * Fills areas with vertical colour gradients. The version with two colours does the painting; the
 * one with four calls it for each half, and the selection gradient calls it with a pair chosen by
 * state.
 */
#include "gradients.h"

#include <QLinearGradient>
#include <QPainter>

void UI_GradientFill(QPainter &painter, const QRect &area, BgrColour top, BgrColour bottom)
{
    QLinearGradient gradient(area.topLeft(), area.bottomLeft());
    gradient.setColorAt(0, top.toQColor());
    gradient.setColorAt(1, bottom.toQColor());
    painter.fillRect(area, gradient);
}

void UI_GradientFill(
    QPainter &painter, const QRect &area, BgrColour top, BgrColour aboveMiddle, BgrColour belowMiddle, BgrColour bottom)
{
    // An odd height gives the extra row to the lower half: 21 becomes 10 and 11, without a gap.
    const QRect upper(area.topLeft(), QSize(area.width(), area.height() / 2));
    UI_GradientFill(painter, upper, top, aboveMiddle);
    UI_GradientFill(painter, area.adjusted(0, upper.height(), 0, 0), belowMiddle, bottom);
}

void UI_PaintSelectionGradient(QPainter &painter, const QRect &area, const HeaderState &state)
{
    const auto fill = [&](BgrColour top, BgrColour bottom) { UI_GradientFill(painter, area, top, bottom); };
    // The first state that holds wins, so a selected header keeps its colours under the mouse;
    // with none, it is grey.
    if (state.selected)
        fill(BgrColour::fromRgb(255, 217, 170), BgrColour::fromRgb(254, 225, 122));
    else if (state.marked)
        fill(BgrColour::fromRgb(227, 239, 255), BgrColour::fromRgb(199, 224, 255));
    else if (state.mouseOver)
        fill(BgrColour::fromRgb(255, 253, 235), BgrColour::fromRgb(255, 236, 172));
    else if (state.loaded)
        fill(BgrColour::fromRgb(214, 231, 255), BgrColour::fromRgb(165, 204, 255));
    else
        fill(BgrColour::fromRgb(0xf3, 0xf3, 0xf3), BgrColour::fromRgb(0xcf, 0xcf, 0xcf));
}
