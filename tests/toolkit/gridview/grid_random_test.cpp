// Random work on the controller against a plain model of it, with a fixed seed.
#include "grid_model.h"
#include "toolkit/core/silent_abort.h"

#include <gtest/gtest.h>
#include <random>

using namespace toolkit;

namespace {

// The engine repeats its numbers everywhere, but the distribution is left to the standard library,
// so a failing step is sure to come back only with the same library.
constexpr unsigned seed = 20240315;
constexpr int steps = 100'000;

// Each step does one thing to the model and the same to the grid or its table, then check()
// compares the two. The model usually goes first, while the grid's rows and focus still describe
// the state before the action. Where the cursor ends up is not predicted: it is taken over from
// the table after the step.
class RandomGrid : public testing::Test
{
protected:
    // The order is that of the table's fields. Id has to be 0, which the model takes for the key,
    // and the others are the items 1 to 3 that it fills.
    enum Item { Id, City, Count, Name, ItemCount };

    RandomGrid()
    {
        table.create({{"_ID", FieldType::AutoIncrement}, {"_CITY"}, {"_COUNT", FieldType::Float}, {"_NAME"}},
            LocalTable::Storage::Memory);
        grid.events.rowFocusing = [this](int, bool &allow) { allow = !refuses; };
        grid.events.rowFocused = [this](int, int row) {
            // Compared before the throw, so that aborted moves are checked as well.
            EXPECT_EQ(row, grid.focusedRow());
            if (aborts)
                throw SilentAbort();
        };
        // A view reads again only when it is told to.
        QObject::connect(&grid, &GridData::rowsChanged, &grid, [this] {
            // Kept from the last signal; check() compares it with rows read afresh, and a change
            // without a signal shows up as a difference.
            seenRows = rows();
            seenFocus = grid.focusedRow();
        });
        QObject::connect(&grid, &GridData::focusChanged, &grid, [this] { seenFocus = grid.focusedRow(); });
        grid.setTable(&table);
        grid.createItems();
        grid.setTotal({Count, TotalKind::Sum});
    }

    // below must be at least 1, so callers turn back on an empty list or raise the bound
    // themselves.
    int random(int below) { return std::uniform_int_distribution(0, below - 1)(numbers); }
    int randomCellItem() { return City + random(3); }
    // Only "0" to "3" and the empty text, so that shared groups, ties and filter hits are
    // frequent.
    QString randomValue() { return random(4) ? QString::number(random(4)) : QString(); }

    QStringList rows() const
    {
        QStringList result;
        for (int i = 0; i < grid.rowCount(); ++i) {
            const GridRow row = grid.row(i);
            const char *kind = !row.isGroup ? ":" : row.expanded ? "-" : "+";
            // The same notation as GridModel::rows(), so the two lists can be compared as they
            // are.
            result << QString("%1%2%3").arg(row.level).arg(kind).arg(row.record);
        }
        return result;
    }
    // Within an update the cursor may still stand elsewhere.
    bool isOnRecord() const
    {
        return model.cursor >= 0 && grid.focusedRecord() == model.cursor && !grid.row(grid.focusedRow()).isGroup;
    }
    bool isWithin(int row, int group) const
    {
        // Climbs from parent to parent. A row is within itself, and -1 is within -1, which check()
        // needs when nothing is focused.
        while (row >= 0 && row != group)
            row = grid.rows().parentOf(row);
        return row == group;
    }

    void insert();
    void removeFocused();
    void typeValue();
    void answerOfHost();
    void moveFocus();
    void moveCursor();
    void expandOrCollapse();
    void sort();
    void group();
    void filter();
    void act();
    void check();

