#include "card_controls.h"
#include "card_window.h"
#include "common/card/host_variables.h"
#include "common/functions/function_groups.h"
#include "common/images/picture_file.h"
#include "common/log/guarded.h"
#include "common/text/encoding_info.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/section_page.h"
#include "graphic/card/window_numbers.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"

#include <QSet>

using toolkit::isAlive;

namespace {

// What the calling card wants to know: named fields of this one, or the data as they are.
QString returnDocument(TFrmScheda &card, const QString &fields, const QString &callerData, tSchedaTabSheet *page)
{
    XmlDocument document;
    XmlNode root = document.setRoot(QStringLiteral("Base"));
    if (fields.isEmpty()) {
        root.appendElement(QStringLiteral("Oggetto"))
            .appendElement(QStringLiteral("Oggetto"))
            .setAttribute(QStringLiteral("Codice"), callerData);
    } else {
        XmlNode list = root.appendElement(QStringLiteral("Fields"));
        for (const QString &part : card.SolveFormula(fields, page, ttText).split(QLatin1Char(';'))) {
            XmlNode field = list.appendElement(QStringLiteral("Field"));
            field.setAttribute(QStringLiteral("Cod"), part.section(QLatin1Char('='), 0, 0));
            field.setAttribute(QStringLiteral("Val"), part.section(QLatin1Char('='), 1, 1));
        }
    }
    return xmlDeclaration() + document.toXml();
}

} // namespace

// Back to the card that called this one; the host then shows it.
bool TFrmScheda::UndoForm(const QString &callerData, tSchedaTabSheet *page)
{
    if (fNotShowable)
        return true;
    guarded("tFrmScheda.UndoForm", QStringLiteral("Generico"), gCodFinestra, [&] {
        GraphicSession &session = GraphicSession::current();
        const QString waiting = fVariables.value(QStringLiteral("PA.*CallerId"));
        if (!waiting.isEmpty())
            session.host->SendToSelf(QLatin1Char('|') + waiting + QLatin1Char('|')
                + returnDocument(*this, fVariables.value(QStringLiteral("PA.*CallerFlds")), callerData, page));
        if (fIsDetailWindow) {
            vFormValido = false;
            FormClear();
            toolkit::WindowMessages::post(handle(), HideAndRelease);
            return;
        }
        if (const QString name = GetFunctionKeyValue(RecF.Wait, QStringLiteral("VAR")); !name.isEmpty()) {
            SetMirVariable(name, fResString);
            if (!session.modes.sharedVariables)
                session.clientVariables.set(name, fResString);
        }
        session.host->SendToHost(
            QStringLiteral("|UNDO|") + gCodFinestra + QLatin1Char('|') + fResString + QLatin1Char('|'));
        fResString = QStringLiteral("*NONE");
        vFormValido = false;
    });
    return false;
}

void TFrmScheda::btnRitornaClick()
{
    tSchedaTabSheet *focused = GetLastFocusedSheet();
    if (focused && focused->fMaximized)
        focused->RestoreTabSheet();
    else
        UndoForm({}, nullptr);
}

void TFrmScheda::btnChiudiClick()
{
    GraphicSession::current().host->SendToHost(QStringLiteral("|HALT|"));
}

void TFrmScheda::btnRefreshClick()
{
    toolkit::WindowMessages::post(handle(), RefreshIfAllowed);
}

QString TFrmScheda::CreateScreenShotFile()
{
    return savePicture(*this, QStringLiteral("I"));
}

// Asks for the card once more, with its own function or another one. The answer comes back as a document of the host
// and goes to this window.
void TFrmScheda::RefreshForm(const QString &function)
{
    guarded("tFrmScheda.RefreshForm", QStringLiteral("Generico"), gCodFinestra, [&] {
        GraphicSession &session = GraphicSession::current();
        session.windowToRefresh = handle();
        FirstFocused = nullptr;
        if (!function.isEmpty())
            RecF = ParseFunzione(function);
        const QString asked = function.isEmpty() ? XmlHeader.rFunzione.trimmed() : function + QStringLiteral(" K(000)");
        const QPointer<TFrmScheda> self(this);
        constexpr int WithoutLimit = 999;
        QString answer = session.host->SyncCall(
            {.id = QStringLiteral("REFRESHFORM"), .function = asked, .seconds = WithoutLimit, .trace = true});
        if (!isAlive(self))
            return;
        if (answer.isEmpty())
            answer = vXMLBase;
        session.host->SendToSelf(answer);
    });
}
