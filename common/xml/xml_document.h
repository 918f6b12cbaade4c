#pragma once

#include "xml_node.h"

// Where and why a text was refused.
struct XmlError
{
    int code = 0;
    QString reason;
    int line = 0;
    int column = 0;
    qsizetype offset = -1; // in the text, counted in characters from 0
    QString sourceLine;
};

// An XML document. Loads strictly: what a conforming parser refuses is refused, with the place of the error. Each load
// makes a new tree, so nodes of the former one stay as they were. Copies share the tree.
class XmlDocument
{
public:
    XmlDocument(); // without a root element

    // The declared encoding is ignored: the text is decoded already. White space between elements is dropped.
    // A refused text leaves an empty document.
    bool load(const QString &text);
    const XmlError &error() const { return m_error; } // of the last load

    XmlNode node() const; // the document itself, parent of the root element
    XmlNode root() const;
    XmlNode setRoot(const QString &name); // in place of the present one

    // Without indentation; begins with <?xml version="1.0"?> when the loaded text had a declaration.
    QString toXml() const;

private:
    std::shared_ptr<XmlTree> m_tree;
    XmlError m_error;
};
