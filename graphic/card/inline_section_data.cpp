/*
 * Turns the data nodes that a card document carries into one text in the form of an answer, with
 * the XML declaration in front. Depending on tag and content, a node is wrapped as plain text, put
 * as an object into a new document, or copied as a document with its Service element completed.
 * The pieces are joined in the order of the nodes, then formulas in brackets are solved once over
 * the whole. Two smaller builders make a document of functions to play and a text section of raw
 * nodes.
 */
#include "inline_section_data.h"

#include "common/functions/function_groups.h"
#include "common/text/encoding_info.h"
#include "common/xml/xml_attributes.h"
#include "common/xml/xml_document.h"
#include "graphic/shell/card_window.h"
#include "section_function.h"
#include "section_page.h"
#include "toolkit/core/format_settings.h"

#include <QRegularExpression>

namespace {

// The node is a handle, so attributes set through this copy land in its document. A reader like
// setDataSeparators takes comma and point where these attributes are missing, so the current
// separators are written down here.
void completeSeparators(XmlNode service)
{
    const toolkit::FormatSettings settings = toolkit::FormatSettings::current();
    // Presence counts, not content: a document that states its own separator keeps it.
    if (!service.hasAttribute(QStringLiteral("DSep")))
        service.setAttribute(QStringLiteral("DSep"), settings.dataDecimalSeparator);
    if (!service.hasAttribute(QStringLiteral("TSep")))
        service.setAttribute(QStringLiteral("TSep"), settings.dataThousandsSeparator);
}

XmlNode firstContent(const XmlNode &data)
{
    return data.firstElement(); // behind comments
}

// A document inside the document, with the function that it came from.
void addDocument(XmlNode content, InlineData &result)
{
    XmlNode service = content.child(QStringLiteral("Service"));
    if (!service)
        service = CreateFirstChildElement(content, QStringLiteral("Service"));
    completeSeparators(service);
    // Wrapped cards keep their function under this name, so that it is not asked for twice.
    const QString kept = GetAttributeString(service, QStringLiteral("xFunzione"));
    // The kept function takes the place of whatever Funzione held. One document with an SP key is
    // enough to set hasSearch for the whole result.
    if (!kept.isEmpty()) {
        service.setAttribute(QStringLiteral("Funzione"), kept);
        service.removeAttribute(QStringLiteral("xFunzione"));
        result.hasSearch = result.hasSearch || !GetFunctionKeyValue(kept, QStringLiteral("SP")).isEmpty();
    }
    // The first document that has a function names it for the whole result; later ones only add
    // their text.
    if (result.function.isEmpty())
        result.function = GetAttributeString(service, QStringLiteral("Funzione"));
    result.text += content.toXml();
}

// A single object needs a document around it.
void addObject(const XmlNode &object, InlineData &result)
{
    XmlDocument document;
    XmlNode root = document.setRoot(QStringLiteral("UIKorvo"));
    completeSeparators(root.appendElement(QStringLiteral("Service")));
    root.appendCopy(object);
    result.text += document.toXml();
}

bool holdsItsOwnBrackets(const QString &tag)
{
    // Data of these tags skip solvedForBuilding, so their brackets reach the section unchanged.
    static const QStringList tags = {QStringLiteral("MAT"), QStringLiteral("CHA"), QStringLiteral("BTN"),
        QStringLiteral("INP"), QStringLiteral("HTM"), QStringLiteral("TXT")};
    return tags.contains(tag);
}

// Functions keep their variables until they run: by then these may name what the user is on.
QString solvedForBuilding(tSchedaTabSheet &page, QString text)
{
    constexpr QChar kept(0xE000); // stands for a bracket
    static const QRegularExpression function(QStringLiteral("\\bExec=\"[^\"]*\""));
    // The iterator runs over its own copy because text changes in the loop. One character replaces
    // one bracket, so positions found in the copy still fit text. In Exec="F(A;B;C) 1([X])" the
    // bracket is hidden, in Text="[X]" it is left to be solved.
    for (auto match = function.globalMatch(QString(text)); match.hasNext();) {
        const QRegularExpressionMatch found = match.next();
        text.replace(found.capturedStart(), found.capturedLength(),
            found.captured().replace(QLatin1Char('['), kept)); // of the same length
    }
    return page.card()->SolveFormula(text, &page, ttXml).replace(kept, QLatin1Char('['));
}

} // namespace

InlineData inlineSectionData(tSchedaTabSheet &page, const QString &tag, const QList<XmlNode> &data)
{
    InlineData result;
    for (const XmlNode &node : data) {
        const XmlNode content = firstContent(node);
        if (tag == QLatin1String("TXT")) {
            // The first child is taken whatever its kind, since plain text is no element and
            // firstContent would pass over it.
            if (node.childCount() > 0)
                result.text += QStringLiteral("<Text>") + node.firstChild().toXml() + QStringLiteral("</Text>");
        } else if (!content) {
            continue;
        } else if (content.name() == QLatin1String("Oggetto")) {
            addObject(content, result);
        } else {
            // The definition stays as it is: the section may be loaded from it again.
            const XmlDocument copy = content.copyToDocument();
            addDocument(copy.root(), result);
        }
    }
    // Leaves before the declaration is added, or a section without data would no longer have an
    // empty text.
    if (result.text.isEmpty())
        return result;
    if (!holdsItsOwnBrackets(tag) && page.card())
        result.text = solvedForBuilding(page, result.text);
    result.text.prepend(xmlDeclaration());
    return result;
}

QString functionsToPlay(const QList<XmlNode> &data)
{
    XmlDocument document;
    XmlNode root = document.setRoot(QStringLiteral("Base"));
    root.setAttribute(QStringLiteral("Testo"), QStringLiteral("Xml sezione EMU normalizzato"));
    for (const XmlNode &node : data) {
        const QString function = withTypedKeys(GetAttributeString(node, QStringLiteral("Funzione")));
        // The list ends at the first node without a function: of F1, none, F2 only F1 is played.
        if (function.isEmpty())
            break;
        root.appendElement(QStringLiteral("Oggetto")).setAttribute(QStringLiteral("Exec"), function);
    }
    return root.childCount() > 0 ? xmlDeclaration() + root.toXml() : QString();
}

QString asTextSection(const QList<XmlNode> &nodes)
{
    QString text;
    for (const XmlNode &node : nodes)
        text += node.toXml();
    return xmlDeclaration() + QStringLiteral("<Text>") + text + QStringLiteral("</Text>");
}
