#pragma once

#include <atomic>
#include <cstdint>
#include <libxml/tree.h>
#include <unordered_set>

// Owns one libxml2 document and the nodes that were taken out of it. Each node counts the XmlNode values that hold it
// (in the field that the library leaves to its callers), so that removed nodes which nobody holds are freed.
struct XmlTree
{
    explicit XmlTree(xmlDocPtr document);
    ~XmlTree();
    XmlTree(const XmlTree &) = delete;
    XmlTree &operator=(const XmlTree &) = delete;

    // Unlinks the node and keeps it while it is held.
    void remove(xmlNodePtr node);
    // To be told before a node is linked into the tree: it may be a removed one that comes back.
    void takeBack(xmlNodePtr node) { m_removed.erase(node); }

    static void hold(void *node);
    static void letGo(void *node) noexcept;

    xmlDocPtr document;
    bool hasDeclaration = false;

private:
    void freeUnheld();

    std::unordered_set<xmlNodePtr> m_removed;
    size_t m_nextSweep = 64;
};
