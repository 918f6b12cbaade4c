/*
 * Owns the nodes and translates between them and their positions, counted either over all nodes or
 * over the visible ones. Lists of children know how many nodes they stand for, which lets find()
 * and indexOf() skip whole subtrees, but a changed count has to be passed up through
 * countChanged(). Changed content raises m_revision and, while a comparison is set, notes the
 * parent for sortChanges().
 */
#include "tree_nodes.h"

#include <algorithm>

namespace toolkit {

TreeNodes::TreeNodes()
    : m_root(*this)
{
    // The root stays expanded, or visibleIndexOf() would take every node for hidden.
    m_root.m_expanded = true;
}

void TreeNodes::placesChanged()
{
    if (onChanged)
        onChanged();
}

void TreeNodes::contentChanged(TreeNode *parent)
{
    ++m_revision;
    // The flag lets a parent into the list only once, however many children change before
    // sortChildren() clears it.
    if (m_compare && parent && !std::exchange(parent->m_hasUnsorted, true))
        m_unsorted.emplace_back(parent);
    placesChanged();
}

TreeNode *TreeNodes::append(TreeNode *parent, std::unique_ptr<TreeNode> node)
{
    TreeNode *added = node.get();
    TreeNode *holder = parent ? parent : &m_root;
    added->m_parent = holder;
    added->m_number = ++m_lastNumber;
    const TreeCounts counts = added->counts();
    holder->m_children.append(std::move(node));
    countChanged(holder, counts);
    contentChanged(holder);
    return added;
}

void TreeNodes::remove(TreeNode *node)
{
    const TreeNodeRef ref(node);
    if (onRemoving)
        onRemoving(*node);
    if (!ref)
        return; // gone by what heard of it
    TreeNode *parent = node->m_parent;
    // Taken while the node is still in place. The node itself is destroyed at the end of the
    // method, after onChanged has seen the tree without it.
    const TreeCounts counts = node->counts();
    const std::unique_ptr<TreeNode> removed = parent->m_children.take(*node);
    countChanged(parent, -counts);
    // A node is expanded only while it has children, so later ones start out hidden. The root is
    // exempt.
    if (!parent->hasChildren() && parent != &m_root)
        parent->m_expanded = false;
    contentChanged(nullptr);
}

void TreeNodes::clear()
{
    const TreeNodeRef root(&m_root);
    if (onRemoving)
        onRemoving(m_root);
    if (!root)
        return; // the whole tree went with its view
    // Destroyed last, when the tree is already seen empty.
    const TreeSiblings removed = std::exchange(m_root.m_children, TreeSiblings());
    contentChanged(nullptr);
}

void TreeNodes::removeColumn(int column)
{
    for (TreeNode *node = after(nullptr); node; node = after(node)) {
        if (size_t(column) < node->m_values.size())
            node->m_values.erase(node->m_values.begin() + column);
    }
    contentChanged(nullptr);
}

// The children of this node now stand for more or fewer nodes; so do all above it.
void TreeNodes::countChanged(TreeNode *parent, TreeCounts difference)
{
    for (TreeNode *node = parent; node->m_parent; node = node->m_parent) {
        // What happens below a collapsed node changes nothing visible further up: a leaf added
        // there counts {1, 1} for its parent, but {1, 0} from there on.
        if (!node->m_expanded)
            difference.visible = 0;
        node->m_parent->m_children.countChanged(*node, difference);
    }
}

TreeNode *TreeNodes::find(int index, int TreeCounts::*count) const
{
    if (index < 0 || index >= m_root.m_children.counts().*count)
        return nullptr;
    TreeNode *node = m_root.m_children.holderOf(index, count);
    // Each step picks the child whose subtree holds the index and goes on with the rest. With A
    // holding two leaves and B one, index 4 skips the 3 nodes of A, leaving 1 within B, and after
    // B itself 0, which is B's leaf.
    while (index > 0) {
        --index; // the node itself
        node = node->m_children.holderOf(index, count);
    }
    return node;
}

int TreeNodes::indexOf(const TreeNode *node, int TreeCounts::*count) const
{
    // The way back adds, at each level, the node itself and all that its earlier siblings stand
    // for: B's leaf there gives -1 + 1 + (1 + 3) = 4. None and the root give -1.
    int index = -1;
    for (; node && node->m_parent; node = node->m_parent)
        index += 1 + node->m_parent->m_children.countsBefore(*node).*count;
    return index;
}

int TreeNodes::indexOf(const TreeNode *node) const
{
    return indexOf(node, &TreeCounts::all);
}

int TreeNodes::visibleIndexOf(const TreeNode *node) const
{
    for (const TreeNode *above = node ? node->m_parent : nullptr; above; above = above->m_parent) {
        if (!above->m_expanded)
            return -1;
    }
    return indexOf(node, &TreeCounts::visible);
}

TreeNode *TreeNodes::after(const TreeNode *node) const
{
    if (!node)
        return m_root.firstChild();
    if (node->hasChildren())
        return node->firstChild();
    // Climbs until some ancestor has a next sibling. It stops at the root, which has no parent to
    // ask for siblings.
    for (; node->m_parent; node = node->m_parent) {
        if (TreeNode *next = node->nextSibling())
            return next;
    }
    return nullptr;
}

void TreeNodes::setExpanded(TreeNode *node, bool expanded)
{
    if (node->m_expanded == expanded || !node->hasChildren())
        return;
    const int below = node->m_children.counts().visible;
    node->m_expanded = expanded;
    const TreeCounts difference{0, expanded ? below : -below};
    // The node's own entry is changed directly: countChanged() called with the node would find it
    // collapsed already and drop the visible difference.
    node->m_parent->m_children.countChanged(*node, difference);
    countChanged(node->m_parent, difference);
    placesChanged();
}

void TreeNodes::sort(const Compare &compare)
{
    m_compare = compare;
    sortChildren(m_root);
    // Hidden lists are sorted as well, so expanding needs no sorting later, and the noted parents
    // are done with.
    for (TreeNode *node = after(nullptr); node; node = after(node))
        sortChildren(*node);
    m_unsorted.clear();
    placesChanged();
}

void TreeNodes::sortChanges()
{
    if (m_unsorted.empty())
        return;
    while (!m_unsorted.empty()) {
        const TreeNodeRef parent = m_unsorted.back();
        // Taken off before sorting, so a parent whose comparison throws is not tried again until
        // it is noted anew.
        m_unsorted.pop_back();
        if (parent)
            sortChildren(*parent);
    }
    placesChanged();
}

void TreeNodes::sortChildren(TreeNode &parent)
{
    parent.m_hasUnsorted = false;
    if (parent.childCount() < 2)
        return;
    // A list of its own: a comparison that throws leaves the old order.
    std::vector<TreeNode *> nodes = parent.m_children.toList();
    // The order of appending comes first, and the stable sort keeps it among nodes that compare as
    // equal.
    std::sort(nodes.begin(), nodes.end(),
        [](const TreeNode *one, const TreeNode *other) { return one->m_number < other->m_number; });
    if (m_compare)
        std::stable_sort(nodes.begin(), nodes.end(),
            [this](const TreeNode *one, const TreeNode *other) { return m_compare(*one, *other) < 0; });
    parent.m_children.reorder(nodes);
}

} // namespace toolkit
