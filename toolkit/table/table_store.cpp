/*
 * Wraps SQLite for the local tables: one connection, created on first use, compiles statements
 * that are then bound, stepped and read cell by cell. Failed preparing, binding and stepping all
 * end in an Error that carries the connection's own message. A statement that has stepped to its
 * end is reset, so it can be bound and run again without compiling its text anew.
 */
#include "table_store.h"

#include "toolkit/core/error.h"

#include <cstring>
#include <sqlite3.h>

namespace toolkit {
namespace {

[[noreturn]] void fail(sqlite3 *connection)
{
    // The connection remembers only its latest outcome, so this has to be read before any other
    // call on it.
    const int code = sqlite3_errcode(connection);
    if (code == SQLITE_FULL)
        throw Error(QStringLiteral("The disk has no room left for the rows of this table"));
    throw Error(QStringLiteral("Local table: %1").arg(QString::fromUtf8(sqlite3_errmsg(connection))));
}

void check(sqlite3 *connection, int result)
{
    if (result != SQLITE_OK)
        fail(connection);
}

} // namespace

void SqlStatement::Finalize::operator()(sqlite3_stmt *statement) const
{
    sqlite3_finalize(statement);
}

SqlStatement::SqlStatement(sqlite3 *connection, const QString &sql)
{
    const QByteArray text = sql.toUtf8();
    sqlite3_stmt *statement = nullptr;
    // On failure SQLite leaves the statement null, so nothing is lost when check throws before the
    // pointer has an owner.
    check(connection, sqlite3_prepare_v2(connection, text.constData(), int(text.size()), &statement, nullptr));
    m_statement.reset(statement);
}

// An empty cell becomes NULL, the reverse of what cell() does. SQLITE_STATIC makes SQLite keep the
// pointer instead of a copy, hence the demand on the cell's lifetime. SQLite refuses to bind while
// a statement is between rows, so step to the end first.
void SqlStatement::bind(int parameter, FieldType type, QByteArrayView cell)
{
    sqlite3_stmt *statement = m_statement.get();
    int result = SQLITE_OK;
    if (cell.isEmpty())
        result = sqlite3_bind_null(statement, parameter);
    else if (type == FieldType::Float)
        result = sqlite3_bind_double(statement, parameter, cellNumber(type, cell));
    else if (type == FieldType::Boolean)
        result = sqlite3_bind_int(statement, parameter, cell.front());
    else if (type == FieldType::Blob)
        result = sqlite3_bind_blob64(statement, parameter, cell.data(), sqlite3_uint64(cell.size()), SQLITE_STATIC);
    else
        result = sqlite3_bind_text64(
            statement, parameter, cell.data(), sqlite3_uint64(cell.size()), SQLITE_STATIC, SQLITE_UTF8);
    check(sqlite3_db_handle(statement), result);
}

void SqlStatement::bind(int parameter, qint64 number)
{
    check(sqlite3_db_handle(m_statement.get()), sqlite3_bind_int64(m_statement.get(), parameter, number));
}

bool SqlStatement::step()
{
    const int result = sqlite3_step(m_statement.get());
    if (result == SQLITE_ROW)
        return true;
    sqlite3 *connection = sqlite3_db_handle(m_statement.get());
    if (result != SQLITE_DONE) {
        // A reset ends the failed statement, so that it holds no lock; the connection still knows the reason.
        sqlite3_reset(m_statement.get());
        fail(connection);
    }
    // A reset rewinds the statement but keeps its bound values; those not bound again serve the
    // next run too.
    sqlite3_reset(m_statement.get());
    return false;
}

void SqlStatement::run()
{
    while (step()) { }
}

QByteArray SqlStatement::cell(int column, FieldType type) const
{
    sqlite3_stmt *statement = m_statement.get();
    if (sqlite3_column_type(statement, column) == SQLITE_NULL)
        return {};
    if (type == FieldType::Float)
        return cellOf(type, sqlite3_column_double(statement, column));
    if (type == FieldType::Boolean)
        return cellOf(type, sqlite3_column_int(statement, column) != 0);
    // Asking for the blob before its length is the order SQLite advises. The bytes are copied, as
    // the pointer dies with the next step.
    const auto *bytes = static_cast<const char *>(sqlite3_column_blob(statement, column));
    return QByteArray(bytes, sqlite3_column_bytes(statement, column));
}

qint64 SqlStatement::integer(int column) const
{
    return sqlite3_column_int64(m_statement.get(), column);
}

void TableStore::Close::operator()(sqlite3 *connection) const
{
    // This variant waits for statements that are still alive, so they may be finalized after the
    // store is gone.
    sqlite3_close_v2(connection);
}

TableStore &TableStore::instance()
{
    static TableStore store;
    return store;
}

TableStore::TableStore()
{
    sqlite3 *connection = nullptr;
    const int result = sqlite3_open(":memory:", &connection);
    // SQLite usually hands out a connection even when opening fails; owning it before the check
    // gets it closed when that throws.
    m_connection.reset(connection);
    check(connection, result);

    // Without this an unknown name between quotation marks would silently be read as a text.
    sqlite3_db_config(connection, SQLITE_DBCONFIG_DQS_DML, 0, nullptr);
    sqlite3_db_config(connection, SQLITE_DBCONFIG_DQS_DDL, 0, nullptr);

    // A database without a name is a temporary file of SQLite's own. Each record that is posted is a transaction: with
    // its journal on disk, or with many changed pages in the cache to go through, loading takes several times as long.
    run(QStringLiteral("ATTACH '' AS disk"));
    run(QStringLiteral("PRAGMA disk.journal_mode = MEMORY"));
    // A negative size counts KiB instead of pages: here 1 MiB.
    run(QStringLiteral("PRAGMA disk.cache_size = -1024"));
}

SqlStatement TableStore::prepare(const QString &sql)
{
    return SqlStatement(m_connection.get(), sql);
}

void TableStore::run(const QString &sql)
{
    prepare(sql).run();
}

qint64 TableStore::lastKey() const
{
    // Counts for the whole connection, so read it before another table inserts a row.
    return sqlite3_last_insert_rowid(m_connection.get());
}

QString TableStore::newTableName()
{
    return QStringLiteral("table%1").arg(++m_tablesNamed);
}

QString TableStore::quoted(const QString &name)
{
    // Doubling inner quotation marks keeps the name one identifier: a"b becomes "a""b".
    QString escaped = name;
    return QLatin1Char('"') + escaped.replace(QLatin1Char('"'), QLatin1String("\"\"")) + QLatin1Char('"');
}

} // namespace toolkit
