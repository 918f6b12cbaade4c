/*
 * Takes texts apart at separators and marks, looks for repeated texts and list entries, and
 * decides which values count as empty. Indexes and positions start at one, and zero stands for
 * nothing found.
 */
#include "common/text/empty_values.h"
#include "common/text/fields.h"

#include <QDate>
#include <gtest/gtest.h>

namespace {

TEST(Fields, AreCountedFromOne)
{
    // An index of 0 or past the last field gives an empty text; with toEnd the rest is returned
    // with its separators, as in "b;c" for index 2.
    const struct
    {
        const char *text;
        int index;
        bool toEnd;
        const char *expected;
    } cases[] = {
        {"a;b;c", 1, false, "a"},
        {"a;b;c", 2, false, "b"},
        {"a;b;c", 2, true, "b;c"},
        {"a;b;c", 3, false, "c"},
        {"a;b;c", 4, false, ""},
        {"a;b;c", 4, true, ""},
        {"a;b;c", 0, true, ""},
        {";b", 1, false, ""},
        {"", 1, true, ""},
        {"a;;c", 2, true, ";c"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(UI_ExtractString(c.text, c.index, ';', c.toEnd).toStdString(), c.expected) << c.text << c.index;

    EXPECT_EQ(entriesUntilEmpty("a;b;;c", ';'), QStringList({"a", "b"}));
    EXPECT_EQ(entriesUntilEmpty("", ';'), QStringList());
    // Missing entries are filled up to the requested four, and line breaks and tabs come out
    // escaped.
    EXPECT_EQ(UI_SplitToStrings("a\r\nb;\tc;", ';', 4), QStringList({"a&#xD;&#xA;b", "&#x9;c", "", ""}));
}

TEST(Fields, TextsBetweenMarks)
{
    EXPECT_EQ(UI_GetStringBetween("<a> <MULTIPLO x=\"1\">", "<MULTIPLO ", ">"), "x=\"1\"");
    // Without a closing mark the rest of the text is taken, unless the flag in the next call
    // forbids it.
    EXPECT_EQ(UI_GetStringBetween("a(b", "(", ")"), "b");
    EXPECT_EQ(UI_ExtractStringBetween("a(b", "(", ")", false), "");
    EXPECT_EQ(UI_ExtractStringBetween("a(b)", "[", ")", true), "");

    int position = -1;
    // Nested pairs are counted, so the match ends at the second closing mark and not at the one
    // after b.
    EXPECT_EQ(UI_GetStringBetween2("P(a(b)c)d", '(', ')', &position), "a(b)c");
    EXPECT_EQ(position, 2);
    EXPECT_EQ(UI_GetStringBetween2("none", '(', ')', &position), "");
    EXPECT_EQ(position, 0);
}

TEST(Fields, FindsRepeatedTextsWithoutOverlaps)
{
    // After the match at 1 the search goes on at 3; the one at 2 would overlap.
    EXPECT_EQ(UI_GetPosIndex("aaaa", "aa", 2), 3);
    EXPECT_EQ(UI_GetPosIndex("aaaa", "aa", 3), 0);
    EXPECT_EQ(UI_GetPosIndex("#a#", "#", 2), 3);
    EXPECT_EQ(UI_GetPosIndex("abc", "", 1), 0);
    EXPECT_TRUE(UI_ListContains("B", "A;B;", ';'));
    // An entry is found only with a separator behind it.
    EXPECT_FALSE(UI_ListContains("B", "A;B", ';'));
}

TEST(EmptyValues, AreZeroBlankAndMissingOnes)
{
    for (const QVariant &value : {QVariant(), QVariant("  "), QVariant(0), QVariant(0.0), QVariant(QDate())})
        EXPECT_TRUE(UI_Empty(value)) << value.typeName();
    // The text "0" and the value false are not empty, although the number 0 is.
    for (const QVariant &value :
        {QVariant("0"), QVariant(-1), QVariant(0.1), QVariant(QDate(2015, 1, 1)), QVariant(false)})
        EXPECT_FALSE(UI_Empty(value)) << value.typeName();
}

} // namespace
