/*
 * Lays a description over the application's font: unset name and size keep its values; colour is
 * left out.
 */
#include "display_font.h"

#include <QGuiApplication>

QFont DisplayFont::toQFont() const
{
    QFont font = QGuiApplication::font();
    if (!name.isEmpty())
        font.setFamily(name);
    if (size > 0)
        font.setPointSize(size);
    font.setBold(bold);
    font.setItalic(italic);
    font.setUnderline(underline);
    return font;
}
