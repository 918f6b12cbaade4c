// What the user sees in cells and headers, and what he does with rows.
#include "matrix_fixture.h"

namespace {

using toolkit::FilterOperator;

// A filter has a written form that goes into the setup and comes out of the current layout. Both
// directions are tested: text read, applied and written again, then a filter object written and
// read back. If the two forms drifted apart, a saved layout would show other rows.
TEST_F(Matrix, FiltersMeanTheSameWhenReadAgain)
{
    // Semicolons part column, operator and value; a backslash parts the values of a list or the
    // two bounds of a range. The bar joins conditions so that all must hold:
    // PRE;EQ;10,5|STA;EQ;Aperto leaves 0001, although three orders are Aperto.
    const struct
    {
        const char *filter;
        const char *rows;
    } cases[] = {
        {"DAT;GE;20150101", "0001 0002"},
        {"DAT;GE;20150101;AND;LT;20150102", "0002"},
        {"DAT;EQ;*BLANK", "0004"},
        {"DAT;INLIST;20141231\\20150102", "0001 0003"},
        {"DAT;PAST;*BLANK", "0001 0002 0003"},
        {"PRE;EQ;10,5|STA;EQ;Aperto", "0001"},
        {"PRE;BETW;1\\20", "0001 0002"},
        {"X9;EQ;1", "0001 0002 0003 0004"},
    };
    for (const auto &c : cases) {
        const QString filter = QString::fromLatin1(c.filter);
        build("Filter=\"" + filter + "\"");
        EXPECT_EQ(shown("ORD"), c.rows) << c.filter;
        // A condition on a column that does not exist is dropped: all rows stay, and the layout no
        // longer mentions it.
        const bool isKnown = !filter.startsWith("X9");
        EXPECT_EQ(grid.currentLayout().filter, isKnown ? filter : QString());
    }

    // As the lists of the headers and the user make them.
    const struct
    {
        const char *column;
        FilterOperator op;
        QVariant value;
        // Values are written in the document's forms and not as the user typed them: 02/01/2015
        // becomes 20150102, and a range typed with a semicolon gets a backslash.
        const char *text;
    } chosen[] = {
        {"PRE", FilterOperator::Equal, 10.5, "PRE;EQ;10,5"},
        {"PRE", FilterOperator::InList, QVariantList{1.25, 10.5}, "PRE;INLIST;1,25\\10,5"},
        {"DAT", FilterOperator::Less, "02/01/2015", "DAT;LT;20150102"},
        {"DAT", FilterOperator::Between, "01/01/2015;02/01/2015", "DAT;BETW;20150101\\20150102"},
    };
    for (const auto &c : chosen) {
        toolkit::GridFilter filter;
        filter.root.nodes = {{.item = grid.columnOf(c.column), .op = c.op, .value = c.value}};
        grid.data().setFilter(filter);
        // Taken before build, which loads the same grid anew with the written filter.
        const QString rows = shown("ORD");
        EXPECT_EQ(grid.currentLayout().filter, c.text);
        build("Filter=\"" + QString::fromLatin1(c.text) + "\"");
        EXPECT_EQ(shown("ORD"), rows) << c.text;
    }
}

TEST_F(Matrix, MarksSeveralRowsForTheirValues)
{
    build("");
    // Clicks four pixels from the left edge, at the middle height of the row.
    const auto press = [this](int row, Qt::KeyboardModifiers modifiers) {
        QTest::mouseClick(grid.viewport(), Qt::LeftButton, modifiers, {4, grid.rowRect(row).center().y()});
    };
    // Picks the one entry for a column, in the form NAME=value;value. The pattern is tied to the
    // start and includes the equals sign, so a longer name cannot match. Without an entry the
    // result is empty.
    const auto dragged = [this](const char *name) {
        return grid.GetDragList().filter(QRegularExpression("^" + QString::fromLatin1(name) + "=")).value(0);
    };
    press(0, Qt::ControlModifier);
    press(3, Qt::ControlModifier);
    EXPECT_EQ(dragged("ORD"), "ORD=0001;0004");
    // Control with Shift adds the span from the last mark, row 3, up to row 1, and leaves the mark
    // on row 0 alone.
    press(1, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(dragged("ORD"), "ORD=0001;0002;0003;0004");
    // The values come as displayed, with two decimals and the minus in front, where the document
    // has 100,00-. Thousands are not grouped.
    EXPECT_EQ(dragged("PRE"), "PRE=10,50;1,25;-100,00;1234567,89");
    savePictureOf(grid, "matrix_marks");
    // The column before the hidden X is TOT. This click also sorts by it, which the selection by
    // keys below depends on.
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.headerRect(grid.columnOf("X") - 1).center());
    grid.focusCell(2, -1);
    EXPECT_EQ(dragged("ORD").section('=', 1).count(';'), 0) << "a header takes all marks away";

    // Sorted by TOT the rows are 0003 (-1000), 0004 (0), 0002 (3,75) and 0001 (21). Rows 1 and 2
    // are therefore 0004 and 0002.
    grid.focusCell(1, -1);
    QTest::keyClick(grid.viewport(), Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(dragged("ORD"), "ORD=0004;0002") << "selected by keys, in the order of the header";

    // The corner lies left of the headers and above the rows; a Control click there marks all four
    // rows, hence three semicolons.
    const QPoint corner(4, 4);
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, Qt::ControlModifier, corner);
    EXPECT_EQ(dragged("ORD").count(';'), 3);
}

TEST_F(Matrix, SelectsColumnsWhereHeadersDoNotSort)
{
    build("EnableSort=\"No\"");
    const int column = grid.columnOf("CLI");
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.headerRect(column).center());
    // The whole of CLI, the second visible column, is selected from row 0 to row 3, and the order
    // of the rows below shows that no sort took place.
    EXPECT_EQ(grid.selectedRange(), (toolkit::CellRange{1, 0, 1, 3}));
    EXPECT_EQ(shown("ORD"), "0001 0002 0003 0004");
}

