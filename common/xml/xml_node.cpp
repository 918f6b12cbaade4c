/*
 * Wraps libxml2 nodes as values that count their holders. Reading methods follow the library's own
 * pointers and wrap what they find through sibling(), which hands on the shared tree. Child nodes
 * are put in through link() and taken out through XmlTree::remove(), so that a node which somebody
 * still holds is not freed under them. Text crosses to the library as UTF-8, and names are
 * compared as prefix and local part.
 */
#include "xml_node.h"

#include "common/xml/xml_document.h"
#include "common/xml/xml_serializer.h"
#include "common/xml/xml_tree.h"
#include "toolkit/core/error.h"

#include <QStringList>
#include <libxml/xpath.h>
#include <utility>

namespace {

xmlNodePtr raw(void *node)
{
    return static_cast<xmlNodePtr>(node);
}

const xmlChar *bytes(const QByteArray &text)
{
    return reinterpret_cast<const xmlChar *>(text.constData());
}

QString decoded(const xmlChar *text)
{
    return QString::fromUtf8(reinterpret_cast<const char *>(text));
}

// Without a conversion: every look-up of an attribute comes through here.
bool isSame(QStringView name, const xmlChar *text)
{
    for (qsizetype i = 0; i < name.size(); ++i) {
        const char16_t c = name.at(i).unicode();
        // Up to here each UTF-16 unit was one UTF-8 byte, so i fits both strings. From the first
        // other character on the lengths differ, and the rest is compared decoded.
        if (c >= 0x80)
            return name.mid(i) == decoded(text + i);
        if (c != text[i])
            return false;
    }
    // The stored name may be longer: "ab" passes the loop against "abc" and fails here.
    return text[name.size()] == 0;
}

bool hasName(const xmlNs *space, const xmlChar *local, QStringView name)
{
    // An element in a default namespace has no prefix, so its local name alone must match.
    if (!space || !space->prefix)
        return isSame(name, local);
    // "a:b" gives colon 1 and compares "a" with the prefix and "b" with the local name. The prefix
    // counts here, not the namespace it stands for.
    const qsizetype colon = name.indexOf(u':');
    return colon > 0 && isSame(name.first(colon), space->prefix) && isSame(name.mid(colon + 1), local);
}

// An empty name fits every element; firstElement() and elements() rely on this.
bool isElementNamed(xmlNodePtr node, QStringView name)
{
    return node->type == XML_ELEMENT_NODE && (name.isEmpty() || hasName(node->ns, node->name, name));
}

// A document with any other name in it could never be loaded again.
QByteArray validName(const QString &name)
{
    const QByteArray result = name.toUtf8();
    // The 0 forbids blanks around the name; the library answers 0 for a valid one.
    if (xmlValidateName(bytes(result), 0) != 0)
        throw toolkit::Error(QStringLiteral("Not a name for XML: ") + name);
    return result;
}

xmlAttrPtr findAttribute(void *node, const QString &name)
{
    // Only elements have a list of attributes, so the type must be known before that field is
    // read.
    if (!node || raw(node)->type != XML_ELEMENT_NODE)
        return nullptr;
    for (xmlAttrPtr attribute = raw(node)->properties; attribute; attribute = attribute->next) {
        if (hasName(attribute->ns, attribute->name, name))
            return attribute;
    }
    return nullptr;
}

QString contentOf(xmlNodePtr node)
{
    // The usual attribute and element hold one text node: no need for a joined copy.
    if (node->children && !node->children->next && node->children->type == XML_TEXT_NODE)
        return decoded(node->children->content);
    if (node->type == XML_TEXT_NODE || node->type == XML_CDATA_SECTION_NODE || node->type == XML_COMMENT_NODE)
        return decoded(node->content);
    // The library hands over a new string here, which the caller has to free.
    xmlChar *joined = xmlNodeGetContent(node);
    const QString result = decoded(joined);
    xmlFree(joined);
    return result;
}

// Needs "before" to be null or a child of "parent"; null puts the node at the end.
void link(XmlTree &tree, xmlNodePtr parent, xmlNodePtr node, xmlNodePtr before)
{
    // A node that comes back must leave the set of removed ones, or a later sweep would free it
    // while the tree links to it.
    tree.takeBack(node);
    xmlUnlinkNode(node);
    // Linked by hand: the library joins neighbouring texts and frees one, which somebody may hold.
    node->parent = parent;
    node->next = before;
    // Must follow the unlinking: if the node stood right in front of "before", before->prev would
    // still be the node itself. With children A and C, putting B before C sets B's neighbours to A
    // and C, then A->next and C->prev to B.
    node->prev = before ? before->prev : parent->last;
    (node->prev ? node->prev->next : parent->children) = node;
    (before ? before->prev : parent->last) = node;
}

// Also true when both are the same node, so insert() refuses to put a node into itself as well as
// into its descendants.
bool isInside(xmlNodePtr node, xmlNodePtr ancestor)
{
    for (; node; node = node->parent) {
        if (node == ancestor)
            return true;
    }
    return false;
}

} // namespace

