#pragma once

#include <QColor>
#include <QString>

// A colour as documents, settings and hosts write it: a number with blue, green and red from high to low (0x00BBGGRR),
// or one that stands for a colour of the user's desktop (its highest bit is set). Painting asks toQColor().
class BgrColour
{
public:
    constexpr BgrColour() = default; // black
    constexpr explicit BgrColour(quint32 value)
        : m_value(value & SystemMark ? SystemMark | (value & 0xff) : value & 0xffffff)
    {
    }
    static constexpr BgrColour fromRgb(int red, int green, int blue)
    {
        return BgrColour(quint32(red & 0xff) | quint32(green & 0xff) << 8 | quint32(blue & 0xff) << 16);
    }
    static BgrColour fromQColor(const QColor &colour) { return fromRgb(colour.red(), colour.green(), colour.blue()); }

    constexpr quint32 value() const { return m_value; }
    constexpr bool isSystemColour() const { return m_value & SystemMark; }
    QColor toQColor() const;

    friend constexpr bool operator==(BgrColour, BgrColour) = default;

private:
    static constexpr quint32 SystemMark = 0x80000000;
    quint32 m_value = 0;
};

inline constexpr BgrColour WindowTextColour(0x80000008);
inline constexpr BgrColour ButtonFaceColour(0x8000000f);

// The colours of marks and banners, which the program's settings may change.
struct DisplayPalette
{
    BgrColour yellow = BgrColour::fromRgb(255, 255, 206);
    BgrColour green = BgrColour::fromRgb(204, 255, 204);
    BgrColour gray = BgrColour::fromRgb(238, 238, 238);
    BgrColour red = BgrColour::fromRgb(255, 0, 0);
    BgrColour selection = BgrColour::fromRgb(122, 150, 223);
    BgrColour blue = BgrColour::fromRgb(0, 84, 227);
    BgrColour white = BgrColour::fromRgb(255, 255, 255);

    static const DisplayPalette &current();
    static void setCurrent(const DisplayPalette &palette);
};

// Reads a colour in any notation of the documents:
//   *DPGREEN, *WINTXT      display palette and desktop       D.WINBK             colour of the desktop
//   0;128;255              blue, green, red                  R255G128B000        letters in any order
//   $0080FF                the number itself                 #FF8000, #F80       as in web pages
// found tells whether it is one; the "$" and "#" notations give their colour, but do not count as found. Raises
// toolkit::Error for a list with ";" that does not hold three numbers.
BgrColour UI_StrToColorEx(const QString &text, bool &found);

// The same for texts that may be anything: black when there is no colour to read.
BgrColour UI_StrToColor(const QString &text);

// "D.WINBK" for a colour of the desktop that has a name, else "B000G128R255".
QString UI_ColorToStr(BgrColour colour);
QString UI_ColorToHtml(BgrColour colour); // "#ff8000"

// The first colour with so many percent of the second in it.
BgrColour UI_MixColors(BgrColour first, BgrColour second, int percent);

// Twelve colours that tell parts of a drawing from each other, round and round.
BgrColour UI_PaletteColor(int index);

// The colour in which a kind of event ("CLICK", "DROP" …) is written, readable on white.
BgrColour UI_GetEventColor(const QString &eventName);
