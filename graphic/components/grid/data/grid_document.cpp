/*
 * Finds the columns and rows of a table in its XML document and packs or unpacks the bar-separated
 * text of a row. Lists are looked up below the start element, which is the root unless another is
 * given; the root itself still decides whether repeated column lists count. The static methods
 * keep no state, so they serve without a document object.
 */
#include "grid_document.h"

#include "common/text/encoding_info.h"
#include "common/text/xml_escapes.h"
#include "common/xml/xml_attributes.h"

namespace {

QString pipeMarker()
{
    const QChar dollar = encodingInfo().Dollaro;
    return QStringLiteral("_") + dollar + QStringLiteral("_PIPE_") + dollar + QStringLiteral("_");
}

// Documents merged from several ones repeat their columns: only the first list counts.
bool hasOneColumnList(const XmlNode &root)
{
    return GetAttributeString(root, QStringLiteral("Testo")) == QLatin1String("MULTIPLE XML MERGING")
        || GetAttributeString(root.child(QStringLiteral("Service")), QStringLiteral("Funzione"))
               .contains(QLatin1String("MISER_25"));
}

} // namespace

GridDocument::GridDocument(const XmlNode &root, const XmlNode &start)
    : m_root(root)
    , m_start(start ? start : root)
{
}

QList<XmlNode> GridDocument::columns() const
{
    QList<XmlNode> all;
    const QList<XmlNode> lists = m_start.elements(QStringLiteral("Griglia"));
    for (const XmlNode &list : hasOneColumnList(m_root) ? lists.mid(0, 1) : lists)
        all += list.elements(QStringLiteral("Colonna"));
    return all;
}

QList<XmlNode> GridDocument::rows() const
{
    // Without a "Righe" element the document is read as a tree, whose nodes count at any depth if
    // "Fld" is there and not empty.
    if (!m_start.child(QStringLiteral("Righe")))
        return m_start.select(QStringLiteral(".//Oggetto[@Fld!='']"));
    QList<XmlNode> all;
    for (const XmlNode &list : m_start.elements(QStringLiteral("Righe")))
        all += list.elements(QStringLiteral("Riga"));
    return all;
}

bool GridDocument::isAttributeColumn(const XmlNode &column)
{
    return column.attribute(QStringLiteral("Formula")).contains(QLatin1String("ATT("));
}

bool GridDocument::isFormulaColumn(const XmlNode &column)
{
    return !column.attribute(QStringLiteral("Formula")).isEmpty();
}

QStringList GridDocument::values(const QString &fields)
{
    // Splitting comes before the markers turn back into bars, or a bar inside a value would cut it
    // in two. An empty text still gives one empty value.
    QStringList values = fields.split(u'|');
    if (fields.contains(u'_') && fields.contains(QLatin1String("_PIPE_"))) {
        const QString marker = pipeMarker();
        for (QString &value : values)
            value.replace(marker, QLatin1String("|"));
    }
    if (fields.contains(QLatin1String("&#x"))) {
        for (QString &value : values)
            value = UI_XmlUnescape(value);
    }
    return values;
}

QString GridDocument::fields(const QStringList &values)
{
    QStringList fields;
    for (QString value : values)
        fields << UI_XmlEscape(value.replace(u'|', pipeMarker()));
    return fields.join(u'|');
}