XmlNode::XmlNode(std::shared_ptr<XmlTree> tree, void *node)
    : m_tree(std::move(tree))
    , m_node(node)
{
    // A value without a node lets go of the tree too, so an empty value keeps nothing alive.
    if (m_node)
        XmlTree::hold(m_node);
    else
        m_tree.reset();
}

XmlNode::XmlNode(const XmlNode &other)
    : XmlNode(other.m_tree, other.m_node)
{
}

// Takes over the count of the other value unchanged. That one must become null, or its destructor
// would count down a second time.
XmlNode::XmlNode(XmlNode &&other) noexcept
    : m_tree(std::move(other.m_tree))
    , m_node(std::exchange(other.m_node, nullptr))
{
}

// The parameter is already a counted copy or a moved value. After the swap it carries the old node
// away and releases it, which also covers assignment to itself.
XmlNode &XmlNode::operator=(XmlNode other) noexcept
{
    std::swap(m_tree, other.m_tree);
    std::swap(m_node, other.m_node);
    return *this;
}

XmlNode::~XmlNode()
{
    // Runs before m_tree is destroyed, so the node still exists here even when this is the last
    // value of its tree.
    if (m_node)
        XmlTree::letGo(m_node);
}

XmlNode::Kind XmlNode::kind() const
{
    if (!m_node)
        return None;
    switch (raw(m_node)->type) {
    case XML_DOCUMENT_NODE:
        return Document;
    case XML_ELEMENT_NODE:
        return Element;
    case XML_TEXT_NODE:
        return Text;
    case XML_CDATA_SECTION_NODE:
        return CData;
    case XML_COMMENT_NODE:
        return Comment;
    case XML_ATTRIBUTE_NODE:
        return Attribute;
    // Processing instructions, for example.
    default:
        return Other;
    }
}

QString XmlNode::name() const
{
    const Kind what = kind();
    if (what == Text)
        return QStringLiteral("#text");
    if (what != Element && what != Attribute && what != Other)
        return {};
    // Other kinds share only the first fields of the node structure, and the namespace is not
    // among them.
    const xmlNs *space = what == Other ? nullptr : raw(m_node)->ns;
    const QString local = decoded(raw(m_node)->name);
    return space && space->prefix ? decoded(space->prefix) + QLatin1Char(':') + local : local;
}

QString XmlNode::text() const
{
    return m_node ? contentOf(raw(m_node)) : QString();
}

void XmlNode::setText(const QString &text)
{
    if (!m_node)
        return;
    if (kind() != Element) {
        // An attribute is set through its element, which takes the value literally. A removed
        // attribute has no parent, so nothing happens to it.
        if (kind() == Attribute)
            parent().setAttribute(name(), text);
        else
            xmlNodeSetContent(raw(m_node), bytes(text.toUtf8()));
        return;
    }
    // The old children go through the tree, so whoever holds one can still read it. An empty text
    // adds no text node, and the element is then written as <a/>.
    removeChildren();
    if (!text.isEmpty())
        link(*m_tree, raw(m_node), xmlNewDocText(m_tree->document, bytes(text.toUtf8())), nullptr);
}

QString XmlNode::attribute(const QString &name) const
{
    const xmlAttrPtr attribute = findAttribute(m_node, name);
    // An attribute begins with the same fields as a node, so contentOf() can read its children.
    return attribute ? contentOf(reinterpret_cast<xmlNodePtr>(attribute)) : QString();
}

bool XmlNode::hasAttribute(const QString &name) const
{
    return findAttribute(m_node, name);
}

