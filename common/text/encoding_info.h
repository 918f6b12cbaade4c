#pragma once

#include <QChar>
#include <QString>

// Characters and code pages of the host, which differ by its language. Programs read them from "encodings.xml" at
// their start.
struct tEncInfo
{
    QString XmlEnc = QStringLiteral("ISO-8859-1"); // encoding that XML texts declare
    QChar XmlQuot = u'"';
    int CpWin = 1252;
    int CpXml = 1252; // of the host link and of text files; 65001 is UTF-8
    int Charset = 0;

    // National characters that the host uses in names.
    QChar Lira = u'£';
    QChar Para = u'§';
    QChar Dollaro = u'$';

    QChar ZeroNeg = u'è'; // last character of a zoned number that ends with 0 and is negative

    bool operator==(const tEncInfo &) const = default;
};

// For any thread; the record that it answers stays as it is.
const tEncInfo &encodingInfo();
void setEncodingInfo(const tEncInfo &info);

// <?xml version="1.0" encoding="…"?> with the encoding of the host: begins every XML text that is built here.
QString xmlDeclaration();
