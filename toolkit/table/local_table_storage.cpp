// How a LocalTable lies in the store: its statements, each with bound values and quoted names.
#include "local_table.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"

#include <QScopeGuard>
#include <QStringList>

namespace toolkit {
namespace {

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

void requireDifferentNames(const std::vector<FieldDefinition> &fields)
{
    QStringList names;
    for (const FieldDefinition &field : fields) {
        if (names.contains(field.name, Qt::CaseInsensitive))
            throw Error(QStringLiteral("Two fields are named \"%1\"").arg(field.name));
        names << field.name;
    }
}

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
    requireDifferentNames(fields);
    drop();

    QStringList columns;
    for (const FieldDefinition &field : fields)
        columns << columnOf(field);
    m_storage = storage;
    m_name = TableStore::instance().newTableName();
    try {
        TableStore::instance().run(
            QStringLiteral("CREATE TABLE %1 (%2)").arg(storedName(), columns.join(QLatin1String(", "))));
    } catch (...) {
        m_name.clear();
        throw;
    }
    for (const FieldDefinition &field : fields)
        m_fields.push_back(std::make_unique<TableField>(*this, field, fieldCount()));
    open();
}

void LocalTable::drop()
{
    if (!exists())
        return;
    close();
    m_statements = {};
    const QString statement = QStringLiteral("DROP TABLE ") + storedName();
    m_name.clear();
    m_fields.clear();
    m_order.clear();
    TableStore::instance().run(statement);
}

void LocalTable::readRecords()
{
    QStringList columns{QStringLiteral("rowid")};
    for (const auto &field : m_fields)
        columns << (field->type() == FieldType::AutoIncrement ? QStringLiteral("NULL")
                                                              : TableStore::quoted(field->name()));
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

void LocalTable::readAgain()
{
    const qint64 key = bookmark();
    const int place = m_current;
    readRecords();
    m_current = recordOfKey(key);
    if (m_current < 0)
        m_current = std::min(std::max(place, 0), recordCount() - 1);
    m_atEnd = m_records.empty();
    tell(&TableListener::tableReset);
}

void LocalTable::orderBy(const QString &fieldName)
{
    requireOpen();
    leaveRecord();
    m_order = fieldName.isEmpty() ? QString() : field(fieldName).name();
    readAgain();
}

// Writes the record with these cells into the store and then, when there was room, here.
void LocalTable::writeRecord(int record, const std::vector<QByteArray> &cells)
{
    TableStore &store = TableStore::instance();
    Record &written = m_records[std::size_t(record)];
    const bool isNew = written.key == 0;
    SqlStatement &statement = isNew ? m_statements.insertion : m_statements.update;

    if (!statement) {
        QStringList columns, values, assignments;
        for (const auto &field : m_fields) {
            if (field->type() == FieldType::AutoIncrement)
                continue;
            columns << TableStore::quoted(field->name());
            values << QStringLiteral("?");
            assignments << columns.last() + QLatin1String(" = ?");
        }
        const QLatin1String comma(", ");
        statement = store.prepare(isNew
                ? QStringLiteral("INSERT INTO %1 (%2) VALUES (%3)")
                      .arg(storedName(), columns.join(comma), values.join(comma))
                : QStringLiteral("UPDATE %1 SET %2 WHERE rowid = ?").arg(storedName(), assignments.join(comma)));
    }

    int parameter = 0;
    for (const auto &field : m_fields) {
        if (field->type() != FieldType::AutoIncrement)
            statement.bind(++parameter, field->type(), cells[std::size_t(field->index())]);
    }
    if (!isNew)
        statement.bind(++parameter, written.key);
    statement.run();
    written = {isNew ? store.lastKey() : written.key, PackedRow(cells)};
}

void LocalTable::updateRecord(qint64 key, const std::vector<std::pair<QString, QVariant>> &values)
{
    const int record = recordOfKey(key);
    if (record < 0)
        return;
    std::vector<QByteArray> cells = storedCells(record);
    for (const auto &[name, value] : values) {
        const TableField &target = field(name);
        QByteArray &cell = cells[std::size_t(target.index())];
        cell = cellOf(target.type(), value);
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
    if (record == m_current)
        browse();
    eraseRecord(record);
}

// A table whose columns change needs all its statements anew, and its rows.
void LocalTable::changeStorage(const QString &statement)
{
    requireOpen();
    leaveRecord();
    m_statements = {};
    TableStore::instance().run(statement);
}

void LocalTable::addField(const FieldDefinition &definition)
{
    if (findField(definition.name))
        throw Error(QStringLiteral("Two fields are named \"%1\"").arg(definition.name));
    changeStorage(QStringLiteral("ALTER TABLE %1 ADD COLUMN %2").arg(storedName(), columnOf(definition)));
    m_fields.push_back(std::make_unique<TableField>(*this, definition, fieldCount()));
    readAgain();
}

void LocalTable::removeField(const QString &name)
{
    const int index = field(name).index();
    changeStorage(QStringLiteral("ALTER TABLE %1 DROP COLUMN %2").arg(storedName(), TableStore::quoted(name)));
    if (m_order.compare(name, Qt::CaseInsensitive) == 0)
        m_order.clear();
    m_fields.erase(m_fields.begin() + index);
    for (int i = index; i < fieldCount(); ++i)
        m_fields[std::size_t(i)]->m_index = i;
    readAgain();
}

QVariantList LocalTable::distinctValues(const QString &fieldName) const
{
    const TableField &wanted = field(fieldName);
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
    const auto keyForm = [&match](const QString &column) {
        return (match.asNumbers ? QStringLiteral("CAST(%1 AS REAL)") : QStringLiteral("rtrim(%1)")).arg(column);
    };
    const QString key = TableStore::quoted(field(match.key).name());
    const QString otherKey = TableStore::quoted(other.field(match.otherKey).name());

    // Without an index on the very form that is compared, SQLite reads the other table for each row of this one.
    TableStore &store = TableStore::instance();
    const QString index = other.schema() + TableStore::quoted(other.m_name + QLatin1String("_key"));
    store.run(
        QStringLiteral("CREATE INDEX %1 ON %2 (%3)").arg(index, TableStore::quoted(other.m_name), keyForm(otherKey)));
    const auto dropIndex = qScopeGuard([&] { callHandler([&] { store.run(QStringLiteral("DROP INDEX ") + index); }); });

    store.run(QStringLiteral("UPDATE %1 AS here SET %2 = found.%3 FROM %4 AS found WHERE %5 = %6")
                  .arg(storedName(), TableStore::quoted(field(fieldName).name()),
                      TableStore::quoted(other.field(otherField).name()), other.storedName(),
                      keyForm(QLatin1String("here.") + key), keyForm(QLatin1String("found.") + otherKey)));
    readAgain();
}

void LocalTable::createJoined(
    const LocalTable &master, const QStringList &masterFields, const std::vector<JoinedFields> &joined, Storage storage)
{
    std::vector<FieldDefinition> definitions;
    QStringList columns;
    const auto take = [&](const LocalTable &table, const QString &alias, const QString &name, const QString &newName) {
        FieldDefinition definition = table.field(name).definition();
        columns << alias + QLatin1Char('.') + TableStore::quoted(definition.name);
        definition.name = newName;
        // Several matches repeat the master's key, so here it cannot be one.
        if (definition.type == FieldType::AutoIncrement)
            definition.type = FieldType::Float;
        definitions.push_back(definition);
    };

    for (const QString &name : masterFields)
        take(master, QStringLiteral("master"), name, master.field(name).name());
    QString joins;
    QStringList texts;
    for (std::size_t i = 0; i < joined.size(); ++i) {
        const LocalTable &table = *joined[i].table;
        const QString alias = QStringLiteral("joined%1").arg(i);
        for (const auto &[name, newName] : joined[i].fields)
            take(table, alias, name, newName);
        QStringList conditions;
        for (const JoinedFields::Match &match : joined[i].matches) {
            const QString column = alias + QLatin1Char('.') + TableStore::quoted(table.field(match.field).name());
            if (match.masterField.isEmpty()) {
                conditions << column + QLatin1String(" = ?");
                texts << match.text;
            } else {
                conditions << column + QLatin1String(" = master.")
                        + TableStore::quoted(master.field(match.masterField).name());
            }
        }
        joins += QStringLiteral(" LEFT JOIN %1 AS %2 ON %3")
                     .arg(table.storedName(), alias, conditions.join(QLatin1String(" AND ")));
    }

    create(definitions, storage);
    SqlStatement filling = TableStore::instance().prepare(
        QStringLiteral("INSERT INTO %1 SELECT %2 FROM %3 AS master%4 ORDER BY master.rowid")
            .arg(storedName(), columns.join(QLatin1String(", ")), master.storedName(), joins));
    std::vector<QByteArray> bound;
    for (const QString &text : std::as_const(texts))
        bound.push_back(text.toUtf8());
    for (std::size_t i = 0; i < bound.size(); ++i)
        filling.bind(int(i) + 1, FieldType::String, bound[i]);
    filling.run();
    readAgain();
}

} // namespace toolkit
