/*
 * Counts holders in the nodes themselves and frees removed nodes in sweeps. remove() sets a node
 * aside, and once enough have gathered, freeUnheld() frees those without a holder. letGo() only
 * counts down, so a node may outlast its last holder until a sweep or the end of the tree.
 */
#include "xml_tree.h"

#include <algorithm>

namespace {

// "_private" is the first field of every kind of node.
std::atomic_ref<void *> counter(void *node)
{
    return std::atomic_ref(static_cast<xmlNodePtr>(node)->_private);
}

std::uintptr_t holders(void *node)
{
    return reinterpret_cast<std::uintptr_t>(counter(node).load());
}

void addHolders(void *node, int change)
{
    const std::atomic_ref<void *> count = counter(node);
    void *before = count;
    // A void pointer has no atomic addition. A failed exchange reloads "before", and the sum is
    // tried again; -1 wraps around as unsigned, so 3 becomes 2.
    while (!count.compare_exchange_weak(
        before, reinterpret_cast<void *>(reinterpret_cast<std::uintptr_t>(before) + change))) { }
}

// One holder deep inside keeps the whole subtree, because freeing the top would free that node
// too.
bool isHeld(xmlNodePtr node)
{
    if (holders(node))
        return true;
    if (node->type != XML_ELEMENT_NODE)
        return false;
    for (xmlAttrPtr attribute = node->properties; attribute; attribute = attribute->next) {
        if (holders(attribute))
            return true;
    }
    for (xmlNodePtr child = node->children; child; child = child->next) {
        if (isHeld(child))
            return true;
    }
    return false;
}

void freeNode(xmlNodePtr node)
{
    if (node->type == XML_ATTRIBUTE_NODE)
        xmlFreeProp(reinterpret_cast<xmlAttrPtr>(node));
    else
        xmlFreeNode(node);
}

} // namespace

XmlTree::XmlTree(xmlDocPtr document)
    : document(document)
{
}

XmlTree::~XmlTree()
{
    // Unlinked nodes are out of reach for xmlFreeDoc(). They go first, since their names may lie
    // in the dictionary of the document.
    std::for_each(m_removed.begin(), m_removed.end(), freeNode);
    xmlFreeDoc(document);
}

void XmlTree::remove(xmlNodePtr node)
{
    xmlUnlinkNode(node);
    m_removed.insert(node);
    if (m_removed.size() >= m_nextSweep)
        freeUnheld();
}

void XmlTree::freeUnheld()
{
    std::erase_if(m_removed, [](xmlNodePtr node) {
        if (isHeld(node))
            return false;
        freeNode(node);
        return true;
    });
    // With 100 nodes still held, the next sweep waits for 200, so held nodes are not checked again
    // at every removal.
    m_nextSweep = std::max<size_t>(64, m_removed.size() * 2);
}

void XmlTree::hold(void *node)
{
    addHolders(node, 1);
}

void XmlTree::letGo(void *node) noexcept
{
    addHolders(node, -1);
}
