/*
 * Loads tables straight from small XML documents, with no grid around them, and checks what they
 * make of types, formulas, faulty columns, host answers and chart data. The fixture wraps columns
 * and rows into a document, fills its one table with it, and reads cells back as displayed text.
 * Messages meant for the user are caught by a recorder, so tests can count them. Where the host is
 * needed, a test sets a callback on the table that plays its part.
 */
#include "graphic/components/grid/data/kor_dbisam_table.h"
#include "tests/support/message_recorder.h"

#include <gtest/gtest.h>

namespace {

using Table = TKorDBIsamTable;

QString gridDocument(const QString &columns, const QStringList &rows)
{
    QString text = QStringLiteral("<UiKorvo><Service DSep=\",\" TSep=\".\"/><Griglia>") + columns
        + QStringLiteral("</Griglia><Righe>");
    // A row that starts with an angle bracket is taken as a finished element, so a test can add
    // attributes such as Style; any other text becomes the values of a plain row.
    for (const QString &row : rows)
        text += row.startsWith(u'<') ? row : QString(QStringLiteral("<Riga Fld=\"") + row + QStringLiteral("\"/>"));
    return text + QStringLiteral("</Righe></UiKorvo>");
}

class GridTable : public testing::Test
{
protected:
    // May be called several times in a test: the same table is then filled anew. The ASSERT ends
    // only this method and not the test that called it.
    void load(const QString &columns, const QStringList &rows, GridTableOptions options = {})
    {
        tSchedaDomDocument document;
        ASSERT_TRUE(document.LoadCustomXml(gridDocument(columns, rows), true));
        table->ElaboraXml(document, options);
    }
    // Takes the code as the document has it, without the underscore that field names carry, and
    // counts records from zero.
    QString at(int record, const QString &code) const
    {
        return table->displayText(record, table->DBIsamTableGetFieldIndexByName(code));
    }

