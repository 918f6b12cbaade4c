/*
 * Checks how dates and times pass between the compact form of the server, the form shown to the
 * user and what the user types. The type text, such as D8*YYMD or I12, tells how the digits are to
 * be read. Display also depends on the shared format settings, which the fixture resets before and
 * after each test.
 */
#include "common/text/dates_and_times.h"
#include "toolkit/core/format_settings.h"

#include <gtest/gtest.h>

using toolkit::FormatSettings;

namespace {

class DatesAndTimes : public testing::Test
{
protected:
    void SetUp() override { FormatSettings::setCurrent({}); }
    void TearDown() override { FormatSettings::setCurrent({}); }
};

TEST_F(DatesAndTimes, ShowServerDatesInTheFormOfTheUser)
{
    // Two-digit years are expected in the running century: in 2024 this is "20", and 150315
    // becomes 15/03/2015.
    const QString century = QString::number(QDate::currentDate().year()).left(2);
    // A lost leading zero is restored, so 5032015 is read as 05032015. In lists a zero leaves its
    // place empty, while an empty entry or a bad later one ends the list. A bad first entry stays
    // as it is and, unlike a bad single value, reports no error.
    const struct
    {
        QString value;
        const char *type;
        QString expected;
        bool error = false;
    } cases[] = {
        {"20150315", "D8*YYMD", "15/03/2015"},
        {"15032015", "D8*DMYY", "15/03/2015"},
        {"5032015", "D8*DMYY", "05/03/2015"},
        {"2015-03-15", "D8*YYMD", "15/03/2015"},
        {"150315", "D8*YYMD", "15/03/" + century + "15"},
        {"50315", "D8*YYMD", "15/03/" + century + "05"},
        {"99999999", "D8*YYMD", "31/12/9999"},
        {"00000000", "D8*DMYY", ""},
        {"0", "D8*YYMD", ""},
        {" ", "D8*YYMD", ""},
        {"20151315", "D8*YYMD", "20151315", true},
        {"word", "D8*YYMD", "word", true},
        {"&FIELD", "D8*YYMD", "&FIELD"},
        {"20150315;0;20150316", "D8*YYMD", "15/03/2015;;16/03/2015"},
        {"20150315;;20150316", "D8*YYMD", "15/03/2015"},
        {"20150315;word;20150316", "D8*YYMD", "15/03/2015"},
        {"20151315;20150316", "D8*YYMD", "20151315;16/03/2015"},
        {"20150315", "A8", ""},
    };
    for (const auto &c : cases) {
        // Starting with the opposite of the expected result shows that the function sets the flag
        // on success as well as on failure.
        bool error = !c.error;
        EXPECT_EQ(UI_ServerDateToDisplay(c.value, c.type, &error), c.expected) << c.value.toStdString();
        EXPECT_EQ(error, c.error) << c.value.toStdString();
    }
}

TEST_F(DatesAndTimes, TakeWhatTheUserTypes)
{
    EXPECT_EQ(UI_DisplayDateToServer(" 15/3/2015 ", "D8*YYMD"), "20150315");
    EXPECT_EQ(UI_DisplayDateToServer("15/03/2015", "D8*DMYY"), "15032015");
    EXPECT_EQ(UI_DisplayDateToServer("?abc", "D8*YYMD"), "?abc");
    // With the list flag, x passes unchanged and the empty entry ends the list, so the 1 after it
    // is lost.
    EXPECT_EQ(UI_DisplayDateToServer("15/03/2015;x;16/03/2015;;1", "D8*YYMD", true), "20150315;x;20150316");

    EXPECT_EQ(UI_CompleteDateText("150315"), "15/03/2015");
    // A year of 99 goes to the last century, while 15 above goes to this one.
    EXPECT_EQ(UI_CompleteDateText("150399"), "15/03/1999");
    EXPECT_EQ(UI_CompleteDateText("15032015"), "15/03/2015");
    EXPECT_EQ(UI_CompleteDateText("1/3/15"), "1/3/2015");
    // There is no month 15, so no separators are put in, yet the year is still widened from 99 to
    // 1999.
    EXPECT_EQ(UI_CompleteDateText("991599"), "99151999");
    EXPECT_EQ(UI_CompleteDateText(" ?abcde "), "?abcde");
    FormatSettings swedish;
    swedish.setShortDateFormat("yyyy-M-d");
    FormatSettings::setCurrent(swedish);
    // The user's format gives the order and the separator, but the month has two digits although
    // the format has a single M.
    EXPECT_EQ(UI_CompleteDateText("150315"), "2015-03-15");
}

TEST_F(DatesAndTimes, ShowServerTimes)
{
    // I12 holds hours, minutes and seconds, I13 hours and minutes, I14 a count of seconds: 3725 is
    // 1 hour, 2 minutes and 5 seconds. Without right padding 930 is filled to 000930, with it to
    // 093000. Too large I13 and I14 values stop at 23:59:59, whereas I12 takes 240000 but refuses
    // 240001.
    const struct
    {
        const char *value;
        const char *type;
        bool padRight;
        const char *expected;
        bool error = false;
    } cases[] = {
        {"930", "I12", true, "09:30:00"},
        {"930", "I12", false, "00:09:30"},
        {"93000", "I12", false, "09:30:00"},
        {"93.000,00", "I12", false, "09:30:00"},
        {"999999", "I12", false, "00:00:00"},
        {"240000", "I12", false, "24:00:00"},
        {"240001", "I12", false, "", true},
        {"930", "I13", false, "09:30:00"},
        {"9999", "I13", false, "23:59:59"},
        {"3725", "I14", false, "01:02:05"},
        {"999999", "I14", false, "23:59:59"},
        {"word", "I14", false, "", true},
        {"12:30", "I11", false, "1230"},
        {"", "I12", false, ""},
        {"93000", "NR", false, "93000"},
    };
    for (const auto &c : cases) {
        bool error = !c.error;
        EXPECT_EQ(UI_ServerTimeToDisplay(c.value, c.type, &error, c.padRight), c.expected) << c.value << c.type;
        EXPECT_EQ(error, c.error) << c.value << c.type;
    }
    // Missing seconds count as zero and the leading zero is dropped, so 09:30 becomes 93000.
    EXPECT_EQ(UI_DisplayTimeToServer("09:30", "I12"), "93000");
    EXPECT_EQ(UI_DisplayTimeToServer("9", "I13"), "900");
    EXPECT_EQ(UI_DisplayTimeToServer("x", "I12"), "");
    EXPECT_EQ(UI_DisplayTimeToServer(" x ", "A10"), "x");
}

TEST_F(DatesAndTimes, AreChosenByType)
{
    EXPECT_EQ(UI_ToServerValue("D8*YYMD", "15/03/2015"), "20150315");
    EXPECT_EQ(UI_ToServerValue("I12", "09:30"), "93000");
    EXPECT_EQ(UI_ToServerValue("A10", "09:30"), "09:30");
    EXPECT_EQ(UI_ToDisplayValue("D8*YYMD", "20150315"), "15/03/2015");
    // A time that cannot be shown comes back unchanged here, not as the empty text that
    // UI_ServerTimeToDisplay gives for a bad time.
    EXPECT_EQ(UI_ToDisplayValue("I12", "250000"), "250000");
}

} // namespace
