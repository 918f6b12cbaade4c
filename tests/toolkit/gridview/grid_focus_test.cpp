/*
 * Follows the focus of a grid and the cursor of its table as they pull each other along. A move
 * first asks the handler, then takes place and is then reported; the fixture writes these steps
 * into a log, and taken() hands the log out and empties it, so that each check sees what came
 * since the last one. Handlers may refuse a move, redirect it, throw, or destroy the grid. A
 * second grid on the same table has a say as well, since both share one cursor.
 */
#include "grid_fixture.h"
#include "toolkit/core/error.h"
#include "toolkit/core/silent_abort.h"

#include <memory>

using namespace toolkit;

namespace {

class GridFocusTest : public GridDataTest
{
protected:
    GridFocusTest()
    {
        // The focus is set before the handlers, so the log starts empty. "?4" is a question about
        // row 4, "2>4" a completed move and "-1|3" a change of item.
        grid.focusRow(2);
        grid.events.rowFocusing = [this](int row, bool &) { log << QString("?%1").arg(row); };
        grid.events.rowFocused = [this](int previous, int row) { log << QString("%1>%2").arg(previous).arg(row); };
        grid.events.itemFocused = [this](int previous, int item) { log << QString("%1|%2").arg(previous).arg(item); };
    }

    QString taken() { return std::exchange(log, {}).join(' '); }

