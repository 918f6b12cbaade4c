// A grid of 1,000,000 cells: loading its document into the local table, sorting, grouping with totals, filtering.
#include "bench/bare_table.h"
#include "bench/ratio.h"
#include "common/xml/xml_document.h"
#include "toolkit/gridview/grid_data.h"

#include <QFile>
#include <QStringList>

using namespace toolkit;

namespace {

// Must not exceed 100,003, or the mixed numbers of cellText() repeat.
constexpr int rowCount = 100'000;
constexpr int columnCount = 10;
// Positions in the document. Fields of the table and items of the grid are one higher, because _ID
// comes first.
enum Column { Code, Customer, Town, Day, Price, Quantity };

// The text depends on row and column alone, so the document and the memory benchmark get the same
// cells. Row 13 gives 13 * 7919 % 100,003 = 2944, and from it "ART002944", "Città 244", the day
// "20240505", the price "2944,74" and the quantity 44.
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
        // Days stop at 28, so that each month has them.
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
        // The ampersand in the customers' names would break the attribute if it were not escaped.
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
        // The same two columns are REAL in BareTable, as C4 and C5.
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
    // Lives until the function returns, and so spans all insertions.
    const ControlsOff off(table);
    for (XmlNode row = document.root().firstElement().firstElement(); row; row = row.nextElement()) {
        // Splitting relies on no cell containing the separator; at() below needs all ten parts.
        const QStringList cells = row.attribute(QStringLiteral("Fld")).split(QLatin1Char('|'));
        table.insert();
        for (int column = 0; column < columnCount; ++column)
            table.field(column + 1).setText(cells.at(column));
        table.post();
    }
}

// The second number in statm counts resident pages, taken here as 4096 bytes each. If the file
// can't be opened, the result is 0.
qint64 residentBytes()
{
    QFile file(QStringLiteral("/proc/self/statm"));
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() * 4096 : 0;
}

// Holds the same rows in the grid's table and in plain SQLite. It is built once, on the first call
// of instance(), and shared by the sorting and grouping benchmarks. Each therefore starts by
// clearing what another may have left in the grid.
struct Fixture
{
    Fixture()
    {
        const QString text = gridDocument();
        load(table, text);
        bare.load(text.toUtf8());
        grid.setTable(&table);
        grid.createItems();
        grid.item(Day + 1).kind = ValueKind::Date;
    }

    static Fixture &instance()
    {
        static Fixture fixture;
        return fixture;
    }

    LocalTable table;
    BareTable bare;
    // Declared after the table it points to, and so destroyed before it.
    GridData grid;
};

// Compares the growth of resident memory with the bytes of the texts put in, at two bytes per
// QChar, instead of comparing times. Texts are made one by one, so no whole document adds to the
// growth.
void memoryOfTexts(benchmark::State &state)
{
    for (auto _ : state) {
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
        // Asked for before memory is read, so that whatever the grid builds to answer is counted
        // while table and grid are still alive.
        benchmark::DoNotOptimize(grid.rowCount());
        state.counters["ratio"] = double(residentBytes() - before) / double(texts);
        state.counters["limit"] = 2.5;
    }
}

void loadDocument(benchmark::State &state)
{
    const QString text = gridDocument();
    const QByteArray bytes = text.toUtf8();
    LocalTable table;
    BareTable bare;
    reportRatio(
        state, 2.5, [&] { bare.load(bytes); }, [&] { load(table, text); });
}

// The query must order by the same column as the grid: Price is 4, hence C4 in the query and item
// 5 in the grid.
void sortBy(benchmark::State &state, Column column, const char *query)
{
    auto &[table, bare, grid] = Fixture::instance();
    grid.clearGrouping();
    reportRatio(
        state, 2, [&] { bare.readAll(query); },
        [&] {
            // The grid still has the sorting of the round before. Refreshing and clearing come
            // first, so that setSort() doesn't merely repeat what is already set.
            grid.refresh();
            grid.clearSorting();
            grid.setSort(column + 1, SortOrder::Ascending);
            benchmark::DoNotOptimize(grid.rowCount());
        });
}

void groupWithTotals(benchmark::State &state)
{
    auto &[table, bare, grid] = Fixture::instance();
    grid.clearSorting();
    // Price and Quantity are C4 and C5, Town and Day are C2 and C3, so the query asks for the same
    // sums, maxima and groups.
    grid.setTotal({Price + 1, TotalKind::None, TotalKind::Sum});
    grid.setTotal({Quantity + 1, TotalKind::None, TotalKind::Maximum});
    reportRatio(
        state, 2, [&] { bare.readAll("SELECT SUM(C4), MAX(C5) FROM T GROUP BY C2, C3"); },
        [&] {
            grid.refresh();
            // Spans the clearing and both groupings, which belong together as one change.
            const GridUpdate update(grid);
            grid.clearGrouping();
            grid.groupBy(Town + 1, 0);
            grid.groupBy(Day + 1, 1);
            benchmark::DoNotOptimize(grid.groupTotal(0, Price + 1));
            benchmark::DoNotOptimize(grid.groupTotal(0, Quantity + 1));
        });
}

// First: later ones find memory that was given back.
BENCHMARK(memoryOfTexts)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(loadDocument)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(sortBy, code, Code, "SELECT _ID FROM T ORDER BY C0 COLLATE NOCASE")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(sortBy, name, Customer, "SELECT _ID FROM T ORDER BY C1 COLLATE NOCASE")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
// Dates consist of digits, so this query needs no NOCASE, unlike those for texts.
BENCHMARK_CAPTURE(sortBy, date, Day, "SELECT _ID FROM T ORDER BY C3")->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(sortBy, number, Price, "SELECT _ID FROM T ORDER BY C4")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(groupWithTotals)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
