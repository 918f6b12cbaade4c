/*
 * Loads card documents, measures how deep a node lies and sorts setup nodes by an attribute.
 * LoadCustomXml chooses between a repairing load, which takes its rules and texts from cardRules,
 * and a plain one.
 */
#include "scheda_dom_document.h"

#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/text/translated_texts.h"
#include "common/xml/repairing_load.h"
#include "common/xml/xml_attributes.h"

namespace {

QString translated(const char *code, const QString &defaultText)
{
    return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), defaultText);
}

// Built for each repairing load, so the translated texts are looked up anew each time.
RepairRules cardRules()
{
    RepairRules rules;
    rules.names = SpecialNames::Mark;
    rules.characterReplaced = [](const QString &firstError) {
        UI_ShowMessage(QStringLiteral("Attenzione:\r\n\r\nAlcuni caratteri non validi sono stati sostituiti con '?'."
                                      "\r\nL'XML \u00e8 stato corretto.\r\rErrore rilevato: ")
            + firstError);
    };
    rules.caption = translated("DLP.0038", QStringLiteral("Errore nel documento Xml"));
    rules.question = translated("DLP.0335", QStringLiteral("Visualizzare il Documento?"));
    rules.yesCaption = translated("DLP.0334", QStringLiteral("S\u00ec"));
    return rules;
}

} // namespace

bool tSchedaDomDocument::LoadCustomXml(const QString &StringaXml, bool SegnalaErrore)
{
    return guarded("tSchedaDomDocument.LoadCustomXml", [&] {
        if (SegnalaErrore)
            return loadRepairing(*this, StringaXml, cardRules());
        // An empty text is refused here without being parsed.
        return !StringaXml.isEmpty() && load(StringaXml);
    });
}

// Counts the steps up to the root: in root/a/b, b passes a and gets 1. The root itself gets -1,
// because the walk starts at its parent.
int tSchedaDomDocument::GetNodeLevel(const XmlNode &Node) const
{
    const XmlNode top = root();
    int level = 0;
    for (XmlNode parent = Node.parent(); parent; parent = parent.parent()) {
        if (parent == top)
            return level;
        ++level;
    }
    return -1;
}

void tUiSetupDocument::SDNodesLoadSortedFrom(const QList<XmlNode> &NL, const QString &AttrName)
{
    // The lambda refers to AttrName, so it must not be kept beyond this call.
    loadSorted(NL, [&](const XmlNode &node) { return GetAttributeString(node, AttrName); });
}
