/*
 * Gives the repairing loader its Italian wording and a notice to show, and words the error that
 * the last load left.
 */
#include "kor_dom_document.h"

#include "common/messages/message_service.h"
#include "common/xml/repairing_load.h"

bool tKorDomDocument::LoadCustomXml(const QString &StringaXml)
{
    RepairRules rules;
    // Runs only after characters were replaced and the load then went well; mended tags alone pass
    // without notice.
    rules.characterReplaced = [](const QString &) {
        MessageService::current().show(
            QStringLiteral("Attenzione:\r\n\r\nAlcuni caratteri non validi sono stati sostituiti con '?'.\r\n"
                           "L'XML \u00e8 stato corretto."));
    };
    rules.caption = QStringLiteral("Errore nel documento Xml");
    rules.question = QStringLiteral("Visualizzare il Documento?");
    rules.yesCaption = QStringLiteral("S\u00ec");
    return loadRepairing(*this, StringaXml, rules);
}

QString tKorDomDocument::GetParseErrorText(bool WithSource) const
{
    return parseErrorText(error(), WithSource);
}
