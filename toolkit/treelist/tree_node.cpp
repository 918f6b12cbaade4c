/*
 * Tells where a node stands among the others, keeps its values and pictures, and reports changes
 * to the TreeNodes it belongs to, if any. Top nodes hang below an invisible root, which parent()
 * and level() leave out.
 */
#include "tree_node.h"

#include "tree_nodes.h"

namespace toolkit {

TreeNode::~TreeNode()
{
    // Every TreeNodeRef to this node shares this pointer, so all of them read none from now on.
    if (m_self)
        *m_self = nullptr;
}

TreeNode *TreeNode::parent() const
{
    return m_parent && m_parent->m_parent ? m_parent : nullptr;
}

int TreeNode::level() const
{
    int level = 0;
    for (const TreeNode *node = parent(); node; node = node->parent())
        ++level;
    return level;
}

bool TreeNode::isBelow(const TreeNode *ancestor) const
{
    // Follows m_parent to the invisible root, so every node in the tree is below that root, as
    // clear() needs. No node is below itself.
    const TreeNode *node = m_parent;
    while (node && node != ancestor)
        node = node->m_parent;
    return node;
}

const QVariant &TreeNode::value(int column) const
{
    static const QVariant none;
    return size_t(column) < m_values.size() ? m_values[size_t(column)] : none;
}

void TreeNode::setValue(int column, const QVariant &value)
{
    if (m_values.size() <= size_t(column))
        m_values.resize(size_t(column) + 1);
    m_values[size_t(column)] = value;
    if (TreeNodes *nodes = tree())
        nodes->contentChanged(m_parent);
}

void TreeNode::setImages(int image, int focusedImage)
{
    m_image = image;
    m_focusedImage = focusedImage;
    if (TreeNodes *nodes = tree())
        nodes->placesChanged();
}

TreeNodeRef::TreeNodeRef(TreeNode *node)
{
    if (!node)
        return;
    if (!node->m_self)
        node->m_self = std::make_shared<TreeNode *>(node);
    m_node = node->m_self;
}

} // namespace toolkit
