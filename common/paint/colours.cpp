/*
 * Reads and writes the notations of colours and turns them into what Qt paints with. A desktop
 * colour stays a number until toQColor() looks it up in the table and the application's palette,
 * while the display palette is one shared object, consulted whenever a text is read.
 * UI_StrToColorEx tries the notations in a fixed order and hands the text to the reader that fits;
 * UI_StrToColor wraps it for callers that want no errors. The remaining functions mix colours or
 * pick them from a fixed row.
 */
#include "colours.h"

#include "toolkit/core/error.h"

#include <QGuiApplication>
#include <QPalette>
#include <QStringList>
#include <array>
#include <iterator>

namespace {

// What the numbers of desktop colours (Windows' own, counted from 0) stand for. Captions and borders belong to the
// window manager, which does not tell: they keep the usual values.
struct SystemColour
{
    // Null entries are skipped when a name is looked up, and UI_ColorToStr writes them as plain
    // numbers.
    const char *name; // in the "D." notation; some have none
    QPalette::ColorRole role;
    // Only used when role is Fixed.
    QRgb fixed = 0;
    QPalette::ColorGroup group = QPalette::Active;
};
constexpr QPalette::ColorRole Fixed = QPalette::NoRole;

// The position is the number of the colour, so entries must not be moved or left out:
// WindowTextColour relies on WINTXT being 8 and ButtonFaceColour on CTRL being 15.
const SystemColour systemColours[] = {
    {nullptr, QPalette::Midlight}, // scroll bar
    {"DESK", Fixed, qRgb(58, 110, 165)},
    {"ACTCAP", Fixed, qRgb(153, 180, 209)},
    {"INATCAP", Fixed, qRgb(191, 205, 219)},
    {"MENUBK", QPalette::Window},
    {"WINBK", QPalette::Base},
    {"WINBOR", Fixed, qRgb(100, 100, 100)},
    {"MENUTXT", QPalette::WindowText},
    {"WINTXT", QPalette::Text},
    {"ACTCAPTXT", Fixed, qRgb(0, 0, 0)},
    {"ACTCAPBOR", Fixed, qRgb(180, 180, 180)},
    {"INATCAPBOR", Fixed, qRgb(244, 247, 252)},
    {nullptr, QPalette::Dark}, // work space
    {"TEXTHIGH", QPalette::Highlight},
    {"TEXTHIGHTXT", QPalette::HighlightedText},
    {"CTRL", QPalette::Button},
    {"CTRLSHA", QPalette::Dark},
    {"TEXTINATTXT", QPalette::Text, 0, QPalette::Disabled},
    {nullptr, QPalette::ButtonText},
    {"INATCAPTXT", Fixed, qRgb(0, 0, 0)},
    {"CTRLHIGH", QPalette::Light},
    {"CTRLDKSHA", QPalette::Shadow},
    {"CTRLLTSHA", QPalette::Midlight},
    {"INFOTXT", QPalette::ToolTipText},
    {"INFOBK", QPalette::ToolTipBase},
};

constexpr BgrColour systemColour(quint32 number)
{
    return BgrColour(0x80000000 | number);
}

// current() hands out a reference to this object, so a later setCurrent() shows through it.
DisplayPalette palette;

// Needed before fromRgb(), which keeps only the low eight bits: 300 would turn into 44 instead of
// 255.
int byteOf(int number)
{
    return qBound(0, number, 255);
}

// Expects capitals without the "D.": "WINBK" gives 0x80000005. An unknown name gives black.
BgrColour namedSystemColour(const QString &name)
{
    for (quint32 number = 0; number < std::size(systemColours); ++number) {
        if (systemColours[number].name && name == QLatin1String(systemColours[number].name))
            return systemColour(number);
    }
    return {};
}

bool readSpecialName(const QString &name, BgrColour &colour)
{
    // Built anew on each call, since the display palette may have changed in between.
    const std::pair<const char *, BgrColour> names[] = {
        {"*WINBCK", ButtonFaceColour},
        {"*WINTXT", WindowTextColour},
        {"*DPYELLOW", palette.yellow},
        {"*DPGREEN", palette.green},
        {"*DPGRAY", palette.gray},
        {"*DPRED", palette.red},
        {"*DPSELECTION", palette.selection},
        {"*DPBLUE", palette.blue},
        {"*DPWHITE", palette.white},
    };
    for (const auto &[special, value] : names) {
        if (name == QLatin1String(special)) {
            colour = value;
            return true;
        }
    }
    return false;
}

BgrColour readNumberList(const QString &text)
{
    const QStringList parts = text.split(QLatin1Char(';'));
    std::array<int, 3> numbers = {};
    for (int i = 0; i < 3; ++i) {
        bool isNumber = false;
        // A missing part reads as empty text and fails like a word would. Numbers outside 0 to 255
        // are clamped, and parts after the third are ignored.
        numbers[i] = byteOf(parts.value(i).trimmed().toInt(&isNumber));
        if (!isNumber)
            throw toolkit::Error(QStringLiteral("\"%1\" is no colour").arg(text));
    }
    // Blue comes first: "0;128;255" is an orange with red 255.
    const auto [blue, green, red] = numbers;
    return BgrColour::fromRgb(red, green, blue);
}

BgrColour readHexadecimal(const QString &text)
{
    const QString trimmed = text.trimmed();
    // The digits go in unchanged, so $80000005 is the desktop colour D.WINBK. Unreadable digits,
    // or a "$" that is not in front, give black.
    return BgrColour(trimmed.startsWith(QLatin1Char('$')) ? trimmed.mid(1).toUInt(nullptr, 16) : 0);
}

BgrColour readWebColour(QString text)
{
    // The short form doubles each digit: "#F80" becomes "#FF8800".
    if (text.size() == 4) {
        const QString digits = text.mid(1);
        text = text.left(1);
        for (QChar digit : digits)
            text += QString(2, digit);
    }
    // A pair that is missing or not hexadecimal counts as 0.
    const auto pair = [&](int position) { return text.mid(position, 2).toInt(nullptr, 16); };
    return BgrColour::fromRgb(pair(1), pair(3), pair(5));
}

// The caller has checked that all three letters occur. Exactly three characters are read behind
// each, so small numbers need leading zeros: in "R5G10B0" the red would be "5G1", which is no
// number and gives 0.
BgrColour readLetters(const QString &upperText)
{
    const auto behind = [&](char letter) {
        return byteOf(upperText.mid(upperText.indexOf(QLatin1Char(letter)) + 1, 3).toInt());
    };
    return BgrColour::fromRgb(behind('R'), behind('G'), behind('B'));
}

} // namespace

