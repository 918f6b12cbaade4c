#include "toolkit/treelist/tree_list_view.h"

#include <QTest>
#include <gtest/gtest.h>
#include <random>

using namespace toolkit;

// Random operations on a tree list, checked against the plainest tree there can be.

namespace {

struct PlainNode
{
    int id = 0;
    QString text;
    PlainNode *parent = nullptr;
    bool expanded = false;
    std::vector<std::unique_ptr<PlainNode>> children;
};

bool refusesFocus(const QString &text)
{
    return text.startsWith(QLatin1Char('x'));
}

class PlainTree
{
public:
    PlainTree() { m_root.expanded = true; }

    std::vector<PlainNode *> all() { return list(false); }
    std::vector<PlainNode *> visible() { return list(true); }

    PlainNode *append(PlainNode *parent, int id, const QString &text)
    {
        PlainNode *holder = parent ? parent : &m_root;
        holder->children.push_back(std::make_unique<PlainNode>());
        PlainNode *node = holder->children.back().get();
        node->id = id;
        node->text = text;
        node->parent = holder;
        m_needsSorting |= m_updating && m_direction != 0;
        if (!m_updating && m_direction != 0)
            sortChildren(*holder);
        return node;
    }

    void remove(PlainNode *node)
    {
        if (m_focused && isWithin(m_focused, node))
            moveFocusOutOf(node);
        PlainNode *parent = node->parent;
        std::erase_if(parent->children, [&](const auto &child) { return child.get() == node; });
        if (parent->children.empty() && parent != &m_root)
            parent->expanded = false;
    }

    void expand(PlainNode *node) { node->expanded = !node->children.empty(); }

    void collapse(PlainNode *node)
    {
        const bool hidesFocus = node->expanded && m_focused != node && m_focused && isWithin(m_focused, node);
        node->expanded = false;
        if (hidesFocus)
            focus(node);
    }

    bool focus(PlainNode *node)
    {
        if (node && node != m_focused && refusesFocus(node->text))
            return false;
        m_focused = node;
        return true;
    }
    PlainNode *focused() const { return m_focused; }

    void setUpdating(bool updating)
    {
        m_updating = updating;
        if (!updating && std::exchange(m_needsSorting, false))
            sortAll(m_root);
    }

    void sort(int direction)
    {
        m_direction = direction;
        m_needsSorting = m_updating;
        if (!m_updating)
            sortAll(m_root);
    }

private:
    std::vector<PlainNode *> list(bool onlyVisible)
    {
        std::vector<PlainNode *> nodes;
        collect(m_root, onlyVisible, nodes);
        return nodes;
    }

    static void collect(PlainNode &node, bool onlyVisible, std::vector<PlainNode *> &nodes)
    {
        if (onlyVisible && !node.expanded)
            return;
        for (const auto &child : node.children) {
            nodes.push_back(child.get());
            collect(*child, onlyVisible, nodes);
        }
    }

    static bool isWithin(const PlainNode *node, const PlainNode *top)
    {
        while (node && node != top)
            node = node->parent;
        return node;
    }

    void moveFocusOutOf(PlainNode *node)
    {
        const std::vector<PlainNode *> rows = visible();
        const auto place = std::find(rows.begin(), rows.end(), node);
        PlainNode *heir = nullptr;
        if (!m_updating && place != rows.end()) {
            const auto next = std::find_if(place, rows.end(), [&](PlainNode *row) { return !isWithin(row, node); });
            heir = next != rows.end() ? *next : place != rows.begin() ? *(place - 1) : nullptr;
        }
        if (!focus(heir))
            m_focused = nullptr;
    }

    void sortChildren(PlainNode &parent)
    {
        std::sort(parent.children.begin(), parent.children.end(),
            [](const auto &one, const auto &other) { return one->id < other->id; });
        std::stable_sort(parent.children.begin(), parent.children.end(), [this](const auto &one, const auto &other) {
            return m_direction * one->text.compare(other->text, Qt::CaseInsensitive) < 0;
        });
    }

    void sortAll(PlainNode &parent)
    {
        sortChildren(parent);
        for (const auto &child : parent.children)
            sortAll(*child);
    }

    PlainNode m_root;
    PlainNode *m_focused = nullptr;
    bool m_updating = false;
    bool m_needsSorting = false;
    int m_direction = 0;
};

class TreePair
{
public:
    TreePair(unsigned seed, size_t leastNodes)
        : m_random(seed)
        , m_leastNodes(leastNodes)
    {
        view.resize(300, 200);
        view.nodeHandlers.canFocus = [](TreeNode *node, bool &allow) { allow = !refusesFocus(node->text(0)); };
        view.show();
    }