void XmlNode::setAttribute(const QString &name, const QString &value)
{
    if (!isElement())
        return;
    const QByteArray content = value.toUtf8();
    // The attribute found supplies its own namespace and local name: "xml:lang" is stored as
    // "lang" with the prefix "xml". A new attribute keeps its whole name without a namespace, and
    // hasName() then compares it whole.
    if (const xmlAttrPtr present = findAttribute(m_node, name))
        xmlSetNsProp(raw(m_node), present->ns, present->name, bytes(content));
    else
        xmlNewProp(raw(m_node), bytes(validName(name)), bytes(content));
}

void XmlNode::removeAttribute(const QString &name)
{
    if (const xmlAttrPtr attribute = findAttribute(m_node, name))
        m_tree->remove(reinterpret_cast<xmlNodePtr>(attribute));
}

QStringList XmlNode::attributeNames() const
{
    QStringList names;
    if (isElement()) {
        for (xmlAttrPtr attribute = raw(m_node)->properties; attribute; attribute = attribute->next)
            names << sibling(attribute).name();
    }
    return names;
}

XmlNode XmlNode::attributeNode(const QString &name) const
{
    return sibling(findAttribute(m_node, name));
}

// Wraps any node of the same tree, not just a neighbour; null gives an empty value.
XmlNode XmlNode::sibling(void *node) const
{
    return XmlNode(m_tree, node);
}

XmlNode XmlNode::parent() const
{
    return m_node ? sibling(raw(m_node)->parent) : XmlNode();
}

XmlNode XmlNode::firstChild() const
{
    // The value of an attribute lies in text nodes of its own, which the library replaces when the
    // value is set. They are not handed out, since a holder would lose them.
    return m_node && kind() != Attribute ? sibling(raw(m_node)->children) : XmlNode();
}

XmlNode XmlNode::lastChild() const
{
    return m_node && kind() != Attribute ? sibling(raw(m_node)->last) : XmlNode();
}

XmlNode XmlNode::nextSibling() const
{
    // For an attribute this is the next attribute of the same element.
    return m_node ? sibling(raw(m_node)->next) : XmlNode();
}

XmlNode XmlNode::previousSibling() const
{
    return m_node ? sibling(raw(m_node)->prev) : XmlNode();
}

QList<XmlNode> XmlNode::children() const
{
    QList<XmlNode> result;
    for (XmlNode node = firstChild(); node; node = node.nextSibling())
        result << node;
    return result;
}

int XmlNode::childCount() const
{
    int count = 0;
    if (m_node && kind() != Attribute) {
        for (xmlNodePtr node = raw(m_node)->children; node; node = node->next)
            ++count;
    }
    return count;
}

XmlNode XmlNode::child(int index) const
{
    if (!m_node || index < 0 || kind() == Attribute)
        return {};
    xmlNodePtr node = raw(m_node)->children;
    // Counts from 0 and includes texts and comments: in <a>x<b/></a>, 0 is the text, 1 is b, and 2
    // runs off the end and gives an empty value.
    while (node && index-- > 0)
        node = node->next;
    return sibling(node);
}

XmlNode XmlNode::firstElement() const
{
    return child(QString());
}

XmlNode XmlNode::nextElement() const
{
    xmlNodePtr node = m_node ? raw(m_node)->next : nullptr;
    while (node && node->type != XML_ELEMENT_NODE)
        node = node->next;
    return sibling(node);
}

XmlNode XmlNode::child(const QString &name) const
{
    if (!m_node || kind() == Attribute)
        return {};
    xmlNodePtr node = raw(m_node)->children;
    while (node && !isElementNamed(node, name))
        node = node->next;
    return sibling(node);
}

XmlNode XmlNode::childWith(const QString &name, const QString &attribute, const QString &value) const
{
    for (XmlNode node = firstElement(); node; node = node.nextElement()) {
        // Without hasAttribute() an empty value would also match elements that lack the attribute.
        if (isElementNamed(raw(node.m_node), name) && node.hasAttribute(attribute)
            && node.attribute(attribute) == value)
            return node;
    }
    return {};
}

QList<XmlNode> XmlNode::elements(const QString &name) const
{
    QList<XmlNode> result;
    for (XmlNode node = firstElement(); node; node = node.nextElement()) {
        if (isElementNamed(raw(node.m_node), name))
            result << node;
    }
    return result;
}