QColor BgrColour::toQColor() const
{
    if (!isSystemColour())
        return QColor(m_value & 0xff, m_value >> 8 & 0xff, m_value >> 16 & 0xff);
    // Desktop colours are looked up on each call, so a stored one follows a change of the
    // application's palette. Numbers beyond the table give black.
    const quint32 number = m_value & 0xff;
    if (number >= std::size(systemColours))
        return Qt::black;
    const SystemColour &colour = systemColours[number];
    return colour.role == Fixed ? QColor(colour.fixed) : QGuiApplication::palette().color(colour.group, colour.role);
}

const DisplayPalette &DisplayPalette::current()
{
    return palette;
}

void DisplayPalette::setCurrent(const DisplayPalette &newPalette)
{
    palette = newPalette;
}

BgrColour UI_StrToColorEx(const QString &text, bool &found)
{
    const QString upper = text.toUpper();
    // Stays true when readNumberList() raises its error, so found says nothing after an exception.
    found = true;
    BgrColour special;
    if (readSpecialName(upper, special))
        return special;
    if (text.contains(QLatin1Char(';')))
        return readNumberList(text);
    if (const qsizetype mark = upper.indexOf(QLatin1String("D.")); mark >= 0)
        return namedSystemColour(upper.mid(mark + 2));

    found = false;
    if (text.contains(QLatin1Char('$')))
        return readHexadecimal(text);
    if (text.contains(QLatin1Char('#')))
        return readWebColour(text);

    // Only the presence of the letters is tested, so a word such as "BRIGHT" counts as found too
    // and gives black.
    found = upper.contains(QLatin1Char('R')) && upper.contains(QLatin1Char('G')) && upper.contains(QLatin1Char('B'));
    return found ? readLetters(upper) : BgrColour();
}

