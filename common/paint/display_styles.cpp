/*
 * Keeps named styles in a list and applies them to a colour and a font. The built-in styles are
 * meant to be added first; XML nodes then replace them by name or append new ones. Each style
 * carries flags for the properties it really sets, and ApplyStyle() copies just those, so that
 * several styles can be laid over each other.
 */
#include "display_styles.h"

#include "common/text/yes_no.h"
#include "common/xml/xml_attributes.h"

#include <algorithm>

namespace {

tDisplayAttribute styleOf(const XmlNode &node)
{
    tDisplayAttribute style;
    QString value;
    // Fetches the attribute into value and sets its flag in one go, so each line below must use
    // value before the next call overwrites it. An empty attribute counts as not given.
    const auto gives = [&](const char *attribute, tDisplayAttributeProperty property) {
        value = GetAttributeString(node, QLatin1String(attribute));
        if (value.isEmpty())
            return false;
        style.fValidProps |= property;
        return true;
    };

    style.fName = GetAttributeString(node, QStringLiteral("Name"));
    if (gives("BackColor", dapBackColor))
        style.fBackColor = UI_StrToColor(value);
    if (gives("BorderColor", dapBorderColor))
        style.fBorderColor = UI_StrToColor(value);
    if (gives("Align", dapAlign))
        style.fAlign = value.toUpper();
    if (gives("VAlign", dapVAlign))
        style.fVAlign = value.toUpper();
    if (gives("FontName", dapFontName))
        style.fFont.name = value;
    if (gives("BorderSize", dapBordersize))
        style.fBorderSize = value.toInt();
    if (gives("FontSize", dapFontSize))
        style.fFont.size = value.toInt();
    if (gives("FontColor", dapFontColor))
        style.fFont.colour = UI_StrToColor(value);
    if (gives("FontULine", dapFontUnderline))
        style.fFont.underline = UI_YesToBool(value);
    if (gives("FontBold", dapFontBold))
        style.fFont.bold = UI_YesToBool(value);
    if (gives("FontItalic", dapFontItalic))
        style.fFont.italic = UI_YesToBool(value);
    return style;
}

// The colour is worked out here and then: a style made from "*DPGREEN" keeps that value when the
// display palette changes later.
tDisplayAttribute background(const char *name, const char *colour)
{
    return {
        .fName = QLatin1String(name), .fValidProps = dapBackColor, .fBackColor = UI_StrToColor(QLatin1String(colour))};
}

// Only the one flagged property counts; the other fields of the font hold defaults that
// ApplyStyle() passes over.
tDisplayAttribute font(const char *name, tDisplayAttributeProperty property, const DisplayFont &font)
{
    return {.fName = QLatin1String(name), .fValidProps = property, .fFont = font};
}

tDisplayAttribute fontColour(const char *name, int red, int green, int blue)
{
    return font(name, dapFontColor, {.colour = BgrColour::fromRgb(red, green, blue)});
}

} // namespace

void tDisplayAttributes::AddDefaultStyles()
{
    // *ERROR stands for the whole set: if it is present, nothing is added. The call therefore
    // belongs before any load that might define a style of that name.
    if (GetAttributeByName(QStringLiteral("*ERROR")))
        return;
    m_styles += {
        background("*ERROR", "R255G000B000"),
        background("*WARNING", "R255G213B139"),
        background("*INFO", "*DPGREEN"),
        font("*BOLD", dapFontBold, {.bold = true}),
        font("*UNDERLINE", dapFontUnderline, {.underline = true}),
        font("*ITALIC", dapFontItalic, {.italic = true}),
        font("*STILE1", dapFontBold, {.bold = true}),
        font("*STILE2", dapFontItalic, {.italic = true}),
        font("*STILE3", dapFontUnderline, {.underline = true}),
        fontColour("*COLORE1", 102, 102, 102),
        fontColour("*COLORE2", 64, 100, 216),
        fontColour("*COLORE3", 255, 0, 0),
        background("*SFONDO1", "R213G236B247"),
        background("*SFONDO2", "R173G219B239"),
        background("*SFONDO3", "R173G199B239"),
        background("*SFONDO4", "R181G174B239"),
        background("*SFONDO5", "R248G211B213"),
        background("*SFONDO6", "R240G166B168"),
        background("*SFONDO7", "R233G120B123"),
        background("*SFONDO8", "R255G100B104"),
        background("*SFONDO9", "R192G192B192"),
        font("*FONT1", dapFontName, {.name = QStringLiteral("Courier New")}),
        font("*FONT2", dapFontName, {.name = QStringLiteral("Lucida Sans")}),
        font("*FONT3", dapFontName, {.name = QStringLiteral("Arial")}),
    };
}

void tDisplayAttributes::LoadFromXmlNode(const XmlNode &Node)
{
    for (const XmlNode &child : Node.elements()) {
        const tDisplayAttribute style = styleOf(child);
        // A style without a name could not be asked for.
        if (style.fName.isEmpty())
            continue;
        // The new style replaces the old one whole, without merging: properties it does not
        // mention are lost. The pointer is turned into an index because the non-const access may
        // detach the list and move its items.
        if (const tDisplayAttribute *present = GetAttributeByName(style.fName))
            m_styles[present - m_styles.constData()] = style;
        else
            m_styles += style;
    }
}

const tDisplayAttribute *tDisplayAttributes::GetAttributeByName(const QString &Name) const
{
    // Names are compared exactly, including upper and lower case.
    const auto found = std::find_if(
        m_styles.begin(), m_styles.end(), [&](const tDisplayAttribute &style) { return style.fName == Name; });
    return found == m_styles.end() ? nullptr : &*found;
}

// An unknown name leaves both targets as they are. Applying *BOLD and then *COLORE3 gives bold red
// text, as the second style flags only the font colour.
void tDisplayAttributes::ApplyStyle(const QString &Name, BgrColour &AColor, DisplayFont &AFont) const
{
    const tDisplayAttribute *style = GetAttributeByName(Name);
    if (!style)
        return;
    // The flag decides, not the value, so a style can also switch bold off or set a size of 0.
    const auto apply = [style](tDisplayAttributeProperty property, auto &target, const auto &value) {
        if (style->fValidProps & property)
            target = value;
    };
    apply(dapBackColor, AColor, style->fBackColor);
    apply(dapFontName, AFont.name, style->fFont.name);
    apply(dapFontSize, AFont.size, style->fFont.size);
    apply(dapFontColor, AFont.colour, style->fFont.colour);
    apply(dapFontItalic, AFont.italic, style->fFont.italic);
    apply(dapFontBold, AFont.bold, style->fFont.bold);
    apply(dapFontUnderline, AFont.underline, style->fFont.underline);
}
