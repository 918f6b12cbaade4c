/*
 * Builds a grid document with one row, in which Codice holds the value and Fld adds whether it
 * parses as a number under the current format settings.
 */
#include "header_xml.h"

#include "common/text/encoding_info.h"
#include "common/xml/xml_document.h"
#include "toolkit/core/format_settings.h"

QString UI_BuildHeaderXml(const QString &value)
{
    const toolkit::FormatSettings &settings = toolkit::FormatSettings::current();
    // An empty value counts as "0". With "." between thousands, "1.250" becomes "1250" and Fld
    // ends up as "1250|1|".
    const QString code = value.isEmpty() ? QStringLiteral("0") : QString(value).remove(settings.thousandsSeparator);
    // The thousands separators are gone by now, so the parser gets a null character in their
    // place.
    const bool isNumber = bool(toolkit::parseNumber(code, settings.decimalSeparator, QChar()));

    XmlDocument document;
    XmlNode root = document.setRoot(QStringLiteral("UiKorvo"));
    root.setAttribute(QStringLiteral("Testo"), QStringLiteral("Header"));
    XmlNode row = root.appendElement(QStringLiteral("Righe")).appendElement(QStringLiteral("Riga"));
    row.setAttribute(QStringLiteral("Tipo"), QStringLiteral("NR"));
    row.setAttribute(QStringLiteral("Parametro"), QString());
    row.setAttribute(QStringLiteral("Codice"), code);
    row.setAttribute(QStringLiteral("Fld"), code + (isNumber ? QStringLiteral("|1|") : QStringLiteral("|0|")));
    return xmlDeclaration() + root.toXml();
}
