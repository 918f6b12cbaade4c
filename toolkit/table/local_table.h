#pragma once

#include "packed_row.h"
#include "table_field.h"
#include "table_store.h"

#include <QPointer>
#include <functional>
#include <memory>
#include <vector>

namespace toolkit {

class LocalTable;

// What the program does at the steps of a record's life. A handler that throws, SilentAbort for instance, stops
// the step: before it the record stays as it was, after it the step is done and only what would follow is left out.
struct TableEvents
{
    using Handler = std::function<void(LocalTable &)>;
    Handler beforeInsert, afterInsert;
    Handler beforePost, afterPost;
    Handler beforeCancel, afterCancel;
    Handler beforeDelete, afterDelete;
};

// What shows the records of a table and moves with its cursor. Told of everything unless controls are off.
class TableListener
{
public:
    virtual ~TableListener() = default;

    // Before the record is posted or left: what the user has typed, but no field has yet, has to go there now. May
    // throw SilentAbort: the record then stays in edit.
    virtual void collectInput() { }
    virtual void tableReset() = 0; // other records, other fields or another order
    virtual void recordInserted(int record, int before) = 0; // a new one, last of all; before: where the cursor was
    virtual void recordEdited(int record) = 0; // a value of the record in edit, or all of them back at cancel
    virtual void recordPosted(int record) = 0;
    virtual void recordRemoved(int record) = 0;
    virtual void cursorMoving(int record) = 0; // may throw SilentAbort: the cursor stays
    virtual void cursorMoved() = 0; // may throw SilentAbort: the cursor goes back
    virtual void tableGone() = 0;
};

// A data set: records with a cursor and edit states, kept packed in memory and written through to SQLite, which
// does what concerns whole columns. Records stand in the order of their keys, new ones last. Main thread.
class LocalTable : public QObject
{
public:
    enum class Storage { Memory, Disk };
    enum class State { Inactive, Browse, Edit, Insert };

    explicit LocalTable(QObject *parent = nullptr);
    ~LocalTable() override;

    // Life. A table drops its own rows only, whatever others are called; its end drops them too.
    void create(const std::vector<FieldDefinition> &fields, Storage storage);
    bool exists() const { return !m_name.isEmpty(); }
    void open();
    void close();
    void drop();
    Storage storage() const { return m_storage; }

    // Fields, by name in any case.
    int fieldCount() const { return int(m_fields.size()); }
    TableField &field(int index) const { return *m_fields.at(std::size_t(index)); }
    TableField &field(const QString &name) const; // raises when there is none
    TableField *findField(const QString &name) const;

    // Any record's values, by its place from 0. There is no value outside, so a late look does no harm.
    int recordCount() const { return int(m_records.size()); }
    QVariant value(int record, int field) const;
    QString text(int record, int field) const;
    QString displayText(int record, int field) const;
    double number(int record, int field) const;
    QByteArrayView cell(int record, int field) const;
    // The first record with that value, or -1.
    int findRecord(const QString &field, const QVariant &value) const;

    // The cursor. Leaving a record posts what was changed in it and takes back what was only opened.
    int currentRecord() const { return m_current; }
    void moveTo(int record, TableListener *mover = nullptr); // the mover itself is not told
    void first() { moveTo(0); }
    void last() { moveTo(recordCount() - 1); }
    void next() { moveBy(1); }
    int moveBy(int records); // answers how far it came
    bool atEnd() const { return m_atEnd; } // a move went beyond the last record, or there is none
    bool locate(const QString &field, const QVariant &value);
    qint64 bookmark() const { return keyOf(m_current); }
    void goToBookmark(qint64 bookmark);
    qint64 keyOf(int record) const; // its bookmark; 0 for a new one
    int recordOfKey(qint64 bookmark) const; // -1 when it is gone
    // The order of the records from now on; without a field that of their keys again.
    void orderBy(const QString &field);

    // Edit states.
    State state() const { return m_state; }
    bool isEditing() const { return m_state == State::Edit || m_state == State::Insert; }
    bool isModified() const { return m_modified; }
    void insert();
    void edit();
    void post();
    void cancel();
    void remove(); // the current record
    void finishEditing(); // posts or takes back, as leaving the record does
    TableEvents events;

    // Counted: while off, nobody is told; in the end all listeners read again.
    void disableControls() { ++m_controlsOff; }
    void enableControls();

    // Columns and sets of rows: done by SQLite and then read again, with the cursor on the same record.
    void addField(const FieldDefinition &definition);
    void removeField(const QString &name);
    QVariantList distinctValues(const QString &field) const;

    // An answer written into the record of that key, seen by all listeners but raising no event.
    void updateRecord(qint64 key, const std::vector<std::pair<QString, QVariant>> &values);
    void removeRecord(qint64 key);

    struct KeyMatch
    {
        QString key, otherKey;
        bool asNumbers = false; // else as texts, without the blanks that pad them
    };
    // Fills a field from another table's, wherever the keys match; of several matches any one is taken.
    void fillField(const QString &field, const LocalTable &other, const QString &otherField, const KeyMatch &match);

    struct JoinedFields
    {
        const LocalTable *table;
        struct Match
        {
            QString field;
            QString masterField; // when empty, the field has to be the text
            QString text;
        };
        std::vector<Match> matches;
        std::vector<std::pair<QString, QString>> fields; // its fields, and their names here
    };
    // Creates the table from all records of a master table, each with the fields of its matches in further tables:
    // repeated for several matches, empty without one. Its key field then is a plain number.
    void createJoined(const LocalTable &master, const QStringList &masterFields,
        const std::vector<JoinedFields> &joined, Storage storage);

    void addListener(TableListener *listener);
    void removeListener(TableListener *listener);

private:
    friend class TableField;

    struct Record
    {
        qint64 key = 0; // 0 while it is new
        PackedRow cells;
    };

    void changeStorage(const QString &statement);
    QString schema() const;
    QString storedName() const;
    void requireOpen() const;

    std::vector<QByteArray> storedCells(int record) const;
    void setCell(int field, const QByteArray &cell);

    void readRecords();
    void readAgain();
    void writeRecord(int record, const std::vector<QByteArray> &cells);
    SqlStatement prepareWriting(bool isNew) const;
    void leaveRecord();
    void takeBack();
    void browse();
    void eraseRecord(int record);

    void tell(const std::function<void(TableListener &)> &notice, TableListener *except = nullptr);

    QString m_name;
    Storage m_storage = Storage::Memory;
    std::vector<std::unique_ptr<TableField>> m_fields;
    QString m_order;
    struct Statements
    {
        SqlStatement insertion, update, deletion;
    };
    Statements m_statements; // compiled at first use

    std::vector<Record> m_records;
    int m_current = -1;
    bool m_atEnd = true;

    State m_state = State::Inactive;
    std::vector<QByteArray> m_edited; // the cells of the current record while it is edited
    bool m_modified = false;
    qint64 m_beforeInsert = 0;

    std::vector<TableListener *> m_listeners;
    int m_controlsOff = 0;
    bool m_untold = false;
};

// Switches the controls of a table off for a block of code.
class ControlsOff
{
public:
    explicit ControlsOff(LocalTable &table)
        : m_table(&table)
    {
        table.disableControls();
    }
    ~ControlsOff();
    ControlsOff(const ControlsOff &) = delete;
    ControlsOff &operator=(const ControlsOff &) = delete;

private:
    QPointer<LocalTable> m_table;
};

} // namespace toolkit
