// Random work with keys and mouse against a plain model of the grid, with a fixed seed.
#include "tests/toolkit/gridview/grid_model.h"
#include "toolkit/gridview/grid_view.h"

#include <QTest>
#include <gtest/gtest.h>
#include <optional>
#include <random>

using namespace toolkit;

namespace {

constexpr unsigned Seed = 20240315;
constexpr int Steps = 20'000;
constexpr int MostRecords = 12;

// Each action works out from the state before it what the grid ought to do, does that to the
// model, and sends the key or click; check() then compares the two. The model holds records and
// the one being edited, while typed, isChanged and typesOver follow the text in the open cell.
class RandomWork : public testing::Test
{
protected:
    enum Item { Id, City, Count, Name, ItemCount };

    RandomWork()
    {
        table.create({{"_ID", FieldType::AutoIncrement}, {"_CITY"}, {"_COUNT", FieldType::Float}, {"_NAME"}},
            LocalTable::Storage::Memory);
        grid.data().setTable(&table);
        grid.createColumns();
        GridOptions &options = grid.changeGridOptions();
        options.edits = options.inserts = options.deletes = true;
        // Id is filled by the table. type() relies on this rule: letters sent to that column are
        // expected to change nothing.
        grid.gridHandlers.editing = [](int column, bool &allow) { allow = column != Id; };
        // Tall enough to have the rows on screen without scrolling, as check() hit-tests the
        // centre of each one.
        grid.resize(500, 1500);
        grid.show();
        grid.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&grid));
        grid.setFocus();
    }

    // Gives 0 to below - 1, so below must be at least 1. The standard leaves the distribution's
    // method open, so the same seed can give other steps with another standard library.
    int random(int below) { return std::uniform_int_distribution(0, below - 1)(numbers); }
    int row() const { return grid.data().focusedRow(); }
    int column() const { return grid.data().focusedItem(); }
    bool isOnRecord() const { return row() >= 0 && !grid.data().row(row()).isGroup; }
    bool isNewRecord() const { return model.editing && model.records[std::size_t(model.cursor)].key == 0; }
    // Climbs from a row through its parents until it meets the group or runs out above the top
    // level. A group counts as within itself.
    bool isWithin(int inner, int group) const
    {
        while (inner >= 0 && inner != group)
            inner = grid.data().rows().parentOf(inner);
        return inner == group;
    }
    void press(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }
    void click(const QPoint &point) { QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, point); }

    QStringList rows() const
    {
        QStringList result;
        for (int i = 0; i < grid.data().rowCount(); ++i) {
            const GridRow shown = grid.data().row(i);
            const char *kind = !shown.isGroup ? ":" : shown.expanded ? "-" : "+";
            // Level, kind and record: "1:4" is record 4 one level down, "0+2" a closed group whose
            // head stands for record 2.
            result << QString("%1%2%3").arg(shown.level).arg(kind).arg(shown.record);
        }
        return result;
    }

    bool isInvalid() const;
    bool leaveCell();
    void leaveRow();
    void type();
    void clickCell();
    void goDown();
    void escape();
    void insert();
    void remove();
    void clickExpandButton();
    void sort();
    void group();
    void act();
    void check();

    std::mt19937 numbers{Seed};
    LocalTable table;
    GridView grid;
    GridModel model;
    std::optional<QString> typed; // in the open cell
    bool isChanged = false;
    bool typesOver = false;
};

// Of the letters that type() sends, "x" is the one a number cannot hold.
bool RandomWork::isInvalid() const
{
    return typed && column() == Count && typed->contains(QLatin1Char('x'));
}

// False for what the cell cannot hold: the user then stays there, and types over it.
bool RandomWork::leaveCell()
{
    typesOver = isInvalid();
    if (!typed || typesOver)
        return !typesOver;
    // Text that ends up equal to the stored value does not modify the record. The exchange comes
    // first, so the flag is cleared in that case too.
    if (std::exchange(isChanged, false) && model.edited[column()] != *typed) {
        model.edited[column()] = *typed;
        model.modified = true;
    }
    typed.reset();
    return true;
}

