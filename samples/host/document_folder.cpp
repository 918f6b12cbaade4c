/*
 * Serves XML documents from a folder with the subfolders "cards" and "data". A card is a template
 * whose places in double braces are filled with the object and its stack codes. Data comes from a
 * generated table or a file, and a file is cut down to the rows of the function's first object.
 * Nothing is cached, and what cannot be found or read comes back as an empty string.
 */
#include "document_folder.h"

#include "generated_tables.h"

#include <QDir>
#include <QFile>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace {

// A document names no folder: what KorTray sends decides only which file of ours is read.
bool isPlainName(const QString &name)
{
    return !name.isEmpty() && !name.contains(QLatin1Char('/')) && !name.contains(QLatin1Char('\\'));
}

QString escaped(const QString &text)
{
    return text.toHtmlEscaped();
}

int columnOfKind(const QStringList &kinds, const BusinessObject &object)
{
    // Kinds are compared as type and parameter joined: "CN" and "CLI" match a column with Ogg
    // "CNCLI". Without such a column the result is -1.
    return int(kinds.indexOf(object.kind()));
}

// Copies the document without the rows that do not hold the object.
QString rowsWith(const QString &document, const BusinessObject &object)
{
    QString result;
    QXmlStreamReader reader(document);
    QXmlStreamWriter writer(&result);
    QStringList kinds;
    while (!reader.atEnd()) {
        reader.readNext();
        // Columns with a Formula are left out of the count, because the index found in this list
        // is used as the place in Fld.
        if (reader.isStartElement() && reader.name() == QLatin1String("Colonna")
            && !reader.attributes().hasAttribute(QLatin1String("Formula")))
            kinds << reader.attributes().value(QLatin1String("Ogg")).toString();
        if (reader.isStartElement() && reader.name() == QLatin1String("Riga")) {
            const int column = columnOfKind(kinds, object);
            const QString values = reader.attributes().value(QLatin1String("Fld")).toString();
            // With kinds "CNCLI" and "", and code 000001, the row "000001|Rossi" stays and
            // "000002|Bianchi" goes. If no column has the kind, the rows all stay.
            if (column >= 0 && values.split(QLatin1Char('|')).value(column) != object.code) {
                // This reads up to the end tag of the row, so neither its start nor its end
                // reaches the copy.
                reader.skipCurrentElement();
                continue;
            }
        }
        // A malformed document ends the loop with an Invalid token, which must not be written; the
        // copy then holds what was read before it.
        if (reader.tokenType() != QXmlStreamReader::Invalid && !reader.isWhitespace())
            writer.writeCurrentToken(reader);
    }
    return result;
}

} // namespace

DocumentFolder::DocumentFolder(const QString &path)
    : m_path(path)
{
}

QString DocumentFolder::file(const QString &name) const
{
    QFile file(m_path + QLatin1Char('/') + name);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QString DocumentFolder::card(
    const QString &name, const BusinessObject &object, const QString &stackCode, const QString &callerStackCode) const
{
    if (!isPlainName(name))
        return {};
    QString text = file(QStringLiteral("cards/") + name + QStringLiteral(".xml"));
    const std::pair<const char *, QString> places[] = {
        {"{{STACK}}", stackCode},
        {"{{CALLER}}", callerStackCode},
        {"{{T1}}", object.type},
        {"{{P1}}", object.parameter},
        {"{{K1}}", object.code},
        {"{{D1}}", description(object)},
    };
    // The values land inside XML, where a bare ampersand or angle bracket from a customer's name
    // would break the card.
    for (const auto &[place, value] : places)
        text.replace(QLatin1String(place), escaped(value));
    return text;
}

QString DocumentFolder::data(const FunctionText &function) const
{
    if (!isPlainName(function.documentName()))
        return {};
    // Generated tables come before files of the same name and are returned whole.
    const QString generated = generatedTable(function.documentName());
    if (!generated.isEmpty())
        return generated;
    const QString document = file(QStringLiteral("data/") + function.documentName() + QStringLiteral(".xml"));
    // Objects are numbered from 1. A function without the first one gets an empty object here, and
    // with it the whole document.
    const BusinessObject object = function.objects.value(1);
    return document.isEmpty() || object.isEmpty() ? document : rowsWith(document, object);
}

QString DocumentFolder::description(const BusinessObject &object) const
{
    // The listing is sorted by name, which decides the table that answers when several hold the
    // same object.
    const QStringList names = QDir(m_path + QStringLiteral("/data")).entryList({QStringLiteral("*.xml")});
    for (const QString &name : names) {
        QXmlStreamReader reader(file(QStringLiteral("data/") + name));
        QStringList kinds;
        while (!object.isEmpty() && !reader.atEnd()) {
            reader.readNext();
            if (reader.isStartElement() && reader.name() == QLatin1String("Colonna"))
                kinds << reader.attributes().value(QLatin1String("Ogg")).toString();
            if (!reader.isStartElement() || reader.name() != QLatin1String("Riga"))
                continue;
            const QStringList values =
                reader.attributes().value(QLatin1String("Fld")).toString().split(QLatin1Char('|'));
            const int column = columnOfKind(kinds, object);
            // Columns stand before the rows, so a kind that is missing at the first row is missing
            // altogether: go on with the next file.
            if (column < 0)
                break;
            // A name stands beside its code in a column without a kind.
            if (values.value(column) == object.code && kinds.value(column + 1).isEmpty())
                return values.value(column + 1);
        }
    }
    return {};
}
