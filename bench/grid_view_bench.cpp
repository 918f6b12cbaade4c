// What a grid of 1,000,000 cells costs to look at, against painting the texts that are seen and nothing else.
#include "ratio.h"
#include "toolkit/application/program_application.h"
#include "toolkit/gridview/grid_view.h"

#include <QImage>
#include <QPainter>

using namespace toolkit;

namespace {

constexpr int RowCount = 100'000;
constexpr int ColumnCount = 10;
constexpr QSize WindowSize(1010, 700);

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
    const GridUpdate update(grid->data());
    grid->data().setTable(bigTable);
    grid->createColumns();
    grid->resize(WindowSize);
    return grid;
}

QImage &picture()
{
    static QImage image(WindowSize, QImage::Format_RGB32);
    return image;
}

// The grid without its scroll bars, whose look belongs to the style.
void paint(GridView &grid)
{
    grid.viewport()->render(&picture(), {}, {}, QWidget::DrawChildren);
}

// Background and text of each cell that the grid shows, read beforehand.
struct BareCells
{
    explicit BareCells(const GridView &grid)
    {
        const QRect area = grid.rowsRect();
        for (int row = grid.topRow(); !grid.rowRect(row).isEmpty() && grid.rowRect(row).top() < area.bottom(); ++row) {
            for (int column = 0; column < ColumnCount; ++column)
                cells.push_back({grid.cellRect(row, column), grid.data().displayText(row, column)});
        }
    }

    void paint() const
    {
        QPainter painter(&picture());
        for (const auto &[rect, text] : cells) {
            painter.fillRect(rect, Qt::white);
            painter.drawText(rect.adjusted(6, 0, -6, 0), Qt::AlignVCenter | Qt::AlignLeft, text);
        }
    }

    std::vector<std::pair<QRect, QString>> cells;
};

void firstPicture(benchmark::State &state)
{
    const BareCells bare(*openGrid());
    int row = 0;
    reportRatio(
        state, 3, [&] { bare.paint(); },
        [&] {
            // Other rows each time, as the view remembers texts that it has painted.
            const auto grid = openGrid();
            grid->setTopRow(row = (row + 100) % (RowCount - 100));
            paint(*grid);
        });
}
BENCHMARK(firstPicture)->UseManualTime()->Unit(benchmark::kMillisecond);

void scrolledPage(benchmark::State &state)
{
    const auto grid = openGrid();
    paint(*grid);
    const BareCells bare(*grid);
    reportRatio(
        state, 1.5, [&] { bare.paint(); },
        [&] {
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
