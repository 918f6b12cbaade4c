/*
 * Parses text with libxml2 into a tree that the nodes share. A load hands the parser UTF-8 bytes,
 * lets handlers note the first fatal error, drops white space and checks the depth. Then it puts a
 * new tree in place, an empty one if the text was refused, so the document can be used after a
 * failure too. The error's byte position is turned back into an offset in the text.
 */
#include "xml_document.h"

#include "xml_serializer.h"
#include "xml_tree.h"

#include <QStringDecoder>
#include <libxml/parser.h>
#include <libxml/parserInternals.h>
#include <mutex>

namespace {

constexpr int DeepestNesting = 1000;
// The bytes are UTF-8 whatever the text declares, hence IGNORE_ENC. HUGE relaxes the parser's own
// limits, so tidy checks the depth. NOERROR and NOWARNING stop the printed messages; noteError
// collects the errors instead.
constexpr int DocumentOptions = XML_PARSE_NONET | XML_PARSE_HUGE | XML_PARSE_IGNORE_ENC | XML_PARSE_NOBLANKS
    | XML_PARSE_NOERROR | XML_PARSE_NOWARNING;

struct FirstError
{
    bool set = false;
    int code = 0;
    std::string reason;
    int line = 0, column = 0;
    qsizetype byte = 0;
};

void keepFirst(FirstError &first, xmlParserCtxtPtr parser, int code, const char *reason, int line, int column)
{
    if (first.set)
        return;
    // consumed counts the bytes that have left the parser's buffer, cur - base those read in the
    // present one.
    const xmlParserInputPtr input = parser->input;
    first = {true, code, reason ? reason : "", line, column,
        input ? qsizetype(input->consumed) + (input->cur - input->base) : 0};
}

void noteError(void *, xmlErrorPtr error)
{
    const auto parser = static_cast<xmlParserCtxtPtr>(error->ctxt);
    // Lesser errors, such as an undeclared namespace prefix, do not make the parser refuse the
    // text.
    if (parser && error->level == XML_ERR_FATAL)
        keepFirst(*static_cast<FirstError *>(parser->_private), parser, error->code, error->message, error->line,
            error->int2);
}

// Entities of their own would let a short text unfold into gigabytes, or read files; no peer uses them.
void refuseEntity(void *context, const xmlChar *, int, const xmlChar *, const xmlChar *, xmlChar *)
{
    const auto parser = static_cast<xmlParserCtxtPtr>(context);
    keepFirst(*static_cast<FirstError *>(parser->_private), parser, XML_ERR_ENTITY_PROCESSING,
        "Documents with entity declarations are not accepted.", parser->input->line, parser->input->col);
    // With wellFormed at 0 the parser returns no document, so load takes the path of a refusal.
    parser->wellFormed = 0;
    xmlStopParser(parser);
}

bool isText(xmlNodePtr node)
{
    return node && (node->type == XML_TEXT_NODE || node->type == XML_CDATA_SECTION_NODE);
}

// Depth first without recursion: first child, else next sibling, else the next sibling of the
// closest ancestor that has one. depth changes by one for each level.
xmlNodePtr following(xmlNodePtr node, int &depth)
{
    if (node->type == XML_ELEMENT_NODE && node->children) {
        ++depth;
        return node->children;
    }
    while (!node->next) {
        node = node->parent;
        --depth;
        if (!node || node->type == XML_DOCUMENT_NODE)
            return nullptr;
    }
    return node->next;
}

// Drops the white space that the parser kept. False when elements are nested too deeply to be walked safely.
bool tidy(xmlDocPtr document)
{
    int depth = 0;
    xmlNodePtr blank = nullptr;
    for (xmlNodePtr node = document->children; node;) {
        // A blank beside text or CDATA is part of a value, as between two CDATA sections, and
        // stays.
        const bool isBlank = xmlIsBlankNode(node) && !isText(node->prev) && !isText(node->next);
        blank = isBlank ? node : nullptr;
        // The step comes before the blank is freed, as it reads the blank's links.
        node = following(node, depth);
        if (blank) {
            xmlUnlinkNode(blank);
            xmlFreeNode(blank);
        }
        if (depth > DeepestNesting)
            return false;
    }
    return true;
}

std::shared_ptr<XmlTree> emptyTree()
{
    return std::make_shared<XmlTree>(xmlNewDoc(nullptr));
}

XmlError describe(const FirstError &first, const QByteArray &bytes, const QString &text)
{
    XmlError error;
    error.code = first.code;
    error.reason = QString::fromStdString(first.reason).trimmed();
    error.line = first.line;
    error.column = first.column;
    QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::ConvertInitialBom); // to count it
    // In "è&" an error behind the "&" stands at byte 3 but at offset 2.
    error.offset = QString(decoder(bytes.first(std::min(first.byte, bytes.size())))).size();
    const qsizetype start = error.offset > 0 ? text.lastIndexOf(QLatin1Char('\n'), error.offset - 1) + 1 : 0;
    const qsizetype end = text.indexOf(QLatin1Char('\n'), error.offset);
    error.sourceLine = text.mid(start, end < 0 ? -1 : end - start).trimmed();
    return error;
}

} // namespace

XmlDocument::XmlDocument()
    : m_tree(emptyTree())
{
}

bool XmlDocument::load(const QString &text)
{
    static std::once_flag initialised;
    std::call_once(initialised, xmlInitParser);

    m_error = {};
    QByteArray bytes = text.toUtf8();
    bytes.replace('\0', '\1'); // both are refused, but 0 would let the parser guess at other encodings
    FirstError first;
    const std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)> parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
    // first is declared before the parser and so outlives it; the handlers reach it through this
    // pointer.
    parser->_private = &first;
    parser->sax->serror = noteError;
    parser->sax->entityDecl = refuseEntity;
    xmlDocPtr document =
        xmlCtxtReadMemory(parser.get(), bytes.constData(), int(bytes.size()), nullptr, nullptr, DocumentOptions);
    if (document && !tidy(document)) {
        keepFirst(first, parser.get(), XML_ERR_INTERNAL_ERROR, "Elements are nested too deeply.", 0, 0);
        xmlFreeDoc(document);
        document = nullptr;
    }
    if (!document) {
        m_tree = emptyTree();
        m_error = describe(first, bytes, text);
        return false;
    }
    m_tree = std::make_shared<XmlTree>(document);
    // The blank keeps "<?xml-stylesheet" from passing as a declaration.
    m_tree->hasDeclaration = bytes.startsWith("<?xml ");
    return true;
}

XmlNode XmlDocument::node() const
{
    return XmlNode(m_tree, m_tree->document);
}

XmlNode XmlDocument::root() const
{
    // Without a root element the pointer is null, which makes an empty node.
    return XmlNode(m_tree, xmlDocGetRootElement(m_tree->document));
}

XmlNode XmlDocument::setRoot(const QString &name)
{
    root().remove();
    return node().appendElement(name);
}

QString XmlDocument::toXml() const
{
    return node().toXml();
}
