/*
 * Pins down by example how groups such as P(b) in a function text are read and changed, how free
 * texts between start and end marks are swapped for placeholders and restored, and how key names
 * map to codes.
 */
#include "common/functions/function_groups.h"
#include "common/functions/function_keys.h"

#include <gtest/gtest.h>

namespace {

TEST(FunctionGroups, ReadsOnlyWholeGroupsAtTheTop)
{
    // Keys match in any letter case but only as whole names at the top level, so XP(b) is no P.
    // Brackets inside quotes or free texts do not count, and an unclosed group gives an empty
    // value.
    const struct
    {
        const char *function;
        const char *key;
        const char *expected;
    } cases[] = {
        {"F(EXB;X;Y) 1(;;) INPUT(A(B) C)", "input", "A(B) C"},
        {"F(EXB;X;Y)1(a)P(b)", "P", "b"},
        {"F(A) INPUT(\"a)b\") P(c)", "INPUT", "\"a)b\""},
        {"F(A) INPUT(\"a)b\") P(c)", "P", "c"},
        {"G(P(x))", "P", ""},
        {"F(A) XP(b) P(c)", "P", "c"},
        {"F(A) P(b", "P", ""},
        {"N(_$_STXT_$_) P(no) \"_$_ETXT_$_ z) P(yes)", "P", "yes"},
        {"N(_$_STXT_$_a)_$_ETXT_$_ z)", "N", "_$_STXT_$_a)_$_ETXT_$_ z"},
        {"", "P", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(GetFunctionKeyValue(c.function, c.key).toStdString(), c.expected) << c.function << ' ' << c.key;
}

TEST(FunctionGroups, ReplacesOrAddsAValue)
{
    EXPECT_EQ(SetFunctionKeyValue("F(A) P(b) Q(c)", "p", "new"), "F(A) P(new) Q(c)");
    EXPECT_EQ(SetFunctionKeyValue("F(A)", "P", "x"), "F(A) P(x)");
    // The unclosed P(b is no group, so it stays as it is and a whole group is added behind it.
    EXPECT_EQ(SetFunctionKeyValue("F(A) P(b", "P", "x"), "F(A) P(b P(x)");
    EXPECT_EQ(SetFunctionKeyValue("N(_$_STXT_$_ a long text ) _$_ETXT_$_) P(b)", "P", "x"),
        "N(_$_STXT_$_ a long text ) _$_ETXT_$_) P(x)");
}

TEST(FunctionGroups, FreeTextsComeBackAsTheyWere)
{
    // The first free text looks like the placeholder of the second. Restoring by replacing over
    // the whole text, first 0 and then 1, would turn it into a bracket too.
    const QString original = "A(_$_STXT_$__$_FREETEXT1_$__$_ETXT_$_) B(_$_STXT_$_)_$_ETXT_$_) _$_STXT_$_ open";
    QString text = original;
    QStringList list;
    EXPECT_TRUE(UI_ProtectFreeText(list, text));
    EXPECT_EQ(text, "A(_$_FREETEXT0_$_) B(_$_FREETEXT1_$_) _$_STXT_$_ open");
    EXPECT_EQ(list, QStringList({"_$_FREETEXT1_$_", ")"}));
    EXPECT_EQ(UI_RestoreFreeText(list, text), original);

    text = "_$_ETXT_$_ _$_STXT_$_";
    EXPECT_FALSE(UI_ProtectFreeText(list, text));
}

TEST(FunctionKeys, HaveNamesAndCodes)
{
    // Numbered keys are 111 plus their number, so *F09 is 120. CF needs two digits, and unknown
    // names give 0.
    const struct
    {
        const char *name;
        int key;
    } cases[] = {{"*F1", 112}, {"cf05", 116}, {"*F09", 120}, {"*F24", 135}, {"*END", 133}, {"*filter", 124},
        {"*SCHEMA", 125}, {"CF27", 138}, {"*MNU", 138}, {"*ENTER", 13}, {"*NEXT", 34}, {"*PGDWN", 34}, {"*PGUP", 33},
        {"*F25", 0}, {"CF5", 0}, {"F5", 0}, {"", 0}};
    for (const auto &c : cases)
        EXPECT_EQ(UI_FunctionKeyToVK(c.name), c.key) << c.name;

    // Only the code has to survive the round trip, as several names can share one: *filter comes
    // back as *F13.
    for (const int key : {13, 33, 34, 112, 124, 125, 133, 135, 138})
        EXPECT_EQ(UI_FunctionKeyToVK(UI_VKToFunctionKey(key)), key);
    EXPECT_EQ(UI_VKToFunctionKey(124), "*F13");
    EXPECT_EQ(UI_VKToFunctionKey(34), "*NEXT");
    EXPECT_EQ(UI_VKToFunctionKey(136), "");
}

} // namespace
