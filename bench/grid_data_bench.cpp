// A grid of 1,000,000 cells: loading its document into the local table, sorting, grouping with totals, filtering.
#include "bench/ratio.h"
#include "common/xml/xml_document.h"
#include "toolkit/gridview/grid_data.h"

#include <QFile>
#include <QStringList>
#include <cstring>
#include <libxml/parser.h>
#include <sqlite3.h>

using namespace toolkit;

namespace {

constexpr int rowCount = 100'000;
constexpr int columnCount = 10;
enum Column { Code, Customer, Town, Day, Price, Quantity };

QString cellText(int row, int column)
{
    const int mixed = int(qint64(row) * 7919 % 100'003); // all different, in no order
    switch (column) {
    case Code:
        return QStringLiteral("ART%1").arg(mixed, 6, 10, QLatin1Char('0'));
    case Customer:
        return QStringLiteral("Rossi & Figli %1 S.p.A.").arg(mixed % 5000);
    case Town:
        return QStringLiteral("Città %1").arg(mixed % 300);
    case Day:
        return QStringLiteral("2024%1%2")
            .arg(1 + mixed % 12, 2, 10, QLatin1Char('0'))
            .arg(1 + mixed % 28, 2, 10, QLatin1Char('0'));
    case Price:
        return QStringLiteral("%1,%2").arg(mixed).arg(10 + mixed % 90);
    case Quantity:
        return QString::number(mixed % 100);
    default:
        return QStringLiteral("note %1").arg(mixed % (column * 1000));
    }
}

QString gridDocument()
{
    QString text = QStringLiteral("<UiKorvo><Righe>");
    for (int row = 0; row < rowCount; ++row) {
        QStringList cells;
        for (int column = 0; column < columnCount; ++column)
            cells << cellText(row, column).toHtmlEscaped();
        text += QStringLiteral("<Riga Fld=\"") + cells.join(QLatin1Char('|')) + QLatin1String("\"/>");
    }
    return text + QLatin1String("</Righe></UiKorvo>");
}

std::vector<FieldDefinition> fieldDefinitions()
{
    std::vector<FieldDefinition> fields{{QStringLiteral("_ID"), FieldType::AutoIncrement}};
    for (int column = 0; column < columnCount; ++column) {
        const bool isNumber = column == Price || column == Quantity;
        fields.push_back({QStringLiteral("_C%1").arg(column), isNumber ? FieldType::Float : FieldType::String});
    }
    return fields;
}

void load(LocalTable &table, const QString &text)
{
    XmlDocument document;
    document.load(text);
    table.create(fieldDefinitions(), LocalTable::Storage::Disk);
    const ControlsOff off(table);
    for (XmlNode row = document.root().firstElement().firstElement(); row; row = row.nextElement()) {
        const QStringList cells = row.attribute(QStringLiteral("Fld")).split(QLatin1Char('|'));
        table.insert();
        for (int column = 0; column < columnCount; ++column)
            table.field(column + 1).setText(cells.at(column));
        table.post();
    }
}

// The same rows in SQLite alone, in a temporary file as the table has them.
class BareTable
{
public:
    BareTable() { sqlite3_open("", &m_connection); }
    ~BareTable() { sqlite3_close(m_connection); }

    void load(const QByteArray &xml)
    {
        run("DROP TABLE IF EXISTS T");
        run("CREATE TABLE T (_ID INTEGER PRIMARY KEY, C0 TEXT, C1 TEXT, C2 TEXT, C3 TEXT, C4 REAL, C5 REAL, C6, C7, "
            "C8, C9)");
        run("BEGIN");
        sqlite3_stmt *insertion = nullptr;
        sqlite3_prepare_v2(m_connection, "INSERT INTO T VALUES (NULL,?,?,?,?,?,?,?,?,?,?)", -1, &insertion, nullptr);
        const xmlDocPtr document = xmlReadMemory(xml.constData(), int(xml.size()), nullptr, "UTF-8", XML_PARSE_HUGE);
        for (xmlNodePtr row = xmlDocGetRootElement(document)->children->children; row; row = row->next) {
            xmlChar *fields = xmlGetProp(row, reinterpret_cast<const xmlChar *>("Fld"));
            const char *cell = reinterpret_cast<const char *>(fields);
            for (int column = 1; column <= columnCount; ++column) {
                const char *end = std::find(cell, cell + std::strlen(cell), '|');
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

qint64 residentBytes()
{
    QFile file(QStringLiteral("/proc/self/statm"));
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() * 4096 : 0;
}

void compareMemory()
{
    qint64 texts = 0;
    const qint64 before = residentBytes();
    LocalTable table;
    table.create(fieldDefinitions(), LocalTable::Storage::Disk);
    GridData grid;
    grid.setTable(&table);
    grid.createItems();
    {
        const ControlsOff off(table);
        for (int row = 0; row < rowCount; ++row) {
            table.insert();
            for (int column = 0; column < columnCount; ++column) {
                const QString text = cellText(row, column);
                texts += text.size() * qint64(sizeof(QChar));
                table.field(column + 1).setText(text);
            }
            table.post();
        }
    }
    benchmark::DoNotOptimize(grid.rowCount());
    std::printf("%-48s %6.2f x the texts of %.1f MB in UTF-16 (at most 2.50)\n", "memory of 1,000,000 cells",
        double(residentBytes() - before) / double(texts), double(texts) / 1e6);
}

} // namespace

int main()
{
    compareMemory(); // first: later runs find memory that was given back

    const QString text = gridDocument();
    const QByteArray bytes = text.toUtf8();
    LocalTable table;
    BareTable bare;
    printRatio(
        "load 1,000,000 cells", 2.5, [&] { load(table, text); }, [&] { bare.load(bytes); }, 5);

    GridData grid;
    grid.setTable(&table);
    grid.createItems();
    grid.item(Day + 1).kind = ValueKind::Date;
    const auto sorting = [&](int column) {
        return [&grid, column] {
            grid.refresh();
            grid.clearSorting();
            grid.setSort(column + 1, SortOrder::Ascending);
            benchmark::DoNotOptimize(grid.rowCount());
        };
    };
    const auto ordered = [&](const char *query) { return [&bare, query] { bare.readAll(query); }; };
    printRatio("sort by a code", 2, sorting(Code), ordered("SELECT _ID FROM T ORDER BY C0 COLLATE NOCASE"));
    printRatio("sort by a name", 2, sorting(Customer), ordered("SELECT _ID FROM T ORDER BY C1 COLLATE NOCASE"));
    printRatio("sort by a date", 2, sorting(Day), ordered("SELECT _ID FROM T ORDER BY C3"));
    printRatio("sort by a number", 2, sorting(Price), ordered("SELECT _ID FROM T ORDER BY C4"));

    grid.setTotal({Price + 1, TotalKind::Sum, TotalKind::Sum});
    grid.setTotal({Quantity + 1, TotalKind::Maximum, TotalKind::Maximum});
    printRatio(
        "group by two columns with totals", 2,
        [&] {
            grid.refresh();
            const GridUpdate update(grid);
            grid.clearGrouping();
            grid.groupBy(Town + 1, 0);
            grid.groupBy(Day + 1, 1);
            benchmark::DoNotOptimize(grid.groupTotal(0, Price + 1));
            benchmark::DoNotOptimize(grid.groupTotal(0, Quantity + 1));
        },
        ordered("SELECT SUM(C4), MAX(C5) FROM T GROUP BY C2, C3"));
}
