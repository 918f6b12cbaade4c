#include "tests/support/pictures.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/treelist/tree_list_view.h"

#include <QPainter>
#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

TreeNode *add(TreeListView &tree, TreeNode *parent, const QString &text, double amount = 0, const QString &town = {})
{
    TreeNode *node = tree.nodes().append(parent);
    node->setValue(0, text);
    node->setValue(1, town);
    node->setValue(2, amount);
    return node;
}

QPixmap folder()
{
    QPixmap picture(16, 16);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    painter.fillRect(2, 4, 12, 9, QColor(235, 190, 90));
    painter.fillRect(2, 3, 5, 2, QColor(215, 165, 60));
    return picture;
}

TEST(TreeListView, Picture)
{
    TreeListView tree;
    tree.resize(560, 340);
    tree.changeOptions().footer = true;
    tree.columns().change(0).caption = QStringLiteral("Customers");
    tree.columns().change(0).band = Band::Left;
    BandedColumn column;
    column.caption = QStringLiteral("Town");
    column.width = 170;
    tree.columns().add(column);
    column.caption = QStringLiteral("Open\namount");
    column.alignment = Qt::AlignRight;
    column.width = 110;
    tree.columns().add(column);
    tree.setTotal(2, TotalKind::Sum, QStringLiteral("#,##0.00"));
    const int image = tree.addImage(folder());
    tree.nodeHandlers.displayText = [](int column, const TreeNode &node, QString &text) {
        if (column == 2)
            text = formatNumber(QStringLiteral("#,##0.00"), node.value(2).toDouble());
    };
    tree.handlers.paintCell = [&](CellPaint &cell) { cell.font.setBold(tree.nodeAt(cell.row)->hasChildren()); };
    const char *towns[] = {"Brescia", "Milano", "Torino", "Verona"};
    for (int group = 0; group < 6; ++group) {
        TreeNode *node = add(tree, nullptr, QStringLiteral("Region %1").arg(group + 1), 1200.5 * group);
        node->setImage(image);
        for (int customer = 0; customer < 3; ++customer) {
            TreeNode *child = add(tree, node, QStringLiteral("Customer %1").arg(customer + 1), 99.95 * customer,
                QString::fromLatin1(towns[(group + customer) % 4]));
            if (customer == 1)
                add(tree, child, QStringLiteral("Branch"), 12, QStringLiteral("Como"));
        }
    }
    tree.expand(tree.nodes().top(0));
    tree.expandAll(tree.nodes().top(1));
    tree.show();
    tree.setFocus();
    tree.focusNode(tree.nodeAt(2));
    QTest::mouseMove(tree.viewport(), tree.cellRect(5, 1).center());
    for (qreal scale : {1.0, 1.5, 2.0})
        savePictureOf(tree, QStringLiteral("tree_%1").arg(qRound(scale * 100)), scale);
}

} // namespace
