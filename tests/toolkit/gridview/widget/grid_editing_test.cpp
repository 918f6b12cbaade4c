/*
 * Drives a shown grid with keys, typed text and clicks, and then looks at the table and the grid's
 * data to see what became of the edit. What is typed passes from the open editor to the record
 * being edited and from there to the posted record; editing().isOpen(), table.isEditing() and the
 * table's events tell these stages apart. The shared setup allows editing, appending, inserting
 * and deleting and puts the focus on the city of the first row, so a test that types at once
 * changes that cell.
 */
#include "grid_view_fixture.h"
#include "toolkit/core/silent_abort.h"

#include <QLineEdit>

using namespace toolkit;

namespace {

class GridEditingTest : public GridViewTest
{
protected:
    GridEditingTest()
    {
        GridOptions &options = grid->changeGridOptions();
        options.edits = options.appends = options.inserts = options.deletes = true;
        show();
        grid->focusCell(0, City);
    }

    QString cell(int row, Column column) const
    {
        // Rows are counted as shown, so the record is looked up first; after sorting or grouping
        // the two numbers differ.
        return grid->data().displayText(grid->data().row(row).record, column);
    }
};

} // namespace

TEST_F(GridEditingTest, TypingReplacesTheCellAndLeavingTheRowPosts)
{
    int posts = 0;
    table.events.afterPost = [&](LocalTable &) { ++posts; };
    type(QStringLiteral("Bari"));
    EXPECT_TRUE(grid->editing().isOpen());
    EXPECT_TRUE(table.isEditing());
    // Tab takes the text into the record and goes on to the next column, but the row is not left
    // and nothing is posted yet.
    press(Qt::Key_Tab);
    EXPECT_EQ(cell(0, City), QStringLiteral("Bari"));
    EXPECT_EQ(grid->data().focusedItem(), Customer);
    EXPECT_EQ(posts, 0);
    // From a cell that is not open, Return goes to the next row, and leaving the row is what
    // posts.
    press(Qt::Key_Return);
    EXPECT_EQ(posts, 1);
    EXPECT_EQ(grid->data().focusedRow(), 1);

    // Letters that have no key code of their own open a cell as well.
    type(QStringLiteral("è"));
    EXPECT_EQ(grid->editor(Customer).text(), QStringLiteral("è"));

    // So do those written with AltGr, which Windows reports as Ctrl with Alt.
    press(Qt::Key_Escape);
    // Built by hand, since the text has to arrive together with both modifiers.
    QKeyEvent at(QEvent::KeyPress, Qt::Key_At, Qt::ControlModifier | Qt::AltModifier, QStringLiteral("@"));
    QApplication::sendEvent(grid, &at);
    EXPECT_EQ(grid->editor(Customer).text(), QStringLiteral("@"));
}

TEST_F(GridEditingTest, EscapeGoesBackStepByStep)
{
    type(QStringLiteral("Bari"));
    press(Qt::Key_Tab);
    type(QStringLiteral("x"));
    // The first Escape closes the cell and loses only "x"; the city is in the record already and
    // stays.
    press(Qt::Key_Escape);
    EXPECT_FALSE(grid->editing().isOpen());
    EXPECT_EQ(cell(0, Customer), QStringLiteral("Bianchi"));
    EXPECT_EQ(cell(0, City), QStringLiteral("Bari"));
    // With no cell open, Escape cancels the whole record, and the city goes back as well.
    press(Qt::Key_Escape);
    EXPECT_EQ(cell(0, City), QStringLiteral("Roma"));
    EXPECT_FALSE(table.isEditing());
}

TEST_F(GridEditingTest, AnInvalidCellKeepsTheUserUntilItIsRight)
{
    QLineEdit other(&window);
    other.show();
    grid->gridHandlers.validate = [](int, CellInput &input) { input.valid = input.text != QLatin1String("?"); };
    type(QStringLiteral("?"));
    // From here each way out is tried in turn: an arrow, a click on another row, a header, another
    // widget and a post by the program.
    press(Qt::Key_Down);
    EXPECT_EQ(grid->data().focusedRow(), 0);
    click(3, Customer);
    EXPECT_EQ(grid->data().focusedRow(), 0);
    clickHeader(Amount);
    // The cities are still in their first order, so the click on the header did not sort.
    EXPECT_EQ(shown(City), QStringLiteral("Roma Milano Roma Napoli Milano Torino"));
    other.setFocus();
    EXPECT_TRUE(grid->editing().isOpen());
    EXPECT_TRUE(grid->editor(City).widget()->hasFocus());
    // The program gets no silent failure: the call is left by an exception, and the record is not
    // posted.
    EXPECT_THROW(table.post(), SilentAbort);

    // The new text takes the place of "?" instead of being added to it.
    type(QStringLiteral("Bari"));
    press(Qt::Key_Down);
    EXPECT_EQ(cell(0, City), QStringLiteral("Bari"));

    // The field itself refuses what it cannot hold.
    grid->focusCell(1, Pieces);
    // The handler objects to "?" alone and lets this pass, so it is the field that keeps the user
    // in the row.
    type(QStringLiteral("many"));
    press(Qt::Key_Down);
    EXPECT_EQ(grid->data().focusedRow(), 1);
    press(Qt::Key_Escape);
}

