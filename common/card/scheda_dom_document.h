#pragma once

#include "common/xml/kor_dom_document.h"
#include "common/xml/kor_setup_document.h"

// The document of cards, sections, setups and their data. Its repairs also save names with characters that XML does
// not allow: they become name markers.
class tSchedaDomDocument : public tKorDomDocument
{
public:
    // Without SegnalaErrore a refused text is neither repaired nor shown: the answer is just false.
    bool LoadCustomXml(const QString &StringaXml, bool SegnalaErrore);

    // How deep a node stands below the root element: 0 for its children, -1 for nodes elsewhere.
    int GetNodeLevel(const XmlNode &Node) const;
};

class tUiSetupDocument : public tKorSetupDocument
{
public:
    // As in the base class; the attribute is read under the name that the host gives it.
    void SDNodesLoadSortedFrom(const QList<XmlNode> &NL, const QString &AttrName);
};
