#pragma once

#include "tree_node.h"

#include <functional>

namespace toolkit {

// The nodes of a tree, in two orders that both follow the present sorting: all of them, each before its children,
// and the visible ones, which no collapsed node hides. Both are counted and looked up by index at any moment,
// also while a walk adds, deletes and expands.
class TreeNodes
{
public:
    TreeNodes();

    // As the last child; without a parent as the last top node.
    TreeNode *append(TreeNode *parent, std::unique_ptr<TreeNode> node = std::make_unique<TreeNode>());
    // With everything below it.
    void remove(TreeNode *node);
    void clear();
    void removeColumn(int column);

    int count() const { return m_root.m_children.counts().all; }
    int visibleCount() const { return m_root.m_children.counts().visible; }
    // None outside the order, -1 for a node that is not visible.
    TreeNode *at(int index) const { return find(index, &TreeCounts::all); }
    TreeNode *visibleAt(int index) const { return find(index, &TreeCounts::visible); }
    int indexOf(const TreeNode *node) const;
    int visibleIndexOf(const TreeNode *node) const;
    // The next one of all; the first one after none, none after the last.
    TreeNode *after(const TreeNode *node) const;

    int topCount() const { return m_root.childCount(); }
    TreeNode *top(int place) const { return m_root.child(place); }

    // A node without children is never expanded.
    void setExpanded(TreeNode *node, bool expanded);

    // The comparison answers below, above or zero; equal nodes stand in the order in which they were appended, and
    // without comparison all do. Each node's children are sorted for themselves.
    using Compare = std::function<int(const TreeNode &, const TreeNode &)>;
    void sort(const Compare &compare);
    // Sorts in what was appended or got other values since; costs no more than those nodes and their siblings.
    void sortChanges();

    // Grows with every node added or deleted and every value set, not with expanding and sorting.
    unsigned revision() const { return m_revision; }

    // For the view: called after every change, and before a node is deleted with all below it, or the invisible
    // root's children all at once.
    std::function<void()> onChanged;
    std::function<void(TreeNode &)> onRemoving;

private:
    friend class TreeNode;

    // The parent of the top nodes; never seen outside.
    class Root : public TreeNode
    {
    public:
        explicit Root(TreeNodes &tree)
            : m_tree(tree)
        {
        }
        TreeNodes *tree() const override { return &m_tree; }

    private:
        TreeNodes &m_tree;
    };

    TreeNode *find(int index, int TreeCounts::*count) const;
    int indexOf(const TreeNode *node, int TreeCounts::*count) const;
    void countChanged(TreeNode *parent, TreeCounts difference);
    void sortChildren(TreeNode &parent);
    void placesChanged();
    void contentChanged(TreeNode *parent);

    Root m_root;
    unsigned m_lastNumber = 0;
    unsigned m_revision = 0;
    Compare m_compare;
    std::vector<TreeNodeRef> m_unsorted; // whose children have changed since they were sorted
};

} // namespace toolkit
