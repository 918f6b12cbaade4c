/*
 * Drives the grid with documents and setup attributes and checks columns, groups, events, styles
 * and joined tables. The fixture's build makes the grid from a setup and, if given, a document of
 * the test's own; visible and shown then turn the columns and cells into one string that can be
 * compared. What the grid reports while it is used is collected in events, and its order matters
 * in the checks.
 */
#include "matrix_fixture.h"

namespace {

TEST_F(Matrix, ShowsWhatTheDocumentAndTheSetupSay)
{
    build("ShowTotal=\"Yes\" DftTotal=\"SUM(*ALL)|COUNT(CLI)\" DftSort=\"DAT,D\"");
    EXPECT_EQ(visible(), "ORD CLI DAT STA QTA PRE TOT");
    EXPECT_EQ(shown("ORD"), "0001 0002 0003 0004");
    // Newest first, as DftSort asks. The blank at the end stands for the fourth row, whose date is
    // empty and comes last.
    EXPECT_EQ(shown("DAT"), "02/01/2015 01/01/2015 31/12/2014 ");
    EXPECT_EQ(shown("TOT"), "21,00 3,75 -1.000,00 0,00");
    savePictureOf(grid, "matrix");
}

TEST_F(Matrix, GroupsOrdersAndPlacesColumns)
{
    // QTA filters the rows although Columns leaves it out, and TOT is the one column that
    // FixedLCol holds at the left.
    build("DftGroup=\"STA\" Columns=\"TOT|CLI|X|STA\" FixedLCol=\"1\" ColsWidth=\"CLI=222\" Filter=\"QTA;GT;1\" "
          "ShowGroup=\"Yes\" DftTotal=\"SUM(TOT)\" GroupState=\"STA=Aperto\"");
    EXPECT_EQ(visible(), "TOT CLI X STA");
    // Brackets mark the row of a group. Aperto is open with its two rows and Chiuso is closed, as
    // GroupState says.
    EXPECT_EQ(shown("STA"), "[Aperto] Aperto Aperto [Chiuso]");
    EXPECT_EQ(grid.columns()[grid.columnOf("TOT")].band, toolkit::Band::Left);
    EXPECT_EQ(grid.columns()[grid.columnOf("CLI")].width, 222);
    // The layout read back has to equal the setup that went in, otherwise saving and loading it
    // would change the grid.
    const GridLayout layout = grid.currentLayout();
    EXPECT_EQ(layout.groups, "STA");
    EXPECT_EQ(layout.columns, "TOT|CLI|X|STA");
    EXPECT_EQ(layout.widths, "CLI=222");
    EXPECT_EQ(layout.filter, "QTA;GT;1");
    EXPECT_EQ(layout.totals, "SUM(TOT)");
    EXPECT_EQ(grid.groupState(), "STA=Aperto");
    savePictureOf(grid, "matrix_groups");
    grid.CollapseOneLevel();
    EXPECT_EQ(grid.groupState(), "*NONE");
    grid.ExpandOneLevel();
    // A group's row shows the value of its first record. Order 0004 is missing because the filter
    // drops it.
    EXPECT_EQ(shown("ORD"), "[0001] 0001 0003 [0002] 0002");
}

TEST_F(Matrix, TellsTheSectionWhatTheUserDoes)
{
    build("");
    EXPECT_TRUE(events.isEmpty()) << "building is no act of the user's";
    // Rows count from 0 here, so this is the second order; the section is told "2" because it
    // counts from 1.
    const QPoint cell = grid.cellRect(1, grid.columnOf("CLI")).center();
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, cell);
    // The row is reported before the column, each followed by the general change, and the click
    // comes last.
    EXPECT_EQ(events, QList<int>({sevOnChangeRow, sevOnChange, sevOnChangeCol, sevOnChange, sevOnClick}));
    EXPECT_EQ(told_("T1") + told_("P1") + told_("K1"), "CNCLIBIANCHI");
    EXPECT_EQ(told_("Row"), "2");
    // The section gets the date as the document holds it, not as the cell shows it.
    EXPECT_EQ(told_("DAT"), "20150101");
    EXPECT_EQ(told_("TOT"), "3,75");

    ObjectKey opened;
    grid.Callbacks.card.ExecuteDefaultDblClick = [&](const ObjectKey &object, QWidget *) { opened = object; };
    QTest::mouseDClick(grid.viewport(), Qt::LeftButton, {}, cell);
    EXPECT_EQ(events.last(), sevOnDblClick);
    EXPECT_EQ(opened.type + opened.parameter + opened.code, "CNCLIBIANCHI");

