#pragma once

#include "field_types.h"

#include <memory>

struct sqlite3;
struct sqlite3_stmt;

namespace toolkit {

// A compiled statement of the store. Values are always bound, never written into its text.
class SqlStatement
{
public:
    SqlStatement() = default;
    SqlStatement(sqlite3 *connection, const QString &sql);

    explicit operator bool() const { return bool(m_statement); }

    // Parameters count from 1, as SQL has it. The cell has to live until the statement ran.
    void bind(int parameter, FieldType type, QByteArrayView cell);
    void bind(int parameter, qint64 number);

    // Goes to the next row of the answer, or to the end: false.
    bool step();
    // Runs a statement that answers nothing, ready to be bound and run again.
    void run();

    // Columns count from 0.
    QByteArray cell(int column, FieldType type) const;
    qint64 integer(int column) const;

private:
    struct Finalize
    {
        void operator()(sqlite3_stmt *statement) const;
    };
    std::unique_ptr<sqlite3_stmt, Finalize> m_statement;
};

// The one connection behind all local tables of the process. Its schema "main" lives in memory, "disk" in a file
// that the system removes by itself, also after a crash, and that nobody else can open. Main thread.
class TableStore
{
public:
    static TableStore &instance();

    SqlStatement prepare(const QString &sql);
    void run(const QString &sql);
    qint64 lastKey() const;

    // Names of tables are never used again, so that no table can reach the rows of another one.
    QString newTableName();

    static QString quoted(const QString &name);

private:
    TableStore();

    struct Close
    {
        void operator()(sqlite3 *connection) const;
    };
    std::unique_ptr<sqlite3, Close> m_connection;
    int m_tablesNamed = 0;
};

} // namespace toolkit
