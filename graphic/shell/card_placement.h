#pragma once

#include <QPoint>
#include <QRect>
#include <QSize>
#include <QString>

struct CardDisplay;

// A size as documents write it: pixels, or "30%" of what there is. 0 when it is neither.
int ParseScreenSize(const QString &text, int room);

// Where a card of the display's size stands on the screen, by its positions ("CENTER", "LEFT", "BOTTOM" … or a size).
QPoint cardPosition(const CardDisplay &display, const QSize &screen);

// The window's place; empty for a card that fills the screen.
QRect cardPlace(const CardDisplay &display, const QPoint &position, const QSize &screen);
