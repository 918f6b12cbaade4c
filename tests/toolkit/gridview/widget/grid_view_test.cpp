/*
 * Works the grid with simulated keys and mouse, or through its own calls, and compares focus,
 * selection, order and texts with results worked out by hand from the six records of the fixture.
 * Within a test the steps build on each other, so a row number holds only for the sorting,
 * grouping and filter set just before it. Two tests leave the window hidden on purpose, to show
 * that layout and focus do not need it on screen.
 */
#include "grid_view_fixture.h"
#include "toolkit/core/silent_abort.h"
#include "toolkit/editors/drop_down_edit.h"
#include "toolkit/gridview/filter_bar.h"
#include "toolkit/gridview/filter_dialog.h"
#include "toolkit/gridview/filter_list.h"
#include "toolkit/gridview/group_by_box.h"

#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QGuiApplication>
#include <QLineEdit>
#include <QListView>
#include <QMimeData>
#include <QToolButton>

using namespace toolkit;

namespace {

// The text must match in full. Callers hand the result straight to a click, so a renamed button
// shows up there as a null widget.
QToolButton *buttonOf(QWidget *widget, const QString &text)
{
    for (QToolButton *button : widget->findChildren<QToolButton *>()) {
        if (button->text() == text)
            return button;
    }
    return nullptr;
}

} // namespace

TEST_F(GridViewTest, FocusMovesByKeysAndMouseAndCanBeRefused)
{
    show();
    click(1, Customer);
    EXPECT_EQ(table.field(Customer).text(), QStringLiteral("Rossi"));
    // Notes is the last visible column, so the Tab that follows has to wrap to City in row 2, and
    // the Backtab has to come back to row 1.
    press(Qt::Key_End);
    EXPECT_EQ(grid->data().focusedItem(), Notes);
    press(Qt::Key_Tab);
    EXPECT_EQ(grid->data().focusedRow(), 2);
    EXPECT_EQ(grid->data().focusedItem(), City) << "the end of a row goes on in the next one";
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(grid->data().focusedRow(), 1);
    press(Qt::Key_Home, Qt::ControlModifier);
    EXPECT_EQ(grid->data().focusedRow(), 0);

    // Row 1 alone is refused. Down from row 0 therefore stays, and so does a click into row 1,
    // while a click on row 2 passes over it.
    grid->data().events.rowFocusing = [](int row, bool &allow) { allow = row != 1; };
    press(Qt::Key_Down);
    EXPECT_EQ(grid->data().focusedRow(), 0);
    click(1, Amount);
    EXPECT_EQ(grid->data().focusedRow(), 0);
    EXPECT_EQ(grid->data().focusedItem(), City) << "a refused row keeps its column too";
    click(2, Amount);
    EXPECT_EQ(grid->data().focusedRow(), 2);

    // The step to the left would reach Pieces. The exception thrown from the event has to bring
    // the focus back to Amount, and must not come out of the key press.
    grid->data().events.itemFocused = [](int, int) { throw SilentAbort(); };
    press(Qt::Key_Left);
    EXPECT_EQ(grid->data().focusedItem(), Amount);
}

TEST_F(GridViewTest, HeadersSort)
{
    show();
    // Numbers are compared, not texts: 19.9, 47.2, 80, 310.75, 1250.5, 12000. As text 12000 would
    // come before 19.9.
    clickHeader(Amount);
    EXPECT_EQ(shown(Customer), QStringLiteral("Verdi Ferrero Rossi Colombo Bianchi Esposito"));
    clickHeader(Amount);
    EXPECT_EQ(shown(Customer), QStringLiteral("Esposito Bianchi Colombo Rossi Ferrero Verdi"));
    // A plain click replaces the sorting by Amount. The one with Shift adds Customer as a second
    // key, which puts Colombo before Rossi within Milano and Bianchi before Verdi within Roma.
    clickHeader(City);
    clickHeader(Customer, Qt::ShiftModifier);
    EXPECT_EQ(shown(Customer), QStringLiteral("Colombo Rossi Esposito Bianchi Verdi Ferrero"));
    EXPECT_EQ(grid->columns()[City].sort, SortOrder::Ascending);
    // With sorting switched off the click changes nothing, but the order made before stays.
    grid->changeGridOptions().sorts = false;
    clickHeader(Customer);
    EXPECT_EQ(shown(Customer), QStringLiteral("Colombo Rossi Esposito Bianchi Verdi Ferrero"));
}

