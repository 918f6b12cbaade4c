/*
 * Exercises LocalTable from typed text to stored rows, cursor moves, events and listeners. Most
 * tests share a small in-memory table and build further ones where they need other columns or disk
 * storage. A change runs through insert() or edit(), then field values, then post() or cancel(),
 * and moving the cursor settles a pending change first. Several tests close and reopen a table so
 * that they compare what was stored and not what is still held in the record being edited.
 */
#include "toolkit/core/error.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/core/silent_abort.h"
#include "toolkit/table/local_table.h"

#include <QDate>
#include <QDir>
#include <QStringList>
#include <gmock/gmock.h>

using namespace toolkit;
using testing::ElementsAre;

namespace {

// Gives each test a fresh table with _ID in column 0, _NAME in column 1 and _PRICE in column 2.
// Column numbers in the tests rely on this order.
class LocalTableTest : public testing::Test
{
protected:
    LocalTableTest()
    {
        // The expected texts depend on these default settings: a decimal comma, a point between
        // thousands and the day before the month. Resetting them keeps one test's settings out of
        // the next.
        FormatSettings::setCurrent({});
        table.create({{"_ID", FieldType::AutoIncrement}, {"_NAME"}, {"_PRICE", FieldType::Float}}, Storage::Memory);
    }

    void add(const QString &name, double price = 0)
    {
        table.insert();
        table.field("_NAME").setValue(name);
        table.field("_PRICE").setValue(price);
        table.post();
    }

    void add(const QStringList &names)
    {
        for (const QString &name : names)
            add(name);
    }

    QStringList names() const
    {
        QStringList result;
        // Reads rows by index without moving the cursor, so calling this in the middle of a test
        // posts nothing and triggers no cursor notices.
        for (int record = 0; record < table.recordCount(); ++record)
            result << table.text(record, 1);
        return result;
    }

