/*
 * Builds a grid over the small table of orders and compares the visible rows, written as one short
 * string, after sorting, grouping, totals, a change of table and nested updates. The grid keeps
 * its own list of record indexes, which sorting and grouping rearrange while the table stays as it
 * is. Row numbers therefore shift with each such call, whereas record indexes stay put. Handlers
 * set on an item or on the grid take part in building the rows.
 */
#include "grid_fixture.h"
#include "toolkit/core/silent_abort.h"

using namespace toolkit;
using testing::ElementsAre;

namespace {

TEST_F(GridDataTest, SortsByWhatValuesMean)
{
    EXPECT_EQ(rows(), "1 2 3 4 5");
    struct Case
    {
        std::vector<SortKey> keys;
        const char *rows;
    };
    // Equal values stay in table order, also when descending: Roma gives 1 before 3 both ways. A
    // second setSort() adds a further key. The empty day comes first, and names ignore case and
    // accents, so C stands between b and d, and è behind d.
    const std::vector<Case> cases{
        {{{City, SortOrder::Ascending}}, "2 5 4 1 3"},
        {{{City, SortOrder::Descending}}, "1 3 4 2 5"},
        {{{City, SortOrder::Ascending}, {Count, SortOrder::Ascending}}, "5 2 4 3 1"},
        {{{Count, SortOrder::Descending}}, "1 4 2 5 3"},
        {{{Day, SortOrder::Ascending}}, "4 2 3 1 5"},
        {{{Name, SortOrder::Ascending}}, "2 1 3 5 4"},
    };
    for (const Case &c : cases) {
        grid.clearSorting();
        for (const SortKey &key : c.keys)
            grid.setSort(key.item, key.order);
        EXPECT_EQ(rows(), c.rows);
    }
    grid.setSort(Name, SortOrder::None);
    // The name finds no item, and sorting or grouping by such an index changes nothing.
    grid.setSort(grid.findItem("none"), SortOrder::Descending);
    grid.groupBy(grid.findItem("none"), 0);
    EXPECT_EQ(rows(), "1 2 3 4 5");
}

TEST_F(GridDataTest, AHandlerDecidesTheOrderAndTheGroups)
{
    grid.item(City).dataText = [](int, QString &text) { text = text.toUpper(); };
    grid.item(City).compare = [](int, int, const QString &a, const QString &b) { return int(a.size() - b.size()); };
    grid.setSort(City, SortOrder::Ascending);
    EXPECT_EQ(rows(), "1 3 2 4 5") << "by length";
    // Milano and Napoli have six letters each and compare as equal, so they share one group,
    // headed by the text of its first record.
    grid.groupBy(City, 0);
    EXPECT_EQ(rows(), "+ROMA +MILANO");

    // One that contradicts itself, and one that throws, do no harm.
    grid.item(City).compare = [](int, int, const QString &, const QString &) { return -1; };
    grid.refresh();
    EXPECT_EQ(grid.rows().records().size(), 5u);
    // The return type is written out because a body that just throws would give void. The rows
    // built before the exception stay in place.
    grid.item(City).compare = [](int, int, const QString &, const QString &) -> int { throw SilentAbort(); };
    EXPECT_THROW(grid.refresh(), SilentAbort);
    EXPECT_EQ(grid.rows().records().size(), 5u);
}

TEST_F(GridDataTest, GroupsOpenCloseAndSum)
{
    // The first kind is for the footer, the second for the groups: the day shows its latest value
    // below the grid and its earliest one in a group.
    grid.setTotal({Count, TotalKind::Sum, TotalKind::Sum});
    grid.setTotal({Day, TotalKind::Maximum, TotalKind::Minimum});
    grid.setTotal({Name, TotalKind::Count, TotalKind::Count, "0"});
    grid.groupBy(City, 0);
    grid.groupBy(Day, 1);
    EXPECT_EQ(rows(), "+Milano +Napoli +Roma");
    grid.setExpanded(0, true);
    EXPECT_EQ(rows(), "[Milano] +20231231 +20240315 +Napoli +Roma");
    grid.setExpanded(2, true);
    EXPECT_EQ(rows(), "[Milano] +20231231 [20240315] 5 +Napoli +Roma");
    EXPECT_EQ(grid.rows().parentOf(3), 2);
    EXPECT_EQ(grid.rows().parentOf(2), 0);
    EXPECT_EQ(grid.rows().parentOf(4), -1);
    // These are record indexes from 0, so 1 and 4 are the orders with _ID 2 and 5, though one of
    // them is hidden in a closed group.
    EXPECT_THAT(grid.rows().recordsOf(0), ElementsAre(1, 4));
    EXPECT_EQ(grid.row(0).recordCount, 2);

    EXPECT_EQ(grid.groupTotal(0, Count), 5.0);
    // Row 5 is the closed Roma group, whose counts 5 and 1 add up to 6.
    EXPECT_EQ(grid.groupTotalText(5, Count), "6");
    EXPECT_EQ(grid.groupTotalText(5, Day), "01/01/2024");
    EXPECT_EQ(grid.footerText(Count), "15");
    EXPECT_EQ(grid.footerText(Day), "15/03/2024");
    EXPECT_EQ(grid.footerText(Name), "5");

    grid.setExpanded(0, false);
    grid.setExpanded(0, true);
    EXPECT_EQ(rows(), "[Milano] +20231231 [20240315] 5 +Napoli +Roma") << "inner groups stay as they were";
    grid.setSort(City, SortOrder::Descending);
    EXPECT_EQ(rows(), "+Roma +Napoli [Milano] +20231231 [20240315] 5");
    // The third argument closes the inner groups as well, so 20240315 is closed when Milano opens
    // again, unlike after the plain closing above.
    grid.setExpanded(2, false, true);
    grid.setExpanded(2, true);
    EXPECT_EQ(rows(), "+Roma +Napoli [Milano] +20231231 +20240315");
    grid.expandAll();
    // Three cities, five days within them and five records.
    EXPECT_EQ(grid.rowCount(), 13);
    grid.ungroup(Day);
    EXPECT_EQ(rows(), "[Roma] 1 3 [Napoli] 4 [Milano] 2 5");
    grid.collapseAll();
    // The argument is record index 4, the order with _ID 5. Its group opens, and the result is the
    // row where it now stands, which happens to be 4 too.
    EXPECT_EQ(grid.showRecord(4), 4);
    EXPECT_EQ(rows(), "+Roma +Napoli [Milano] 2 5");
}

TEST_F(GridDataTest, AnotherTableFindsItsFieldsByName)
{
    grid.setSort(Count, SortOrder::Ascending);
    grid.setTotal({Count, TotalKind::Sum});
    LocalTable next;
    next.create({{"_ID", FieldType::AutoIncrement}, {"_COUNT", FieldType::Float}}, LocalTable::Storage::Memory);
    for (double count : {2.0, 1.0}) {
        next.insert();
        next.field("_COUNT").setValue(count);
        next.post();
    }
    // The count is the second field here and was the fourth before, so the sorting and the total
    // have to find it by name. The city has no field any more and shows empty.
    grid.setTable(&next);
    EXPECT_EQ(rows(), "2 1");
    EXPECT_EQ(grid.footerText(Count), "3");
    EXPECT_EQ(grid.displayText(0, City), "");
    grid.setTableEnabled(false);
    EXPECT_EQ(grid.rowCount(), 0);
    // This takes away the record whose _ID is 1, while the grid's own indexes begin at 0. The grid
    // learns of it when the table is enabled again.
    next.removeRecord(1);
    grid.setTableEnabled(true);
    EXPECT_EQ(rows(), "2");
    next.removeField("_COUNT");
    EXPECT_EQ(rows(), "2");
}

TEST_F(GridDataTest, SortingWhileTheTableLoadsDoesNoHarm)
{
    grid.setSort(City, SortOrder::Ascending);
    {
        const ControlsOff off(table);
        add("Ancona", "", 1, "x");
        // Ancona would sort first, but the rows are not rebuilt while controls are off.
        EXPECT_EQ(rows(), "2 5 4 1 3");
        // Setting a sort key does rebuild them at once, with the new record in it. The city stays
        // the first key and the count decides within it.
        grid.setSort(Count, SortOrder::Ascending);
        EXPECT_EQ(rows(), "6 5 2 4 3 1");
        table.removeRecord(5);
        table.removeRecord(6);
        EXPECT_EQ(rows(), "  2 4 3 1") << "no value where there is no record any more";
    }
    EXPECT_EQ(rows(), "2 4 3 1");
}

TEST_F(GridDataTest, ViewsHearOfAnUpdateOnce)
{
    int told = 0, grouped = 0;
    QObject::connect(&grid, &GridData::rowsChanged, &grid, [&] { ++told; });
    grid.events.groupingChanged = [&] { ++grouped; };
    {
        const GridUpdate outer(grid), inner(grid);
        grid.groupBy(City, 0);
        // Level 0 puts the day in front of the city. The two groupings are still reported as one
        // change.
        grid.groupBy(Day, 0);
        grid.setSort(Count, SortOrder::Descending);
        EXPECT_EQ(grid.row(0).level, 0) << "rows are right within it too";
        EXPECT_EQ(told, 0);
    }
    EXPECT_EQ(told, 1);
    EXPECT_EQ(grouped, 1);
    grid.beginUpdate();
    grid.beginUpdate();
    grid.clearGrouping();
    grid.endAllUpdates();
    EXPECT_EQ(told, 2);
    // No update is open here. The surplus call must not upset the count, or the next change would
    // not be told.
    grid.endUpdate();
    grid.clearSorting();
    EXPECT_EQ(told, 3);
}

TEST_F(GridDataTest, FindsRowsByTheBeginningOfATextAndRecordsByAll)
{
    grid.setSort(Count, SortOrder::Ascending);
    // The rows are now 3 5 2 4 1. The search includes its starting row, ignores case and goes on
    // from the top when it reaches the end.
    EXPECT_EQ(grid.findRow(City, "rom", 0), 0);
    EXPECT_EQ(grid.findRow(City, "rom", 1), 4);
    EXPECT_EQ(grid.findRow(City, "MIL", 3), 1) << "around";
    EXPECT_EQ(grid.findRow(City, "x", 0), -1);
    EXPECT_EQ(grid.recordOfText(City, "Napoli"), 3);
    EXPECT_EQ(grid.recordOfText(City, "Nap"), -1);
}

} // namespace
