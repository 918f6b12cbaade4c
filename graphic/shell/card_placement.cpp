/*
 * Turns the sizes and positions written in a document into pixels and cuts the resulting window to
 * the screen. cardPosition works out each axis through along(), and cardPlace takes that position,
 * or another one from its caller, together with the size.
 */
#include "card_placement.h"

#include "card_window_state.h"

#include <cmath>

namespace {

// With a room of 1920 and a size of 800, CENTER gives 560, the end word 1120 and "25%" 480.
int along(const QString &position, int size, int room, const char *begin, const char *end)
{
    const QString word = position.toUpper();
    if (word == QLatin1String(begin))
        return 0;
    // Without a size of its own the card takes the whole room, so there is nothing to move it by.
    if (word == QLatin1String("CENTER"))
        return size > 0 ? int(std::lrint((room - size) / 2.0)) : 0;
    if (word == QLatin1String(end))
        return size > 0 ? room - size : 0;
    return ParseScreenSize(position, room);
}

} // namespace

int ParseScreenSize(const QString &text, int room)
{
    if (!text.endsWith(QLatin1Char('%')))
        return text.toInt();
    const int percent = text.chopped(1).toInt();
    return percent < 1 ? 0 : room * percent / 100;
}

QPoint cardPosition(const CardDisplay &display, const QSize &screen)
{
    return {along(display.PositionX, display.sW, screen.width(), "LEFT", "RIGHT"),
        along(display.PositionY, display.sH, screen.height(), "TOP", "BOTTOM")};
}

QRect cardPlace(const CardDisplay &display, const QPoint &position, const QSize &screen)
{
    const bool fillsScreen =
        position.x() <= 0 && position.y() <= 0 && !display.fAutoFit && display.sW == 0 && display.sH == 0;
    if (fillsScreen)
        return {};
    // A size of 0 means the whole screen on that axis. The intersection cuts what sticks out: at x
    // 1500 on 1920 pixels, a width of 800 becomes 420.
    const QSize size(display.sW ? display.sW : screen.width(), display.sH ? display.sH : screen.height());
    return QRect(position, size)
        .intersected(QRect(QPoint(position.x(), position.y()), screen - QSize(position.x(), position.y())));
}
