#pragma once

#include "kor_dom_document.h"

#include <functional>

// A document whose root element holds a list of setup nodes. Without a root element it reads as an empty list, and
// changing it does nothing.
class tKorSetupDocument : public tKorDomDocument
{
public:
    int SDNodesLength() const;
    XmlNode SDNodesItem(int Idx) const; // counted from 0

    void SDNodesReset();
    void SDNodesRemove(int Index);
    void SDNodesAdd(const XmlNode &Node); // a deep copy

    // These replace the list by deep copies; the nodes may come from this list itself.
    void SDNodesLoadFrom(const QList<XmlNode> &NL);
    // Sorted by an attribute, nodes without it first. Nodes with equal values end in reverse order.
    void SDNodesLoadSortedFrom(const QList<XmlNode> &NL, const QString &AttrName);

protected:
    void loadSorted(const QList<XmlNode> &nodes, const std::function<QString(const XmlNode &)> &key);
};
