#include "card_controls.h"
#include "card_window.h"
#include "common/card/host_variables.h"
#include "common/desktop/keyboard.h"
#include "common/functions/function_groups.h"
#include "common/hostlink/host_message.h"
#include "common/images/picture_file.h"
#include "common/log/guarded.h"
#include "common/text/encoding_info.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/section_page.h"
#include "graphic/card/window_numbers.h"
#include "toolkit/core/liveness.h"
#include "toolkit/desktop/desktop_services.h"
#include "toolkit/messages/window_messages.h"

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
        const QStringList parts =
            page ? card.SolveFormula(fields, page, ttText).split(QLatin1Char(';')) : QStringList();
        for (const QString &part : parts) {
            XmlNode field = list.appendElement(QStringLiteral("Field"));
            field.setAttribute(QStringLiteral("Cod"), part.section(QLatin1Char('='), 0, 0));
            field.setAttribute(QStringLiteral("Val"), part.section(QLatin1Char('='), 1, 1));
        }
    }
    return xmlDeclaration() + document.toXml();
}

// Nobody may be waiting any more: that must not keep the user in the card.
void answerCaller(TFrmScheda &card, const QString &callerData, tSchedaTabSheet *page)
{
    const QString waiting = card.fVariables.value(QStringLiteral("PA.*CallerId"));
    if (waiting.isEmpty())
        return;
    try {
        const QString fields = card.fVariables.value(QStringLiteral("PA.*CallerFlds"));
        GraphicSession::current().host->SendToSelf(
            QLatin1Char('|') + waiting + QLatin1Char('|') + returnDocument(card, fields, callerData, page));
    } catch (const std::exception &error) {
        LogError(QStringLiteral("tFrmScheda.UndoForm"), QStringLiteral("Caller"), card.gCodFinestra, &error);
    }
}

} // namespace

// Back to the card that called this one; the host then shows it.
bool TFrmScheda::UndoForm(const QString &callerData, tSchedaTabSheet *page)
{
    if (fNotShowable)
        return true;
    guarded("tFrmScheda.UndoForm", QStringLiteral("Generico"), gCodFinestra, [&] {
        GraphicSession &session = GraphicSession::current();
        answerCaller(*this, callerData, page);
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
    return fIsDetailWindow;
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

// Named after the beginning of the window's title.
QString TFrmScheda::CreateScreenShotFile()
{
    constexpr int NameLength = 5;
    QString name = windowTitle().left(NameLength);
    for (const char sign : {'-', '/', '|'})
        name.remove(QLatin1Char(sign));
    return savePicture(*this, name.trimmed());
}

void TFrmScheda::UI_ScreenShot()
{
    guarded("tFrmScheda.UI_ScreenShot", QStringLiteral("Generico"), gCodFinestra,
        [&] { ShowScreenShot(CreateScreenShotFile()); });
}

// The host shows the picture in a card where it is set up for that, else the user's own program does.
void TFrmScheda::ShowScreenShot(const QString &file)
{
    if (file.isEmpty()) // it could not be written
        return;
    const GraphicSession &session = GraphicSession::current();
    if (!session.modes.screenshotsToServer) {
        toolkit::DesktopServices::current().openFile(file);
        return;
    }
    session.host->SendToHost(HostMessage{.kind = QStringLiteral("ACTION"),
        .function = QStringLiteral("F(EXD;*SCO;) 1(J7;PNG;%1) G(NFI)").arg(file),
        .stackCode = gCodFinestra}
                                 .toText());
}

// Functions of cards that were opened without one: the host puts the objects in by their place on the screen.
QString TFrmScheda::refreshFunction() const
{
    if (const QString own = XmlHeader.rFunzione.trimmed(); !own.isEmpty())
        return own;
    return QStringLiteral("F(%1;%2;%3) 1([01:01:02];[01:03:10];[02:01:15]) 2([03:01:02];[03:03:10];[04:01:15]) "
                          "3([05:01:02];[05:03:10];[06:01:15]) 4([07:01:02];[07:03:10];[08:01:15]) "
                          "5([09:01:02];[09:03:10];[10:01:15]) P(%4) K(%5)")
        .arg(RecF.Programma.trimmed(), RecF.Funzione.trimmed(), RecF.Metodo.trimmed(), RecF.Parametro.trimmed(),
            UI_GetShiftStateText());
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
        const QString asked = function.isEmpty()
            ? refreshFunction()
            : function + QStringLiteral(" K(") + UI_GetShiftStateText() + QLatin1Char(')');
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