    std::mt19937 numbers{seed};
    LocalTable table;
    GridData grid;
    GridModel model;
    // Depth of the open updates; act() keeps it between 0 and 2.
    int updates = 0;
    bool refuses = false;
    bool aborts = false;
    QStringList seenRows;
    int seenFocus = -1;
};

void RandomGrid::insert()
{
    if (model.records.size() >= 12)
        return;
    // Both sides end the old edit here rather than leave it to insertRecord(), so that the cursor
    // can be read in between.
    model.finishEditing();
    table.finishEditing();
    model.cursor = table.currentRecord(); // the filter may hide what was posted, and the focus go elsewhere
    model.insert();
    grid.insertRecord();
}

void RandomGrid::removeFocused()
{
    if (!isOnRecord())
        return;
    // Asked before cancel(), which removes a new record by itself and sets the cursor back;
    // erasing then would take a second record.
    const bool wasNew = model.records[std::size_t(model.cursor)].key == 0;
    model.cancel();
    if (!wasNew)
        model.records.erase(model.records.begin() + model.cursor);
    grid.removeRecord();
}

void RandomGrid::typeValue()
{
    if (!isOnRecord())
        return;
    // Beginning again would copy the stored cells over what was typed into this record earlier.
    if (!model.editing) {
        model.edit();
        table.edit();
    }
    const int item = randomCellItem();
    model.edited[item] = randomValue();
    model.modified = true;
    table.field(item).setText(model.edited[item]);
}

void RandomGrid::answerOfHost()
{
    // Only between edits: then each record has a key by which the table can find it, and erasing
    // one does not shift the record being edited.
    if (model.editing || model.records.empty())
        return;
    const int record = random(int(model.records.size()));
    const qint64 key = model.records[std::size_t(record)].key;
    if (random(3) == 0) {
        model.records.erase(model.records.begin() + record);
        table.removeRecord(key);
        return;
    }
    const QString value = randomValue();
    model.records[std::size_t(record)].cells[City] = value;
    // A new city may carry the focused record into a closed group, which is then opened. The focus
    // is asked before the table changes, as it may stand elsewhere afterwards.
    if (grid.focusedRecord() == record && !grid.row(grid.focusedRow()).isGroup)
        model.open(record);
    table.updateRecord(key, {{"_CITY", value}});
}

// Moves that are refused change nothing; aborted ones leave only the record posted that was being edited.
void RandomGrid::moveFocus()
{
    if (grid.rowCount() == 0)
        return;
    const int row = random(grid.rowCount());
    const GridRow wanted = grid.row(row);
    const bool isMove = row != grid.focusedRow();
    // A quarter of the draws refuse, and a quarter of the rest abort, which makes 3 in 16.
    refuses = random(4) == 0;
    aborts = !refuses && random(4) == 0;
    if (isMove && !refuses)
        model.finishEditing();
    const bool wasEditing = table.isEditing();
    const qint64 focused = table.keyOf(grid.focusedRecord());
    try {
        // Asking for the row that has the focus already must succeed even while refuses is set.
        const bool moved = grid.focusRow(row);
        // An untouched new record takes its group's row along when it is left.
        EXPECT_TRUE(moved == (!isMove || !refuses) || wasEditing);
        if (moved && !wanted.isGroup)
            EXPECT_EQ(grid.focusedRecord(), wanted.record);
    } catch (const SilentAbort &) {
        // After an abort the focus must be on the record it came from, compared by key; if an edit
        // was open before, this is not demanded.
        EXPECT_TRUE(wasEditing || table.keyOf(grid.focusedRecord()) == focused);
    }
}

void RandomGrid::moveCursor()
{
    if (model.records.empty())
        return;
    const int record = random(int(model.records.size()));
    if (record != model.cursor)
        model.finishEditing();
    const qint64 key = record < int(model.records.size()) ? model.records[std::size_t(record)].key : -1;
    table.moveTo(record);
    // A record that is still new has key 0 and is not compared.
    if (key > 0)
        EXPECT_EQ(table.bookmark(), key);
}

void RandomGrid::expandOrCollapse()
{
    // With no rows the bound is raised to 1, as random() cannot draw below 0.
    const int row = random(std::max(1, grid.rowCount()));
    if (!grid.row(row).isGroup)
        return;
    const int level = grid.row(row).level;
    const QString group = model.path(grid.row(row).record, level);
    const bool expanded = random(2), withInner = random(2);
    if (!expanded && row != grid.focusedRow() && isWithin(grid.focusedRow(), row))
        model.finishEditing(); // the focus goes to the group's row
    const int lastLevel = withInner ? int(model.groups.size()) - 1 : level;
    // Only groups of visible records are touched, here and in their inner levels; a group that the
    // filter hides altogether keeps its state.
    for (int record : model.visibleRecords()) {
        for (int inner = level; model.path(record, level) == group && inner <= lastLevel; ++inner)
            model.setOpen(model.path(record, inner), expanded);
    }
    grid.setExpanded(row, expanded, withInner);
}

void RandomGrid::sort()
{
    const int item = random(ItemCount);
    const SortOrder order = SortOrder(random(3));
    // The model has to be told to end the edit, while setSort() is expected to do so by itself;
    // check() shows whether it did. group() and filter() work the same way.
    model.finishEditing();
    model.sort(item, order);
    grid.setSort(item, order);
}

void RandomGrid::group()
{
    const int item = random(ItemCount);
    model.finishEditing();
    // Taken out first, so the level counts among the remaining groups: with {1, 3}, item 1 and
    // level 1 the result is {3, 1}.
    std::erase(model.groups, item);
    if (random(2)) {
        const int level = random(int(model.groups.size()) + 1);
        model.groups.insert(model.groups.begin() + level, item);
        grid.groupBy(item, level);
    } else {
        grid.ungroup(item);
    }
}

void RandomGrid::filter()
{
    GridFilter filter;
    const int item = random(2) ? randomCellItem() : -1;
    const QString value = randomValue();
    if (item >= 0)
        filter.root.nodes.push_back({.item = item, .value = value});
    // Compared before the model ends its edit, because setting an equal filter is not tried and
    // must leave the edit open on both sides.
    if (filter == grid.filter())
        return;
    model.finishEditing();
    model.filterItem = item;
    model.filterValue = value;
    grid.setFilter(filter);
}

void RandomGrid::act()
{
    // Repeated cases are weights: typing comes 3 times in 18, inserting, moving the focus and
    // expanding twice, beginning or ending an update once.
    switch (random(18)) {
    case 0:
    case 1:
        return insert();
    case 2:
        return removeFocused();
    case 3:
    case 4:
    case 5:
        return typeValue();
    case 6:
        return model.post(), table.post();
    case 7:
        return model.cancel(), table.cancel();
    case 8:
        return answerOfHost();
    case 9:
    case 10:
        return moveFocus();
    case 11:
        return moveCursor();
    case 12:
    case 13:
        return expandOrCollapse();
    case 14:
        return sort();
    case 15:
        return group();
    case 16:
        return filter();
    default:
        if (updates < 2 && random(2))
            ++updates, grid.beginUpdate();
        else if (updates > 0)
            --updates, grid.endUpdate();
    }
}

void RandomGrid::check()
{
    ASSERT_EQ(rows(), model.rows());
    ASSERT_EQ(table.isEditing(), model.editing);
    // Inside an update the signals and the focus may lag behind, so only the rows and the edit
    // state are compared.
    if (updates > 0)
        return;
    ASSERT_EQ(rows(), seenRows) << "the view was not told";
    ASSERT_EQ(grid.focusedRow(), seenFocus) << "the view was not told";
    const int cursorRow = grid.rows().rowOf(table.currentRecord());
    ASSERT_EQ(grid.focusedRow() < 0, cursorRow < 0);
    // The focus may stand on a group's row while the cursor is on a record somewhere below it.
    ASSERT_TRUE(isWithin(cursorRow, grid.focusedRow())) << "focus and cursor stand apart";
    // The model sums stored cells, so a count typed but not yet posted would not be in it.
    if (!model.editing)
        ASSERT_EQ(grid.footerValue(Count).toDouble(), model.sum(Count));
}

TEST_F(RandomGrid, AgreesWithAPlainModel)
{
    for (int step = 0; step < steps; ++step) {
        SCOPED_TRACE(testing::Message() << "step " << step << ", seed " << seed);
        act();
        // Both hold for one action only; left on, an abort would come out of actions that do not
        // catch it.
        refuses = aborts = false;
        model.cursor = table.currentRecord();
        check();
        // An assertion in check() leaves only check(), so the loop has to be ended here.
        if (HasFailure())
            return;
    }
}

} // namespace