    using Storage = LocalTable::Storage;
    using State = LocalTable::State;
    LocalTable table;
};

TEST_F(LocalTableTest, FieldsKeepWhatWasTypedByTheirType)
{
    LocalTable all;
    all.create({{"text", FieldType::String, 3}, {"number", FieldType::Float}, {"date", FieldType::Date},
                   {"flag", FieldType::Boolean}, {"memo", FieldType::Memo}},
        Storage::Disk);
    struct Case
    {
        const char *field, *typed, *text;
        QVariant value;
    };
    // Typed text is turned into the field's type and written back in one form: "1.234,5" becomes
    // 1234.5 and then "1234,5", and "29/2/2024" gains a zero in the month. Empty text is null,
    // while a single blank is kept in a text field but is null in a number. The length 3 does not
    // cut longer text.
    const std::vector<Case> cases{
        {"TEXT", "longer than 3 perché", "longer than 3 perché", QStringLiteral("longer than 3 perché")},
        {"text", "", "", {}},
        {"text", " ", " ", QStringLiteral(" ")},
        {"number", "1.234,5", "1234,5", 1234.5},
        {"number", "-0,1", "-0,1", -0.1},
        {"number", "922337203670000", "922337203670000", 922337203670000.0},
        {"number", "0,00001", "0,00001", 0.00001},
        {"number", "0", "0", 0.0},
        {"number", " ", "", {}},
        {"date", "29/2/2024", "29/02/2024", QDate(2024, 2, 29)},
        {"date", "", "", {}},
        {"flag", "1", "1", true},
        {"flag", "0", "0", false},
        {"memo", "two\r\nlines", "two\r\nlines", QStringLiteral("two\r\nlines")},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(testing::Message() << c.field << " " << c.typed);
        all.insert();
        all.field(QString::fromUtf8(c.field)).setText(QString::fromUtf8(c.typed));
        all.post();
        // Reopening forces the value to be read back from storage, so a type lost on the way would
        // show. The new row was added at the end, hence last().
        all.close();
        all.open();
        all.last();
        const TableField &field = all.field(QString::fromUtf8(c.field));
        EXPECT_EQ(field.text(), QString::fromUtf8(c.text));
        EXPECT_EQ(field.value(), c.value);
        EXPECT_EQ(field.isNull(), !c.value.isValid());
    }
    all.edit();
    // Text that does not fit the type throws, and so does a date that does not exist, such as 31
    // February. An unknown name throws from field() but gives a null pointer from findField().
    EXPECT_THROW(all.field("number").setText("12a"), Error);
    EXPECT_THROW(all.field("date").setText("31/02/2024"), Error);
    EXPECT_THROW(all.field("none"), Error);
    EXPECT_EQ(all.findField("none"), nullptr);
}

TEST_F(LocalTableTest, BlobsKeepEveryByte)
{
    // The length is passed because the bytes contain zeros, at which a plain C string would end
    // after two bytes.
    const QByteArray picture("\xff\xd8\0\0 \x80", 6);
    LocalTable pictures;
    pictures.create({{"_ID", FieldType::AutoIncrement}, {"_PICTURE", FieldType::Blob}}, Storage::Disk);
    pictures.insert();
    pictures.field("_PICTURE").setValue(picture);
    pictures.post();
    pictures.close();
    pictures.open();
    EXPECT_EQ(pictures.field("_PICTURE").value(), picture);
    EXPECT_EQ(pictures.field("_PICTURE").text(), "");
}

TEST_F(LocalTableTest, NumbersShowTheirFormat)
{
    add("a", 1234.5);
    // The pattern is written with a comma for thousands and a point for decimals whatever the
    // settings say, and the result uses the current separators: 1234.5 shows as "1.234,50". text()
    // ignores the pattern.
    table.field("_PRICE").display.format = "#,##0.00";
    EXPECT_EQ(table.field("_PRICE").displayText(), "1.234,50");
    EXPECT_EQ(table.field("_PRICE").text(), "1234,5");
}

TEST_F(LocalTableTest, NamesAndValuesAreNeverReadAsStatements)
{
    // The name holds a double quote, which could end a quoted identifier, and a %1, which
    // QString::arg() would replace. The value holds a single quote, which could end a literal.
    const QString name = "a%1\" TEXT); DROP TABLE x; --";
    const QString value = "'; DELETE FROM \"table1\"; --";
    LocalTable odd;
    odd.create({{"_ID", FieldType::AutoIncrement}, {name}}, Storage::Memory);
    odd.insert();
    odd.field(name).setValue(value);
    odd.post();
    odd.addField({"b\"", FieldType::Float});
    odd.removeField("b\"");
    odd.orderBy(name);
    EXPECT_EQ(odd.distinctValues(name), QVariantList({value}));
    // Names that differ only in case count as duplicates.
    EXPECT_THROW(odd.create({{"x"}, {"X"}}, Storage::Memory), Error);
}

TEST_F(LocalTableTest, EveryStepTellsBeforeAndAfterAndCanBeStopped)
{
    add({"a", "b"});
    QStringList steps;
    QString stopAt;
    const auto watch = [&](const char *step) {
        // The step's name is copied into the handler, while the list and stopAt are shared by
        // reference, so a test can choose the step to stop at after the handlers are installed.
        return [&, name = QString::fromLatin1(step)](LocalTable &) {
            steps << name;
            if (name == stopAt)
                throw SilentAbort();
        };
    };
    table.events = {watch("<insert"), watch("insert>"), watch("<post"), watch("post>"), watch("<cancel"),
        watch("cancel>"), watch("<delete"), watch("delete>")};

    table.insert();
    table.field("_NAME").setValue("c");
    stopAt = "<post";
    // A stop before posting leaves the record open with its contents. first() has to post before
    // it can move, so it runs into the same stop.
    EXPECT_THROW(table.post(), SilentAbort);
    EXPECT_THROW(table.first(), SilentAbort);
    EXPECT_EQ(table.state(), State::Insert);
    EXPECT_EQ(table.field("_NAME").text(), "c");
    stopAt = "post>";
    // A stop after posting comes too late to keep the row out: c is stored and the table is back
    // in Browse, although the caller still sees the abort.
    EXPECT_THROW(table.first(), SilentAbort);
    EXPECT_EQ(table.state(), State::Browse);
    EXPECT_EQ(names(), QStringList({"a", "b", "c"}));

    stopAt = "<delete";
    EXPECT_THROW(table.remove(), SilentAbort);
    EXPECT_EQ(table.recordCount(), 3);
    stopAt = "<insert";
    EXPECT_THROW(table.insert(), SilentAbort);
    EXPECT_EQ(table.state(), State::Browse);
    stopAt.clear();
    steps.clear();
    table.edit();
    table.field("_NAME").setValue("lost");
    table.cancel();
    // The cursor is still on c, because the aborted first() did not move it. So c is the row that
    // goes.
    table.remove();
    EXPECT_EQ(names(), QStringList({"a", "b"}));
    EXPECT_EQ(steps, QStringList({"<cancel", "cancel>", "<delete", "delete>"}));
}

TEST_F(LocalTableTest, LeavingARecordPostsChangesAndTakesBackWhatIsUntouched)
{
    add({"a", "b"});
    table.first();
    table.edit();
    table.field("_NAME").setText("A");
    // Moving on posts the edit, so no explicit post() is needed to keep "A".
    table.next();
    table.insert();
    EXPECT_EQ(table.currentRecord(), 2);
    // Nothing was typed into the new record, so leaving it withdraws the record and no empty row
    // is stored.
    table.first();
    EXPECT_EQ(names(), QStringList({"A", "b"}));
    EXPECT_EQ(table.currentRecord(), 0);

    // A table that offers a new record after every cancel lets the user out all the same.
    table.events.afterCancel = [](LocalTable &t) { t.insert(); };
    table.insert();
    table.cancel();
    EXPECT_EQ(table.state(), State::Insert);
    table.next();
    table.first();
    EXPECT_EQ(table.state(), State::Browse);
    EXPECT_EQ(names(), QStringList({"A", "b"}));
}

TEST_F(LocalTableTest, AHandlerMayRemoveTheRecordThatWasJustPosted)
{
    add("a");
    // The row vanishes while post() is still at work, so the table must not go on with the record
    // it has just stored. Afterwards the cursor stands on a.
    table.events.afterPost = [](LocalTable &t) { t.remove(); };
    table.insert();
    table.field("_NAME").setValue("default");
    table.post();
    EXPECT_EQ(names(), QStringList({"a"}));
    EXPECT_EQ(table.field("_NAME").text(), "a");
}

TEST_F(LocalTableTest, AHandlerMayDestroyTheTable)
{
    auto *doomed = new LocalTable;
    doomed->create({{"a"}}, Storage::Memory);
    // After this handler the object is gone, and post() may not touch a member any more. It leaves
    // by throwing SilentAbort, which also tells the caller that there is no table to go on with.
    doomed->events.beforePost = [doomed](LocalTable &) { delete doomed; };
    doomed->insert();
    EXPECT_THROW(doomed->post(), SilentAbort);
}

TEST_F(LocalTableTest, CursorWalksFindsAndReturns)
{
    // An empty table is at its end at once, so the loop below would run zero times on it.
    EXPECT_TRUE(table.atEnd());
    add({"a", "b", "c", "d"});
    QStringList walked;
    for (table.first(); !table.atEnd(); table.next())
        walked << table.field("_NAME").text();
    EXPECT_EQ(walked, names());

    EXPECT_TRUE(table.locate("_ID", "2"));
    EXPECT_EQ(table.field("_NAME").text(), "b");
    const qint64 b = table.bookmark();
    // The result is the distance really covered: from b at index 1 to d at index 3 makes 2, not 5.
    // The failed locate() that follows leaves the cursor on d.
    EXPECT_EQ(table.moveBy(5), 2);
    EXPECT_FALSE(table.locate("_NAME", "x"));
    // The argument is a key, not an index: key 1 is a, so b survives for the bookmark below. The
    // cursor stays on d.
    table.removeRecord(1);
    EXPECT_EQ(table.field("_NAME").text(), "d");
    table.remove();
    EXPECT_EQ(table.field("_NAME").text(), "c");
    table.goToBookmark(b);
    EXPECT_EQ(table.field("_NAME").text(), "b");

    add("e");
    // d had key 4 and was deleted while it was the highest, yet the next row gets 5. A reused key
    // could make an old bookmark point to a different row.
    EXPECT_EQ(table.field("_ID").value(), 5) << "keys are never used again";
    table.orderBy("_NAME");
    table.goToBookmark(5);
    table.edit();
    table.field("_NAME").setText("0");
    // Sorting posts the pending edit first, so the row takes its place as "0", and the cursor
    // follows it to index 0. With an empty order the rows return to key order: 2, 3, 5.
    table.orderBy("_NAME");
    EXPECT_EQ(names(), QStringList({"0", "b", "c"}));
    EXPECT_EQ(table.currentRecord(), 0);
    table.orderBy({});
    EXPECT_EQ(names(), QStringList({"b", "c", "0"}));
}

TEST_F(LocalTableTest, AnswersAreWrittenIntoTheirRecordsWithoutEvents)
{
    add({"a", "b"});
    // updateRecord() writes past the event handlers, so any call here fails the test. Rows are
    // chosen by key, field names ignore case, and a key that is not there, such as 77, changes
    // nothing.
    table.events.beforePost = [](LocalTable &) { FAIL(); };
    table.updateRecord(1, {{"_name", "A"}, {"_PRICE", 2.5}});
    table.updateRecord(77, {{"_name", "nobody"}});
    table.close();
    table.open();
    EXPECT_EQ(names(), QStringList({"A", "b"}));
    EXPECT_EQ(table.number(0, 2), 2.5);
}

TEST_F(LocalTableTest, ColumnsComeAndGoAndAreFilledByKey)
{
    add("C1", 1);
    add("C2", 2);
    add("C3", 3);
    LocalTable answers;
    answers.create({{"_ID", FieldType::AutoIncrement}, {"_CODICE"}, {"_DESCRI"}}, Storage::Disk);
    // The first code has trailing blanks and must still match "C1". The last one is a number
    // written as text, for the numeric match further down.
    for (const auto &[code, text] :
        {std::pair("C1             ", "one"), std::pair("C3", "three"), std::pair("2", "two")}) {
        answers.insert();
        answers.field("_CODICE").setValue(code);
        answers.field("_DESCRI").setValue(text);
        answers.post();
    }
    table.field("_PRICE").display.label = "Price";
    table.addField({"_TEXT", FieldType::String, 50});
    table.fillField("_TEXT", answers, "_DESCRI", {"_NAME", "_CODICE"});
    EXPECT_EQ(table.text(0, 3), "one");
    EXPECT_EQ(table.text(1, 3), "");
    EXPECT_EQ(table.text(2, 3), "three");
    // The third member makes the keys compare as numbers, so a price of 2.0 finds the code "2".
    // Rows without a match keep what they had: "three" is still there below.
    table.fillField("_TEXT", answers, "_DESCRI", {"_PRICE", "_CODICE", true});
    EXPECT_EQ(table.text(1, 3), "two");

    table.removeField("_NAME");
    EXPECT_EQ(table.fieldCount(), 3);
    EXPECT_EQ(table.field("_PRICE").display.label, "Price");
    // Removing _NAME shifts _TEXT from index 3 to 2, so the index is asked for again by name.
    EXPECT_EQ(table.text(2, table.field("_TEXT").index()), "three");
    table.first();
    table.edit();
    table.field("_TEXT").setText("x");
    table.post();
    EXPECT_EQ(table.distinctValues("_TEXT"), QVariantList({"three", "two", "x"}));
}

TEST_F(LocalTableTest, JoinsRepeatTheMasterForEveryMatch)
{
    add({"a", "b"});
    LocalTable details;
    details.create(
        {{"_ID", FieldType::AutoIncrement}, {"_KEY"}, {"_KIND"}, {"_VALUE", FieldType::Float}}, Storage::Disk);
    for (const auto &[key, kind, value] :
        {std::tuple("a", "\"x\"", 1.0), std::tuple("a", "\"x\"", 2.0), std::tuple("a", "y", 3.0)}) {
        details.insert();
        details.field("_KEY").setValue(key);
        details.field("_KIND").setValue(kind);
        details.field("_VALUE").setValue(value);
        details.post();
    }
    LocalTable view;
    // A detail row matches when its _KEY equals the master's _NAME and its _KIND equals the
    // constant, quotes included. That leaves out the "y" row. The value appears in the view as
    // X0_VALUE.
    view.createJoined(table, {"_ID", "_NAME"},
        {{&details, {{"_KEY", "_NAME", {}}, {"_KIND", {}, "\"x\""}}, {{"_VALUE", "X0_VALUE"}}}}, Storage::Disk);
    QStringList rows;
    for (int record = 0; record < view.recordCount(); ++record)
        rows << view.text(record, 0) + view.text(record, 1) + view.text(record, 2);
    // a has two matches and appears twice. b has none but keeps one row with an empty value, so
    // key 2 is found at index 2.
    EXPECT_EQ(rows, QStringList({"1a1", "1a2", "2b"}));
    EXPECT_EQ(view.findRecord("_ID", 2), 2);
}

TEST_F(LocalTableTest, AFullDiskIsAnErrorAndTheRowsStay)
{
    LocalTable large;
    large.create({{"_ID", FieldType::AutoIncrement}, {"_TEXT", FieldType::Memo}}, Storage::Disk);
    // The page limit stands in for a full disk. It belongs to the shared store and not to this
    // table, so it is raised again below before other tests write.
    TableStore::instance().run("PRAGMA disk.max_page_count = 500");
    int stored = 0;
    try {
        // The count goes up only after a post() that succeeded, so it equals the number of rows
        // that must be there after reopening.
        for (;; ++stored) {
            large.insert();
            large.field("_TEXT").setValue(QString(10'000, QLatin1Char('x')));
            large.post();
        }
    } catch (const Error &error) {
        EXPECT_TRUE(errorText(error).contains("no room")) << error.what();
    }
    EXPECT_EQ(large.state(), State::Insert) << "the user can still shorten the record";
    large.cancel();
    EXPECT_GT(stored, 10);
    TableStore::instance().run("PRAGMA disk.max_page_count = 1000000");
    large.close();
    large.open();
    EXPECT_EQ(large.recordCount(), stored);
}

TEST_F(LocalTableTest, ACrashCannotLeaveFiles)
{
    LocalTable large;
    large.create({{"_TEXT", FieldType::Memo}}, Storage::Disk);
    for (int i = 0; i < 1000; ++i) {
        large.insert();
        large.field("_TEXT").setValue(QString(10'000, QLatin1Char('x')));
        large.post();
    }
    // Ten million characters are stored by now. The check wants the whole temporary directory
    // empty, hidden files included, so the test needs one that no other program writes to.
    EXPECT_EQ(QDir::temp().entryList(QDir::Files | QDir::Hidden), QStringList()) << "while the table is in use";
}

// Writes down the notices in order and can stop a move at two points: before it, for one refused
// record, and after it. The -1 refuses nothing, as record numbers start at 0.
class Recorder : public TableListener
{
public:
    void tableReset() override { notices << "reset"; }
    void recordInserted(int record, int) override { note("inserted", record); }
    void recordEdited(int record) override { note("edited", record); }
    void recordPosted(int record) override { note("posted", record); }
    void recordRemoved(int record) override { note("removed", record); }
    void cursorMoving(int record) override
    {
        if (record == refused)
            throw SilentAbort();
    }
    void cursorMoved() override
    {
        notices << "moved";
        if (abortMoves)
            throw SilentAbort();
    }
    void tableGone() override { notices << "gone"; }
    void note(const char *what, int record) { notices << QString::fromLatin1(what) + QString::number(record); }

    QStringList notices;
    int refused = -1;
    bool abortMoves = false;
};

TEST_F(LocalTableTest, ListenersFollowUnlessControlsAreOff)
{
    Recorder grid;
    table.addListener(&grid);
    add("a", 1);
    // One notice for the insert, one for each of the two fields set, and one for the post.
    EXPECT_EQ(grid.notices, QStringList({"inserted0", "edited0", "edited0", "posted0"}));
    grid.notices.clear();
    {
        // The notices stay off until the outer guard goes too, and then a single reset stands for
        // all that happened in between.
        const ControlsOff outer(table);
        const ControlsOff inner(table);
        add({"b", "c"});
    }
    EXPECT_EQ(grid.notices, QStringList({"reset"}));

    grid.refused = 0;
    EXPECT_THROW(table.first(), SilentAbort);
    EXPECT_EQ(table.currentRecord(), 2);
    grid.refused = -1;
    grid.abortMoves = true;
    EXPECT_THROW(table.first(), SilentAbort);
    EXPECT_EQ(table.currentRecord(), 2) << "an abort undoes the move";
    // The listener is a local and dies before the fixture's table, so it has to be taken off
    // first.
    table.removeListener(&grid);
    table.first();
    EXPECT_EQ(table.currentRecord(), 0);
}

} // namespace
