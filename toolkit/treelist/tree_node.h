#pragma once

#include "tree_siblings.h"

#include <QString>
#include <QVariant>

namespace toolkit {

class TreeNodes;

// A node of a tree: one value for each column, pictures, and its place among the others. Programs derive their own
// nodes from it. Nodes belong to their TreeNodes, which also adds and removes them.
class TreeNode
{
public:
    TreeNode() = default;
    virtual ~TreeNode();
    TreeNode(const TreeNode &) = delete;
    TreeNode &operator=(const TreeNode &) = delete;

    // None while it has not been added to one.
    virtual TreeNodes *tree() const { return m_parent ? m_parent->tree() : nullptr; }
    // None for a top node.
    TreeNode *parent() const;
    // 0 for a top node.
    int level() const;
    bool isBelow(const TreeNode *ancestor) const;

    bool hasChildren() const { return m_children.size() > 0; }
    int childCount() const { return m_children.size(); }
    TreeNode *child(int place) const { return m_children.at(place); }
    TreeNode *firstChild() const { return m_children.first(); }
    TreeNode *lastChild() const { return m_children.last(); }
    TreeNode *nextSibling() const { return m_parent->m_children.after(*this); }
    TreeNode *previousSibling() const { return m_parent->m_children.before(*this); }
    bool isExpanded() const { return m_expanded; }

    // A text, a number or nothing.
    const QVariant &value(int column) const;
    void setValue(int column, const QVariant &value);
    QString text(int column) const { return value(column).toString(); }

    // Numbers of the view's pictures, -1 for none; the second one shows while the node has the focus.
    int image() const { return m_image; }
    int focusedImage() const { return m_focusedImage; }
    void setImage(int image) { setImages(image, image); }
    void setImages(int image, int focusedImage);

    // Stands for children that nobody has fetched yet, and counts in no total.
    bool isPlaceholder() const { return m_placeholder; }
    void setPlaceholder(bool placeholder) { m_placeholder = placeholder; }

private:
    friend class TreeNodeRef;
    friend class TreeNodes;
    friend class TreeSiblings;

    TreeCounts counts() const
    {
        return {1 + m_children.counts().all, 1 + (m_expanded ? m_children.counts().visible : 0)};
    }

    TreeNode *m_parent = nullptr; // the invisible root for top nodes
    TreeSiblings m_children;
    unsigned m_block = 0; // where the parent's list of children holds this one
    unsigned m_place = 0;
    unsigned m_number = 0; // counts up in the order of appending
    int m_image = -1;
    int m_focusedImage = -1;
    bool m_expanded = false;
    bool m_placeholder = false;
    bool m_hasUnsorted = false; // among the children
    std::vector<QVariant> m_values;
    std::shared_ptr<TreeNode *> m_self; // made for the first reference
};

// A reference that reads none once its node is deleted: for whatever outlives a call that may change the tree.
class TreeNodeRef
{
public:
    TreeNodeRef() = default;
    TreeNodeRef(TreeNode *node);

    TreeNode *get() const { return m_node ? *m_node : nullptr; }
    operator TreeNode *() const { return get(); }
    TreeNode *operator->() const { return get(); }

private:
    std::shared_ptr<TreeNode *> m_node;
};

} // namespace toolkit