// Must run before the key or click is sent, while the table still stands on the record being left.
void RandomWork::leaveRow()
{
    model.cursor = table.currentRecord();
    model.finishEditing();
}

void RandomWork::type()
{
    const bool canType = isOnRecord() && column() > Id;
    if (canType && column() == Count && typed && !typesOver)
        return; // the model sorts texts: one digit each
    const QChar letter = QLatin1Char("0123x"[random(5)]);
    // Read before the key goes out, because the key itself may open the cell and change it.
    const QString inCell = canType ? table.field(column()).text() : QString();
    QTest::keyClick(QApplication::focusWidget(), letter.toLatin1());
    if (!canType)
        return;
    const QString before = typed.value_or(inCell);
    // The first letter replaces what the cell held and later ones are added: over "2", typing "1"
    // and "3" gives "1" and then "13". After a refused text the next letter starts anew.
    typed = (typesOver || !typed ? QString() : *typed) + letter;
    typesOver = false;
    // The same text again is no change.
    if (*typed == before)
        return;
    isChanged = true;
    if (!model.editing)
        model.edit();
}

void RandomWork::clickCell()
{
    const int target = random(std::max(1, grid.data().rowCount()));
    const int cell = random(ItemCount);
    const QRect place = grid.cellRect(target, cell);
    const bool isMove = target != row();
    // Leaving a row may sort it elsewhere, so the clicked record is recognised by its key and not
    // by its row. A new record has key 0 and is left out of that comparison.
    const qint64 key = table.keyOf(grid.data().row(target).record);
    const bool isRecord = !grid.data().row(target).isGroup;
    const bool left = leaveCell();
    if (left && isMove && !place.isEmpty())
        leaveRow();
    click(place.center());
    if (left && isRecord && key > 0) {
        EXPECT_EQ(table.bookmark(), key);
        EXPECT_EQ(column(), cell);
    }
}

void RandomWork::goDown()
{
    const bool isLast = row() == grid.data().rowCount() - 1;
    const bool appends = model.records.size() < MostRecords;
    grid.changeGridOptions().appends = appends;
    // Taken before leaveCell(), which clears isChanged and may set modified. Down on a new record
    // that nobody has filled in must not append another.
    const bool untouched = isNewRecord() && !model.modified && !isChanged;
    if (leaveCell()) {
        leaveRow();
        if (isLast && appends && !untouched) {
            press(Qt::Key_Down);
            EXPECT_EQ(table.state(), LocalTable::State::Insert);
            model.insert();
            return;
        }
    }
    press(Qt::Key_Down);
}

void RandomWork::escape()
{
    typesOver = false;
    typed.reset();
    // Escape first takes back the changed text of the cell alone. Where there is none, the same
    // key cancels the whole record.
    if (!std::exchange(isChanged, false))
        model.cancel();
    press(Qt::Key_Escape);
}

void RandomWork::insert()
{
    if (model.records.size() >= MostRecords || isInvalid() || !leaveCell())
        return;
    leaveRow();
    // The row left may sort elsewhere, but the new record takes the group of the one that was focused.
    press(Qt::Key_Insert);
    model.insert();
}

void RandomWork::remove()
{
    if (typed || !isOnRecord())
        return;
    // Asked before cancel(), which ends the editing that the answer depends on. A new record goes
    // with the cancelling; a stored one still has to be erased.
    const bool wasNew = isNewRecord();
    model.cancel();
    if (!wasNew)
        model.records.erase(model.records.begin() + model.cursor);
    press(Qt::Key_Delete);
}

