/*
 * Gives formula texts to a fresh solver and compares the text that comes back, which pins
 * precedence, comparison, quoting and number forms together. Separators come from format settings
 * shared between tests, so each test sets them before it solves, and the second puts the defaults
 * back for whatever runs later.
 */
#include "graphic/components/grid/data/expression_solver.h"
#include "toolkit/core/format_settings.h"

#include <gtest/gtest.h>

namespace {

TEST(ExpressionSolver, AnswersAsFormulasExpect)
{
    // The cases lean on the default separators: the comma marks decimals, so 1,5+1,5 is 3, while
    // the point groups thousands, so 1.000*2 is 2000.
    toolkit::FormatSettings::setCurrent({});
    const struct
    {
        const char *expression;
        const char *expected;
    } cases[] = {
        {"(1+2)*3", "9"},
        {"2+3*4", "14"},
        {"1=1 AND 2=2", "0"}, // AND binds like a multiplication
        {"(1=1) AND (2=2)", "1"},
        {"NOT 0", "1"},
        {"NOT 5", "0"},
        {"'abc' EQ 'ABC'", "1"},
        {"'ab'+'cd'", "'abcd'"},
        {"10/0", "922337203670000"},
        {"0/0", "0"},
        {"-4/0", "-922337203670000"},
        {"1E20>5", "922337203670000"},
        {"5-3", "2"},
        {"5--3", "8"},
        {"5*-3", "-15"},
        {"7%4", "3"},
        {"1,5+1,5", "3"},
        {"1.000*2", "2000"},
        {"3/4", "0,75"},
        {"1/100000", "0,00001"},
        {"'b' IN 'abc'", "0"}, // quotes belong to the operands here
        {"&apos;*BLANK&apos;=&apos;abc&apos;", "0"},
        {"&apos;*BLANK&apos;=&apos;&apos;", "1"},
        {"(&apos;a(b&apos;=&apos;a(b&apos;)", "1"},
        {"(&apos;a&apos;=&apos;a&apos;) AND (&apos;b&apos;=&apos;b&apos;)", "1"},
        {"Rossi", "rossi"},
        {"()", ""},
        {"((1)", "(((1))"}, // cannot be solved: comes back as it stands
        {"", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(tExpressionSolver().SolveComplexExpression(c.expression).toStdString(), c.expected) << c.expression;
    // A remainder by zero throws, unlike 10/0 above, which gives a capped number.
    EXPECT_ANY_THROW(tExpressionSolver().SolveComplexExpression("5%0"));
    EXPECT_ANY_THROW(tExpressionSolver().SolveComplexExpression("NOT abc"));
}

TEST(ExpressionSolver, ReadsNumbersInOneWay)
{
    toolkit::FormatSettings settings;
    settings.dataDecimalSeparator = '.';
    settings.dataThousandsSeparator = ',';
    toolkit::FormatSettings::setCurrent(settings);
    // With the separators swapped the point marks the decimals, so the sum is 3.
    EXPECT_EQ(tExpressionSolver().SolveComplexExpression("1.5+1.5"), "3");
    toolkit::FormatSettings::setCurrent({});
}

} // namespace
