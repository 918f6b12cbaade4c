/*
 * Applies named styles to a colour and a font and checks that only what a style mentions changes.
 * Styles come from the built-in set or from a document, and share one table in which a later
 * document replaces an entry of the same name.
 */
#include "common/paint/display_styles.h"
#include "common/xml/xml_document.h"

#include <gtest/gtest.h>

namespace {

class DisplayStyles : public testing::Test
{
protected:
    DisplayStyles() { styles.AddDefaultStyles(); }

    void load(const char *xml)
    {
        XmlDocument document;
        ASSERT_TRUE(document.load(xml));
        styles.LoadFromXmlNode(document.root());
    }

    void apply(const char *name) { styles.ApplyStyle(name, colour, font); }

    tDisplayAttributes styles;
    // Start values no style here uses, so an untouched one can be recognised.
    BgrColour colour = BgrColour(0x123456);
    DisplayFont font = {.name = "Arial", .size = 9, .bold = true, .colour = BgrColour(0x654321)};
};

TEST_F(DisplayStyles, ChangeOnlyWhatTheySay)
{
    const DisplayFont before = font;
    apply("*error");
    EXPECT_EQ(colour, BgrColour(0x123456)) << "names are exact";
    apply("*SFONDO1");
    EXPECT_EQ(colour, BgrColour::fromRgb(213, 236, 247));
    EXPECT_EQ(font, before);

    apply("*FONT1");
    apply("*ITALIC");
    apply("*COLORE2");
    // The three styles add up: name, italic and colour come from them, while size 9 and bold
    // remain from the start.
    EXPECT_EQ(font, (DisplayFont{"Courier New", 9, true, true, false, BgrColour::fromRgb(64, 100, 216)}));
}

TEST_F(DisplayStyles, OfDocumentsReplaceEarlierOnes)
{
    load("<Styles><Style Name='*ERROR' FontBold='No' FontSize='x'/><Style BackColor='0;0;0'/>"
         "<Style Name='New' BackColor='1;2' FontColor='#F00' Align='right' BorderSize='2'/></Styles>");
    // Adding the defaults again must not bring back the built-in *ERROR over the one from the
    // document.
    styles.AddDefaultStyles();
    apply("*ERROR");
    EXPECT_EQ(colour, BgrColour(0x123456)) << "the red background is gone";
    EXPECT_FALSE(font.bold);
    // The unreadable size x is stored as 0, yet toQFont still has to deliver a usable point size.
    EXPECT_EQ(font.size, 0);
    EXPECT_GT(font.toQFont().pointSizeF(), 0);

    apply("New");
    EXPECT_EQ(font.colour, BgrColour::fromRgb(255, 0, 0));
    EXPECT_EQ(colour, BgrColour()) << "an unreadable colour";
    EXPECT_EQ(styles.GetAttributeByName("New")->fAlign, "RIGHT");
    EXPECT_EQ(styles.GetAttributeByName("New")->fBorderSize, 2);
    EXPECT_FALSE(styles.GetAttributeByName(""));

    // The new entry replaces the old one as a whole instead of merging with it; having no
    // attributes, it counts as without valid properties.
    load("<Styles><Style Name='New'/></Styles>");
    EXPECT_FALSE(styles.GetAttributeByName("New")->fValidProps);
}

} // namespace