TEST_F(GridEditingTest, WhatIsTypedIsInTheRecordWhenTheProgramPosts)
{
    type(QStringLiteral("Bari"));
    // The cell is still open here, so its text has to be fetched from the editor before the record
    // is posted.
    table.post();
    EXPECT_EQ(cell(0, City), QStringLiteral("Bari"));
    EXPECT_FALSE(grid->editing().isOpen());
    type(QStringLiteral("Lecce"));
    // Moving the cursor posts too, and again the open cell has to hand over its text first.
    table.last();
    EXPECT_EQ(cell(0, City), QStringLiteral("Lecce"));
}

TEST_F(GridEditingTest, AnOpenCellFollowsTheProgram)
{
    // F2 opens the cell without changing it, so a value set by the program may replace the text
    // shown.
    press(Qt::Key_F2);
    table.updateRecord(table.bookmark(), {{QStringLiteral("_CITY"), QStringLiteral("Bari")}});
    EXPECT_TRUE(grid->editing().isOpen());
    EXPECT_EQ(grid->editor(City).text(), QStringLiteral("Bari"));

    // Another column: what is typed stays in its own. Another record: an untouched cell closes.
    type(QStringLiteral("Lecce"));
    // The column changes from the program's side, yet the text must land in City and not in the
    // column that is now focused.
    grid->data().focusItem(Customer);
    EXPECT_EQ(cell(0, City), QStringLiteral("Lecce"));
    press(Qt::Key_F2);
    // The customer's cell is open but untouched, so neither the post nor the move may write
    // anything into it.
    table.post();
    table.last();
    EXPECT_FALSE(grid->editing().isOpen());
    EXPECT_EQ(cell(0, Customer), QStringLiteral("Bianchi"));
}

TEST_F(GridEditingTest, HandlersTakePartInOrder)
{
    QStringList log;
    grid->gridHandlers.editing = [&](int column, bool &allow) {
        log << QStringLiteral("editing");
        // City is refused, so "x" leaves only the first "editing" in the log; F2 on Customer
        // brings the second one, and "open" after it.
        allow = column != City;
    };
    grid->gridHandlers.openEditor = [&](int, CellEditor &) { log << QStringLiteral("open"); };
    grid->gridHandlers.openText = [&](int, CellEditor &, QString &text) {
        log << text;
        // The text is logged before the mark is added: the log has "Bianchi", while the editor
        // starts with "Bianchi!".
        text += QLatin1Char('!');
    };
    grid->gridHandlers.edited = [&](int, CellEditor &editor) { log << editor.text(); };
    grid->gridHandlers.editorKeyDown = [&](int, CellEditor &, int &key, Qt::KeyboardModifiers) {
        // A key set to 0 is swallowed together with its letter, so of "q?" only the question mark
        // arrives.
        if (key == 'Q')
            key = 0;
        // Return comes as 13 and goes on as 9, a Tab, which is why the focus ends in the next
        // column and not in the next row.
        if (key == 13)
            key = 9;
    };
    // Runs when the cell is left, after edited has logged the text; the capitals therefore appear
    // in the record but not in the log.
    grid->gridHandlers.validate = [&](int, CellInput &input) { input.text = input.text.toUpper(); };
    type(QStringLiteral("x"));
    EXPECT_FALSE(grid->editing().isOpen());
    press(Qt::Key_Right);
    press(Qt::Key_F2);
    press(Qt::Key_End);
    type(QStringLiteral("q?"));
    press(Qt::Key_Return);
    EXPECT_EQ(log.join(QLatin1Char(' ')), QStringLiteral("editing editing open Bianchi Bianchi!?"));
    EXPECT_EQ(cell(0, Customer), QStringLiteral("BIANCHI!?"));
    EXPECT_EQ(grid->data().focusedItem(), Day) << "Enter was made a Tab";
}

