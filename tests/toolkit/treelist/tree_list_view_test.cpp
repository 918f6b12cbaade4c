#include "sample_tree.h"
#include "toolkit/core/format_settings.h"

#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

std::string shownNodes(const TreeListView &tree)
{
    QStringList texts;
    for (int row = 0; row < tree.nodes().visibleCount(); ++row)
        texts << QString(tree.nodeAt(row)->level(), QLatin1Char('-')) + tree.nodeAt(row)->text(0);
    return texts.join(QLatin1Char(' ')).toStdString();
}

std::string focusedText(const TreeListView &tree)
{
    return tree.focusedNode() ? tree.focusedNode()->text(0).toStdString() : "none";
}

QPoint buttonOf(const TreeListView &tree, int row)
{
    const QRect cell = tree.cellRect(row, 0);
    return QPoint(cell.left() + tree.indentOf(*tree.nodeAt(row)) - TreeListView::IndentWidth / 2, cell.center().y());
}

TEST(TreeListView, KeysAndMouseExpandAndCollapse)
{
    SampleTree tree("a(b(c) d) e(f)");
    tree.show();
    QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, buttonOf(tree, 0));
    EXPECT_EQ(shownNodes(tree), "a -b -d e");
    EXPECT_EQ(focusedText(tree), "none") << "the button took the focus";
    QTest::mouseDClick(tree.viewport(), Qt::LeftButton, {}, tree.cellRect(3, 0).center());
    EXPECT_EQ(shownNodes(tree), "a -b -d e -f");

    const struct
    {
        Qt::Key key;
        const char *nodes;
        const char *focused;
    } steps[] = {
        {Qt::Key_Home, "a -b -d e -f", "a"},
        {Qt::Key_Down, "a -b -d e -f", "b"},
        {Qt::Key_Right, "a -b --c -d e -f", "b"},
        {Qt::Key_Down, "a -b --c -d e -f", "c"},
        {Qt::Key_Left, "a -b --c -d e -f", "b"},
        {Qt::Key_Left, "a -b -d e -f", "b"},
        {Qt::Key_Left, "a -b -d e -f", "a"},
        {Qt::Key_Asterisk, "a -b --c -d e -f", "a"},
        {Qt::Key_Down, "a -b --c -d e -f", "b"},
        {Qt::Key_Down, "a -b --c -d e -f", "c"},
        {Qt::Key_End, "a -b --c -d e -f", "f"},
        {Qt::Key_Minus, "a -b --c -d e -f", "f"},
    };
    for (const auto &step : steps) {
        QTest::keyClick(&tree, step.key);
        EXPECT_EQ(shownNodes(tree), step.nodes) << step.key;
        EXPECT_EQ(focusedText(tree), step.focused) << step.key;
    }
    tree.focusNode(tree.nodeAt(2));
    tree.collapseAll();
    EXPECT_EQ(shownNodes(tree), "a e");
    EXPECT_EQ(focusedText(tree), "a") << "the focus stayed on a hidden node";
}

TEST(TreeListView, ChildrenAreFetchedWhenANodeExpands)
{
    SampleTree tree("a(?) b(?) c");
    QStringList told;
    tree.nodeHandlers.expanding = [&](TreeNode *node, bool &allow) {
        told << QStringLiteral("expanding ") + node->text(0);
        allow = node->text(0) != QLatin1String("b");
        if (!allow || node->firstChild()->text(0) != QLatin1String("?"))
            return;
        tree.nodes().remove(node->firstChild());
        tree.add(node, node->level() < 2 ? QStringLiteral("x(?)") : QStringLiteral("y"));
    };
    tree.nodeHandlers.expanded = [&](TreeNode *node) { told << QStringLiteral("expanded ") + node->text(0); };
    tree.expandAll();
    EXPECT_EQ(shownNodes(tree), "a -x --x ---y b c");
    EXPECT_EQ(told.join(QLatin1Char(' ')).toStdString(),
        "expanding a expanded a expanding x expanded x expanding x expanded x expanding b");

    // Nothing came: the node stays closed, and later ones may come.
    tree.nodeHandlers.expanding = [&](TreeNode *node, bool &) { tree.nodes().remove(node->firstChild()); };
    TreeNode *empty = tree.nodes().top(1);
    tree.expand(empty);
    EXPECT_FALSE(empty->isExpanded());
    tree.add(empty, QStringLiteral("z"));
    EXPECT_EQ(shownNodes(tree), "a -x --x ---y b c");
}

TEST(TreeListView, AFocusMoveMayBeRefusedOrGoElsewhere)
{
    SampleTree tree("a x1 x2 b c");
    tree.show();
    QStringList told;
    tree.nodeHandlers.focusedNodeChanged = [&](TreeNode *before, TreeNode *now) {
        told << (before ? before->text(0) : QStringLiteral("none")) + QLatin1Char('>')
                + (now ? now->text(0) : QStringLiteral("none"));
    };
    // Rows that cannot have the focus are jumped over, as a card does it.
    tree.nodeHandlers.canFocus = [&](TreeNode *node, bool &allow) {
        allow = !node->text(0).startsWith(QLatin1Char('x'));
        if (!allow)
            tree.focusNode(tree.nodes().top(3));
    };
    QTest::keyClick(&tree, Qt::Key_Down);
    QTest::keyClick(&tree, Qt::Key_Down);
    EXPECT_EQ(focusedText(tree), "b");
    QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, tree.cellRect(4, 0).center());
    EXPECT_TRUE(tree.focusNode(tree.nodes().top(4)));
    tree.removeSelection();
    EXPECT_EQ(tree.selectedNode(), nullptr);
    EXPECT_EQ(focusedText(tree), "c");
    tree.nodes().remove(tree.nodes().top(4));
    EXPECT_EQ(focusedText(tree), "b") << "the focus did not pass to a neighbour";
    tree.nodes().clear();
    EXPECT_EQ(told.join(QLatin1Char(' ')).toStdString(), "none>a a>b b>c c>b b>none");
}