    void step()
    {
        const std::vector<PlainNode *> all = plain.all();
        const int place = all.empty() ? -1 : int(m_random() % all.size());
        PlainNode *node = place < 0 ? nullptr : all[size_t(place)];
        TreeNode *same = view.nodes().at(place);
        const unsigned action = m_random() % 100;
        if (action < 24 || all.size() < m_leastNodes) {
            const bool top = !node || m_random() % 4 != 0;
            const QString text = QChar(QLatin1Char(char('p' + m_random() % 10))) + QString::number(m_random() % 50);
            plain.append(top ? nullptr : node, ++m_lastId, text);
            TreeNode *added = view.nodes().append(top ? nullptr : same);
            added->setValue(0, text);
            added->setValue(1, m_lastId);
        } else if (action < 48) {
            plain.remove(node);
            view.nodes().remove(same);
        } else if (action < 60) {
            plain.expand(node);
            view.expand(same);
        } else if (action < 70) {
            plain.collapse(node);
            view.collapse(same);
        } else if (action < 80) {
            EXPECT_EQ(plain.focus(node), view.focusNode(same));
        } else if (action < 94) {
            pressArrow(m_random() % 2 ? 1 : -1);
        } else if (action < 97) {
            m_updating = !m_updating;
            plain.setUpdating(m_updating);
            m_updating ? view.beginUpdate() : view.endUpdate();
        } else {
            sort(int(m_random() % 3) - 1);
        }
    }

    // Outside an update the view sorts when it is next looked at.
    void settle() { view.topRow(); }

    void compareFocus() { EXPECT_EQ(idOf(plain.focused()), idOf(view.focusedNode())); }

    void compareOrders()
    {
        const std::vector<PlainNode *> all = plain.all();
        ASSERT_EQ(view.nodes().count(), int(all.size()));
        for (int index = 0; index < int(all.size()); ++index) {
            const TreeNode *node = view.nodes().at(index);
            ASSERT_EQ(idOf(node), idOf(all[size_t(index)])) << index;
            ASSERT_EQ(view.nodes().indexOf(node), index);
        }
        const std::vector<PlainNode *> rows = plain.visible();
        ASSERT_EQ(view.nodes().visibleCount(), int(rows.size()));
        for (int row = 0; row < int(rows.size()); ++row) {
            ASSERT_EQ(idOf(view.nodeAt(row)), idOf(rows[size_t(row)])) << row;
            ASSERT_EQ(view.nodes().visibleIndexOf(view.nodeAt(row)), row);
        }
    }

    TreeListView view;
    PlainTree plain;

private:
    static int idOf(const PlainNode *node) { return node ? node->id : 0; }
    static int idOf(const TreeNode *node) { return node ? node->value(1).toInt() : 0; }

    void sort(int direction)
    {
        m_direction = direction;
        plain.sort(direction);
        view.setSorting(direction == 0
                ? QList<ColumnSort>()
                : QList<ColumnSort>{{0, direction > 0 ? SortOrder::Ascending : SortOrder::Descending}});
    }

    void pressArrow(int step)
    {
        const std::vector<PlainNode *> rows = plain.visible();
        // From a hidden node the way goes on at the one that hides it.
        const PlainNode *start = plain.focused();
        const auto place = [&] { return std::find(rows.begin(), rows.end(), start); };
        while (start && place() == rows.end())
            start = start->parent;
        const int row = start ? int(place() - rows.begin()) + step : 0;
        plain.focus(rows[size_t(std::clamp(row, 0, int(rows.size()) - 1))]);
        QTest::keyClick(&view, step > 0 ? Qt::Key_Down : Qt::Key_Up);
    }

    std::mt19937 m_random;
    size_t m_leastNodes;
    int m_lastId = 0;
    int m_direction = 0;
    bool m_updating = false;
};

void run(int steps, size_t leastNodes)
{
    constexpr unsigned Seed = 20240611;
    SCOPED_TRACE(testing::Message() << "seed " << Seed << ", at least " << leastNodes << " nodes");
    TreePair trees(Seed, leastNodes);
    for (int step = 0; step < steps && !testing::Test::HasFailure(); ++step) {
        SCOPED_TRACE(testing::Message() << "step " << step);
        trees.step();
        trees.settle();
        trees.compareFocus();
        if (step % 100 == 0)
            trees.compareOrders();
        if (step % 1000 == 0)
            trees.view.viewport()->grab();
    }
}

TEST(TreeListView, StaysInStepWithAPlainTree)
{
    run(97000, 30);
    run(3000, 800); // enough top nodes for several blocks of siblings
}

} // namespace
