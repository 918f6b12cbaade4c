/*
 * Reads and changes XML nodes through XmlNode and adds rules for names, line breaks and missing
 * nodes. Changes go through a check that throws on an empty node, inside a guarded call; reading
 * an attribute's text skips that check and gives an empty text. Line breaks are settled on
 * reading, not on storing.
 */
#include "xml_attributes.h"

#include "common/log/guarded.h"
#include "common/text/name_markers.h"
#include "common/text/xml_escapes.h"
#include "toolkit/core/error.h"

#include <algorithm>

namespace {

void require(const XmlNode &node)
{
    if (!node)
        throw toolkit::Error(QStringLiteral("There is no XML node."));
}

// Whether a line break stands in the text, written or as a reference. Nearly every value comes through here.
bool hasLineBreak(QStringView text)
{
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text.at(i);
        // Any hex reference counts, even "&#x41;": this test only decides whether withCrLf makes
        // its round trip.
        if (c == u'\n' || c == u'\r' || (c == u'&' && text.mid(i).startsWith(u"&#x")))
            return true;
    }
    return false;
}

QString withCrLf(const QString &text)
{
    return hasLineBreak(text) ? UI_XmlUnescape(UI_XmlEscape(text)) : text;
}

XmlNode createChild(XmlNode parent, const QString &name, const XmlNode &before)
{
    require(parent);
    // A document has room for one root element, and setRoot takes the old one away first.
    if (parent.kind() == XmlNode::Document)
        throw toolkit::Error(QStringLiteral("An XML document gets its root element by setRoot."));
    return parent.insertElement(name, before);
}

} // namespace

QString GetAttributeString(const XmlNode &node, const QString &name)
{
    return guarded(
        "GetAttributeString", [&] { return node ? withCrLf(node.attribute(UI_EncodeSpecialChars(name))) : QString(); });
}

void SetAttributeString(XmlNode node, const QString &name, const QString &value)
{
    guarded("SetAttributeString", [&] {
        require(node);
        node.setAttribute(UI_EncodeSpecialChars(name), value);
    });
}

void RemoveAttribute(XmlNode node, const QString &name)
{
    guarded("RemoveAttribute", [&] {
        require(node);
        // An attribute stored under a marked name must be given with its markers here.
        node.removeAttribute(name);
    });
}

XmlNode GetAttributeNode(const XmlNode &node, const QString &name)
{
    return guarded("GetAttributeNode", [&] {
        require(node);
        return node.attributeNode(name);
    });
}

XmlNode CreateChildElement(XmlNode parent, const QString &name)
{
    return guarded("CreateChildElement", [&] { return createChild(parent, name, XmlNode()); });
}

XmlNode CreateFirstChildElement(XmlNode parent, const QString &name)
{
    return guarded("CreateChildElement", [&] { return createChild(parent, name, parent.firstChild()); });
}

void RemoveAllChildren(XmlNode node)
{
    guarded("RemoveAllChildren", [&] {
        require(node);
        node.removeChildren();
    });
}

QString GetNodeValueDef(const XmlNode &node, const QString &path, const QString &defaultValue)
{
    if (const XmlNode found = node.selectFirst(path))
        return found.text();
    // hasAttribute tells an empty attribute, which counts, from a missing one; GetAttributeString
    // gives an empty text for both.
    return node.hasAttribute(UI_EncodeSpecialChars(path)) ? GetAttributeString(node, path) : defaultValue;
}

int GetChildCount(const XmlNode &node)
{
    return node.childCount();
}

QString GetNodeXml(const XmlNode &node, const QString &declaration)
{
    // Only a declaration without encoding, in double quotes, matches; a text without one gets
    // none.
    return node.toXml().replace(QLatin1String("<?xml version=\"1.0\"?>"), declaration, Qt::CaseInsensitive);
}

int GetMaxNodeDepth(const XmlNode &node, const QString &path)
{
    // The path is applied again from each node found that has children. With "a" and one a inside
    // another, the inner call gives 1 and this one 2.
    const QList<XmlNode> found = node.select(path);
    if (found.isEmpty())
        return 0;
    int deepest = 0;
    for (const XmlNode &child : found) {
        if (child.firstChild())
            deepest = std::max(deepest, GetMaxNodeDepth(child, path));
    }
    return deepest + 1;
}
