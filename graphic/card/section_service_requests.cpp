#include "common/card/component_roles.h"
#include "common/text/fields.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"
#include "window_numbers.h"

// A card that was opened only to print a section: the result goes to the host under the tag of the request, and the
// card goes.
void TFrmScheda::ActionItem(
    tSchedaTabSheet *page, const QString &action, const QString &itemName, const QString &requestId)
{
    if (toolkit::isAlive(page) && page->fRequestId == requestId
        && UI_ExtractString(action, 1, QLatin1Char('|')) == QLatin1String("PRN")) {
        auto *printing = dynamic_cast<PrintingComponent *>(page->Componente());
        const bool hasOwnPrint = printing
            && QStringList({QStringLiteral("CHA"), QStringLiteral("GAU"), QStringLiteral("SEM"), QStringLiteral("MAT")})
                   .contains(itemName);
        const QString result = hasOwnPrint ? printing->GeneratePrintInfo() : page->GeneraSScreenshot();
        GraphicSession::current().host->SendToHost(
            QLatin1Char('|') + UI_ExtractString(action, 2, QLatin1Char('|')) + QLatin1Char('|') + result);
    }
    toolkit::WindowMessages::post(handle(), HideAndRelease);
}