QList<XmlNode> XmlNode::select(const QString &path) const
{
    if (!m_node)
        return {};
    const std::unique_ptr<xmlXPathContext, decltype(&xmlXPathFreeContext)> context(
        xmlXPathNewContext(m_tree->document), xmlXPathFreeContext);
    // Keeps the library from printing its message; a path that fails is reported by the exception
    // below.
    context->error = [](void *, xmlErrorPtr) {};
    context->node = raw(m_node);
    const std::unique_ptr<xmlXPathObject, decltype(&xmlXPathFreeObject)> found(
        xmlXPathEvalExpression(bytes(path.toUtf8()), context.get()), xmlXPathFreeObject);
    if (!found)
        throw toolkit::Error(QStringLiteral("Invalid XML path: ") + path);
    QList<XmlNode> result;
    // A path that yields a number or a string, such as count(a), gives an empty list.
    if (found->type == XPATH_NODESET && found->nodesetval) {
        for (int i = 0; i < found->nodesetval->nodeNr; ++i) {
            const xmlNodePtr node = found->nodesetval->nodeTab[i];
            // A namespace is a different structure without the holder count at the same place, and
            // it belongs to the result, so it must not be wrapped.
            if (node->type != XML_NAMESPACE_DECL)
                result << sibling(node);
        }
    }
    return result;
}

XmlNode XmlNode::selectFirst(const QString &path) const
{
    return select(path).value(0);
}

XmlNode XmlNode::appendElement(const QString &name)
{
    return insertElement(name, XmlNode());
}

XmlNode XmlNode::insertElement(const QString &name, const XmlNode &before)
{
    if (!m_node)
        return {};
    // validName() throws before anything is created, so a bad name leaves the tree unchanged.
    const xmlNodePtr node = xmlNewDocNode(m_tree->document, nullptr, bytes(validName(name)), nullptr);
    link(*m_tree, raw(m_node), node, raw(before.m_node));
    return sibling(node);
}

XmlNode XmlNode::append(const XmlNode &node)
{
    return insert(node, XmlNode());
}

XmlNode XmlNode::insert(const XmlNode &node, const XmlNode &before)
{
    if (!m_node || !node)
        return {};
    if (node.m_tree != m_tree) {
        // The copy comes first: if it fails, the original still stands in its own tree.
        const XmlNode copy = insertCopy(node, before);
        XmlNode(node).remove();
        return copy;
    }
    // Would make a ring in the tree, and walks along parents or children would not end.
    if (isInside(raw(m_node), raw(node.m_node)))
        throw toolkit::Error(QStringLiteral("An XML node cannot be put into itself."));
    // A node put before itself already stands there; linking would make it its own neighbour.
    if (!(node == before))
        link(*m_tree, raw(m_node), raw(node.m_node), raw(before.m_node));
    return node;
}

XmlNode XmlNode::appendCopy(const XmlNode &node)
{
    return insertCopy(node, XmlNode());
}

XmlNode XmlNode::insertCopy(const XmlNode &node, const XmlNode &before)
{
    if (!m_node || !node)
        return {};
    // The 1 asks for a deep copy with attributes and descendants, made for the document of this
    // tree.
    const xmlNodePtr copy = xmlDocCopyNode(raw(node.m_node), m_tree->document, 1);
    if (!copy)
        throw std::bad_alloc();
    link(*m_tree, raw(m_node), copy, raw(before.m_node));
    return sibling(copy);
}

void XmlNode::remove()
{
    // The document node belongs to XmlTree, which frees it at its own end.
    if (m_node && kind() != Document)
        m_tree->remove(raw(m_node));
}

void XmlNode::removeChildren()
{
    if (!m_node || kind() == Attribute)
        return;
    // Removing the first child makes the next one first, until none is left.
    while (raw(m_node)->children)
        m_tree->remove(raw(m_node)->children);
}

QString XmlNode::toXml() const
{
    // The declaration appears only when this is the document node; an element is written without
    // it.
    return m_node ? xmlTextOf(raw(m_node), m_tree->hasDeclaration) : QString();
}

XmlDocument XmlNode::copyToDocument() const
{
    XmlDocument document;
    document.node().appendCopy(*this);
    return document;
}
