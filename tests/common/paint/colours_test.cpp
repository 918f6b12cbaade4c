/*
 * Checks how colour texts are read and written back, how two colours are mixed, and which colours
 * events and palette numbers get. The two readers agree on readable texts, but UI_StrToColorEx
 * also reports through found and throws on a broken triple, where UI_StrToColor falls back to the
 * default colour.
 */
#include "common/paint/colours.h"
#include "toolkit/core/error.h"

#include <gtest/gtest.h>

namespace {

TEST(Colours, AreReadInEveryNotation)
{
    const struct
    {
        // A bare triple runs blue, green, red, so 0;0;255 is red, while the R, G and B letters may
        // come in either order and case. 999 is cut to 255 and xxx counts as 0. Notations with $
        // or # give their colour although found stays false.
        const char *text;
        QRgb colour;
        bool found;
    } cases[] = {
        {"0;0;255", 0xffff0000, true},
        {"255;128;0", 0xff0080ff, true},
        {"$0000FF", 0xffff0000, false},
        {"#F00", 0xffff0000, false},
        {"#fF8000", 0xffff8000, false},
        {"#FF", 0xffff0000, false},
        {"R255G000B000", 0xffff0000, true},
        {"b000g128r255", 0xffff8000, true},
        {"R999GxxxB001", 0xffff0001, true},
        {"*dpGreen", 0xffccffcc, true},
        {"D.NONE", 0xff000000, true},
        {"*NONE", 0xff000000, false},
        {"", 0xff000000, false},
    };
    for (const auto &c : cases) {
        // Starts as the opposite of what is expected, so a call that never writes it fails.
        bool found = !c.found;
        EXPECT_EQ(UI_StrToColorEx(c.text, found).toQColor().rgb(), c.colour) << c.text;
        EXPECT_EQ(found, c.found) << c.text;
        EXPECT_EQ(UI_StrToColor(c.text).toQColor().rgb(), c.colour) << c.text;
    }
    bool found = false;
    EXPECT_THROW(UI_StrToColorEx("1;2", found), toolkit::Error);
    EXPECT_THROW(UI_StrToColorEx("1;2;x", found), toolkit::Error);
    EXPECT_EQ(UI_StrToColor("1;2"), BgrColour());
}

TEST(Colours, ComeBackFromTheirTexts)
{
    for (const char *text : {"D.WINBK", "D.DESK", "D.INFOBK", "D.CTRL", "D.TEXTINATTXT", "B000G000R255"})
        EXPECT_EQ(UI_ColorToStr(UI_StrToColor(text)), text);
    // Desktop colours are marked in two ways by those who send them as numbers.
    EXPECT_EQ(UI_ColorToStr(UI_StrToColor("$FF000005")), "D.WINBK");
    EXPECT_EQ(UI_ColorToHtml(BgrColour::fromRgb(255, 128, 0)), "#ff8000");
}

TEST(Colours, MixWithoutRounding)
{
    const BgrColour orange = BgrColour::fromRgb(255, 128, 0);
    const BgrColour gray = BgrColour::fromRgb(128, 128, 128);
    EXPECT_EQ(UI_MixColors(orange, gray, 0), orange);
    EXPECT_EQ(UI_MixColors(orange, gray, 100), gray);
    // Fractions are cut off: (255 + 128) / 2 = 191.5 gives 191, and blue goes from 0 to 64.
    EXPECT_EQ(UI_MixColors(orange, gray, 50), BgrColour::fromRgb(191, 128, 64));
}

TEST(Colours, OfEventsCanBeReadOnWhite)
{
    // Event names are matched regardless of case, and an unknown one still gets a colour.
    EXPECT_EQ(UI_GetEventColor("dblclick"), BgrColour(0x808000));
    EXPECT_EQ(UI_GetEventColor("ChangeRow"), BgrColour(0x008080));
    EXPECT_EQ(UI_GetEventColor("*ALL"), BgrColour(0x00FF00));
    EXPECT_EQ(UI_GetEventColor("POPUP"), BgrColour(0));
    EXPECT_EQ(UI_GetEventColor("anything"), BgrColour(0x0000FF));
    EXPECT_EQ(UI_PaletteColor(13), BgrColour(0x0000FF));
    // Even a negative number yields a palette colour instead of failing.
    EXPECT_EQ(UI_PaletteColor(-5), BgrColour(0x808000));
}

} // namespace