TEST_F(GridViewTest, GroupsOpenByKeysAndMouse)
{
    show();
    grid->data().groupBy(City, 0);
    EXPECT_EQ(shown(City), QStringLiteral("[Milano] [Napoli] [Roma] [Torino]"));
    // The indicator takes the first 18 pixels, so x = 28 is 10 pixels into the row, on the expand
    // button of a first-level group.
    const QRect head = grid->rowRect(0);
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, QPoint(28, head.center().y()));
    EXPECT_EQ(shown(City), QStringLiteral("[Milano] Milano Milano [Napoli] [Roma] [Torino]"));
    // With Milano open, row 3 is the head of Napoli. A double click beside its button opens it as
    // well: four heads, two records of Milano and one of Napoli make 7 rows.
    QTest::mouseDClick(grid->viewport(), Qt::LeftButton, {}, QPoint(200, grid->rowRect(3).center().y()));
    EXPECT_EQ(grid->data().rowCount(), 7);

    grid->focusCell(0, -1);
    press(Qt::Key_Left);
    EXPECT_EQ(shown(City), QStringLiteral("[Milano] [Napoli] Napoli [Roma] [Torino]"));
    // Row 2 is now the record of Napoli, since Milano is closed again. Up goes to its head, Minus
    // closes that and leaves the four heads, and Right opens it once more.
    grid->focusCell(2, -1);
    press(Qt::Key_Up);
    press(Qt::Key_Minus);
    EXPECT_EQ(grid->data().rowCount(), 4);
    press(Qt::Key_Right);
    EXPECT_EQ(grid->data().rowCount(), 5);
}

TEST_F(GridViewTest, HeadersAreDroppedIntoTheBoxAndPulledOut)
{
    show();
    grid->changeGridOptions().groupByBox = true;
    auto *box = grid->findChild<GroupByBox *>();
    const QRect header = grid->headerRect(City);
    ASSERT_TRUE(box->isVisible());

    const QPoint start = header.center();
    // The box lies above the viewport, so a point inside it has a negative y in viewport
    // coordinates.
    const QPoint drop(start.x(), -grid->groupByBoxHeight() / 2);
    QTest::mousePress(grid->viewport(), Qt::LeftButton, {}, start);
    QTest::mouseMove(grid->viewport(), start - QPoint(0, 15));
    QTest::mouseMove(grid->viewport(), drop);
    QTest::mouseRelease(grid->viewport(), Qt::LeftButton, {}, drop);
    EXPECT_EQ(grid->data().groupedItems(), std::vector<int>{City});

    // City is the first chip and Customer the second. A click on the first reverses the order of
    // the cities; the groups are closed, so no customer heads appear between them.
    grid->data().groupBy(Customer, 1);
    const QPoint chip(20, box->height() / 2);
    QTest::mouseClick(box, Qt::LeftButton, {}, chip);
    EXPECT_EQ(shown(City), QStringLiteral("[Torino] [Roma] [Napoli] [Milano]"));
    // The first group goes behind the second one, and then out of the box.
    const QPoint behind(box->width() - 10, chip.y());
    QTest::mousePress(box, Qt::LeftButton, {}, chip);
    QTest::mouseMove(box, behind);
    QTest::mouseRelease(box, Qt::LeftButton, {}, behind);
    EXPECT_EQ(grid->data().groupedItems(), (std::vector<int>{Customer, City}));
    const QPoint outside(20, 100);
    // After the swap the chip at the same point is Customer, so pulling it out leaves City.
    QTest::mousePress(box, Qt::LeftButton, {}, chip);
    QTest::mouseMove(box, outside);
    QTest::mouseRelease(box, Qt::LeftButton, {}, outside);
    EXPECT_EQ(grid->data().groupedItems(), std::vector<int>{City});
}

