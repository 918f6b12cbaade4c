#include "common/card/component_roles.h"
#include "common/functions/function_groups.h"
#include "common/hostlink/host_message.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_lookup.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"
#include "window_numbers.h"

using toolkit::isAlive;

namespace {

void loadSection(TFrmScheda &card, const QString &exec, tSchedaTabSheet *page)
{
    QString name = GetFunctionKeyValue(exec, QStringLiteral("RELOAD"));
    if (name.isEmpty())
        name = GetFunctionKeyValue(exec, QStringLiteral("LOAD"));
    tSchedaTabSheet *target = name.isEmpty() ? page : GetTabSheetByTitle(&card, name);
    if (!isAlive(target))
        return;
    const bool internal = target->SheetType() == SchHtml || exec.contains(QLatin1String("RELOAD"), Qt::CaseInsensitive);
    target->LoadTabSheet(0, internal ? lmInternal : lmLoad);
}

void openPopup(TFrmScheda &card, const QString &type, tSchedaTabSheet *page)
{
    if (!isAlive(page))
        return;
    QString object = GetFunctionKeyValue(QLatin1Char(' ') + type, QStringLiteral("POPUP"));
    if (object.isEmpty())
        object = QStringLiteral("[POPUP.T1];[POPUP.P1];[POPUP.K1]");
    if (const auto *item = dynamic_cast<CurrentItem *>(page->Componente())) {
        for (const QString &line : item->GetCurrentItemVariables())
            page->Variables.set(
                QStringLiteral("POPUP.") + line.section(QLatin1Char('='), 0, 0), line.section(QLatin1Char('='), 1));
    }
    card.DoPopUp(ObjectKey::fromText(card.SolveFormula(object, page, ttText)), page, {});
}

} // namespace

// Words that the card carries out itself. False for any other text: that is a function for the host.
bool TFrmScheda::ExecuteVirtualFunction(const QString &type, const QString &exec, tSchedaTabSheet *page)
{
    const QString word = type.toUpper();
    if (word == QLatin1String("REFRESH"))
        RefreshForm(exec);
    else if (word == QLatin1String("CLOSE"))
        toolkit::WindowMessages::post(handle(), LeaveCard);
    else if (word == QLatin1String("EXIT"))
        GraphicSession::current().host->SendToHost(QStringLiteral("|HALT|"));
    else if (word == QLatin1String("EXECUTE"))
        ExecuteFunction(exec, {}, page, {}, {});
    else if (word == QLatin1String("DINAMIC"))
        loadSection(*this, exec, page);
    else if (word.startsWith(QLatin1String("POPUP")))
        openPopup(*this, type, page);
    else
        return false;
    return true;
}

void TFrmScheda::CostruisciItemVirtual(tSchedaTabSheet *page, const tSchedaDomDocument &xml)
{
    const QPointer<TFrmScheda> self(this);
    const QPointer<tSchedaTabSheet> section(page);
    for (const XmlNode &action : xml.root().select(QStringLiteral("Actions/Action"))) {
        ExecuteVirtualFunction(GetAttributeString(action, QStringLiteral("Type")),
            GetAttributeString(action, QStringLiteral("Exec")), section);
        if (!isAlive(self))
            return;
    }
}

// Asks the host what can be done with an object; the answer opens as a popup of this card.
void TFrmScheda::DoPopUp(const ObjectKey &object, tSchedaTabSheet *page, const QString &alternativeFunction)
{
    Q_UNUSED(page);
    if (object.isBlank() && alternativeFunction.isEmpty())
        return;
    GraphicSession &session = GraphicSession::current();
    session.popupAnswerTarget = session.lastActionSender = handle();
    session.host->SendToHost(
        QStringLiteral("|POPUP|%1|%2|%3|%4|").arg(object.type, object.parameter, object.code, QStringLiteral("000")));
}
