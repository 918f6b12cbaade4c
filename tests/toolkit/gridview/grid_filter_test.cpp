/*
 * Puts filters on the grid of orders and compares the rows that remain. A helper wraps one
 * condition into a filter, replaces the grid's current filter with it and returns the visible
 * rows, so a case needs no more than a condition and the expected keys. The later tests check what
 * grows around a filter: its text, the lists of values to choose from and the recent filters.
 * Dates and decimal commas are read by the format settings that the fixture has reset.
 */
#include "grid_fixture.h"

#include <QDate>

using namespace toolkit;
using Op = FilterOperator;

namespace {

class GridFilterTest : public GridDataTest
{
protected:
    QString filtered(const FilterNode &condition)
    {
        GridFilter filter;
        filter.root.nodes = {condition};
        grid.setFilter(filter);
        return rows();
    }
};

TEST_F(GridFilterTest, ConditionsReadValuesByWhatTheColumnHolds)
{
    struct Case
    {
        int item;
        Op op;
        QVariant value;
        const char *rows;
    };
    // Texts ignore case. A Like pattern must cover the whole text, so "oma" finds nothing while
    // "_oma" finds Roma, and ".*" is taken literally. Both ends of Between belong to it. Lists may
    // come as one text split at semicolons. An empty value or the word "blank" finds the order
    // without a day, which no comparison such as Less includes. Item 77 does not exist, so its
    // condition is left out and all rows stay.
    const std::vector<Case> cases{
        {City, Op::Equal, "roma", "1 3"},
        {City, Op::NotEqual, "Roma", "2 4 5"},
        {City, Op::Greater, "Milano", "1 3 4"},
        {City, Op::Like, "%O%", "1 2 3 4 5"},
        {City, Op::Like, "_oma", "1 3"},
        {City, Op::Like, "oma", ""},
        {City, Op::NotLike, "M%", "1 3 4"},
        {City, Op::InList, QStringList({"Roma", "Napoli"}), "1 3 4"},
        {City, Op::NotInList, "Roma;Napoli", "2 5"},
        {Name, Op::Equal, "È", "4"},
        {Name, Op::Like, "%.*%", ""},
        {Count, Op::Equal, "3,0", "2"},
        {Count, Op::LessOrEqual, 2, "3 5"},
        {Count, Op::Between, "2;4", "2 4 5"},
        {Count, Op::NotBetween, QVariantList({2, 4}), "1 3"},
        {Day, Op::Equal, "15/03/2024", "1 5"},
        {Day, Op::Equal, "20240315", "1 5"},
        {Day, Op::Equal, QDate(2024, 3, 15), "1 5"},
        {Day, Op::Less, "1/1/2024", "2"},
        {Day, Op::GreaterOrEqual, "01/01/2024", "1 3 5"},
        {Day, Op::Equal, "blank", "4"},
        {Day, Op::Equal, {}, "4"},
        {Day, Op::NotEqual, {}, "1 2 3 5"},
        {Day, Op::InList, QVariantList({QVariant(), "20231231"}), "2 4"},
        {Day, Op::InThePast, {}, "1 2 3 5"},
        {Day, Op::InTheFuture, {}, ""},
        {77, Op::Equal, "x", "1 2 3 4 5"},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(testing::Message() << c.item << " " << qPrintable(filterOperatorName(c.op)) << " "
                                        << qPrintable(c.value.toString()));
        EXPECT_EQ(filtered({.item = c.item, .op = c.op, .value = c.value}), c.rows);
    }
}

TEST_F(GridFilterTest, GroupsJoinTheirConditions)
{
    // Without an operator a condition means Equal. Roma holds for 1 and 3, the small count for 3
    // and 5; the four joins below combine these two sets.
    const FilterNode roma{.item = City, .value = "Roma"}, few{.item = Count, .op = Op::Less, .value = 3};
    const std::vector<std::pair<FilterJoin, const char *>> cases{
        {FilterJoin::And, "3"},
        {FilterJoin::Or, "1 3 5"},
        {FilterJoin::NotAnd, "1 2 4 5"},
        {FilterJoin::NotOr, "2 4"},
    };
    for (const auto &[join, expected] : cases)
        EXPECT_EQ(filtered({.join = join, .nodes = {roma, few}}), expected);
    // The text describes the last case of the loop, so NotOr has to stay at the end of the list.
    EXPECT_EQ(grid.filterText(), "not (_CITY equals Roma or _COUNT is less than 3)");
    GridFilter off = grid.filter();
    off.active = false;
    grid.setFilter(off);
    EXPECT_EQ(rows(), "1 2 3 4 5");
}

TEST_F(GridFilterTest, RelativeDatesCountFromToday)
{
    const QDate today = QDate::currentDate();
    // dayOfWeek() counts from 1 for Monday to 7 for Sunday. On a Wednesday, 1 - 3 goes two days
    // back.
    const QDate monday = today.addDays(1 - today.dayOfWeek());
    const QDate month(today.year(), today.month(), 1);
    const QDate year(today.year(), 1, 1);
    struct Case
    {
        Op op;
        QDate first, last;
    };
    // Last7Days and Next30Days include today, hence 6 back and 29 ahead. LastTwoWeeks and
    // NextTwoWeeks are full weeks from Monday to Sunday and leave the current one out. The last
    // day of a month is found as the day before the next month, whatever its length.
    const std::vector<Case> cases{
        {Op::Yesterday, today.addDays(-1), today.addDays(-1)},
        {Op::Today, today, today},
        {Op::Tomorrow, today.addDays(1), today.addDays(1)},
        {Op::Last7Days, today.addDays(-6), today},
        {Op::LastWeek, monday.addDays(-7), monday.addDays(-1)},
        {Op::LastTwoWeeks, monday.addDays(-14), monday.addDays(-1)},
        {Op::LastMonth, month.addMonths(-1), month.addDays(-1)},
        {Op::LastYear, year.addYears(-1), year.addDays(-1)},
        {Op::ThisWeek, monday, monday.addDays(6)},
        {Op::ThisMonth, month, month.addMonths(1).addDays(-1)},
        {Op::ThisYear, year, year.addYears(1).addDays(-1)},
        {Op::Next30Days, today, today.addDays(29)},
        {Op::NextTwoWeeks, monday.addDays(7), monday.addDays(20)},
        {Op::NextYear, year.addYears(1), year.addYears(2).addDays(-1)},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(qPrintable(filterOperatorName(c.op)));
        // The days just outside the range go into records 1 and 4, its two ends into 2 and 3. So
        // an error of one day at either end shows in the rows.
        const std::vector<QDate> days{c.first.addDays(-1), c.first, c.last, c.last.addDays(1)};
        for (int record = 0; record < 4; ++record)
            table.updateRecord(record + 1, {{"_DAY", days[std::size_t(record)].toString("yyyyMMdd")}});
        // A record without a day must not fall into any of the ranges.
        table.updateRecord(5, {{"_DAY", ""}});
        EXPECT_EQ(filtered({.item = Day, .op = c.op}), "2 3");
        // Taken off again, so that the next case does not write its dates under the condition of
        // this one.
        grid.setFilter({});
    }
}

TEST_F(GridFilterTest, ValueListsStandInOrderAndLeaveTheirOwnConditionOut)
{
    const auto list = [this](int item) {
        QStringList texts;
        for (const FilterValue &value : grid.filterValues(item))
            texts << value.text;
        return texts.join(' ');
    };
    // An empty day gives no valid date and is left as it is; the list shows it as "blank".
    grid.item(Day).dataText = [](int, QString &text) {
        const QDate date = QDate::fromString(text, "yyyyMMdd");
        if (date.isValid())
            text = date.toString("dd/MM/yyyy");
    };
    table.field("_COUNT").display.format = "#,##0.00";
    grid.refresh();
    // Sorted as dates: as plain texts, 01/01/2024 would come before 31/12/2023.
    EXPECT_EQ(list(Day), "blank 31/12/2023 01/01/2024 15/03/2024");
    EXPECT_EQ(list(Count), "1,00 2,00 3,00 4,00 5,00");
    filtered({.item = City, .value = "Roma"});
    // The city's own condition does not narrow its list, so another city can still be picked. The
    // counts do follow it and shrink to the two orders from Roma.
    EXPECT_EQ(list(City), "Milano Napoli Roma");
    EXPECT_EQ(list(Count), "1,00 5,00");

    // Each value filters by itself.
    for (int item : {int(City), int(Day), int(Count)}) {
        grid.setFilter({});
        std::size_t records = 0;
        // Filtering by one value after the other must reach each record once: for the cities 2, 1
        // and 2 make 5. A value that does not find its own records, or finds others, would change
        // the sum.
        for (const FilterValue &value : grid.filterValues(item)) {
            filtered({.item = item, .value = value.value});
            records += grid.rows().records().size();
        }
        EXPECT_EQ(records, 5u);
    }
    // The handler gets the finished list and may shorten it; here the first city is left.
    grid.item(City).filterValues = [](std::vector<FilterValue> &values) { values.resize(1); };
    grid.setFilter({});
    EXPECT_EQ(list(City), "Milano");
}

TEST_F(GridFilterTest, RecentFiltersComeBack)
{
    int changed = 0;
    grid.events.filterChanged = [&] { ++changed; };
    for (const char *city : {"Roma", "Milano", "Roma"}) {
        filtered({.item = City, .value = city});
        grid.rememberFilter();
    }
    // Remembering Roma again moves it to the front and adds no second entry, so Milano is at the
    // back.
    ASSERT_EQ(grid.recentFilters().size(), 2u);
    grid.setFilter(grid.recentFilters().back());
    EXPECT_EQ(rows(), "2 5");
    // Setting the filter that is already there is no change: three cities and the recalled filter
    // make four.
    grid.setFilter(grid.filter());
    EXPECT_EQ(changed, 4);
}

} // namespace