TEST_F(GridViewTest, FiltersByTheListOfAHeader)
{
    show();
    // Goes over the header first and then to the filter button, 10 pixels in from the right edge,
    // so that the click comes after hovering as it does with a real mouse.
    const auto openList = [&](Column column) {
        const QRect header = grid->headerRect(column);
        QTest::mouseMove(grid->viewport(), header.center());
        const QPoint button(header.right() - 10, header.center().y());
        QTest::mouseMove(grid->viewport(), button);
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, button);
    };
    openList(City);
    auto *list = grid->findChild<FilterList *>();
    ASSERT_TRUE(list && list->isVisible());
    auto *search = list->findChild<QLineEdit *>();
    // Of the four cities only Roma contains "ro"; Torino does not. Return takes what the search
    // left and closes the list.
    QTest::keyClicks(search, QStringLiteral("ro"));
    QTest::keyClick(search, Qt::Key_Return);
    EXPECT_FALSE(list->isVisible());
    EXPECT_EQ(shown(City), QStringLiteral("Roma Roma"));
    EXPECT_TRUE(grid->columns()[City].filtered);

    // A second value by its box; the list stays open.
    openList(City);
    auto *values = list->findChild<QListView *>();
    // Row 0 is Milano. The click at x = 8 hits the check box, which adds the value to Roma instead
    // of replacing it.
    const QRect first = values->visualRect(values->model()->index(0, 0));
    QTest::mouseClick(values->viewport(), Qt::LeftButton, {}, QPoint(8, first.center().y()));
    EXPECT_TRUE(list->isVisible());
    EXPECT_EQ(shown(City), QStringLiteral("Roma Milano Roma Milano"));
    QTest::keyClick(search, Qt::Key_Escape);

    // The same values as a condition, which the user leaves as it is.
    grid->filterUi().openConditions(City);
    QTest::keyClick(grid->findChild<FilterDialog *>(), Qt::Key_Return);
    EXPECT_EQ(shown(City), QStringLiteral("Roma Milano Roma Milano"));

    // Other columns offer what this filter leaves; the keyboard opens their lists too.
    show(); // off-screen, a popup takes the focus of its window along
    grid->focusCell(0, Day);
    press(Qt::Key_Down, Qt::AltModifier);
    // Bianchi and Colombo share 15/03/2024, so the four records left by the city filter have three
    // days. The last of them, index 2, is that shared day.
    EXPECT_EQ(values->model()->rowCount(), 3);
    QTest::mouseClick(
        values->viewport(), Qt::LeftButton, {}, values->visualRect(values->model()->index(2, 0)).center());
    EXPECT_EQ(shown(Customer), QStringLiteral("Bianchi Colombo"));

    // An empty filter ends the conditions on both columns at once.
    grid->data().setFilter({});
    EXPECT_EQ(grid->data().rowCount(), 6);
}

TEST_F(GridViewTest, FiltersByConditions)
{
    show();
    grid->filterUi().openConditions(Amount);
    auto *dialog = grid->findChild<FilterDialog *>();
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->windowTitle(), QStringLiteral("Amount"));
    const auto choose = [](ConditionEdit *condition, FilterOperator op, const QString &value) {
        // The column's own box is hidden where there is only one.
        auto *operators = condition->findChildren<QComboBox *>().last();
        // The entry is found by the operator stored with it, so the order of the entries in the
        // box does not matter.
        operators->setCurrentIndex(operators->findData(int(op)));
        QTest::keyClicks(condition->findChild<DropDownEdit *>(), value);
    };
    // The point separates thousands here: the condition is "greater than 1000", met by 1250.5 and
    // 12000. Read as 1, it would let every record through.
    choose(dialog->findChild<ConditionEdit *>(), FilterOperator::Greater, QStringLiteral("1.000"));
    QTest::mouseClick(buttonOf(dialog, QStringLiteral("+ Condition")), Qt::LeftButton);
    choose(dialog->findChildren<ConditionEdit *>().last(), FilterOperator::Less, QStringLiteral("50"));
    // The first combo box of the dialog is the join, with entries in the order of FilterJoin. No
    // amount is both above 1000 and below 50, so without Or the result would be empty.
    dialog->findChild<QComboBox *>()->setCurrentIndex(int(FilterJoin::Or));
    QTest::keyClick(dialog, Qt::Key_Return);
    EXPECT_EQ(shown(Customer), QStringLiteral("Bianchi Verdi Esposito Ferrero"));

    // The bar below the rows turns the filter off, and ends it.
    QApplication::processEvents();
    auto *bar = grid->findChild<FilterBar *>();
    QTest::mouseClick(bar->findChild<QCheckBox *>(), Qt::LeftButton, {}, QPoint(5, 8));
    EXPECT_EQ(grid->data().rowCount(), 6);
    // Switched off, the filter lets all six records through but is still kept, so the column stays
    // marked until Clear removes it.
    EXPECT_TRUE(grid->columns()[Amount].filtered);
    QTest::mouseClick(buttonOf(bar, QStringLiteral("Clear")), Qt::LeftButton);
    EXPECT_TRUE(grid->data().filter().isEmpty());
    QApplication::processEvents();
    EXPECT_FALSE(bar->isVisible());
}

