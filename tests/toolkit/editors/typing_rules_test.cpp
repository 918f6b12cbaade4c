/*
 * Checks typing rules without any widget, by handing them a text as it stands after an insertion.
 * TypingRules::apply() corrects the text and the caret in place and says whether the change may
 * stand. The helper repeats this for one character after the other, and the paste test calls it
 * once for a whole piece.
 */
#include "toolkit/editors/typing_rules.h"

#include <gtest/gtest.h>

using toolkit::TypingRules;

namespace {

// Types the characters one by one behind the text, as an edit would report them.
QString typed(const TypingRules &rules, QString text, const QString &characters)
{
    for (QChar c : characters) {
        QString changed = text + c;
        int caret = int(changed.size());
        // The last two arguments are the number of characters inserted and the length before. A
        // refused character is dropped, and the next one is tried on the old text.
        if (rules.apply(changed, caret, 1, int(text.size())))
            text = changed;
    }
    return text;
}

} // namespace

TEST(TypingRules, CorrectOnlyWhatIsTyped)
{
    struct Case
    {
        const char *name;
        int limit;
        TypingRules::Case letters;
        const char *mask;
        const char *pattern;
        const char *before;
        const char *characters;
        const char *after;
    };
    const auto AsTyped = TypingRules::AsTyped;
    // With the date mask, "1/" becomes "01/", because a typed separator fills up the short part
    // before it. In "a31x12159" the letters are refused and the 9 finds no place left. In
    // "-1x23,456" the 6 would be a third decimal.
    const Case cases[] = {
        {"no rule", 0, AsTyped, "", "", "ab", "cD", "abcD"},
        {"limit", 4, AsTyped, "", "", "abc", "def", "abcd"},
        {"a longer text of the program stays", 3, AsTyped, "", "", "abcdef", "x", "abcdef"},
        {"upper case leaves the program's text", 0, TypingRules::Upper, "", "", "ab", "cd", "abCD"},
        {"date with separators by itself", 0, AsTyped, "##/##/####", "", "", "31122015", "31/12/2015"},
        {"date with typed separators", 0, AsTyped, "##/##/####", "", "", "1/2/2015", "01/02/2015"},
        {"no letters and nothing behind the mask", 0, AsTyped, "##/##/##", "", "", "a31x12159", "31/12/15"},
        {"number pattern", 0, AsTyped, "", "[-]?\\d{1,3}[,]?\\d{0,2}", "", "-1x23,456", "-123,45"},
        {"a foreign text is not extended", 0, AsTyped, "", "\\d+", "---", "5", "---"},
    };
    for (const Case &c : cases) {
        TypingRules rules;
        rules.setLimit(c.limit);
        rules.setCase(c.letters);
        rules.setMask(QString::fromLatin1(c.mask));
        rules.setPattern(QString::fromLatin1(c.pattern));
        EXPECT_EQ(typed(rules, QString::fromLatin1(c.before), QString::fromLatin1(c.characters)),
            QString::fromLatin1(c.after))
            << c.name;
    }
}

TEST(TypingRules, CutPastedTextWhereItStands)
{
    TypingRules rules;
    rules.setLimit(6);
    QString text = QStringLiteral("abXYZWcd"); // "XYZW" pasted into "abcd"
    int caret = 6;
    // Eight characters are two too many. They are taken from the end of the pasted piece, Z and W,
    // so that "cd" behind it survives, and the caret moves back from 6 to 4.
    EXPECT_TRUE(rules.apply(text, caret, 4, 4));
    EXPECT_EQ(text, QStringLiteral("abXYcd"));
    EXPECT_EQ(caret, 4);
}