    allowed = false; // another section holds changes
    QTest::keyClick(grid.viewport(), Qt::Key_Down);
    EXPECT_EQ(grid.data().focusedRow(), 1);
}

TEST_F(Matrix, KeepsTheUsersPlaceWhenNewDataCome)
{
    build("KeepPos=\"Yes\"");
    // Row 2 holds order 0003. The new order comes in ahead of it, so the focus has to follow the
    // order to row 3 instead of staying at its number.
    grid.focusCell(2, 3);
    QString changed = orders;
    changed.replace("<Righe>", "<Righe><Riga Fld=\"0000|NUOVO|20150102|Aperto|1|1,00|h\"/>");
    events.clear();
    grid.ReloadProcedure(read(changed), read("<Setup KeepPos=\"Yes\"/>").root());
    EXPECT_EQ(grid.data().rowCount(), 5);
    EXPECT_EQ(grid.DBGridGetFieldValue(grid.data().focusedRecord(), grid.columnOf("ORD")), "0003");
    EXPECT_EQ(events, QList<int>({sevOnChangeRow, sevOnChange}));

    // The columns come from the new document too: none of the old ones may remain.
    grid.ReloadProcedure(
        read("<UiKorvo><Griglia><Colonna Cod=\"N\" Lun=\"5\" IO=\"O\"/></Griglia><Righe/></UiKorvo>"), {});
    EXPECT_EQ(visible(), "N");
}

TEST_F(Matrix, StylesCellsByRowsRulesAndData)
{
    // S is the column that names the style of A after it, and only the first row fills it. The
    // second row has a style of its own instead, and its B of 2 fulfils the rule for C, which the
    // 1 in the first row does not.
    const QString document =
        "<UiKorvo><Griglia><Colonna Cod=\"S\" Lun=\"5\" IO=\"G\"/><Colonna Cod=\"A\" Lun=\"5\" IO=\"O\"/>"
        "<Colonna Cod=\"B\" Lun=\"5\" IO=\"O\" Ogg=\"NR\"/><Colonna Cod=\"C\" Lun=\"5\" IO=\"O\"/></Griglia>"
        "<Righe><Riga Fld=\"01000|x|1|z\"/><Riga Fld=\"|x|2|z\" Style=\"*STILE1\"/></Righe></UiKorvo>";
    build("Styles=\"C={[B] GT 1;*SFONDO1;}\"", document);
    const auto look = [this](int record, const char *code) { return grid.lookOf(record, grid.columnOf(code)); };
    // No style applies to this cell, so the others are compared with it rather than with fixed
    // fonts and colours.
    const CellLook plain = look(0, "C");
    EXPECT_NE(look(0, "A").font, plain.font) << "the column before it names its style";
    EXPECT_NE(look(1, "C").background, plain.background) << "the rule holds for the second row";
    EXPECT_EQ(look(0, "C").background, plain.background);
    EXPECT_NE(look(1, "A").font, plain.font) << "the row has a style";
    EXPECT_EQ(look(0, "B").background, DisplayPalette::current().green);
}

TEST_F(Matrix, JoinsRelatedTables)
{
    const QString document =
        "<UiKorvo><Griglia><Colonna Cod=\"ORD\" Lun=\"5\" IO=\"O\"/><Colonna Cod=\"CLI\" Lun=\"5\" IO=\"O\"><Relazioni "
        "Tabella=\"Clienti\"><Relazione Campo=\"COD\" Valore=\"[CLI]\"/></Relazioni></Colonna></Griglia><Righe>"
        "<Riga Fld=\"1|A\"/><Riga Fld=\"2|B\"/><Riga Fld=\"3|A\"/></Righe><Tabelle><Tabella Name=\"Clienti\"><Griglia>"
        "<Colonna Cod=\"COD\" Lun=\"5\" IO=\"O\"/><Colonna Cod=\"DES\" Txt=\"Nome\" Lun=\"20\" "
        "IO=\"O\"/></Griglia><Righe>"
        "<Riga Fld=\"A|Rossi\"/><Riga Fld=\"C|Verdi\"/></Righe></Tabella></Tabelle></UiKorvo>";
    build("", document);
    EXPECT_EQ(visible(), "ORD CLI X0_DES");
    // Customer B has no entry in the table, so the second row stays but its cell is empty, hence
    // the two blanks. Verdi belongs to no order and adds no row.
    EXPECT_EQ(shown("X0_DES"), "Rossi  Rossi");
}

} // namespace
