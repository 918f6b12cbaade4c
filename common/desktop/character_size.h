#pragma once

#include <QFont>
#include <QSize>

// What screens given in rows and columns are laid out by: the mean width of a character, of capitals only where no
// other letters are shown, and the height of an edit in that font.
QSize UI_GetFontCharSize(const QFont &font, bool capitalsOnly);
