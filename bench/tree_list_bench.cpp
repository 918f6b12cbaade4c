/*
 * Measures building, painting, scrolling and sorting a large tree view. textOf() supplies the cell
 * texts for the view and for the bare versions alike, and makeView() fills a view with them in the
 * same order of numbers. Painting is compared with drawing the visible cells directly, building
 * with plain nested vectors, and sorting with an SQLite query.
 */
#include "ratio.h"
#include "toolkit/treelist/tree_list_view.h"

#include <QApplication>
#include <QPainter>
#include <QScrollBar>
#include <sqlite3.h>

using namespace toolkit;

// A tree of 200,000 nodes: 2,000 top nodes with 99 below each, four columns.

namespace {

constexpr int Tops = 2000, Below = 99, Columns = 4;

// The texts are made once and kept, so both sides pay only for looking them up. They are all
// different, as 7919 and 200003 share no factor. Each column starts one text further on: the last
// node, 199,999, finds text 0 in column 1.
const QString &textOf(int node, int column)
{
    static const QStringList texts = [] {
        QStringList made;
        for (int number = 0; number < Tops * (Below + 1); ++number)
            made << QStringLiteral("node %1 of the tree").arg(number * 7919 % 200003);
        return made;
    }();
    return texts[(node + column) % texts.size()];
}

void fill(TreeListView &view)
{
    // Counts nodes in the order they are added, so top nodes get 0, 100, 200 and so on. build()
    // and sortTexts() work out parents from the same numbering.
    int number = 0;
    const auto append = [&](TreeNode *parent) {
        TreeNode *node = view.nodes().append(parent);
        for (int column = 0; column < Columns; ++column)
            node->setValue(column, textOf(number, column));
        ++number;
        return node;
    };
    view.beginUpdate();
    for (int top = 0; top < Tops; ++top) {
        TreeNode *parent = append(nullptr);
        for (int below = 0; below < Below; ++below)
            append(parent);
    }
    view.endUpdate();
}

std::unique_ptr<TreeListView> makeView()
{
    auto view = std::make_unique<TreeListView>();
    view->resize(1000, 800);
    // Starts at 1, relying on a new view to have one column already.
    for (int column = 1; column < Columns; ++column)
        view->columns().add({});
    // Four columns of 240 take 960 of the 1000 pixels, so each is in view. paintBareCells() has
    // the same width built in.
    for (int column = 0; column < Columns; ++column)
        view->columns().change(column).width = 240;
    fill(*view);
    return view;
}

// The least that a picture of the same cells needs: their backgrounds and their texts.
void paintBareCells(const TreeListView &view, QPixmap &picture)
{
    QPainter painter(&picture);
    // One more than the whole rows, for the one cut off at the lower edge.
    const int rows = view.wholeRowsShown() + 1;
    for (int row = view.topRow(); row < view.topRow() + rows; ++row) {
        for (int column = 0; column < Columns; ++column) {
            const QRect cell(
                column * 240, (row - view.topRow()) * view.defaultRowHeight(), 240, view.defaultRowHeight());
            painter.fillRect(cell, Qt::white);
            painter.drawText(cell, Qt::AlignVCenter, view.nodeAt(row)->text(column));
        }
    }
}

void build(benchmark::State &state)
{
    // The least a tree has to store: values, and children owned by their parent.
    struct BareNode
    {
        std::vector<QVariant> values;
        std::vector<std::unique_ptr<BareNode>> children;
    };
    reportRatio(
        state, 2.5,
        [] {
            BareNode root;
            for (int number = 0; number < Tops * (Below + 1); ++number) {
                // Every hundredth number starts a top node; the rest go below the latest one. So
                // 200 goes to the root and 250 below 200.
                BareNode &parent = number % (Below + 1) == 0 ? root : *root.children.back();
                parent.children.push_back(std::make_unique<BareNode>());
                for (int column = 0; column < Columns; ++column)
                    parent.children.back()->values.push_back(textOf(number, column));
            }
        },
        [] { makeView(); });
}

void firstPicture(benchmark::State &state)
{
    const std::unique_ptr<TreeListView> view = makeView();
    view->show();
    QPixmap picture(view->viewport()->size());
    reportRatio(
        state, 3, [&] { paintBareCells(*view, picture); },
        [&] {
            view->columns().change(0).width = 240; // all places are worked out again
            view->viewport()->render(&picture);
        });
}

void scrolledPage(benchmark::State &state)
{
    const std::unique_ptr<TreeListView> view = makeView();
    // With the children open too, there are 200,000 rows to page through.
    view->expandAll();
    view->show();
    QPixmap picture(view->viewport()->size());
    // Runs before the view moves on, and reads the view's present top row, so it draws the page
    // that the view showed last.
    reportRatio(
        state, 1.5, [&] { paintBareCells(*view, picture); },
        [&] {
            view->verticalScrollBar()->triggerAction(QScrollBar::SliderPageStepAdd);
            view->viewport()->render(&picture);
        });
}

void sortTexts(benchmark::State &state)
{
    const std::unique_ptr<TreeListView> view = makeView();
    sqlite3 *database = nullptr;
    sqlite3_open(":memory:", &database);
    sqlite3_exec(database, "CREATE TABLE nodes(parent INTEGER, text TEXT); BEGIN", nullptr, nullptr, nullptr);
    sqlite3_stmt *insert = nullptr;
    sqlite3_prepare_v2(database, "INSERT INTO nodes VALUES(?, ?)", -1, &insert, nullptr);
    for (int number = 0; number < view->nodes().count(); ++number) {
        const QByteArray text = textOf(number, 1).toUtf8();
        // Top nodes get -1 and the others the position of their top node, so 250 gets 2. Ordering
        // by this first keeps siblings together, and the query sorts texts only among them, as a
        // tree does.
        sqlite3_bind_int(insert, 1, number % (Below + 1) == 0 ? -1 : number / (Below + 1));
        // The bytes are gone after this round of the loop while the binding outlasts the reset, so
        // SQLite has to take a copy.
        sqlite3_bind_text(insert, 2, text, int(text.size()), SQLITE_TRANSIENT);
        sqlite3_step(insert);
        sqlite3_reset(insert);
    }
    sqlite3_finalize(insert);
    sqlite3_exec(database, "COMMIT", nullptr, nullptr, nullptr);
    reportRatio(
        state, 2,
        [&] {
            sqlite3_stmt *select = nullptr;
            sqlite3_prepare_v2(
                database, "SELECT rowid FROM nodes ORDER BY parent, text COLLATE NOCASE", -1, &select, nullptr);
            while (sqlite3_step(select) == SQLITE_ROW)
                benchmark::DoNotOptimize(sqlite3_column_int(select, 0));
            // Each round prepares and finalizes its own statement; all must be finalized before
            // the database is closed at the end.
            sqlite3_finalize(select);
        },
        [&] {
            view->setSorting({{1, SortOrder::Ascending}});
        });
    sqlite3_close(database);
}

BENCHMARK(build)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(firstPicture)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(scrolledPage)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(sortTexts)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