TEST_F(GridViewTest, SelectsRangesAndCopiesThem)
{
    show();
    click(1, Customer);
    click(2, Pieces, Qt::ShiftModifier);
    // A range is left, top, right, bottom, with columns counted among the visible ones. Id is
    // hidden, so Customer is 1 and Pieces 3.
    EXPECT_EQ(grid->selectedRange(), (CellRange{1, 1, 3, 2}));
    press(Qt::Key_C, Qt::ControlModifier);
    const QMimeData *copied = QGuiApplication::clipboard()->mimeData();
    // Cells are parted by tabs and rows by line feeds, with none at the end, and each cell has the
    // text the grid shows.
    EXPECT_EQ(copied->text(), QStringLiteral("Rossi\t31/12/2023\t3\nVerdi\t01/01/2024\t1"));
    EXPECT_TRUE(copied->html().contains(QLatin1String("<td>Verdi</td>")));

    press(Qt::Key_Left);
    EXPECT_TRUE(grid->selectedRange().isOneCell());
    const QPoint from = grid->cellRect(3, City).center();
    QTest::mousePress(grid->viewport(), Qt::LeftButton, {}, from);
    // The event is made by hand so that it reports the left button as held while no button
    // changes, which is what a drag looks like.
    QMouseEvent drag(QEvent::MouseMove, grid->cellRect(5, Customer).center(),
        grid->viewport()->mapToGlobal(grid->cellRect(5, Customer).center()), Qt::NoButton, Qt::LeftButton, {});
    QApplication::sendEvent(grid->viewport(), &drag);
    QTest::mouseRelease(grid->viewport(), Qt::LeftButton, {}, grid->cellRect(5, Customer).center());
    EXPECT_EQ(grid->selectedRange(), (CellRange{0, 3, 1, 5}));
    EXPECT_EQ(grid->data().focusedRow(), 3) << "dragging selects without asking about each row";
    // A right click inside the range must leave it alone, so that a menu could work on it.
    QTest::mouseClick(grid->viewport(), Qt::RightButton, {}, grid->cellRect(4, City).center());
    EXPECT_EQ(grid->selectedRange(), (CellRange{0, 3, 1, 5}));
    // x = 5 lies in the indicator, where a click selects the whole row: visible columns 0 to 6.
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, QPoint(5, grid->rowRect(2).center().y()));
    EXPECT_EQ(grid->selectedRange(), (CellRange{0, 2, 6, 2}));

    grid->changeGridOptions().edits = true;
    click(4, City);
    // Pasting starts at the focused cell and fills rows 4 and 5. The line break at the end must
    // not count as a third row.
    QGuiApplication::clipboard()->setText(QStringLiteral("Bari\tNeri\r\nComo\tGallo\r\n"));
    press(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(shown(City), QStringLiteral("Roma Milano Roma Napoli Bari Como"));
    EXPECT_EQ(shown(Customer), QStringLiteral("Bianchi Rossi Verdi Esposito Neri Gallo"));
}