TEST_F(GridEditingTest, ABoxIsTickedByAClickOnItOrByTheSpaceBar)
{
    click(1, Paid);
    EXPECT_EQ(grid->data().value(1, Paid), QStringLiteral("1"));
    press(Qt::Key_Space);
    // A box that is not ticked holds a blank, not "0" or an empty text.
    EXPECT_EQ(grid->data().value(1, Paid), QStringLiteral(" "));
    const QRect box = grid->cellRect(2, Paid);
    // Four pixels from the corner is inside the cell but outside the box, so the row changes and
    // the value does not.
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, box.topLeft() + QPoint(4, 4));
    EXPECT_EQ(grid->data().focusedRow(), 2);
    EXPECT_EQ(grid->data().value(2, Paid), QStringLiteral(" ")) << "a click beside the box only moves the focus";
}

TEST_F(GridEditingTest, WhatIsTypedNeverGoesIntoAnotherRecord)
{
    // The handler moves the cursor away while the text is on its way into the first record. The
    // text is then dropped, as the record now current is not the one it was typed for.
    grid->gridHandlers.validate = [&](int, CellInput &) { table.last(); };
    type(QStringLiteral("Bari"));
    press(Qt::Key_Tab);
    EXPECT_FALSE(grid->editing().isOpen());
    EXPECT_FALSE(shown(City).contains(QLatin1String("Bari")));
}

TEST_F(GridEditingTest, AnOpenCellStaysOverItsPlace)
{
    // Enough rows to scroll the first one out of sight.
    for (int i = 0; i < 30; ++i)
        add(QStringLiteral("Bari"), QString::number(i), {}, 1, 1, {});
    grid->focusCell(0, Customer);
    type(QStringLiteral("a"));
    QWidget *edit = grid->editor(Customer).widget();
    // Contained and not equal, as the editor may be smaller than its cell.
    const auto isInPlace = [&] { return grid->cellRect(0, Customer).contains(edit->geometry()); };
    EXPECT_TRUE(isInPlace());
    // A narrower column to the left shifts the customer's cell sideways, and the open editor has
    // to follow.
    grid->columns().change(City).width = 60;
    QApplication::processEvents();
    EXPECT_TRUE(isInPlace());

    // Scrolled away it goes with its row, and the next letter brings both back.
    grid->setTopRow(10);
    // The editor is out of sight but not closed, so the text typed so far is kept.
    EXPECT_FALSE(grid->viewport()->rect().intersects(edit->geometry()));
    type(QStringLiteral("b"));
    EXPECT_EQ(grid->topRow(), 0);
    EXPECT_TRUE(isInPlace());
    // The second letter was added to the first; a cell opened anew would hold "b" alone.
    EXPECT_EQ(grid->editor(Customer).text(), QStringLiteral("ab"));
}

TEST_F(GridEditingTest, TabLeavesTheGridAtItsEnd)
{
    QLineEdit other(&window);
    other.show();
    // Set explicitly, so that it is certain which widget gets the focus after the grid.
    QWidget::setTabOrder(grid, &other);
    grid->changeGridOptions().appends = false;
    grid->focusCell(5, Notes);
    press(Qt::Key_F2);
    type(QStringLiteral("late"));
    press(Qt::Key_Tab);
    EXPECT_TRUE(other.hasFocus());
    // The text must reach the record although the same key also takes the focus out of the grid.
    EXPECT_EQ(cell(5, Notes), QStringLiteral("late"));
}

TEST_F(GridEditingTest, CellsOpenAtOnceAndArrowsPassThem)
{
    grid->changeGridOptions().editsAtOnce = true;
    press(Qt::Key_Right);
    EXPECT_TRUE(grid->editing().isOpen());
    // An arrow leaves a cell that was just opened, as nothing has been typed in it yet.
    press(Qt::Key_Right);
    EXPECT_EQ(grid->editing().column(), Day);
    press(Qt::Key_Down);
    EXPECT_EQ(grid->data().focusedRow(), 1);
    EXPECT_EQ(grid->editing().column(), Day);
    press(Qt::Key_Left);
    type(QStringLiteral("ab"));
    // After typing, the arrow belongs to the text: the cursor goes between "a" and "b", and the
    // next letter makes "aXb".
    press(Qt::Key_Left);
    EXPECT_EQ(grid->editing().column(), Customer) << "now the arrow moves in the text";
    type(QStringLiteral("X"));
    press(Qt::Key_Up);
    EXPECT_EQ(cell(1, Customer), QStringLiteral("aXb"));

    // A hand that trembles still clicks.
    const QPoint point = grid->cellRect(3, City).center();
    QTest::mousePress(grid->viewport(), Qt::LeftButton, {}, point);
    // Two pixels aside with the button held is still a click and not the start of a drag.
    QMouseEvent move(QEvent::MouseMove, point + QPoint(2, 1), grid->viewport()->mapToGlobal(point), Qt::NoButton,
        Qt::LeftButton, {});
    QApplication::sendEvent(grid->viewport(), &move);
    QTest::mouseRelease(grid->viewport(), Qt::LeftButton, {}, point + QPoint(2, 1));
    EXPECT_EQ(grid->editing().column(), City);
    EXPECT_EQ(grid->data().focusedRow(), 3);
}

