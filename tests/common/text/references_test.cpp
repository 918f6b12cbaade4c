/*
 * Replaces references in square brackets by values that a callback supplies. For each reference
 * the callback decides whether its value is inserted as it is, inserted and expanded further, left
 * as a reference, or ends the work. Expansion must come to an end even for formulas that lead back
 * to themselves.
 */
#include "common/text/references.h"

#include <QHash>
#include <gtest/gtest.h>

namespace {

// Formulas are looked up first and get expanded again; plain values are final. Names unknown to
// both tables stay in the text.
ReferenceValue resolve(const Reference &reference)
{
    static const QHash<QString, QString> formulas{
        {"SUM", "([A]+[B])"},
        {"SELF", "<[SELF]>"},
        {"LEFT", "l[RIGHT]"},
        {"RIGHT", "r[left]"},
    };
    static const QHash<QString, QString> values{{"A", "abcdef"}, {"B", "[A]"}, {"IMG:J1;x", "picture"}};
    if (formulas.contains(reference.name))
        return {formulas.value(reference.name), ReferenceValue::InsertAndExpand};
    // The part starts at a place counted from one and may have a length: [A:2:3] gives bcd. A
    // start of 0 gives the whole value, one past the end gives nothing.
    if (values.contains(reference.name))
        return {reference.partOf(values.value(reference.name))};
    return {{}, reference.name == "END" ? ReferenceValue::End : ReferenceValue::KeepReference};
}

TEST(References, AreReplacedFromLeftToRight)
{
    // A reference met again inside its own expansion vanishes, whatever its case: LEFT leads to
    // RIGHT and back to left, leaving "lr". After END the rest is copied unread.
    const struct
    {
        const char *text;
        const char *expanded;
    } cases[] = {
        {"none", "none"},
        {"x[A]y[A:2]z[A:2:3]", "xabcdefybcdefzbcd"},
        {"[A:9][A:2:99][A:0:2]", "bcdefabcdef"},
        {"[B]", "[A]"}, // values from outside are not read as references
        {"[SUM]", "(abcdef+[A])"},
        {"[SELF]", "<>"},
        {"[LEFT]", "lr"},
        {"[none][12:30][][A", "[none][12:30][][A"},
        {"a] [A] [ [A]", "a] abcdef [ abcdef"},
        {"[IMG:J1;x]", "picture"},
        {"[none[A]]", "[none[A]]"},
        {"[A][END][A]", "abcdef[END][A]"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(expandReferences(c.text, resolve), c.expanded) << c.text;
}

TEST(References, EndWhereValuesMultiplyWithoutEnd)
{
    // Each step doubles the references, so 40 steps would need 2 to the power of 40 letters. No
    // name repeats, so it takes a limit on the work to stop this, not the check for loops.
    const QString result = expandReferences("[0]", [](const Reference &reference) {
        const QString next = "[" + QString::number(reference.name.toInt() + 1) + "]";
        return ReferenceValue{
            reference.name.toInt() < 40 ? QString(next + next) : QString("x"), ReferenceValue::InsertAndExpand};
    });
    EXPECT_LT(result.size(), 100000);
}

} // namespace