BgrColour UI_StrToColor(const QString &text)
{
    // found is dropped, which is why "$" and "#" colours come through here.
    try {
        bool found = false;
        return UI_StrToColorEx(text, found);
    } catch (const toolkit::Error &) {
        return {};
    }
}

QString UI_ColorToStr(BgrColour colour)
{
    const quint32 number = colour.value() & 0xff;
    if (colour.isSystemColour() && number < std::size(systemColours) && systemColours[number].name)
        return QStringLiteral("D.") + QLatin1String(systemColours[number].name);
    const QColor plain = colour.toQColor();
    // Three digits each, as readLetters() needs them to read the text back.
    return QString::asprintf("B%03dG%03dR%03d", plain.blue(), plain.green(), plain.red());
}

QString UI_ColorToHtml(BgrColour colour)
{
    return colour.toQColor().name();
}

// The result is a plain colour, even if both were desktop colours. The division rounds down: 255
// with 30 percent of 0 gives 178. percent should lie between 0 and 100, since it is not limited
// here.
BgrColour UI_MixColors(BgrColour first, BgrColour second, int percent)
{
    const QColor a = first.toQColor();
    const QColor b = second.toQColor();
    const auto mix = [percent](int x, int y) { return (x * (100 - percent) + y * percent) / 100; };
    return BgrColour::fromRgb(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}

BgrColour UI_PaletteColor(int index)
{
    static constexpr BgrColour colours[] = {
        BgrColour::fromRgb(0, 128, 128), // teal
        BgrColour::fromRgb(255, 0, 0), // red
        BgrColour::fromRgb(0, 128, 0), // green
        BgrColour::fromRgb(255, 255, 0), // yellow
        BgrColour::fromRgb(0, 0, 128), // navy
        BgrColour::fromRgb(255, 255, 255), // white
        BgrColour::fromRgb(128, 128, 128), // gray
        BgrColour::fromRgb(128, 0, 128), // purple
        BgrColour::fromRgb(0, 255, 255), // aqua
        BgrColour::fromRgb(0, 0, 255), // blue
        BgrColour::fromRgb(128, 0, 0), // maroon
        BgrColour::fromRgb(0, 255, 0), // lime
    };
    // 12 starts again with teal, and negative numbers give teal or, for multiples of 12, the same
    // first entry. The cast keeps the remainder signed; otherwise a negative index would become a
    // huge one.
    return colours[qMax(0, index % int(std::size(colours)))];
}

BgrColour UI_GetEventColor(const QString &eventName)
{
    static const char *const events[] = {
        "CLICK", "DBLCLICK", "CHANGECOL", "CHANGEROW", "DROP", "RETURN", "EXPAND", "INIT", "UPDATE", "*ALL"};
    const QString name = eventName.toUpper();
    if (name == QLatin1String("POPUP"))
        return {};
    // Unknown events keep 1, red. The known ones take 2 to 11 by their place in the list, so a new
    // name in the middle would recolour those behind it.
    int index = 1;
    for (int i = 0; i < int(std::size(events)); ++i) {
        if (name == QLatin1String(events[i]))
            index = i + 2;
    }
    // Yellow and white would not be seen on white.
    const BgrColour colour = UI_PaletteColor(index);
    // Teal is entry 0, which no event reaches by its number, so DBLCLICK still differs from the
    // others.
    if (colour == BgrColour::fromRgb(255, 255, 0))
        return BgrColour::fromRgb(0, 128, 128);
    return colour == BgrColour::fromRgb(255, 255, 255) ? BgrColour::fromRgb(128, 128, 0) : colour;
}
