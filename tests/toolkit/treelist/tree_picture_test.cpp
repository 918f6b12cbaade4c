#include "tests/support/pictures.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/treelist/tree_list_view.h"

#include <QPainter>
#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

// Draws a tree as users see it into the folder of pictures, at the usual scales.

namespace {

QPixmap folder()
{
    QPixmap picture(16, 16);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    painter.fillRect(1, 4, 13, 9, QColor(235, 190, 90));
    painter.fillRect(1, 3, 5, 2, QColor(215, 165, 60));
    return picture;
}

void addColumns(TreeListView &tree)
{
    tree.columns().change(0).caption = QStringLiteral("Customers");
    tree.columns().change(0).band = Band::Left;
    BandedColumn column;
    column.caption = QStringLiteral("Town");
    column.width = 150;
    column.filterable = column.filtered = true;
    tree.columns().add(column);
    column = {};
    column.caption = QStringLiteral("Open\namount");
    column.alignment = Qt::AlignRight;
    column.width = 110;
    tree.columns().add(column);
    column.caption = QStringLiteral("Orders");
    column.band = Band::Right;
    column.width = 70;
    tree.columns().add(column);
    tree.setTotal(2, TotalKind::Sum, QStringLiteral("#,##0.00"));
    tree.setTotal(3, TotalKind::Count);
}

void addNodes(TreeListView &tree)
{
    const char *towns[] = {"Brescia", "Milano", "Torino", "Verona"};
    const int image = tree.addImage(folder());
    for (int region = 1; region <= 12; ++region) {
        TreeNode *top = tree.nodes().append(nullptr);
        top->setValue(0, QStringLiteral("Region %1").arg(region));
        top->setImage(image);
        for (int customer = 1; customer <= 3; ++customer) {
            TreeNode *node = tree.nodes().append(top);
            node->setValue(0, QStringLiteral("Customer %1").arg(customer));
            node->setValue(1, QString::fromLatin1(towns[(region + customer) % 4]));
            node->setValue(2, region * 1299.95 / customer);
            node->setValue(3, customer * region);
            if (customer == 2)
                tree.nodes().append(node)->setValue(0, QStringLiteral("Branch"));
        }
    }
}

TEST(TreeListView, PicturesAtUsualScales)
{
    TreeListView tree;
    tree.resize(560, 360);
    tree.changeOptions().footer = true;
    addColumns(tree);
    addNodes(tree);
    tree.nodeHandlers.displayText = [](int column, const TreeNode &node, QString &text) {
        if (column == 2 && !text.isEmpty())
            text = formatNumber(QStringLiteral("#,##0.00"), node.value(column).toDouble());
    };
    tree.handlers.paintCell = [&](CellPaint &cell) { cell.font.setBold(tree.nodeAt(cell.row)->hasChildren()); };
    tree.expandAll(tree.nodes().top(0));
    tree.expand(tree.nodes().top(2));
    tree.setSorting({{0, SortOrder::Ascending}});
    tree.show();
    tree.setFocus();
    tree.focusNode(tree.nodeAt(2));
    QTest::mouseMove(tree.viewport(), tree.cellRect(7, 1).center());
    for (int percent : {100, 150, 200})
        savePictureOf(tree, QStringLiteral("tree_list_%1").arg(percent), percent / 100.0);
}

} // namespace
