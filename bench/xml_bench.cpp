/*
 * Times parsing a grid document and reading its rows, each against libxml used directly. Both
 * sides get the same text, made beforehand, in UTF-8 bytes for libxml and as a QString for the
 * document classes.
 */
#include "common/card/scheda_dom_document.h"
#include "common/xml/xml_attributes.h"
#include "ratio.h"

#include <libxml/parser.h>

namespace {

// The data of a grid: what cards load all day.
QString gridDocument(int rows)
{
    QString text = QStringLiteral("<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?><UiKorvo><Righe>\r\n");
    // The line break after each row becomes a text node between the rows, which readers have to
    // expect.
    for (int row = 0; row < rows; ++row)
        text += QStringLiteral("<Riga Fld=\"%1|Rossi &amp; C.|perch\u00e9|0001|12,50|20240131|EUR|A|B|%2\"/>\r\n")
                    .arg(row)
                    .arg(row * 7);
    return text + QStringLiteral("</Righe></UiKorvo>");
}

using BareDocument = std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)>;

BareDocument parse(const QByteArray &bytes)
{
    // The encoding given here overrides the ISO-8859-1 that the text declares; without it the
    // UTF-8 bytes of "perché" would be read wrongly.
    return {xmlReadMemory(bytes.constData(), int(bytes.size()), nullptr, "UTF-8", XML_PARSE_HUGE), xmlFreeDoc};
}

void load(benchmark::State &state)
{
    const QString text = gridDocument(int(state.range()));
    const QByteArray bytes = text.toUtf8();
    // The parsed result is dropped at once, so freeing the tree counts on both sides.
    reportRatio(
        state, 1.5, [&] { parse(bytes); },
        [&] {
            tSchedaDomDocument document;
            document.LoadCustomXml(text, true);
        });
}
// The small document shows fixed costs, the large one the cost per row.
BENCHMARK(load)->Arg(100)->Arg(100000)->UseManualTime()->Unit(benchmark::kMillisecond);

void readRowsBare(const BareDocument &document)
{
    for (xmlNodePtr row = xmlDocGetRootElement(document.get())->children->children; row; row = row->next) {
        if (row->type != XML_ELEMENT_NODE)
            continue;
        // xmlGetProp() returns a copy that belongs to the caller, hence the xmlFree().
        xmlChar *value = xmlGetProp(row, reinterpret_cast<const xmlChar *>("Fld"));
        benchmark::DoNotOptimize(QString::fromUtf8(reinterpret_cast<const char *>(value)));
        xmlFree(value);
    }
}

void readRows(benchmark::State &state)
{
    const QString text = gridDocument(100000);
    const BareDocument bare = parse(text.toUtf8());
    XmlDocument document;
    document.load(text);
    reportRatio(
        state, 2, [&] { readRowsBare(bare); },
        [&] {
            for (const XmlNode &row : document.root().firstChild().children())
                benchmark::DoNotOptimize(GetAttributeString(row, QStringLiteral("Fld")));
        });
}
BENCHMARK(readRows)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
