/*
 * Takes one shown grid through an open editor, a range, groups, group footers and filters, and
 * saves pictures on the way, some at 100, 150 and 200 percent. Each state is built on the one
 * before, so the order counts: the editor is closed before a range is selected, and grouping is
 * cleared before the filter pictures. Nothing here compares the pictures.
 */
#include "grid_view_fixture.h"
#include "tests/support/pictures.h"

using namespace toolkit;

// Look at these in build/pictures after changing how the grid paints.
TEST_F(GridViewTest, Pictures)
{
    show();
    grid->changeOptions().footer = true;
    grid->changeGridOptions().groupByBox = true;
    grid->changeGridOptions().groupByHint = QStringLiteral("Drag a column header here to group by that column");
    grid->changeGridOptions().edits = true;
    GridTotal total;
    total.item = Amount;
    total.footer = total.group = TotalKind::Sum;
    total.format = QStringLiteral("#,##0.00");
    grid->data().setTotal(total);

    grid->focusCell(2, City);
    auto city = std::make_unique<ComboCellEditor>();
    // The list is cleared first, or a second opening would offer each city twice. The edit keeps
    // its address when the unique_ptr moves into the grid below, so the captured pointer stays
    // good.
    QObject::connect(&city->edit(), &DropDownEdit::popupOpening, grid, [edit = &city->edit()] {
        edit->list()->clear();
        edit->list()->addItems({QStringLiteral("Bari"), QStringLiteral("Milano"), QStringLiteral("Roma")});
    });
    grid->setEditor(City, std::move(city));
    press(Qt::Key_F2);
    press(Qt::Key_F4);
    for (int percent : {100, 150, 200})
        savePictureOf(window, QStringLiteral("grid_editor_%1").arg(percent), percent / 100.0);
    press(Qt::Key_Escape);
    press(Qt::Key_Escape);

    // Left, top, right and bottom, in places of visible columns: with Id hidden this is Customer
    // to Amount, rows 1 to 3.
    grid->selectRange({1, 1, 4, 3});
    savePictureOf(window, QStringLiteral("grid_range"), 2);

    grid->data().groupBy(City, 0);
    grid->data().expandAll();
    grid->focusCell(2, Customer);
    for (int percent : {100, 150, 200})
        savePictureOf(window, QStringLiteral("grid_groups_%1").arg(percent), percent / 100.0);
    grid->data().groupBy(Paid, 1);
    grid->data().expandAll();
    grid->changeGridOptions().groupFooters = true;
    savePictureOf(window, QStringLiteral("grid_footers"), 2);

    grid->changeGridOptions().groupFooters = false;
    grid->data().clearGrouping();
    FilterNode node;
    node.item = City;
    node.value = QStringLiteral("Roma");
    GridFilter filter;
    filter.root.nodes = {node};
    grid->data().setFilter(filter);
    grid->filterUi().openList(City);
    for (int percent : {100, 150, 200})
        savePictureOf(window, QStringLiteral("grid_filter_%1").arg(percent), percent / 100.0);
    press(Qt::Key_Escape);
    FilterNode group;
    group.join = FilterJoin::Or;
    group.nodes = {node, node};
    // The first copy turns into a condition on the day, the second stays the one on Roma.
    group.nodes[0].item = Day;
    group.nodes[0].op = FilterOperator::LastMonth;
    filter.root.nodes.push_back(group);
    grid->data().setFilter(filter);
    grid->filterUi().openConditions(-1);
    savePictureOf(window, QStringLiteral("grid_conditions"), 2);
}
