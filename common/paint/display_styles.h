#pragma once

#include "display_font.h"

#include <QFlags>
#include <QList>

class XmlNode;

enum tDisplayAttributeProperty {
    dapBackColor = 1 << 0,
    dapFontName = 1 << 1,
    dapFontSize = 1 << 2,
    dapFontItalic = 1 << 3,
    dapFontBold = 1 << 4,
    dapFontUnderline = 1 << 5,
    dapFontColor = 1 << 6,
    dapBordersize = 1 << 7,
    dapBorderColor = 1 << 8,
    dapAlign = 1 << 9,
    dapVAlign = 1 << 10,
};
Q_DECLARE_FLAGS(tDisplayAttributeProperties, tDisplayAttributeProperty)

// A named style of cells, labels and menu items. Only the properties in fValidProps take effect.
struct tDisplayAttribute
{
    QString fName;
    tDisplayAttributeProperties fValidProps = {};
    BgrColour fBackColor = {};
    DisplayFont fFont = {};
    int fBorderSize = 0;
    BgrColour fBorderColor = {};
    QString fAlign = {}; // in capitals, as fVAlign
    QString fVAlign = {};
};

// The styles that a card or component knows: the built-in ones ("*ERROR", "*SFONDO3" …) first, then those of the
// global setup and of the card, each of which replaces an earlier one of its name.
class tDisplayAttributes
{
public:
    void AddDefaultStyles(); // once
    void LoadFromXmlNode(const XmlNode &Node); // its children are the styles

    // None for an unknown name; valid until the next load. Borders and alignment are read here.
    const tDisplayAttribute *GetAttributeByName(const QString &Name) const;

    // Changes colour and font as far as the style says something of them.
    void ApplyStyle(const QString &Name, BgrColour &AColor, DisplayFont &AFont) const;

private:
    QList<tDisplayAttribute> m_styles;
};