    MessageRecorder messages;
    Table::Pointer table = Table::make();
};

TEST_F(GridTable, LoadsValuesInTheFormsOfTheirTypes)
{
    // The last row holds faulty values and the third an overflow, so one load shows both how good
    // values are read and what stands in for bad ones.
    load("<Colonna Cod=\"N\" Txt=\"N\" Lun=\"15;2\" Ogg=\"NR\"/><Colonna Cod=\"A\" Txt=\"A\" Lun=\"15\" Ogg=\"NR\"/>"
         "<Colonna Cod=\"D\" Txt=\"D\" Lun=\"8\" Ogg=\"D8*YYMD\"/><Colonna Cod=\"T\" Txt=\"T\" Lun=\"6\" Ogg=\"I12\"/>"
         "<Colonna Cod=\"S\" Txt=\"S\" Lun=\"1\" Ogg=\"V2SI/NO\"/><Colonna Cod=\"X\" Txt=\"X\" Lun=\"10\"/>",
        {"1.250,5|3,140|20150131|93000|SI|a_$_PIPE_$_b", "80,00-|2|00000000||0|x &amp;#xA;y", "1E20||20159999|99|1",
            "-1|abc|0|0||"});
    EXPECT_EQ(at(0, "N"), "1.250,50");
    EXPECT_EQ(at(1, "N"), "-80,00");
    // 1E20 is too large and is held at the highest value.
    EXPECT_EQ(at(2, "N"), "922.337.203.670.000,00");
    EXPECT_EQ(at(0, "A"), "3,14") << "as many decimals as are written";
    // Text that is no number becomes zero. It has two decimals because 3,140 in the same column
    // needs two once its last zero is dropped.
    EXPECT_EQ(at(3, "A"), "0,00");
    EXPECT_EQ(at(0, "D"), "20150131");
    // Zeros are an empty date and no error; 20159999 in the next record is an error and is left
    // empty as well.
    EXPECT_EQ(at(1, "D"), "");
    EXPECT_EQ(at(2, "D"), "");
    // The leading zero of the hour may be missing: 93000 is read as 093000.
    EXPECT_EQ(at(0, "T"), "09:30:00");
    // SI and 1 are both shown as 1, and 0 as a blank.
    EXPECT_EQ(at(0, "S") + at(1, "S") + at(2, "S"), "1 1");
    EXPECT_EQ(at(0, "X"), "a|b");
    EXPECT_EQ(at(1, "X"), "x \r\ny");
    ASSERT_EQ(messages.shown.size(), 1) << "all wrong values in one message";
    // The message counts records from one, so record 2 is called 3.
    EXPECT_TRUE(messages.shown.first().contains("3 campo D")) << messages.shown.first();
    EXPECT_FALSE(table->storage() == Table::Storage::Disk);
}

TEST_F(GridTable, ComputesColumnsFromOthers)
{
    // F stands before B, which it needs, so formulas cannot simply be worked out while columns are
    // read from left to right. The rows carry values for A, B and T only.
    const QString numbers = "<Colonna Cod=\"A\" Lun=\"9\" Ogg=\"NR\"/><Colonna Cod=\"F\" Ogg=\"NR\" Formula=\"%1\"/>"
                            "<Colonna Cod=\"B\" Lun=\"9;2\" Ogg=\"NR\"/><Colonna Cod=\"T\" Lun=\"30\"/>"
                            "<Colonna Cod=\"G\" Ogg=\"%3\" Formula=\"%2\"/>";
    // With A = 2 and B = 3,5 the product is 7, and G builds on it to give 8. [T:2:3] takes three
    // characters from the second on, bcd. A column that needs itself gives 0, and an unknown
    // column gives an empty text.
    const struct
    {
        const char *first, *second, *type;
        const char *firstResult, *secondResult;
    } cases[] = {
        {"[A]*[B]", "[F]+1", "NR", "7", "8"},
        {"[A]+1", "[T:2:3]", "", "3", "bcd"},
        {"[A]", "[T]", "", "2", "abcde[T]"}, // what a cell holds is no formula
        {"[F]+1", "[G]", "", "0", "0"}, // nor may one need itself
        {"[A] DIV 0", "[X]", "", "0", ""},
    };
    for (const auto &c : cases) {
        load(numbers.arg(QLatin1String(c.first), QLatin1String(c.second), QLatin1String(c.type)), {"2|3,5|abcde[T]"});
        EXPECT_EQ(at(0, "F"), c.firstResult) << c.first;
        EXPECT_EQ(at(0, "G"), c.secondResult) << c.second;
    }
    load(numbers.arg("[A]*[B]", "[F]+1", "NR"), {"2|3,5|x"});
    table->edit();
    table->field("_A").setText("10");
    // Must run between edit and post, as it writes the results into the record being edited. With
    // A = 10 they are 10*3,5 = 35 and then 36.
    table->RecalculateFormulas(Table::Recalculation::IntoEdit);
    table->post();
    EXPECT_EQ(at(0, "F"), "35");
    EXPECT_EQ(at(0, "G"), "36");
}

TEST_F(GridTable, LoadsColumnsThatAreWrongAndTellsOfThem)
{
    // Each column has a fault or an oddity: a length that is no number, a code that repeats
    // another in small letters, a length of zero, and a formula that computes nothing. Loading
    // must go on, with four of the five columns kept.
    load("<Colonna Cod=\"A\" Txt=\"Uno\" Lun=\"x\"/><Colonna Cod=\"a\" Txt=\"Due\" Lun=\"5\"/>"
         "<Colonna Cod=\"C\" Txt=\"Tre\" Lun=\"0\"/><Colonna Cod=\"V\" Txt=\"V\" Lun=\"0\" Ogg=\"VOCOD_VER\"/>"
         "<Colonna Cod=\"R\" Formula=\"ATT(X)\"/>",
        {"1|2|3|4"});
    EXPECT_EQ(messages.shown.size(), 3) << messages.shown.join("\n");
    EXPECT_EQ(table->columns().size(), 4u);
    // Codes are compared without regard to case, so the second column clashes with the first. It
    // gets a substitute field name but keeps its value.
    EXPECT_EQ(table->displayText(0, 3), "2");
    EXPECT_TRUE(table->field(3).name().startsWith("Error"));

    QString many;
    for (int i = 0; i < 300; ++i)
        many += QStringLiteral("<Colonna Cod=\"C%1\" Lun=\"5\"/>").arg(i);
    messages.shown.clear();
    load(many, {"1"});
    // Columns beyond 250 are left out, and the user is told once and not fifty times.
    EXPECT_EQ(table->columns().size(), 250u);
    EXPECT_EQ(messages.shown.size(), 1);
}

TEST_F(GridTable, TakesTheTypeOfACellFromItsRecord)
{
    // The type is put together for each record from two other columns, CN and CLI giving CNCLI,
    // even though those columns come later in the document.
    load("<Colonna Cod=\"V\" Lun=\"10\" Ogg=\"[T][P]\"/><Colonna Cod=\"T\" Lun=\"2\"/><Colonna Cod=\"P\" Lun=\"9\"/>",
        {"1|CN|CLI", "2|DO|ORD"});
    const tColumnInfo &column = *table->columns().front();
    EXPECT_EQ(table->objectType(0, column), "CNCLI");
    EXPECT_EQ(table->objectType(1, column), "DOORD");
    // The column also gathers its codes from all records, each followed by a semicolon.
    EXPECT_EQ(column.fIdOgv, "1;2;");
}

TEST_F(GridTable, KnowsWhatTheDocumentSaysOfEachRecordAfterChanges)
{
    load("<Colonna Cod=\"A\" Lun=\"5\"/>",
        {"<Riga Fld=\"1\" Style=\"S1\"/>", "2", "<Riga Fld=\"3\" Style=\"S3\" RowHeight=\"40\"/>"});
    table->first();
    table->remove();
    // After the removal record 1 is the one that was 2. Style and height must follow the record
    // and not stay with its old position.
    EXPECT_EQ(table->rowInfo(1)->fStyle, "S3");
    EXPECT_EQ(table->rowInfo(1)->fHeight, 40);
    table->insert();
    table->post();
    // An inserted record has no row in the document, so there is nothing to find for it.
    EXPECT_FALSE(table->rowInfo(2)) << "a record of the user's";

    tSchedaDomDocument page;
    page.LoadCustomXml("<A><Righe><Riga Fld=\"5\" Style=\"S5\"/></Righe></A>", true);
    // Adds a further page of rows to those already there. The new record comes after the user's,
    // at index 3, and brings its own style: two left, one inserted and one added make four.
    table->CompilaRighe(page.root().select("Righe/Riga"));
    EXPECT_EQ(table->rowInfo(3)->fStyle, "S5");
    EXPECT_EQ(table->RowCount, 4);
}

TEST_F(GridTable, AddsWhatTheHostKnowsOfObjectsAndTakesItAwayWithItsSource)
{
    HostRequest asked;
    // The answer lists B before A on purpose: its rows must be matched by code and not by order.
    QString answer =
        gridDocument("<Colonna Cod=\"CODICE\" Lun=\"15\"/><Colonna Cod=\"DESCRI\" Txt=\"Nome\" Lun=\"30\"/>",
            {"B|Bianchi", "A|Rossi"});
    // The lambda reads answer at the time of each request, so changing that variable later changes
    // what the host says next.
    table->OnGetSyncXml = [&](const HostRequest &request) {
        asked = request;
        return answer;
    };
    load("<Colonna Cod=\"CLI\" Txt=\"Cliente\" Lun=\"15\" Ogg=\"CNCLI\"/><Colonna Cod=\"Q\" Txt=\"Q\" Lun=\"5\" "
         "Ogg=\"NR\"/>",
        {"A|1", "B|2", "A|3", "|4"});
    QString added;
    ASSERT_TRUE(table->AggiungiColonna({.field = "_CLI", .attribute = {"J1", "DEC", "X-Y"}}, added));
    EXPECT_EQ(asked.function, "F(TRE;MISER_25;GET.GER) 1(OG;;CNCLI) 2(J1;DEC;X-Y) 3(;;CLI) P(ATT(X-Y))");
    // Each code is asked for once, though two records hold A, and the empty one is left out. The
    // codes are padded to the column's length of 15.
    EXPECT_EQ(asked.xml, "A              B              ");
    // The new code joins the source column with the attribute, whose hyphen becomes an underscore.
    EXPECT_EQ(added, "CLI_X_Y|");
    // The fourth record has no code and therefore gets no name.
    EXPECT_EQ(at(0, "CLI_X_Y") + at(1, "CLI_X_Y") + at(2, "CLI_X_Y") + at(3, "CLI_X_Y"), "RossiBianchiRossi");
    // The caption is that of the source column and not the Nome of the answer.
    EXPECT_EQ(table->DBIsamTableGetColumnInfo("_CLI_X_Y")->fTxt, "Cliente");

    // Numbers name no objects: each record gets an answer of its own, also when one has gone meanwhile.
    table->moveTo(1);
    // Three records remain, and the three rows of the next answer carry no codes, so only their
    // order can tell which belongs to which.
    table->remove();
    answer = gridDocument(
        "<Colonna Cod=\"K\" Lun=\"9\"/><Colonna Cod=\"V\" Txt=\"V\" Lun=\"9\"/>", {"|uno", "|tre", "|quattro"});
    ASSERT_TRUE(table->AggiungiColonna({.field = "_Q", .attribute = {"J1", "V", "V"}}, added));
    EXPECT_EQ(at(0, "I_V") + at(1, "I_V") + at(2, "I_V"), "unotrequattro");

    // Lists a column together with those derived from it. This list is what must be removed;
    // otherwise the derived column would stay without its source.
    EXPECT_EQ(table->RebuildColListAgg({"CLI"}), QStringList({"CLI", "CLI_X_Y"}));
    EXPECT_TRUE(table->CheckRimuoviColonne({"CLI"}));
    // The check puts one question to the user and removes nothing itself.
    EXPECT_EQ(messages.asked.size(), 1);
    table->RimuoviColonne(table->RebuildColListAgg({"CLI"}));
    EXPECT_FALSE(table->findField("_CLI"));
    EXPECT_FALSE(table->DBIsamTableGetColumnInfo("_CLI_X_Y"));
    answer = "*";
    // An answer that is no document adds no column, and the call says so.
    EXPECT_FALSE(table->AggiungiColonna({.field = "_Q", .attribute = {}}, added));
}

TEST_F(GridTable, MakesTheTablesThatChartsNeed)
{
    load("<Colonna Cod=\"D\" Txt=\"Giorno\" Lun=\"8\" Ogg=\"D8*YYMD\" Fill=\"ASSE\"/>"
         "<Colonna Cod=\"V\" Txt=\"Valore\" Lun=\"9;2\" Ogg=\"NR\" Fill=\"SERIE\"/>",
        {"20150102|5", "20150105|7", "20150401|9"});
    // Turns the series into a record and each date into a column: one column for the name and
    // three for the dates make four. The name is in field 2, so field 4 is the second date, with
    // 7.
    const Table::Pointer turned = table->DBIsamTableTraslation("_D", {"_V"});
    EXPECT_EQ(turned->recordCount(), 1);
    EXPECT_EQ(turned->columns().size(), 4u);
    EXPECT_EQ(turned->text(0, 2), "Valore");
    EXPECT_EQ(turned->number(0, 4), 7);

    // From 2 January to 1 April 2015, both included, there are 90 days, 64 of them from Monday to
    // Friday. By month only February and March are missing, so 3 records become 5. With no
    // grouping the second option decides whether the days are filled in.
    const struct
    {
        Table::GapOptions options;
        int records;
    } cases[] = {
        {{Table::GB_None}, 3},
        {{Table::GB_Month}, 5},
        {{Table::GB_Day}, 90},
        {{Table::GB_None, true}, 90},
        {{Table::GB_WeekDay}, 64},
    };
    for (const auto &c : cases)
        EXPECT_EQ(table->DBIsamTableAddNullValue(c.options)->recordCount(), c.records) << c.options.groupBy;
}

TEST_F(GridTable, KeepsDatesAsTheyAreWhereverTheyGo)
{
    const QString columns = "<Colonna Cod=\"D\" Lun=\"8\" Ogg=\"D8*YYMD\" Fill=\"ASSE\"/>"
                            "<Colonna Cod=\"V\" Lun=\"9;2\" Ogg=\"NR\" Fill=\"SERIE\"/>";
    QString sent;
    // Only the question matters here, so the host answers with nothing.
    table->OnGetSyncXml = [&sent](const HostRequest &request) {
        sent = request.xml;
        return QString();
    };
    load(columns, {"20121213|1"});
    QString added;
    table->AggiungiColonna({.field = "_D", .attribute = {"J1", "X", "Y"}}, added);
    EXPECT_EQ(sent.trimmed(), "20121213") << "also reads as a day of the year 1213";

    // Set before loading, so that the dates are held as dates and not as texts.
    table->DataAsString = false;
    load(columns, {"20150102|5", "20150104|7"});
    const Table::Pointer filled = table->DBIsamTableAddNullValue({Table::GB_Day});
    // The loop below reads three records, so the test stops here if there are fewer. 3 January is
    // the one filled in.
    ASSERT_EQ(filled->recordCount(), 3);
    for (int record = 0; record < 3; ++record)
        EXPECT_EQ(filled->value(record, 2).toDate(), QDate(2015, 1, 2 + record));
}

TEST_F(GridTable, IsFoundByItsNameWhileSomebodyHoldsIt)
{
    load("<Colonna Cod=\"A\" Lun=\"5\"/>", {"1"}, {.name = "Clienti"});
    EXPECT_EQ(Table::find("CLIENTI"), table);
    // The test was the only holder. The search by name must not keep a table alive, or the next
    // line would still find it.
    table.reset();
    EXPECT_FALSE(Table::find("CLIENTI"));
}

} // namespace
