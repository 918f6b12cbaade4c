// What a grid of 1,000,000 cells costs to look at, against painting the texts that are seen and nothing else.
#include "grid_picture.h"
#include "ratio.h"
#include "toolkit/application/program_application.h"

using namespace toolkit;

namespace {

constexpr int RowCount = 100'000;
// Counts _ID too: nine fields are filled below, and the tenth numbers itself.
constexpr int ColumnCount = 10;

// Belongs to main(), which sets it before the benchmarks run; openGrid() relies on that.
LocalTable *bigTable = nullptr;

void fill(LocalTable &table)
{
    std::vector<FieldDefinition> fields{{QStringLiteral("_ID"), FieldType::AutoIncrement}};
    for (int column = 1; column < ColumnCount; ++column)
        fields.push_back({QStringLiteral("_C%1").arg(column), column % 3 ? FieldType::String : FieldType::Float});
    table.create(fields, LocalTable::Storage::Memory);
    const ControlsOff off(table);
    for (int row = 0; row < RowCount; ++row) {
        table.insert();
        for (int column = 1; column < ColumnCount; ++column) {
            // Columns 3, 6 and 9 are numbers in steps of a quarter, from 0 to 2499.75: row 1 gives
            // 7.75.
            if (column % 3)
                table.field(column).setValue(QStringLiteral("Customer %1").arg(row * 7919 % 100'003));
            else
                table.field(column).setValue(row * 31 % 10'000 / 4.0);
        }
        table.post();
    }
}

std::unique_ptr<GridView> openGrid()
{
    auto grid = std::make_unique<GridView>();
    // Ends when the function returns. The view itself stays on the heap when its pointer is handed
    // over, so the data referred to here are still there.
    const GridUpdate update(grid->data());
    grid->data().setTable(bigTable);
    grid->createColumns();
    grid->resize(GridWindowSize);
    return grid;
}

void firstPicture(benchmark::State &state)
{
    // The cells are copied out, so the grid they came from may go at once.
    const BareCells bare(*openGrid());
    int row = 0;
    reportRatio(
        state, 3, [&] { bare.paint(); },
        [&] {
            // Other rows each time, as the view remembers texts that it has painted.
            const auto grid = openGrid();
            // Top rows run 100, 200 and so on to 99,800, then 0, which leaves enough rows below to
            // fill the window.
            grid->setTopRow(row = (row + 100) % (RowCount - 100));
            paint(*grid);
        });
}
BENCHMARK(firstPicture)->UseManualTime()->Unit(benchmark::kMillisecond);

void scrolledPage(benchmark::State &state)
{
    const auto grid = openGrid();
    // Painted once before the timing, so that the costs of a first picture stay out of the rounds.
    paint(*grid);
    const BareCells bare(*grid);
    reportRatio(
        state, 1.5, [&] { bare.paint(); },
        [&] {
            // The next page starts with the first row that wasn't wholly shown, and near the end
            // it goes back to row 0.
            const int next = grid->topRow() + grid->wholeRowsShown();
            grid->setTopRow(next < RowCount - 100 ? next : 0);
            paint(*grid);
        });
}
BENCHMARK(scrolledPage)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    ProgramApplication application(argc, argv);
    LocalTable table;
    fill(table);
    bigTable = &table;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