void RandomWork::clickExpandButton()
{
    const int target = random(std::max(1, grid.data().rowCount()));
    const GridRow head = grid.data().row(target);
    if (!head.isGroup || isInvalid() || !leaveCell())
        return;
    const QString group = model.path(head.record, head.level);
    const bool closes = model.isOpen(group);
    // Closing a group around the focused row takes the focus out of its record, which is a leave;
    // opening one, or closing another, is not.
    if (closes && target != row() && isWithin(row(), target))
        leaveRow();
    // What was typed may have moved the group's last record out of it.
    const std::vector<int> shown = model.visibleRecords();
    if (std::any_of(shown.begin(), shown.end(), [&](int record) { return model.path(record, head.level) == group; }))
        model.setOpen(group, !closes);
    // The buttons stand 19 pixels apart by level: x is 10 for the first and 29 for the second.
    click(QPoint(10 + 19 * head.level, grid.rowRect(target).center().y()));
}

void RandomWork::sort()
{
    const int item = random(ItemCount);
    const SortOrder next =
        grid.data().sortOrder(item) == SortOrder::Ascending ? SortOrder::Descending : SortOrder::Ascending;
    // If the cell refuses its text the click is still sent, and the grid must then sort nothing.
    if (leaveCell()) {
        leaveRow();
        // A click on a grouped column turns the order of its groups and keeps the other sorting;
        // on any other column it replaces that sorting.
        if (std::count(model.groups.begin(), model.groups.end(), item) == 0)
            model.sorting.clear();
        model.sort(item, next);
    }
    click(grid.headerRect(item).center());
}

void RandomWork::group()
{
    if (isInvalid())
        return;
    // A cell that was only opened stays so, unless its record goes.
    if (isChanged || (isNewRecord() && !model.modified))
        leaveCell();
    leaveRow();
    const int item = City + random(3);
    // Taken out first, so that an item grouped again moves to the end instead of standing there
    // twice: from City and Count, City gives Count and City.
    std::erase(model.groups, item);
    if (model.groups.size() < 2 && random(2)) {
        model.groups.push_back(item);
        grid.data().groupBy(item, int(model.groups.size()) - 1);
    } else {
        grid.data().ungroup(item);
    }
}

void RandomWork::act()
{
    // Typing gets 4 of 16 draws, clicking cells 3 and going down 2, as the other actions need
    // records and open cells to work on. The one draw left over lets queued events run between
    // actions.
    switch (random(16)) {
    case 0:
    case 1:
    case 2:
    case 3:
        return type();
    case 4:
    case 5:
    case 6:
        return clickCell();
    case 7:
    case 8:
        return goDown();
    case 9:
        return escape();
    case 10:
        return insert();
    case 11:
        return remove();
    case 12:
        return clickExpandButton();
    case 13:
        return sort();
    case 14:
        return group();
    default:
        QApplication::processEvents();
    }
}

void RandomWork::check()
{
    // These assertions leave check() alone, which is why the loop below asks HasFailure() itself.
    ASSERT_EQ(rows(), model.rows());
    ASSERT_EQ(table.isEditing(), model.editing);
    ASSERT_EQ(grid.editing().isOpen(), typed.has_value());
    if (typed)
        ASSERT_EQ(grid.editor(column()).text(), *typed);
    if (model.editing) {
        for (int item = City; item < ItemCount; ++item)
            ASSERT_EQ(table.field(item).text(), model.edited[item]);
    }
    for (int i = 0; i < grid.data().rowCount(); ++i)
        ASSERT_EQ(grid.hitTest(grid.rowRect(i).center()).row, i);
}

TEST_F(RandomWork, AgreesWithAPlainModel)
{
    for (int step = 0; step < Steps; ++step) {
        SCOPED_TRACE(testing::Message() << "step " << step << ", seed " << Seed);
        act();
        // Where the focus lands is taken over from the table, not predicted, so the next action
        // starts from the same record in both.
        model.cursor = table.currentRecord();
        check();
        // After the first difference the two no longer match, and later steps would report nothing
        // but its consequences.
        if (HasFailure())
            return;
    }
}

} // namespace
