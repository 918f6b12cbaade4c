/*
 * Checks number and date texts in both directions, from value to text by a mask and from text back
 * to value. The default settings write a comma before decimals, a point between thousands and
 * day/month/year; locales are reduced to the same simple form of date mask.
 */
#include "toolkit/core/format_settings.h"

#include <gtest/gtest.h>

using namespace toolkit;

namespace {

// Digits fill a mask from the right: 1299 in "##/##/##" gives "/12/99", and surplus digits go in
// front, so 12345 in "##-##" gives "123-45". Semicolons part the masks for positive, negative and
// zero values; the negative one brings its own signs, so -1500 becomes "(1.500)" without a minus.
// A value that rounds to zero, like -0.001, loses its minus.
TEST(FormatNumber, FollowsTheMask)
{
    const struct
    {
        const char *mask;
        double value;
        const char *expected;
    } cases[] = {
        {"#,##0.00", 1234567.891, "1.234.567,89"},
        {"#,##0.00", 0, "0,00"},
        {"#,##0.00", -0.001, "0,00"},
        {"#,##0.00", -1234.5, "-1.234,50"},
        {"0.00", 1.005, "1,01"}, // as the user reads it, not as the processor stores it
        {"0.00", 999.995, "1000,00"},
        {"#.###", 12.5, "12,5"},
        {"#.###", 0, ""},
        {"0", 2.5, "3"},
        {"000", 7, "007"},
        {"#,##0;(#,##0);\"nil\"", -1500, "(1.500)"},
        {"#,##0;(#,##0);\"nil\"", 0, "nil"},
        {"0.0 \"kg\"", 3.14, "3,1 kg"},
        {"#,##0.00", 123456789012345.0, "123.456.789.012.345,00"},
        {"##/##/##", 311299, "31/12/99"},
        {"##/##/##", 1299, "/12/99"},
        {"##-##", 12345, "123-45"},
        {".00", 12.5, "12,50"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(formatNumber(c.mask, c.value, FormatSettings()).toStdString(), c.expected)
            << c.mask << " " << c.value;
}

TEST(ParseNumber, TakesNumbersOnly)
{
    EXPECT_EQ(parseNumber("1.234,5", ',', '.'), 1234.5);
    EXPECT_EQ(parseNumber(" 12- ", ',', '.'), -12);
    EXPECT_EQ(parseNumber(",5", ',', '.'), 0.5);
    EXPECT_EQ(parseNumber("1E3", ',', '.'), 1000);
    // An empty QChar stands for no thousands separator.
    EXPECT_EQ(parseNumber("12", ',', QChar()), 12);
    // Includes words and notations that common number parsers accept, and a number too large for a
    // double.
    for (const char *text : {"", "-", "a", "1 2", "nan", "inf", "0x10", "1-2", "--1", "1,2,3", "1e999"})
        EXPECT_FALSE(parseNumber(text, ',', '.')) << text;
}

TEST(FormatDate, KnowsMinutesFromMonths)
{
    const QDateTime moment(QDate(2015, 3, 7), QTime(9, 5, 2, 30));
    EXPECT_EQ(formatDate("dd/mm/yyyy", moment, FormatSettings()), "07/03/2015");
    EXPECT_EQ(formatDate("hh:nn:ss:zzz", moment, FormatSettings()), "09:05:02:030");
    // The same letters mean minutes after an hour, here 05, and the month elsewhere, here 3.
    EXPECT_EQ(formatDate("h:mm d.m.yy", moment, FormatSettings()), "9:05 7.3.15");
}

TEST(FormatSettings, ReducesTheDatesOfAllLocalesToThreePartsAndASeparator)
{
    const struct
    {
        const char *locale;
        const char *christmas;
    } cases[] = {{"it_IT", "25/12/2015"}, {"cs_CZ", "25.12.2015"}, {"hu_HU", "2015.12.25"}, {"bg_BG", "25.12.2015"},
        {"sv_SE", "2015-12-25"}, {"en_US", "12/25/2015"}};
    for (const auto &c : cases) {
        const FormatSettings settings = FormatSettings::fromLocale(QLocale(c.locale));
        const QString text = formatDate(settings.shortDateFormat, QDate(2015, 12, 25), settings);
        EXPECT_EQ(text.toStdString(), c.christmas);
        // What was written with a locale's settings must read back as the same day.
        EXPECT_EQ(parseShortDate(text, settings), QDate(2015, 12, 25));
    }
    FormatSettings settings;
    settings.setShortDateFormat("dd.MMM.yyyy");
    // The mask keeps a slash as a placeholder; the real separator is stored apart, and a month
    // name becomes two digits.
    EXPECT_EQ(settings.shortDateFormat, "dd/mm/yyyy");
    EXPECT_EQ(settings.dateSeparator, '.');
    settings.setShortDateFormat("ddMMyyyy");
    EXPECT_EQ(settings.shortDateFormat, "dd/mm/yyyy");
    // Without any separator the slash is set, not the point left from the call before.
    EXPECT_EQ(settings.dateSeparator, '/');
}

TEST(ParseShortDate, RefusesWhatIsNoDate)
{
    EXPECT_EQ(parseShortDate("7/3/2015", FormatSettings()), QDate(2015, 3, 7));
    EXPECT_EQ(parseShortDate("07/03/15", FormatSettings()), QDate(2015, 3, 7));
    // Covers a day that does not exist, too few and too many parts, and a year of five digits.
    for (const char *text : {"", "31/02/2015", "2015", "a/b/c", "1/2/3/4", "1/2/20155"})
        EXPECT_FALSE(parseShortDate(text, FormatSettings()).isValid()) << text;
}

} // namespace
