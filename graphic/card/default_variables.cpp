#include "common/functions/function_groups.h"
#include "common/log/guarded.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_lookup.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"
#include "variable_lists.h"

// Variables that documents declare: each scope is an attribute of the declaring element.
void TFrmScheda::ImpostaVariabiliDefault(const XmlNode &node, tSchedaTabSheet *page)
{
    guarded("tFrmScheda.ImpostaVariabiliDefault", QStringLiteral("Generico"), gCodFinestra, [&] {
        const auto scope = [&node](const char *name) { return GetAttributeString(node, QString::fromLatin1(name)); };
        const bool hasPage = toolkit::isAlive(page);
        const QString subCard = scope("Ssc.Var");

        addVariables(fVariables, scope("Sch.Var"));
        if (!hasPage)
            addVariables(fVariables, subCard);
        addVariables(GraphicSession::current().componentVariables, scope("Com.Var"));
        addClientVariables(scope("Mir.Var"));
        if (!hasPage)
            return;
        // Stored with the card, under the section that shows the sub-card.
        const tSchedaTabSheet *host = GetParentSchedaSheet(page);
        addVariables(fVariables, subCard, (host ? host->Title : QString()) + QLatin1Char('.'));
        addVariables(page->Variables, scope("Sec.Var"));
    });
}

void TFrmScheda::ImpostaParametriDefault(const QString &function)
{
    guarded("tFrmScheda.ImpostaParametriDefault", QStringLiteral("Generico"), gCodFinestra,
        [&] { addVariables(fVariables, GetFunctionKeyValue(function, QStringLiteral("P")), QStringLiteral("PA.")); });
}
