// How a LocalTable lies in the store: its statements, each with bound values and quoted names.
#include "local_table.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"

#include <QScopeGuard>
#include <QStringList>

namespace toolkit {
namespace {

// In SQLite an INTEGER PRIMARY KEY is the rowid itself, which is why the other statements can
// address records by rowid, and AUTOINCREMENT keeps deleted keys from coming back. Dates lie as
// year-month-day text, so sorting them as text sorts them by time.
QString sqlType(FieldType type)
{
    switch (type) {
    case FieldType::AutoIncrement:
        return QStringLiteral("INTEGER PRIMARY KEY AUTOINCREMENT");
    case FieldType::Boolean:
        return QStringLiteral("INTEGER");
    case FieldType::Float:
        return QStringLiteral("REAL");
    case FieldType::Blob:
        return QStringLiteral("BLOB");
    case FieldType::String:
    case FieldType::Date:
    case FieldType::Memo:
        break;
    }
    return QStringLiteral("TEXT");
}

QString columnOf(const FieldDefinition &definition)
{
    return TableStore::quoted(definition.name) + QLatin1Char(' ') + sqlType(definition.type);
}

// Case is ignored because SQLite and findField() ignore it too: "Name" and "name" would be one
// column.
void requireDifferentNames(const std::vector<FieldDefinition> &fields)
{
    QStringList names;
    for (const FieldDefinition &field : fields) {
        if (names.contains(field.name, Qt::CaseInsensitive))
            throw Error(QStringLiteral("Two fields are named \"%1\"").arg(field.name));
        names << field.name;
    }
}

// The parts of a query over a master table and others, as they come together.
struct JoinQuery
{
    std::vector<FieldDefinition> definitions;
    QStringList columns;
    QStringList joins;
    std::vector<QByteArray> texts; // to be bound, in this order

    void take(const TableField &field, const QString &table, const QString &newName)
    {
        // Columns and definitions grow in step, because INSERT ... SELECT fills the new table by
        // position, not by name.
        columns << table + QLatin1Char('.') + TableStore::quoted(field.name());
        // Several matches repeat the master's key, so in the answer it cannot be one.
        const FieldType type = field.type() == FieldType::AutoIncrement ? FieldType::Float : field.type();
        definitions.push_back({newName, type, field.size()});
    }