TEST_F(GridEditingTest, LongTextsAndListsOpenTheirPopups)
{
    auto memo = std::make_unique<PopupMemoCellEditor>();
    // Taken before the editor is handed over, since memo is empty afterwards; it stays valid as
    // long as the grid keeps the editor.
    PopupMemoCellEditor &notes = *memo;
    grid->setEditor(Notes, std::move(memo));
    grid->focusCell(0, Notes);
    type(QStringLiteral("a"));
    ASSERT_TRUE(notes.isPopupOpen());
    // Keys go to the popup's own widget here, where Return breaks the line instead of leaving the
    // cell.
    QTest::keyClick(&notes.memo(), Qt::Key_Return);
    QTest::keyClick(&notes.memo(), Qt::Key_B);
    QTest::keyClick(&notes.memo(), Qt::Key_Tab);
    press(Qt::Key_Down);
    EXPECT_EQ(grid->data().value(0, Notes), QStringLiteral("a\nb"));
    press(Qt::Key_F4);
    EXPECT_TRUE(notes.isPopupOpen());
    // One Escape for the popup and one for the cell below it.
    QTest::keyClick(&notes.memo(), Qt::Key_Escape);
    press(Qt::Key_Escape);

    grid->focusCell(1, Day);
    press(Qt::Key_Down, Qt::AltModifier);
    ASSERT_TRUE(grid->editor(Day).isPopupOpen());
    press(Qt::Key_Left);
    // The first Return takes the chosen day into the editor's text, the second one takes that text
    // into the record.
    press(Qt::Key_Return);
    EXPECT_EQ(grid->editor(Day).text(), QStringLiteral("30/12/2023"));
    press(Qt::Key_Return);
    EXPECT_EQ(cell(1, Day), QStringLiteral("30/12/2023"));
}

TEST_F(GridEditingTest, NewRecordsBeginBelowTheLastRowAndByInsert)
{
    press(Qt::Key_End, Qt::ControlModifier);
    press(Qt::Key_Home);
    // Down on the last row begins a new record, which becomes row 6 after rows 0 to 5.
    press(Qt::Key_Down);
    EXPECT_EQ(table.state(), LocalTable::State::Insert);
    EXPECT_EQ(grid->data().focusedRow(), 6);
    type(QStringLiteral("Bari"));
    // Posts the seventh record and begins the next one at once, which makes eight.
    press(Qt::Key_Down);
    EXPECT_EQ(table.state(), LocalTable::State::Insert);
    EXPECT_EQ(table.recordCount(), 8);
    press(Qt::Key_Up);
    EXPECT_EQ(table.recordCount(), 7) << "an untouched new record goes when it is left";

    press(Qt::Key_Insert);
    type(QStringLiteral("Como"));
    // As elsewhere, the first Escape closes the cell and the second gives up the record, here with
    // the row itself.
    press(Qt::Key_Escape);
    press(Qt::Key_Escape);
    EXPECT_EQ(table.recordCount(), 7);
    press(Qt::Key_Delete);
    EXPECT_EQ(table.recordCount(), 6);
}

TEST_F(GridEditingTest, LeavingTheGridKeepsWhatWasTyped)
{
    QLineEdit other(&window);
    other.show();
    int entered = 0, left = 0;
    grid->gridHandlers.entered = [&] { ++entered; };
    grid->gridHandlers.left = [&] { ++left; };
    // Concerns records without changes: the typed city below survives leaving the grid, while the
    // empty record inserted later does not.
    grid->changeGridOptions().cancelsOnExit = true;
    QApplication::processEvents();
    // Showing the window may have counted an entry already, so counting begins again here.
    entered = 0;
    type(QStringLiteral("Bari"));
    other.setFocus();
    EXPECT_EQ(cell(0, City), QStringLiteral("Bari"));
    EXPECT_FALSE(grid->editing().isOpen());
    EXPECT_EQ(left, 1);
    grid->setFocus();
    QApplication::processEvents();
    EXPECT_EQ(entered, 1);
    press(Qt::Key_Insert);
    other.setFocus();
    EXPECT_EQ(table.recordCount(), 6);
}