TEST(TreeListView, KeysGoOnFromTheNodeThatHidesTheFocus)
{
    SampleTree tree("a b(c d) e");
    tree.nodeHandlers.canFocus = [](TreeNode *node, bool &allow) { allow = !node->hasChildren(); };
    tree.expandAll();
    tree.show();
    tree.focusNode(tree.nodeAt(2));
    tree.collapse(tree.nodeAt(1));
    EXPECT_EQ(focusedText(tree), "c");
    QTest::keyClick(&tree, Qt::Key_Down);
    EXPECT_EQ(focusedText(tree), "e");
}

TEST(TreeListView, GettingTheKeyboardChoosesNoNode)
{
    SampleTree tree("a b");
    tree.show();
    tree.setFocus(Qt::TabFocusReason);
    EXPECT_EQ(focusedText(tree), "none");
}

TEST(TreeListView, SortsSiblingsAndForgetsIt)
{
    SampleTree tree("b(2 10 1) a(z y) C");
    BandedColumn numbers;
    tree.columns().add(numbers);
    for (int index = 0; index < tree.nodes().count(); ++index)
        tree.nodes().at(index)->setValue(1, index % 3);
    tree.expandAll();
    tree.show();
    QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, tree.headerRect(0).center());
    EXPECT_EQ(shownNodes(tree), "a -y -z b -1 -10 -2 C");
    QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, tree.headerRect(0).center());
    EXPECT_EQ(shownNodes(tree), "C b -2 -10 -1 a -z -y");
    const QList<ColumnSort> byText = tree.sorting();

    tree.setSorting({{1, SortOrder::Descending}, {0, SortOrder::Ascending}});
    EXPECT_EQ(shownNodes(tree), "a -z -y C b -10 -2 -1");
    tree.beginUpdate();
    tree.add(nullptr, QStringLiteral("d(k)"));
    EXPECT_EQ(tree.nodes().top(3)->text(0).toStdString(), "d");
    tree.nodes().top(3)->setValue(1, 7);
    tree.endUpdate();
    EXPECT_EQ(tree.nodes().top(0)->text(0).toStdString(), "d") << "not sorted in at the end of the update";

    // The program's comparison is already turned around for descending columns.
    tree.nodeHandlers.compareNodes = [](const TreeNode &one, const TreeNode &other) {
        return int(one.text(0).size() - other.text(0).size());
    };
    tree.setSorting(byText);
    EXPECT_EQ(tree.columns()[1].sort, SortOrder::None);
    EXPECT_EQ(shownNodes(tree), "b -2 -1 -10 a -z -y C d");
    tree.setSorting({});
    EXPECT_EQ(shownNodes(tree), "b -2 -10 -1 a -z -y C d");
}

TEST(TreeListView, TotalsFollowTheNodes)
{
    SampleTree tree("a(?) b(c) d");
    tree.changeOptions().footer = true;
    for (int column = 1; column <= 5; ++column)
        tree.columns().add({});
    const double amounts[] = {10, 1000, 20.5, -3, 1200};
    for (int index = 0; index < tree.nodes().count(); ++index) {
        for (int column = 1; column <= 5; ++column)
            tree.nodes().at(index)->setValue(column, amounts[index]);
    }
    FormatSettings::setCurrent({});
    const QString mask = QStringLiteral("#,##0.00");
    tree.setTotal(1, TotalKind::Sum, mask);
    tree.setTotal(2, TotalKind::Minimum, mask);
    tree.setTotal(3, TotalKind::Maximum, mask);
    tree.setTotal(4, TotalKind::Average, mask);
    tree.setTotal(5, TotalKind::Count, QStringLiteral("0"));
    const auto totals = [&] {
        QStringList texts;
        for (int column = 0; column < tree.columns().count(); ++column)
            texts << tree.totalText(column);
        return texts.join(QLatin1Char('|')).toStdString();
    };
    EXPECT_EQ(totals(), "|1.227,50|-3,00|1.200,00|306,88|4") << "the placeholder counts, or a node is missing";
    tree.nodes().remove(tree.nodes().top(2));
    tree.columns().remove(2);
    EXPECT_EQ(totals(), "|27,50|20,50|9,17|3");
    EXPECT_EQ(tree.nodes().top(0)->value(4).toDouble(), 10) << "the values did not follow their columns";
}

TEST(TreeListView, HandlersShapeTextsAndHeights)
{
    SampleTree tree("a b c d");
    tree.nodeHandlers.nodeHeight = [](const TreeNode &node) { return node.text(0) == QLatin1String("b") ? 0 : -1; };
    tree.nodeHandlers.displayText = [](int, const TreeNode &, QString &text) { text = text.toUpper(); };
    QStringList painted;
    tree.handlers.paintCell = [&](CellPaint &cell) { painted << cell.text; };
    tree.show();
    tree.viewport()->grab();
    EXPECT_EQ(painted.join(QLatin1Char(' ')).toStdString(), "A C D");
    EXPECT_EQ(tree.rowRect(2).top(), tree.rowRect(0).bottom() + 1);
}

TEST(TreeNodeRef, ReadsNoneAfterItsNodeIsGone)
{
    TreeNodes nodes;
    TreeNode *top = nodes.append(nullptr);
    TreeNodeRef below(nodes.append(top));
    const TreeNodeRef same = below;
    EXPECT_TRUE(same);
    nodes.remove(top);
    EXPECT_FALSE(below);
    EXPECT_FALSE(same);
}

} // namespace