    // Gives for example: LEFT JOIN main."b" AS joined0 ON joined0."city" = master."city". A master
    // record without a match stays, with nulls in the joined fields. At least one match is needed,
    // since ON cannot stand without a condition.
    void join(const LocalTable::JoinedFields &other, const QString &storedName, const QString &alias,
        const LocalTable &master)
    {
        QStringList conditions;
        for (const auto &match : other.matches) {
            const QString column =
                alias + QLatin1Char('.') + TableStore::quoted(other.table->field(match.field).name());
            if (match.masterField.isEmpty()) {
                // These are the only placeholders in the whole query, so the order in which texts
                // are added is the order of their parameter numbers.
                conditions << column + QLatin1String(" = ?");
                texts.push_back(match.text.toUtf8());
            } else {
                const QString &masterField = master.field(match.masterField).name();
                conditions << column + QLatin1String(" = master.") + TableStore::quoted(masterField);
            }
        }
        joins << QStringLiteral(" LEFT JOIN %1 AS %2 ON %3")
                     .arg(storedName, alias, conditions.join(QLatin1String(" AND ")));
    }
};

} // namespace

QString LocalTable::schema() const
{
    return m_storage == Storage::Memory ? QStringLiteral("main.") : QStringLiteral("disk.");
}

QString LocalTable::storedName() const
{
    return schema() + TableStore::quoted(m_name);
}

void LocalTable::create(const std::vector<FieldDefinition> &fields, Storage storage)
{
    // Checked before drop(), so that a refused list of fields leaves the present table as it is.
    requireDifferentNames(fields);
    drop();

    QStringList columns;
    for (const FieldDefinition &field : fields)
        columns << columnOf(field);
    m_storage = storage;
    // The name has to be set before the statement is built, since storedName() reads it.
    m_name = TableStore::instance().newTableName();
    try {
        TableStore::instance().run(
            QStringLiteral("CREATE TABLE %1 (%2)").arg(storedName(), columns.join(QLatin1String(", "))));
    } catch (...) {
        // Without a name exists() answers false, and a later drop() will not look for a table that
        // was never made.
        m_name.clear();
        throw;
    }
    // The count before each addition is the new field's index: 0, 1, 2 and so on.
    for (const FieldDefinition &field : fields)
        m_fields.push_back(std::make_unique<TableField>(*this, field, fieldCount()));
    open();
}

void LocalTable::drop()
{
    if (!exists())
        return;
    close();
    // They name this table, and a later create() gives the object another one.
    m_statements = {};
    // Built while the name is still there. The object forgets the table before the statement runs,
    // so it counts as having none even if dropping throws.
    const QString statement = QStringLiteral("DROP TABLE ") + storedName();
    m_name.clear();
    m_fields.clear();
    m_order.clear();
    TableStore::instance().run(statement);
}

void LocalTable::readRecords()
{
    // The rowid takes column 0, so field i is read from column i + 1. The key field is asked for
    // as NULL to keep that count; its value is already in the rowid.
    QStringList columns{QStringLiteral("rowid")};
    for (const auto &field : m_fields)
        columns << (field->type() == FieldType::AutoIncrement ? QStringLiteral("NULL")
                                                              : TableStore::quoted(field->name()));
    // The rowid always ends the order: alone it gives the ascending keys that recordOfKey()
    // searches, and after a field it settles ties, as in ORDER BY "name", rowid.
    const QString order = m_order.isEmpty() ? QString() : TableStore::quoted(m_order) + QLatin1String(", ");
    SqlStatement query =
        TableStore::instance().prepare(QStringLiteral("SELECT %1 FROM %2 ORDER BY %3rowid")
                                           .arg(columns.join(QLatin1String(", ")), storedName(), order));
    m_records.clear();
    std::vector<QByteArray> cells(m_fields.size());
    while (query.step()) {
        for (std::size_t i = 0; i < cells.size(); ++i)
            cells[i] = query.cell(int(i) + 1, m_fields[i]->type());
        m_records.push_back({query.integer(0), PackedRow(cells)});
    }
}

// Needs a record that has been left already, because reading throws away a new one in memory.
void LocalTable::readAgain()
{
    const qint64 key = bookmark();
    const int place = m_current;
    readRecords();
    m_current = recordOfKey(key);
    // The record is gone, so the cursor keeps its place as far as it can: place 5 with 3 records
    // left becomes 2, and an empty table gives -1.
    if (m_current < 0)
        m_current = std::min(std::max(place, 0), recordCount() - 1);
    m_atEnd = m_records.empty();
    tell(&TableListener::tableReset);
}

void LocalTable::orderBy(const QString &fieldName)
{
    requireOpen();
    leaveRecord();
    // An unknown field raises here, before the order has changed. The field's own spelling is
    // kept, whatever case was asked for.
    m_order = fieldName.isEmpty() ? QString() : field(fieldName).name();
    readAgain();
}

// Gives INSERT INTO main."t" ("name", "age") VALUES (?, ?) or UPDATE main."t" SET "name" = ?,
// "age" = ? WHERE rowid = ?. The key field is left out, as SQLite assigns it. writeRecord() has to
// bind in this same order.
SqlStatement LocalTable::prepareWriting(bool isNew) const
{
    QStringList columns, values, assignments;
    for (const auto &field : m_fields) {
        if (field->type() == FieldType::AutoIncrement)
            continue;
        columns << TableStore::quoted(field->name());
        values << QStringLiteral("?");
        assignments << columns.last() + QLatin1String(" = ?");
    }
    const QLatin1String comma(", ");
    return TableStore::instance().prepare(isNew
            ? QStringLiteral("INSERT INTO %1 (%2) VALUES (%3)")
                  .arg(storedName(), columns.join(comma), values.join(comma))
            : QStringLiteral("UPDATE %1 SET %2 WHERE rowid = ?").arg(storedName(), assignments.join(comma)));
}

// Writes the record with these cells into the store and then, when there was room, here.
void LocalTable::writeRecord(int record, const std::vector<QByteArray> &cells)
{
    Record &written = m_records[std::size_t(record)];
    const bool isNew = written.key == 0;
    SqlStatement &statement = isNew ? m_statements.insertion : m_statements.update;
    if (!statement)
        statement = prepareWriting(isNew);

    // Parameters count from 1 and skip the key field. With the fields id, name and age, where id
    // is the key, name is 1, age is 2, and an update binds the key as 3.
    int parameter = 0;
    for (const auto &field : m_fields) {
        if (field->type() != FieldType::AutoIncrement)
            statement.bind(++parameter, field->type(), cells[std::size_t(field->index())]);
    }
    if (!isNew)
        statement.bind(++parameter, written.key);
    // The store goes first: if this throws, the record in memory still holds what the store holds.
    // The new key is asked for right afterwards, before another insertion can replace it.
    statement.run();
    written = {isNew ? TableStore::instance().lastKey() : written.key, PackedRow(cells)};
}

void LocalTable::updateRecord(qint64 key, const std::vector<std::pair<QString, QVariant>> &values)
{
    // An answer may come after its record has been removed; it is then dropped silently.
    const int record = recordOfKey(key);
    if (record < 0)
        return;
    // Starts from the stored cells, not from m_edited, so that what the user has not posted yet is
    // not written along.
    std::vector<QByteArray> cells = storedCells(record);
    for (const auto &[name, value] : values) {
        const TableField &target = field(name);
        QByteArray &cell = cells[std::size_t(target.index())];
        cell = cellOf(target.type(), value);
        // The edit copy gets the value as well, or posting it later would bring the old one back.
        // The record does not count as modified by this.
        if (record == m_current && isEditing())
            m_edited[std::size_t(target.index())] = cell;
    }
    writeRecord(record, cells);
    tell([record](TableListener &listener) { listener.recordPosted(record); });
}

void LocalTable::removeRecord(qint64 key)
{
    const int record = recordOfKey(key);
    if (record < 0)
        return;
    SqlStatement &deletion = m_statements.deletion;
    if (!deletion)
        deletion = TableStore::instance().prepare(QStringLiteral("DELETE FROM %1 WHERE rowid = ?").arg(storedName()));
    deletion.bind(1, key);
    deletion.run();
    // An edit of the removed record ends with it. If another record is in edit, that goes on, and
    // eraseRecord() only shifts the cursor.
    if (record == m_current)
        browse();
    eraseRecord(record);
}

// A table whose columns change needs all its statements anew, and its rows.
void LocalTable::changeStorage(const QString &statement)
{
    requireOpen();
    // Leaving may still post with the old statements and columns, so it comes before both are
    // changed.
    leaveRecord();
    m_statements = {};
    TableStore::instance().run(statement);
}

void LocalTable::addField(const FieldDefinition &definition)
{
    if (findField(definition.name))
        throw Error(QStringLiteral("Two fields are named \"%1\"").arg(definition.name));
    changeStorage(QStringLiteral("ALTER TABLE %1 ADD COLUMN %2").arg(storedName(), columnOf(definition)));
    // Added only once the store has the column. Until readAgain() the packed rows are one cell
    // shorter than the list of fields.
    m_fields.push_back(std::make_unique<TableField>(*this, definition, fieldCount()));
    readAgain();
}

void LocalTable::removeField(const QString &name)
{
    const int index = field(name).index();
    changeStorage(QStringLiteral("ALTER TABLE %1 DROP COLUMN %2").arg(storedName(), TableStore::quoted(name)));
    // Otherwise the next reading would sort by a column that is gone.
    if (m_order.compare(name, Qt::CaseInsensitive) == 0)
        m_order.clear();
    m_fields.erase(m_fields.begin() + index);
    // The fields behind it move up: when 1 of 4 goes, 2 becomes 1 and 3 becomes 2. Cells are found
    // by this index.
    for (int i = index; i < fieldCount(); ++i)
        m_fields[std::size_t(i)]->m_index = i;
    readAgain();
}

QVariantList LocalTable::distinctValues(const QString &fieldName) const
{
    const TableField &wanted = field(fieldName);
    // Asks the store, so values of a record still in edit are not among them.
    SqlStatement query =
        TableStore::instance().prepare(QStringLiteral("SELECT DISTINCT %1 FROM %2 WHERE %1 IS NOT NULL ORDER BY %1")
                                           .arg(TableStore::quoted(wanted.name()), storedName()));
    QVariantList values;
    while (query.step())
        values << cellValue(wanted.type(), query.cell(0, wanted.type()));
    return values;
}

void LocalTable::fillField(
    const QString &fieldName, const LocalTable &other, const QString &otherField, const KeyMatch &match)
{
    requireOpen();
    leaveRecord();
    // As numbers, "07" and "7.0" are the same key; as texts, only blanks at the end are ignored,
    // so "AB  " matches "AB". Index and comparison both use this form, because SQLite takes an
    // index on an expression only for that same expression.
    const auto keyForm = [&match](const QString &column) {
        return (match.asNumbers ? QStringLiteral("CAST(%1 AS REAL)") : QStringLiteral("rtrim(%1)")).arg(column);
    };
    const QString key = TableStore::quoted(field(match.key).name());
    const QString otherKey = TableStore::quoted(other.field(match.otherKey).name());

    // Without an index on the very form that is compared, SQLite reads the other table for each row of this one.
    TableStore &store = TableStore::instance();
    const QString index = other.schema() + TableStore::quoted(other.m_name + QLatin1String("_key"));
    // SQLite wants the schema before the index name and the table name without one; an index lies
    // in the schema of its table.
    store.run(
        QStringLiteral("CREATE INDEX %1 ON %2 (%3)").arg(index, TableStore::quoted(other.m_name), keyForm(otherKey)));
    // Set up only after the index exists, and run even when the update throws.
    const auto dropIndex = qScopeGuard([&] { callHandler([&] { store.run(QStringLiteral("DROP INDEX ") + index); }); });

    // Gives for example: UPDATE main."a" AS here SET "price" = found."cost" FROM disk."b" AS found
    // WHERE rtrim(here."code") = rtrim(found."sku"). Records without a match keep their value.
    // Both tables are read from the store, so unposted edits in the other one do not count.
    store.run(QStringLiteral("UPDATE %1 AS here SET %2 = found.%3 FROM %4 AS found WHERE %5 = %6")
                  .arg(storedName(), TableStore::quoted(field(fieldName).name()),
                      TableStore::quoted(other.field(otherField).name()), other.storedName(),
                      keyForm(QLatin1String("here.") + key), keyForm(QLatin1String("found.") + otherKey)));
    readAgain();
}

void LocalTable::createJoined(
    const LocalTable &master, const QStringList &masterFields, const std::vector<JoinedFields> &joined, Storage storage)
{
    JoinQuery query;
    for (const QString &name : masterFields)
        query.take(master.field(name), QStringLiteral("master"), master.field(name).name());
    for (const JoinedFields &other : joined) {
        // Taken before join() adds its entry, so the tables are called joined0, joined1 and so on,
        // and their columns can use the alias already.
        const QString alias = QStringLiteral("joined%1").arg(query.joins.size());
        for (const auto &[name, newName] : other.fields)
            query.take(other.table->field(name), alias, newName);
        query.join(other, other.table->storedName(), alias, master);
    }

    // This drops the table the object had, so neither the master nor a joined table may be this
    // one.
    create(query.definitions, storage);
    // Inserting in the order of the master's keys makes the new keys follow it; several matches of
    // one master record have no set order among themselves.
    SqlStatement filling = TableStore::instance().prepare(
        QStringLiteral("INSERT INTO %1 SELECT %2 FROM %3 AS master%4 ORDER BY master.rowid")
            .arg(storedName(), query.columns.join(QLatin1String(", ")), master.storedName(),
                query.joins.join(QString())));
    for (std::size_t i = 0; i < query.texts.size(); ++i)
        filling.bind(int(i) + 1, FieldType::String, query.texts[i]);
    filling.run();
    // create() opened the table while it was empty, so the rows are fetched now and the cursor
    // goes from -1 to the first.
    readAgain();
}

} // namespace toolkit