TEST_F(GridViewTest, WorksUnseen)
{
    grid->data().groupBy(City, 0);
    grid->data().expandAll();
    grid->changeGridOptions().groupByBox = true;
    grid->focusLastRow();
    EXPECT_EQ(table.field(Customer).text(), QStringLiteral("Ferrero"));
    EXPECT_FALSE(grid->cellRect(1, City).isEmpty());
    // Header and cell places are relative to the viewport, which itself begins below the box;
    // opening the box moves the viewport and not these places.
    EXPECT_EQ(grid->headerRect(City).top(), 0);
    EXPECT_EQ(grid->viewport()->y(), grid->groupByBoxHeight());
    grid->data().collapseAll();
    grid->focusLastRow();
    // Four closed heads, and then the record of Torino, make 5 rows.
    EXPECT_EQ(grid->data().rowCount(), 5) << "the group at the end opens for its last record";
    EXPECT_FALSE(grid->grab().isNull());
}

TEST_F(GridViewTest, GroupFootersAddToTheHeightOfTheLastRow)
{
    GridTotal total;
    total.item = Amount;
    total.group = TotalKind::Sum;
    grid->data().setTotal(total);
    grid->data().groupBy(City, 0);
    grid->data().expandAll();
    const int height = grid->defaultRowHeight();
    // Row 0 is the head of Milano, rows 1 and 2 are its records. Row 2 ends the group, so the
    // footer is added to its height and not to that of row 1.
    EXPECT_EQ(grid->rowRect(2).height(), height);
    grid->changeGridOptions().groupFooters = true;
    EXPECT_EQ(grid->rowRect(1).height(), height);
    EXPECT_EQ(grid->rowRect(2).height(), 2 * height);
    // The tallest cell decides: Notes asks for three heights, and the footer adds one, which makes
    // 4. The refresh is needed to have the rows measured again.
    grid->gridHandlers.cellHeight = [&](int, int column, int &cell) { cell = column == Notes ? 3 * height : height; };
    grid->data().refresh();
    EXPECT_EQ(grid->rowRect(2).height(), 4 * height);
}

TEST_F(GridViewTest, CaptionsOfGroupsStandClearOfTotals)
{
    show();
    GridTotal total;
    total.item = Amount;
    total.group = TotalKind::Sum;
    grid->data().setTotal(total);
    grid->data().groupBy(City, 0);
    // Amount comes first so that its group total takes the very place where the caption would
    // otherwise begin.
    grid->columns().move(Amount, Band::Scrolling, 0);
    grid->columns().change(Amount).width = 90;
    QStringList totals;
    grid->handlers.paintFooter = [&](CellPaint &cell) {
        totals << cell.text;
        cell.done = true; // leaves its place free, so that only the caption could stand there
    };
    // Grabbing paints the viewport, which calls the handler above; the totals are filled from here
    // on.
    const QImage picture = grid->viewport()->grab().toImage();
    EXPECT_FALSE(totals.isEmpty());
    const QRect column = grid->headerRect(Amount);
    const QRect row = grid->rowRect(1);
    // Looks for a dark pixel, one with a lightness below 100 of 255. The top and bottom edges of
    // the row are left out, as lines there could pass for text.
    const auto hasText = [&](int from, int to) {
        for (int x = from; x < to; ++x) {
            for (int y = row.top() + 2; y < row.bottom() - 2; ++y) {
                if (picture.pixelColor(x, y).lightness() < 100)
                    return true;
            }
        }
        return false;
    };
    // The expand button may stand in the Amount column, so the search begins 6 pixels after it.
    // The caption has to start to the right of the column.
    EXPECT_FALSE(hasText(column.left() + BandedLook::ExpandButtonSize + 6, column.right()));
    EXPECT_TRUE(hasText(column.right(), column.right() + 150));
}

TEST_F(GridViewTest, RangesBeginWhereTheProgramPutTheFocus)
{
    show();
    grid->focusCell(1, City);
    // Ranges count visible columns, so the item is turned into its place first. Shift+Down must
    // extend from row 1, where the program put the focus, and not from an older starting point.
    const int place = int(grid->columns().visible().indexOf(City));
    QTest::keyClick(grid, Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(grid->selectedRange(), (CellRange{place, 1, place, 2}));
}
