#pragma once

#include <QList>
#include <QString>
#include <memory>

class XmlDocument;
struct XmlTree; // the tree that nodes share; only xml_node.cpp and xml_document.cpp know its engine

// A node of an XML tree as a value: cheap to copy, "==" is identity. It keeps its tree alive, so it stays valid when
// it is removed and when its document loads another text. An empty node reads as empty everywhere.
//
// Names are taken as they are (see xml_attributes.h for names that hold other characters). Never build a path from a
// text that came from outside: compare attribute values in code, or use childWith.
class XmlNode
{
public:
    enum Kind { None, Document, Element, Text, CData, Comment, Attribute, Other };

    XmlNode() = default;
    XmlNode(const XmlNode &other);
    XmlNode(XmlNode &&other) noexcept;
    XmlNode &operator=(XmlNode other) noexcept;
    ~XmlNode();

    explicit operator bool() const { return m_node; }
    friend bool operator==(const XmlNode &a, const XmlNode &b) { return a.m_node == b.m_node; }

    Kind kind() const;
    bool isElement() const { return kind() == Element; }
    QString name() const;

    // All text below the node, or the value of a text or attribute node.
    QString text() const;
    void setText(const QString &text); // of an element: replaces its content

    QString attribute(const QString &name) const; // empty when missing
    bool hasAttribute(const QString &name) const;
    void setAttribute(const QString &name, const QString &value);
    void removeAttribute(const QString &name);
    QStringList attributeNames() const; // in document order
    XmlNode attributeNode(const QString &name) const;

    XmlNode parent() const;
    XmlNode firstChild() const;
    XmlNode lastChild() const;
    XmlNode nextSibling() const;
    XmlNode previousSibling() const;
    QList<XmlNode> children() const;
    int childCount() const;
    XmlNode child(int index) const;

    XmlNode firstElement() const;
    XmlNode nextElement() const;
    XmlNode child(const QString &name) const; // the first element of that name
    XmlNode childWith(const QString &name, const QString &attribute, const QString &value) const;
    QList<XmlNode> elements(const QString &name = QString()) const; // all elements without a name

    // XPath 1.0, relative to this node.
    QList<XmlNode> select(const QString &path) const;
    XmlNode selectFirst(const QString &path) const;

    XmlNode appendElement(const QString &name);
    XmlNode insertElement(const QString &name, const XmlNode &before); // at the end when "before" is empty
    // Takes the node from where it stands. A node of another tree is copied here and removed there; the answer is
    // the node that now stands here.
    XmlNode append(const XmlNode &node);
    XmlNode insert(const XmlNode &node, const XmlNode &before);
    // A deep copy; the original stays.
    XmlNode appendCopy(const XmlNode &node);
    XmlNode insertCopy(const XmlNode &node, const XmlNode &before);

    // Takes the node out of its tree; whoever still holds it can go on reading it.
    void remove();
    void removeChildren();

    QString toXml() const;

    // A new document that holds a deep copy of this node.
    XmlDocument copyToDocument() const;

private:
    friend class XmlDocument;
    XmlNode(std::shared_ptr<XmlTree> tree, void *node);
    XmlNode sibling(void *node) const;

    std::shared_ptr<XmlTree> m_tree;
    void *m_node = nullptr;
};