TEST_F(Matrix, ShowsTextsThatAreTooLongForTheirCells)
{
    const QString longText = "Consegnare al magazzino di via Roma, suonare al secondo cancello";
    // At 80 pixels ROSSI in row 0 still fits, while the long text in row 1 does not.
    build("ColsWidth=\"CLI=80\"", QString(orders).replace("BIANCHI", longText));
    // The viewer is a window of its own, so it is looked for among the top-level windows and not
    // among the grid's children. The isAlive test is needed because a closed window can stay in
    // that list until it is deleted.
    const auto opened = [] {
        for (QWidget *window : QApplication::topLevelWidgets()) {
            if (auto *viewer = dynamic_cast<tServiceInPlaceEdit *>(window); viewer && toolkit::isAlive(viewer))
                return viewer;
        }
        // Both returns of a lambda must have the same type, and a bare nullptr would have another.
        return static_cast<tServiceInPlaceEdit *>(nullptr);
    };
    const int column = grid.columnOf("CLI");
    const auto click = [&](int row) {
        QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.cellRect(row, column).center());
    };
    click(0);
    EXPECT_FALSE(opened());
    click(1);
    ASSERT_TRUE(opened());
    EXPECT_EQ(opened()->text(), longText);
    // The viewer must open below the cell and leave it readable. Both positions are taken in
    // screen coordinates, as they belong to different windows.
    EXPECT_GT(opened()->geometry().top(), grid.viewport()->mapToGlobal(grid.cellRect(1, column).bottomLeft()).y());
    savePictureOf(grid, "matrix_long_text");
    click(0);
    EXPECT_FALSE(opened());
    click(1);
    QTest::keyClick(opened(), Qt::Key_Escape);
    EXPECT_FALSE(opened());
    // Here the keys go to the grid and not to the viewer, and must close it all the same.
    for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Down}) {
        click(1);
        EXPECT_TRUE(opened());
        QTest::keyClick(grid.viewport(), key);
        EXPECT_FALSE(opened());
    }
    // Six clicks were made in all, three before the loop's two and one to reopen after the short
    // text. Each is told once, whether or not a viewer opened, and the keys add none.
    EXPECT_EQ(events.count(sevOnClick), 6);
}

TEST_F(Matrix, PutsTheFirstRowsIntoTheHeader)
{
    // The second order gets a height of its own, to show that a row keeps it when it moves into
    // the header.
    build("FixedTRow=\"2\" ShowFilter=\"Yes\"",
        QString(orders).replace("<Riga Fld=\"0002", "<Riga RowHeight=\"30\" Fld=\"0002"));
    EXPECT_EQ(shown("ORD"), "0003 0004");
    // The header must hold two lines of text, the row of 30 and a row of default height, with some
    // room to spare.
    EXPECT_GT(grid.headerHeight(), 2 * grid.fontMetrics().height() + 30 + grid.defaultRowHeight());
    savePictureOf(grid, "matrix_header_rows");
}

// The total of a quotient must be worked out from the totals of its operands, since adding up the
// quotients of the rows would give another number. The order with quantity 0 makes such a sum
// meaningless besides.
TEST_F(Matrix, TotalsOfComputedColumnsComeFromTheOthers)
{
    const QString document = QString(orders).replace("[QTA]*[PRE]", "[PRE]/[QTA]");
    build("ShowTotal=\"Yes\" DftGroup=\"STA\" DftTotal=\"SUM(QTA)|SUM(PRE)|SUM(TOT)|COUNT(CLI)\"", document);
    QMap<QString, QString> painted;
    const auto paint = grid.handlers.paintFooter;
    // The grid's own handler runs first, because it fills in the text that is recorded here. The
    // key is the column's code and the footer's row, where -1 is the grand total and the others
    // are the groups.
    grid.handlers.paintFooter = [&](toolkit::CellPaint &cell) {
        paint(cell);
        painted[codeOfField(grid.columns()[cell.column].tag) + QString::number(cell.row)] = cell.text;
    };
    grid.grab();
    EXPECT_EQ(painted.value("TOT-1"), "82.298,64"); // 1.234.479,64 by 15
    EXPECT_EQ(painted.value("TOT0"), "102.873,20"); // 1.234.478,39 by 12
    // The group Chiuso has one order: 1,25 by 3 is 0,4167, shown with two decimals.
    EXPECT_EQ(painted.value("TOT1"), "0,42");
    EXPECT_EQ(painted.value("CLI0"), "3");
}

