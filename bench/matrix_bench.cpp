// A matrix of 1,000,000 cells, from the text that the host sent to the complete picture, against parsing that text,
// putting its cells into SQLite and nothing else; and what its cells cost to paint with rules for their colours.
#include "bench/bare_table.h"
#include "bench/grid_picture.h"
#include "bench/ratio.h"
#include "graphic/components/grid/db_grid.h"
#include "toolkit/application/program_application.h"

namespace {

constexpr int RowCount = 100'000;
// Taken from BareTable, which binds exactly this many fields from each row of the same document.
constexpr int ColumnCount = BareTable::ColumnCount;

QString gridDocument()
{
    QString text = QStringLiteral("<UiKorvo><Service DSep=\",\" TSep=\".\"/><Griglia>");
    // Columns 2, 5 and 8 are numbers and column 4 is a date; the others are texts. The rows below
    // must follow the same pattern, as the grid reads them by these definitions.
    for (int column = 0; column < ColumnCount; ++column) {
        const char *type = column % 3 == 2 ? "NR" : column == 4 ? "D8*YYMD" : "";
        text += QStringLiteral("<Colonna Cod=\"C%1\" Txt=\"Colonna %1\" Lun=\"%2\" IO=\"O\" Ogg=\"%3\"/>")
                    .arg(column)
                    .arg(column % 3 == 2 ? "12;2" : "30", QLatin1String(type));
    }
    text += QStringLiteral("</Griglia><Righe>");
    for (int row = 0; row < RowCount; ++row) {
        // Row 13 gives 2944, which makes "2944,74" in a number column, "20241120" in column 4 and
        // "Cliente 2944" elsewhere. The comma is the DSep declared above. Months run from 10 to 12
        // and days from 10 to 27, so neither needs padding.
        const int mixed = int(qint64(row) * 7919 % 100'003);
        text += QStringLiteral("<Riga Fld=\"");
        for (int column = 0; column < ColumnCount; ++column) {
            if (column > 0)
                text += QLatin1Char('|');
            if (column % 3 == 2)
                text += QStringLiteral("%1,%2").arg(mixed).arg(10 + mixed % 90);
            else if (column == 4)
                text += QStringLiteral("2024%1%2").arg(10 + mixed % 3).arg(10 + mixed % 18);
            else
                text += QStringLiteral("Cliente %1").arg(mixed % 5000);
        }
        text += QStringLiteral("\"/>");
    }
    return text + QStringLiteral("</Righe></UiKorvo>");
}

// Takes a grid through the same steps as a host's document: parse it and its setup, then let
// ElaboraXml() build from both. The two documents end with this function, while the grid lives on
// with the caller.
std::unique_ptr<tSchedaDbGrid> openGrid(const QString &text, const QString &setup)
{
    tSchedaDomDocument document, setups;
    document.LoadCustomXml(text, true);
    setups.LoadCustomXml(setup, true);
    auto grid = std::make_unique<tSchedaDbGrid>();
    grid->resize(GridWindowSize);
    grid->ElaboraXml({}, document, setups.root());
    return grid;
}

void documentToPicture(benchmark::State &state)
{
    const QString text = gridDocument();
    const QByteArray bytes = text.toUtf8();
    // A new BareTable each round, so opening and closing its database count as bare cost. The grid
    // too is built and destroyed within its own timing.
    reportRatio(
        state, 2.5, [&] { BareTable().load(bytes); },
        [&] {
            const auto grid = openGrid(text, QStringLiteral("<Setup/>"));
            paint(*grid);
        });
}
BENCHMARK(documentToPicture)->UseManualTime()->Unit(benchmark::kMillisecond);

void scrolledPageWithRules(benchmark::State &state)
{
    const auto grid = openGrid(gridDocument(),
        QStringLiteral("<Setup Styles=\"*ALL={[C2] GT 50000;*SFONDO1;}|C3={[C5] LT 1000;12001;}|C1=*STILE1\"/>"));
    // Read once from the first page. The bare side repaints these cells each round, while the grid
    // moves on to rows it has yet to show.
    const BareCells bare(*grid);
    reportRatio(
        state, 3, [&] { bare.paint(); },
        [&] {
            const int next = grid->topRow() + grid->wholeRowsShown();
            grid->setTopRow(next < RowCount - 100 ? next : 0);
            paint(*grid);
        });
}
BENCHMARK(scrolledPageWithRules)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    toolkit::ProgramApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
