/*
 * Converts line breaks and tabs to character references and back, by replacing them one kind after
 * the other in a copy.
 */
#include "xml_escapes.h"

namespace {

const QLatin1String lineBreak("&#xD;&#xA;");
const QLatin1String tab("&#x9;");

} // namespace

QString UI_XmlEscape(const QString &text)
{
    QString result = text;
    // Must come first: otherwise the CR and the LF of one break would each become a break.
    result.replace(QLatin1String("\r\n"), QLatin1String("\n"));
    result.replace(u'\r', u'\n');
    result.replace(u'\n', lineBreak);
    result.replace(u'\t', tab);
    return result;
}

QString UI_XmlUnescape(const QString &text)
{
    if (!text.contains(QLatin1String("&#x")))
        return text;
    QString result = text;
    // The pair is replaced before its halves for the same reason; a lone half also becomes a full
    // CR LF.
    for (const QLatin1String reference : {lineBreak, QLatin1String("&#xA;"), QLatin1String("&#xD;")})
        result.replace(reference, QLatin1String("\r\n"));
    result.replace(tab, QLatin1String("\t"));
    return result;
}