TEST_F(Matrix, PaintsOnWhereRulesCannotBeWorkedOut)
{
    // The rule covers every column but reads only QTA. Quantity 2 gives 0,5 and meets it; quantity
    // 3 gives 0,33 and does not. The order with quantity 0 must look like one that does not meet
    // the rule, and painting must go on.
    build("Styles=\"*ALL={1/[QTA] GT 0,4;*SFONDO1;*SFONDO2}\"");
    const int column = grid.columnOf("STA");
    EXPECT_NE(grid.lookOf(0, column).background, grid.lookOf(1, column).background);
    EXPECT_EQ(grid.lookOf(3, column).background, grid.lookOf(1, column).background) << "divided by zero";
}

TEST_F(Matrix, ShowsEachCellAsItsOwnTypeWants)
{
    // V has no fixed type: each record names it in T, so the same column holds numbers, a date, an
    // object code and a bar.
    const QString document =
        "<UiKorvo><Service DSep=\",\" TSep=\".\"/><Griglia><Colonna Cod=\"T\" Lun=\"10\" IO=\"O\"/><Colonna "
        "Cod=\"V\" Txt=\"Valore\" Lun=\"30\" IO=\"O\" Ogg=\"[T]\"/><Colonna Cod=\"S\" Txt=\"Scelta\" Lun=\"1\" "
        "IO=\"O\" Ogg=\"V2RADIO\"/><Colonna Cod=\"C\" Txt=\"Conferma\" Lun=\"1\" IO=\"O\" Ogg=\"V2SI/NO\"/></Griglia>"
        "<Righe><Riga Fld=\"NR|1234,5|1|1\"/><Riga Fld=\"NR|12,25-||0\"/><Riga Fld=\"NR|0|0|\"/><Riga "
        "Fld=\"D8*YYMD|20150102|1|1\"/><Riga Fld=\"CNCLI|ROSSI|0|1\"/><Riga Fld=\"J4BAR|R90G165B95;42||\"/><Riga "
        "Fld=\"NR|922337203670000||\"/></Righe></UiKorvo>";
    build("", document);
    const int column = grid.columnOf("V");
    QStringList texts;
    const auto paint = grid.handlers.paintCell;
    // Collects the texts of V in the order in which they are painted, from the top row down. It
    // calls the grid's handler first, which sets the text.
    grid.handlers.paintCell = [&](toolkit::CellPaint &cell) {
        paint(cell);
        if (cell.column == column)
            texts << cell.text;
    };
    savePictureOf(grid, "matrix_types");
    // A trailing minus moves to the front and zero is left blank. The bar in the sixth row is not
    // compared.
    EXPECT_EQ(texts.mid(0, 5), QStringList({"1.234,5", "-12,25", "", "02/01/2015", "ROSSI"}));
    // The capped number that a division by zero yields in the solver is shown as dashes.
    EXPECT_EQ(texts.value(6), "---");
    EXPECT_EQ(grid.lookOf(0, column).background, DisplayPalette::current().green);
    EXPECT_NE(grid.lookOf(1, column).background, DisplayPalette::current().green);
}

TEST_F(Matrix, NeverShowsRefusedColumns)
{
    const QString document =
        "<UiKorvo><Setup><Program><Authorization Class=\"C\" AUA=\"X\" Value=\"10\"/></Program></Setup><Griglia>"
        "<Colonna Cod=\"A\" Lun=\"5\" IO=\"O\" Aut=\"1\"/><Colonna Cod=\"B\" Lun=\"5\" IO=\"O\" Aut=\"2\"/>"
        "<Colonna Cod=\"C\" Lun=\"5\" IO=\"H\"/></Griglia><Righe><Riga Fld=\"a|b|c\"/></Righe></UiKorvo>";
    build("", document);
    const QString allowed = visible();
    // Codes have one letter here, so a length of one means a single column: of A and B exactly one
    // is let through, and C is hidden by its IO.
    EXPECT_EQ(allowed.size(), 1) << allowed.toStdString();
    // Asking for the columns by name brings back the hidden C, but not the refused one.
    build("Columns=\"C|B|A\"", document);
    EXPECT_EQ(visible(), "C " + allowed);
}

} // namespace
