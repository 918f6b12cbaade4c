/*
 * Turns a cover node into plain text with CRLF line ends: the headers that are not empty, then one
 * line for each row.
 */
#include "section_cover.h"

#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"

QString coverText(const XmlNode &cover)
{
    const QString lineEnd = QStringLiteral("\r\n");
    QString text;
    for (const char *header : {"T01", "T02", "T03", "T04"}) {
        const QString line = GetAttributeString(cover, QString::fromLatin1(header));
        if (!line.isEmpty())
            text += line + lineEnd;
    }
    // The blank line before the rows depends on T04 alone; after T01 to T03 without it, the rows
    // follow directly.
    if (!GetAttributeString(cover, QStringLiteral("T04")).isEmpty())
        text += lineEnd;
    for (const XmlNode &row : cover.select(QStringLiteral("Righe/Riga"))) {
        const QStringList fields = entriesUntilEmpty(GetAttributeString(row, QStringLiteral("Fld")), QLatin1Char('|'));
        // "Name|A|B" becomes "Name:  A  B  ", with the two spaces after the last value as well.
        for (qsizetype i = 0; i < fields.size(); ++i)
            text += fields.at(i) + (i == 0 ? QStringLiteral(":  ") : QStringLiteral("  "));
        text += lineEnd;
    }
    return text;
}
