/*
 * Treats the root element's children as a list, which loading empties before it copies the given
 * nodes in one by one; the sorted load reads its keys ahead of that.
 */
#include "kor_setup_document.h"

#include <algorithm>

int tKorSetupDocument::SDNodesLength() const
{
    return root().childCount();
}

XmlNode tKorSetupDocument::SDNodesItem(int Idx) const
{
    return root().child(Idx);
}

void tKorSetupDocument::SDNodesReset()
{
    root().removeChildren();
}

void tKorSetupDocument::SDNodesRemove(int Index)
{
    SDNodesItem(Index).remove();
}

void tKorSetupDocument::SDNodesAdd(const XmlNode &Node)
{
    root().appendCopy(Node);
}

void tKorSetupDocument::SDNodesLoadFrom(const QList<XmlNode> &NL)
{
    SDNodesReset();
    for (const XmlNode &node : NL)
        SDNodesAdd(node);
}

void tKorSetupDocument::SDNodesLoadSortedFrom(const QList<XmlNode> &NL, const QString &AttrName)
{
    loadSorted(NL, [&](const XmlNode &node) { return node.attribute(AttrName); });
}

void tKorSetupDocument::loadSorted(const QList<XmlNode> &nodes, const std::function<QString(const XmlNode &)> &key)
{
    struct Entry
    {
        QString key;
        XmlNode node;
    };
    QList<Entry> entries;
    // Backwards: peers expect the last of several equal keys in front.
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node)
        entries.append({key(*node), *node});
    // Being stable, the sort keeps the reversed order of equal keys: A=1, B=1, C=2 enters as C, B,
    // A and ends as B, A, C. Keys compare as text, so "10" comes before "9".
    std::stable_sort(entries.begin(), entries.end(), [](const Entry &a, const Entry &b) { return a.key < b.key; });
    SDNodesReset();
    for (const Entry &entry : entries)
        SDNodesAdd(entry.node);
}
