#include "toolkit/core/format_settings.h"

#include <gtest/gtest.h>

using namespace toolkit;

namespace {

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
    };
    for (const auto &c : cases)
        EXPECT_EQ(formatNumber(c.mask, c.value, FormatSettings()).toStdString(), c.expected) << c.mask << " " << c.value;
}

TEST(FormatDate, KnowsMinutesFromMonths)
{
    const QDateTime moment(QDate(2015, 3, 7), QTime(9, 5, 2, 30));
    EXPECT_EQ(formatDate("dd/mm/yyyy", moment, FormatSettings()), "07/03/2015");
    EXPECT_EQ(formatDate("hh:nn:ss:zzz", moment, FormatSettings()), "09:05:02:030");
    EXPECT_EQ(formatDate("h:mm d.m.yy", moment, FormatSettings()), "9:05 7.3.15");
}

TEST(ParseShortDate, RefusesWhatIsNoDate)
{
    EXPECT_EQ(parseShortDate("7/3/2015", FormatSettings()), QDate(2015, 3, 7));
    EXPECT_EQ(parseShortDate("07/03/15", FormatSettings()), QDate(2015, 3, 7));
    for (const char *text : {"", "31/02/2015", "2015", "a/b/c", "1/2/3/4", "1/2/20155"})
        EXPECT_FALSE(parseShortDate(text, FormatSettings()).isValid()) << text;
}

} // namespace
