/*
 * Covers numbers on their way between the user, the data and the host: reading, changing
 * separators, formatting by masks, and fixed fields with their sign at the end. The user's
 * separators and those of the data are set apart in the shared format settings. The fixture
 * restores the defaults around each test, because useEnglish replaces them for the whole program.
 */
#include "common/text/host_numbers.h"
#include "common/text/number_masks.h"
#include "common/text/numbers.h"
#include "toolkit/core/format_settings.h"

#include <gtest/gtest.h>

using toolkit::FormatSettings;

namespace {

class Numbers : public testing::Test
{
protected:
    void SetUp() override { FormatSettings::setCurrent({}); }
    void TearDown() override { FormatSettings::setCurrent({}); }

    // Needs two characters: first the decimal separator of the data, then its thousands separator.
    static void useEnglish(const char *dataSeparators)
    {
        FormatSettings settings;
        settings.decimalSeparator = '.';
        settings.thousandsSeparator = ',';
        settings.dataDecimalSeparator = dataSeparators[0];
        settings.dataThousandsSeparator = dataSeparators[1];
        FormatSettings::setCurrent(settings);
    }
};

TEST_F(Numbers, AreReadInTheFormOfTheUser)
{
    EXPECT_EQ(UI_StrToFloatDef("1.234,5-", 7), -1234.5);
    // Blank text is zero; the default is kept for text that is no number.
    EXPECT_EQ(UI_StrToFloatDef("  ", 7), 0);
    EXPECT_EQ(UI_StrToFloatDef("a", 7), 7);
    // The fraction is cut off and not rounded, and the minus may stand at the end.
    EXPECT_EQ(UI_StrToIntEx("1.234,7-", 7), -1234);
    // The value does not fit an int, so the default is returned.
    EXPECT_EQ(UI_StrToIntEx("99.999.999.999", 7), 7);
    EXPECT_EQ(UI_StrToIntEx("x", 7), 7);
    useEnglish(",.");
    EXPECT_EQ(UI_StrToFloatDef("1,234.5", 7), 1234.5);
    EXPECT_EQ(UI_StrToIntEx("1.234", 7), 1234) << "every point separates thousands";
}

TEST_F(Numbers, TravelBetweenUserAndHost)
{
    useEnglish(",.");
    EXPECT_EQ(UI_ToLocalNumber("1.234,50"), "1,234.50");
    EXPECT_EQ(UI_ToLocalNumber(".5"), "0,5");
    EXPECT_EQ(UI_ToLocalDecimal("1,5"), "1.5");
    // The thousands separator disappears on the way to the server.
    EXPECT_EQ(UI_ToServerNumber("1,234.50"), "1234,50");
    EXPECT_TRUE(UI_IsValidFloat("1.234,5-"));
    EXPECT_FALSE(UI_IsValidFloat("12a"));
    EXPECT_FALSE(UI_IsValidFloat(""));
    // The second argument sets the decimals, but a number without an exponent is left alone, as
    // the next line shows.
    EXPECT_EQ(UI_ExpandExponent("1,5E3", 2), "1500,00");
    EXPECT_EQ(UI_ExpandExponent("1,5", 2), "1,5");
    EXPECT_EQ(UI_SwapSeparators("#,###.##"), "#.###,##");
}

TEST_F(Numbers, AreStrippedAndMeasured)
{
    EXPECT_EQ(UI_StripNonNumeric(" -1.234,5 EUR"), "-1234,5");
    // A sign counts only if no other character than blanks stands before it.
    EXPECT_EQ(UI_StripNonNumeric("a-5"), "5");
    EXPECT_EQ(UI_StripNonNumeric("+"), "0");
    EXPECT_EQ(UI_StripNonNumeric("x"), "0");
    EXPECT_EQ(UI_NumDisplayLength("7", "2"), 3);
    EXPECT_EQ(UI_NumDisplayLength("6", "0"), 1);
    EXPECT_EQ(UI_NumDisplayLength("3", ""), 0);
}

TEST_F(Numbers, StandBelowEachOtherByTheirMask)
{
    // Short results are filled with blanks at the left: 1234.5 takes the ten places of its mask.
    // Digits are never cut, so 123456789 grows beyond it. WhereMasked separates only where the
    // mask does, giving 1234.567, while Everywhere also adds the point after the million.
    const struct
    {
        const char *mask;
        MaskSeparators separators;
        double value;
        const char *expected;
    } cases[] = {
        {"###.###,##", MaskSeparators::Everywhere, 1234.5, "  1.234,50"},
        {"###.###,##", MaskSeparators::Everywhere, -7, "     -7,00"},
        {"###.###,##", MaskSeparators::Everywhere, 123456789, "123.456.789,00"},
        {"#######.###", MaskSeparators::WhereMasked, 1234567, "  1234.567"},
        {"#######.###", MaskSeparators::Everywhere, 1234567, "  1.234.567"},
        {"####", MaskSeparators::Everywhere, 12, "  12"},
        {"##/##/##", MaskSeparators::Everywhere, 311299, "31/12/99"},
        {"##0,0", MaskSeparators::Everywhere, 0, "  0,0"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(UI_FormatNum(c.mask, c.separators, c.value).toStdString(), c.expected) << c.mask << ' ' << c.value;
}

TEST_F(Numbers, GetTheirMasksFromEditWords)
{
    // In the mask the comma separates thousands and the point decimals, the reverse of the edit
    // word.
    EXPECT_EQ(UI_EditWordToMask("'   .   . 0 ,  -'", "10", "2"), "####,###,###.##");
    // Without an edit word the mask comes from the sizes: 7 digits with 2 decimals leave 5 before
    // the point.
    EXPECT_EQ(UI_EditWordToMask("", "7", "2"), "#####.##");
    EXPECT_EQ(UI_EditWordToMask("", "7", "0"), "#######");
    EXPECT_EQ(UI_EditWordToMask("'  /  /  '", "6", "0"), "##/##/##");
    // With no decimals given, an edit word comes back as it is, just without its quotes.
    EXPECT_EQ(UI_EditWordToMaskDec("'  /  /  '", "6", ""), "  /  /  ");
    EXPECT_EQ(UI_EditWordToMaskDec("", "6", ""), "");
    EXPECT_EQ(UI_EditWordToMaskDec("'   0,  CR'", "5", "2"), "######.##");
}

TEST_F(Numbers, FillFixedFieldsOfTheHost)
{
    EXPECT_EQ(UI_FormatFixedNumber(12.5, 6, 2, FixedNumber::Unsigned), "001250");
    // The value is scaled by 100 and rounded from 1234.5 to 1235. The sign comes after the six
    // digits, so the field is seven characters long.
    EXPECT_EQ(UI_FormatFixedNumber(-12.345, 6, 2, FixedNumber::Signed), "001235-");
    EXPECT_EQ(UI_FormatFixedNumber(7, 3, 0, FixedNumber::Signed), "007+");
    // Digits that do not fit are lost at the left without a warning.
    EXPECT_EQ(UI_FormatFixedNumber(12345, 3, 0, FixedNumber::Unsigned), "345");

    // The last character of a negative number holds both digit and sign: J to R stand for 1 to 9
    // and è for 0, so 12J is -121.
    const struct
    {
        const char *zoned;
        const char *number;
    } cases[] = {{"12J", "-121"}, {"12R", "-129"}, {"12è", "-120"}, {"125", "125"}, {"", "0"}};
    for (const auto &c : cases)
        EXPECT_EQ(UI_DecodeZonedNumber(c.zoned).toStdString(), c.number);
    EXPECT_EQ(UI_EncodeZonedNumber("120-"), "12è");
    EXPECT_EQ(UI_EncodeZonedNumber("125-"), "12N");
    EXPECT_EQ(UI_EncodeZonedNumber("125+"), "125");
    // Empty text stays empty here, although decoding it gives 0.
    EXPECT_EQ(UI_EncodeZonedNumber(""), "");
}

} // namespace