    QStringList log;
};

TEST_F(GridFocusTest, FocusAndCursorFollowEachOther)
{
    EXPECT_TRUE(grid.focusRow(4));
    EXPECT_EQ(taken(), "?4 2>4");
    EXPECT_EQ(table.field("_ID").text(), "5");
    table.first();
    EXPECT_EQ(taken(), "?0 4>0");
    table.locate("_NAME", "C");
    EXPECT_EQ(taken(), "?2 0>2");
    // Row 2 has the focus already, which counts as success without an event; a row that does not
    // exist gives false.
    EXPECT_TRUE(grid.focusRow(2));
    EXPECT_FALSE(grid.focusRow(99));
    grid.focusItem(Count);
    grid.focusItem(Count);
    EXPECT_EQ(taken(), "-1|3");

    grid.groupBy(City, 0);
    EXPECT_EQ(rows(), "+Milano +Napoli +Roma");
    // Grouping has made the old row number meaningless, so the move starts from -1, and nobody is
    // asked.
    EXPECT_EQ(taken(), "-1>2") << "the closed group that hides the record";
    table.first();
    EXPECT_EQ(taken(), "") << "within the same group";
    EXPECT_TRUE(grid.focusRecord(2));
    EXPECT_EQ(rows(), "+Milano +Napoli [Roma] 1 3");
    taken();
    // The record in row 4 vanishes into its group. The focus moves up to the group's own row, and
    // this time the handler is asked.
    grid.setExpanded(2, false);
    EXPECT_EQ(taken(), "?2 4>2");
}

TEST_F(GridFocusTest, AMoveCanBeRefusedTurnedElsewhereOrUndone)
{
    grid.events.rowFocusing = [](int row, bool &allow) { allow = row != 4; };
    EXPECT_FALSE(grid.focusRow(4));
    // focusRow() reports a refusal by its result, while a move that begins at the table is stopped
    // by an exception. Grid and table both stay where they were.
    EXPECT_THROW(table.last(), SilentAbort);
    EXPECT_EQ(grid.focusedRow(), 2);
    EXPECT_EQ(table.currentRecord(), 2);
    EXPECT_EQ(taken(), "");

    grid.events.rowFocusing = [this](int row, bool &allow) {
        // The inner call asks this same handler about row 1 and succeeds, so the outer move is
        // refused and the focus stays on row 1.
        if (row == 4)
            allow = !grid.focusRow(1);
    };
    EXPECT_FALSE(grid.focusRow(4));
    EXPECT_EQ(grid.focusedRow(), 1);
    EXPECT_EQ(table.currentRecord(), 1);

    grid.events.rowFocusing = {};
    grid.events.rowFocused = [](int, int) { throw SilentAbort(); };
    // A SilentAbort after the move undoes it: the focus and the cursor both go back to record 1.
    EXPECT_THROW(grid.focusRow(4), SilentAbort);
    EXPECT_THROW(table.last(), SilentAbort);
    EXPECT_EQ(grid.focusedRow(), 1);
    EXPECT_EQ(table.currentRecord(), 1);
    grid.events.itemFocused = [](int, int) { throw SilentAbort(); };
    EXPECT_THROW(grid.focusItem(Name), SilentAbort);
    EXPECT_EQ(grid.focusedItem(), -1);

    // A real failure is told, and the user goes on.
    grid.events.rowFocused = [](int, int) { throw Error("no answer"); };
    EXPECT_THROW(grid.focusRow(4), Error);
    // Unlike SilentAbort, another exception reaches the caller without undoing the move.
    EXPECT_EQ(grid.focusedRow(), 4);
}

TEST_F(GridFocusTest, WhatTakesThePlaceOfAHiddenOrRemovedRecordGetsTheFocus)
{
    grid.setSort(Count, SortOrder::Ascending);
    EXPECT_EQ(rows(), "3 5 2 4 1");
    grid.focusRow(1);
    taken();
    // Row 1 held the order with _ID 5. The next one, with _ID 2, moves up into that row and takes
    // the focus.
    grid.removeRecord();
    EXPECT_EQ(rows(), "3 2 4 1");
    EXPECT_EQ(taken(), "-1>1");
    EXPECT_EQ(table.field("_ID").text(), "2");

    GridFilter filter;
    filter.root.nodes = {{.item = City, .op = FilterOperator::NotEqual, .value = "Milano"}};
    grid.setFilter(filter);
    EXPECT_EQ(rows(), "3 4 1");
    EXPECT_EQ(taken(), "-1>1");
    EXPECT_EQ(table.field("_ID").text(), "4");
    table.locate("_ID", 2);
    EXPECT_EQ(grid.focusedRow(), -1) << "the cursor is on a hidden record";
    // Without the filter the cursor's record has a row again, and the focus returns to it.
    grid.setFilter({});
    EXPECT_EQ(grid.focusedRecord(), table.currentRecord());
}

TEST_F(GridFocusTest, ANewRecordBelongsToTheGroupInFocusUntilItIsPosted)
{
    grid.groupBy(City, 0);
    grid.setSort(Count, SortOrder::Descending);
    grid.focusRecord(4);
    EXPECT_EQ(rows(), "[Milano] 2 5 +Napoli +Roma");
    grid.insertRecord();
    // The new record has no key yet and shows as an empty text at the end of its group. It gets
    // the city of the group in focus.
    EXPECT_EQ(rows(), "[Milano] 2 5  +Napoli +Roma");
    EXPECT_EQ(grid.focusedRow(), 3);
    EXPECT_EQ(table.field("_CITY").text(), "Milano");
    grid.focusRow(0);
    EXPECT_EQ(rows(), "[Milano] 2 5 +Napoli +Roma") << "untouched, it goes";

    grid.focusRow(1);
    grid.insertRecord();
    table.field("_COUNT").setValue(9);
    table.post();
    // With a count of 9 the posted record moves in front of 3 and 2.
    EXPECT_EQ(rows(), "[Milano] 6 2 5 +Napoli +Roma");
    table.edit();
    table.field("_CITY").setValue("Roma");
    taken();
    // Row 2 is the order with _ID 2 when the question is asked. Leaving the changed record posts
    // it and moves it to Roma, so the report names the rows after that: the old record is in row
    // 5, the new one in row 1.
    grid.focusRow(2);
    EXPECT_EQ(rows(), "[Milano] 2 5 +Napoli [Roma] 6 1 3") << "its new group opens, so that it does not vanish";
    EXPECT_EQ(taken(), "?2 5>1") << "one move, with the rows as they are now";
}

TEST_F(GridFocusTest, TwoGridsOfOneTableStayTogether)
{
    GridData other;
    other.setTable(&table);
    other.createItems();
    other.setSort(Count, SortOrder::Descending);
    grid.focusRow(4);
    EXPECT_EQ(other.focusedRecord(), 4);
    other.events.rowFocusing = [](int, bool &allow) { allow = false; };
    // The refusal comes from the other grid by way of the shared cursor, so it arrives as an
    // exception and not as false.
    EXPECT_THROW(grid.focusRow(0), SilentAbort);
    EXPECT_EQ(grid.focusedRow(), 4);
    other.events.rowFocusing = {};
    other.removeRecord();
    EXPECT_EQ(grid.focusedRecord(), other.focusedRecord());
    EXPECT_EQ(rows(), "1 2 3 4");
}

TEST_F(GridFocusTest, HandlersMayDestroyGridOrTable)
{
    auto doomed = std::make_unique<GridData>();
    doomed->setTable(&table);
    doomed->createItems();
    doomed->events.rowFocused = [&](int, int) { doomed.reset(); };
    // The grid is gone when its handler returns, so the call ends with an exception instead of a
    // result.
    EXPECT_THROW(doomed->focusRow(0), SilentAbort);
    doomed = std::make_unique<GridData>();
    doomed->setTable(&table);
    doomed->createItems();
    doomed->events.rowFocusing = [&](int, bool &) { doomed.reset(); };
    EXPECT_THROW(table.last(), SilentAbort);
    EXPECT_TRUE(grid.focusRow(0)) << "the other grid and the table work on";

    auto gone = std::make_unique<LocalTable>();
    gone->create({{"a"}}, LocalTable::Storage::Memory);
    gone->insert();
    gone->field(0).setValue("x");
    gone->post();
    grid.setTable(gone.get());
    // The grid still refers to this table when it is destroyed, and must go on as an empty grid
    // without a focus.
    gone.reset();
    EXPECT_EQ(grid.rowCount(), 0);
    EXPECT_EQ(grid.displayText(0, 0), "");
    EXPECT_EQ(grid.focusedRow(), -1);
}

} // namespace
