// What stays and what changes when new data come, and when the grid shows another of its tables.
#include "common/menu/tray_menu_item.h"
#include "matrix_fixture.h"

namespace {

// Adds one row in front of the four orders by replacing the opening tag, so every old record moves
// down by one place. A test that follows a record must therefore look at its values and not at its
// row number.
QString withRow(const QString &values)
{
    return QString(orders).replace("<Righe>", "<Righe><Riga Fld=\"" + values + "\"/>");
}

TEST_F(Matrix, LooksTheSameAfterEveryReload)
{
    // Sorting, an opened group, totals and a formula column are all switched on at once, because
    // each of them is worked out anew when the data are replaced.
    const QString setup =
        "ShowTotal=\"Yes\" DftTotal=\"SUM(*ALL)\" DftSort=\"QTA,D\" DftGroup=\"STA,H\" ShowId=\"Yes\" "
        "Formulas=\"DOP;Doppio;[QTA]*2;9;0;NR;O\" GroupState=\"STA=Aperto\" KeepPos=\"Yes\"";
    build(setup);
    grid.focusCell(2, -1);
    // Puts all that must survive into one text: columns and their order, cell texts, group state,
    // widths with footers, and the focused row. One comparison then covers everything.
    const auto look = [this]() -> QString {
        QStringList look{visible(), shown("ID"), shown("ORD"), grid.groupState(), shown("DOP")};
        for (const int column : grid.columns().visible())
            look << QString::number(grid.columns()[column].width) + grid.data().footerText(column);
        return look.join("\n") + QString::number(grid.data().focusedRow());
    };
    const QString before = look();
    // The second round starts from the state the first reload left behind, so a change that adds
    // up from reload to reload shows as well.
    for (int i = 0; i < 2; ++i) {
        grid.ReloadProcedure(read(orders), read("<Setup " + setup + "/>").root());
        EXPECT_EQ(look(), before);
    }
}

TEST_F(Matrix, KeepsTheUsersLookWhereTheSetupSaysSo)
{
    build("KeepSetup=\"Yes\" Columns=\"ORD|QTA|PRE\"");
    grid.columns().change(grid.columnOf("QTA")).width = 123;
    grid.data().setSort(grid.columnOf("PRE"), toolkit::SortOrder::Descending);
    toolkit::GridFilter filter;
    // The filter drops order 0001, whose price is 10,50. The others, by falling price, are
    // 1234567,89, 1,25 and -100,00, hence 0004 0002 0003.
    filter.root.nodes = {{.item = grid.columnOf("PRE"), .op = toolkit::FilterOperator::NotEqual, .value = 10.5}};
    grid.data().setFilter(filter);
    const QString rows = shown("ORD");
    EXPECT_EQ(rows, "0004 0002 0003");
    // The new setup is empty, so sort, filter and width can only come from what the grid itself
    // has kept.
    grid.ReloadProcedure(read(orders), read("<Setup/>").root());
    EXPECT_EQ(shown("ORD"), rows) << grid.currentLayout().filter.toStdString();
    EXPECT_EQ(grid.columns()[grid.columnOf("QTA")].width, 123);

    // Other columns: the old look says nothing of them.
    grid.ReloadProcedure(
        read("<UiKorvo><Griglia><Colonna Cod=\"N\" Lun=\"5\" IO=\"O\"/></Griglia><Righe/></UiKorvo>"), {});
    EXPECT_EQ(visible(), "N");
}

TEST_F(Matrix, FindsTheUsersPlaceAsTheSetupWants)
{
    // With the new row in front the orders run 0000, 0001, 0002, 0003, 0004. KeepPos wins over
    // SelFirst and over *LAST. A fixed SelectRow does not pull the user back on a reload: from
    // 0004 he stays on 0004. SelectId counts records from one in the new data, so 3 means 0002.
    const struct
    {
        const char *setup;
        int row; // where the user was
        const char *order; // where he is after a row came in front
    } cases[] = {
        {"KeepPos=\"Yes\" SelFirst=\"Yes\"", 2, "0003"},
        {"SelFirst=\"Yes\"", 2, "0000"},
        {"SelectRow=\"2\"", 3, "0004"},
        {"SelectRow=\"*LAST\"", 1, "0004"},
        {"SelectRow=\"*LAST\" KeepPos=\"Yes\"", 3, "0004"},
        {"SelectRow=\"*LAST\" KeepPos=\"Yes\"", 1, "0002"},
        {"SelectId=\"3\"", 0, "0002"},
        {"", 2, "0000"},
    };
    for (const auto &c : cases) {
        const QString setup = QString::fromLatin1(c.setup);
        build(setup);
        grid.focusCell(c.row, 3);
        grid.ReloadProcedure(
            read(withRow("0000|NUOVO|20150102|Aperto|1|1,00|h")), read("<Setup " + setup + "/>").root());
        // Compares the order number of the focused record, as the row number of the same order has
        // changed by one.
        EXPECT_EQ(grid.DBGridGetFieldValue(grid.data().focusedRecord(), grid.columnOf("ORD")), c.order) << c.setup;
    }
}

TEST_F(Matrix, BringsNewDataToAllWhoShareTheTable)
{
    build("TableName=\"ORDINI\"");
    auto other = std::make_unique<tSchedaDbGrid>();
    // The second grid gets an empty document and finds its data through the table name, which
    // matches although the case differs.
    other->ElaboraXml(
        {}, read("<UiKorvo/>"), read("<Setup TableName=\"ordini\" Columns=\"CLI|ORD\" DftSort=\"ORD,D\"/>").root());
    EXPECT_EQ(other->Tabella(), grid.Tabella());
    // A weak pointer keeps nothing alive, so it can show later that both grids have let go of the
    // old table.
    const std::weak_ptr<TKorDBIsamTable> old = grid.Tabella();

    // Gives the other grid a focused row before its table is exchanged through the first one.
    other->focusCell(0, -1);
    grid.ReloadProcedure(read(withRow("0009|NUOVO||Aperto|1|1,00|h")), read("<Setup TableName=\"ORDINI\"/>").root());
    EXPECT_EQ(other->Tabella(), grid.Tabella());
    EXPECT_TRUE(old.expired());
    // Four orders and the new one make five. This grid sorts by ORD downwards, so 0009 is in its
    // top row, and its own columns and sort have outlived the exchange.
    EXPECT_EQ(other->data().rowCount(), 5);
    EXPECT_EQ(other->data().displayText(other->data().row(0).record, other->columnOf("CLI")), "NUOVO");
    EXPECT_EQ(other->currentLayout().columns, "CLI|ORD");
    // Painting makes the other grid read its cells from the new table.
    EXPECT_FALSE(other->grab().isNull());

    // With one of the sharing grids destroyed, a reload through the remaining one must still work
    // and must not reach for the one that is gone.
    other.reset();
    grid.ReloadProcedure(read(orders), {});
    EXPECT_EQ(grid.data().rowCount(), 4);
}

TEST_F(Matrix, ShowsRelatedTablesByTheirMenu)
{
    // CLI points to the table Clienti, where COD must equal the cell's value. Only A has an entry
    // there; B has none.
    const QString document =
        "<UiKorvo><Griglia><Colonna Cod=\"CLI\" Lun=\"5\" IO=\"O\"><Relazioni Tabella=\"Clienti\"><Relazione "
        "Campo=\"COD\" "
        "Valore=\"[CLI]\"/></Relazioni></Colonna><Colonna Cod=\"QTA\" Lun=\"5\" IO=\"O\" Ogg=\"NR\"/></Griglia><Righe>"
        "<Riga Fld=\"B|1\"/><Riga Fld=\"A|2\" Style=\"*STILE1\"/></Righe><Tabelle><Tabella Name=\"Clienti\"><Griglia>"
        "<Colonna Cod=\"COD\" Lun=\"5\" IO=\"O\"/><Colonna Cod=\"DES\" Lun=\"20\" IO=\"O\"/></Griglia><Righe>"
        "<Riga Fld=\"A|Rossi\"/></Righe></Tabella></Tabelle></UiKorvo>";
    toolkit::MenuItem::Pointer menu;
    // Must be set before build, which is when the grid offers its menu. The shared pointer keeps
    // the menu usable after the callback has returned.
    grid.Callbacks.section.AddRelatedTablesItems = [&](TTrayMenuItem &item) { menu = item.shared_from_this(); };
    build("", document);
    ASSERT_TRUE(menu);
    // DES of the related table stands right after the column that leads to it, under a prefixed
    // code. COD is not shown again, since it only repeats CLI.
    EXPECT_EQ(visible(), "CLI X0_DES QTA");
    EXPECT_NE(grid.lookOf(1, grid.columnOf("CLI")).font, grid.lookOf(0, grid.columnOf("CLI")).font);

    // Leaves only what the menu choices cause, so the last check proves that switching tables
    // tells the host nothing.
    events.clear();
    const auto choose = [&](const char *caption) {
        menu->find([&](const toolkit::MenuItem &item) { return item.caption == QLatin1String(caption); })->click();
    };
    // Master shows the document's own columns, Clienti the related table alone, and Default goes
    // back to the two joined.
    choose("Master");
    EXPECT_EQ(visible(), "CLI QTA");
    choose("Clienti");
    EXPECT_EQ(visible(), "COD DES");
    choose("Default");
    EXPECT_EQ(visible(), "CLI X0_DES QTA");
    EXPECT_TRUE(events.isEmpty());
}

} // namespace
