/*
 * Fills an SQLite table T with the rows of a document that libxml has parsed, then steps through
 * queries on it. load() has to come first; it drops and makes T anew, so one object serves
 * repeated rounds over its one connection.
 */
#pragma once

#include <QByteArray>
#include <algorithm>
#include <benchmark/benchmark.h>
#include <cstring>
#include <libxml/parser.h>
#include <sqlite3.h>

// The rows of a grid document in SQLite alone, in a temporary file as the grid's table has them: what loading them has
// to cost at least.
class BareTable
{
public:
    static constexpr int ColumnCount = 10;

    BareTable() { sqlite3_open("", &m_connection); }
    ~BareTable() { sqlite3_close(m_connection); }

    void load(const QByteArray &xml)
    {
        run("DROP TABLE IF EXISTS T");
        run("CREATE TABLE T (_ID INTEGER PRIMARY KEY, C0 TEXT, C1 TEXT, C2 TEXT, C3 TEXT, C4 REAL, C5 REAL, C6, C7, "
            "C8, C9)");
        // Without one transaction around the load, SQLite would commit after each insertion.
        run("BEGIN");
        sqlite3_stmt *insertion = nullptr;
        sqlite3_prepare_v2(m_connection, "INSERT INTO T VALUES (NULL,?,?,?,?,?,?,?,?,?,?)", -1, &insertion, nullptr);
        const xmlDocPtr document = xmlReadMemory(xml.constData(), int(xml.size()), nullptr, "UTF-8", XML_PARSE_HUGE);
        // Righe has to be the root's last child, and its rows must follow one another without line
        // breaks, since a text node has no Fld.
        for (xmlNodePtr row = xmlDocGetRootElement(document)->last->children; row; row = row->next) {
            xmlChar *fields = xmlGetProp(row, reinterpret_cast<const xmlChar *>("Fld"));
            const char *cell = reinterpret_cast<const char *>(fields);
            for (int column = 1; column <= ColumnCount; ++column) {
                // In "AB|C" the first cell ends at 2 and the next starts at 3. Each row must bring
                // at least ten fields.
                const char *end = std::find(cell, cell + std::strlen(cell), '|');
                // SQLITE_STATIC makes SQLite read straight from fields, which may therefore be
                // freed only after the step.
                sqlite3_bind_text(insertion, column, cell, int(end - cell), SQLITE_STATIC);
                cell = end + 1;
            }
            sqlite3_step(insertion);
            sqlite3_reset(insertion);
            xmlFree(fields);
        }
        xmlFreeDoc(document);
        sqlite3_finalize(insertion);
        run("COMMIT");
    }

    void run(const char *sql) { sqlite3_exec(m_connection, sql, nullptr, nullptr, nullptr); }

    void readAll(const char *query)
    {
        sqlite3_stmt *statement = nullptr;
        sqlite3_prepare_v2(m_connection, query, -1, &statement, nullptr);
        qint64 read = 0;
        while (sqlite3_step(statement) == SQLITE_ROW)
            read += sqlite3_column_int64(statement, 0);
        sqlite3_finalize(statement);
        benchmark::DoNotOptimize(read);
    }

private:
    sqlite3 *m_connection = nullptr;
};
