#include "grid_view_fixture.h"
#include "tests/support/pictures.h"

using namespace toolkit;

TEST_F(GridViewTest, Pictures)
{
    show();
    grid->changeOptions().footer = true;
    grid->changeGridOptions().groupByBox = true;
    grid->changeGridOptions().groupByHint = QStringLiteral("Drag a column header here to group by that column");
    grid->changeGridOptions().edits = true;
    savePictureOf(window, QStringLiteral("grid_plain"));

    GridTotal total;
    total.item = Amount;
    total.footer = total.group = TotalKind::Sum;
    total.format = QStringLiteral("#,##0.00");
    grid->data().setTotal(total);
    grid->data().groupBy(City, 0);
    grid->data().expandAll();
    grid->focusCell(2, Customer);
    for (int percent : {100, 150, 200})
        savePictureOf(window, QStringLiteral("grid_groups_%1").arg(percent), percent / 100.0);
}
