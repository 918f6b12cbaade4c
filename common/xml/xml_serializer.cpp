/*
 * Turns a node into text by walking it recursively and appending UTF-8 to one string, which is
 * decoded once at the end. writeNode() chooses by the type of node and passes elements to
 * writeElement(), which calls it back for attributes and children. Texts and attribute values are
 * escaped on the way, while comments and CDATA sections go out as they are stored. Kinds without a
 * case of their own write nothing.
 */
#include "xml_serializer.h"

#include <string>
#include <string_view>

namespace {

std::string_view view(const xmlChar *text)
{
    // The library may leave a content null, and a string_view must not be built from that.
    return text ? std::string_view(reinterpret_cast<const char *>(text)) : std::string_view();
}

void writeEscaped(std::string &out, std::string_view text, bool inAttribute)
{
    // Going by bytes is enough: all bytes of a longer UTF-8 character are 0x80 or above and match
    // none of the cases.
    for (const char c : text) {
        switch (c) {
        case '&':
            out += "&amp;";
            break;
        case '<':
            out += "&lt;";
            break;
        case '>':
            out += "&gt;";
            break;
        case '"':
            out += inAttribute ? "&quot;" : "\"";
            break;
        // A parser turns a bare carriage return into a line feed, in texts too, so it needs a
        // reference everywhere.
        case '\r':
            out += "&#xD;";
            break;
        // In an attribute a parser would read a bare line break or tab as a space.
        case '\n':
            out += inAttribute ? "&#xA;" : "\n";
            break;
        case '\t':
            out += inAttribute ? "&#x9;" : "\t";
            break;
        default:
            // Other control characters cannot stand in XML in any form.
            if (static_cast<unsigned char>(c) >= ' ')
                out += c;
        }
    }
}

void writeName(std::string &out, const xmlNs *space, const xmlChar *name)
{
    if (space && space->prefix) {
        out += view(space->prefix);
        out += ':';
    }
    out += view(name);
}

// The parser leaves every "&" of a namespace as a reference.
std::string namespaceName(const xmlNs &space)
{
    std::string name(view(space.href));
    constexpr std::string_view reference = "&#38;";
    // "a&#38;b" is found at 1; four characters after the "&" go, which leaves "a&b". The step past
    // the "&" keeps the result from being read again, and writeEscaped() later makes it "&amp;".
    for (size_t found = 0; (found = name.find(reference, found)) != std::string::npos; ++found)
        name.erase(found + 1, reference.size() - 1);
    return name;
}

void writeNode(std::string &out, xmlNodePtr node);

void writeElement(std::string &out, xmlNodePtr node)
{
    out += '<';
    writeName(out, node->ns, node->name);
    // Only the namespaces declared on this very element; inherited ones are not repeated.
    for (const xmlNs *space = node->nsDef; space; space = space->next) {
        out += " xmlns";
        if (space->prefix)
            out.append(":").append(view(space->prefix));
        out += "=\"";
        writeEscaped(out, namespaceName(*space), true);
        out += '"';
    }
    for (xmlAttrPtr attribute = node->properties; attribute; attribute = attribute->next) {
        out += ' ';
        writeNode(out, reinterpret_cast<xmlNodePtr>(attribute));
    }
    // An element that holds an empty text node is not empty in this sense and gets a closing tag.
    if (!node->children) {
        out += "/>";
        return;
    }
    out += '>';
    for (xmlNodePtr child = node->children; child; child = child->next)
        writeNode(out, child);
    out += "</";
    writeName(out, node->ns, node->name);
    out += '>';
}

void writeNode(std::string &out, xmlNodePtr node)
{
    switch (node->type) {
    case XML_ELEMENT_NODE:
        writeElement(out, node);
        break;
    case XML_ATTRIBUTE_NODE:
        writeName(out, node->ns, node->name);
        out += "=\"";
        for (xmlNodePtr child = node->children; child; child = child->next)
            writeEscaped(out, view(child->content), true);
        out += '"';
        break;
    case XML_TEXT_NODE:
        writeEscaped(out, view(node->content), false);
        break;
    case XML_CDATA_SECTION_NODE:
        out.append("<![CDATA[").append(view(node->content)).append("]]>");
        break;
    case XML_COMMENT_NODE:
        out.append("<!--").append(view(node->content)).append("-->");
        break;
    case XML_PI_NODE:
        out.append("<?").append(view(node->name)).append(" ").append(view(node->content)).append("?>");
        break;
    case XML_DOCUMENT_NODE:
        for (xmlNodePtr child = node->children; child; child = child->next)
            writeNode(out, child);
        break;
    default:
        break;
    }
}

} // namespace

QString xmlTextOf(xmlNodePtr node, bool withDeclaration)
{
    std::string out;
    // A single element never gets the declaration, whatever the flag says.
    if (node->type == XML_DOCUMENT_NODE && withDeclaration)
        out += "<?xml version=\"1.0\"?>";
    writeNode(out, node);
    return QString::fromUtf8(out.data(), qsizetype(out.size()));
}
