#include "card_window.h"
#include "common/card/init_datas.h"
#include "common/desktop/window_focus.h"
#include "common/hostlink/host_message.h"
#include "common/log/guarded.h"
#include "common/log/log_files.h"
#include "common/text/references.h"
#include "common/text/text_files.h"
#include "common/xml/xml_attributes.h"
#include "communication_log.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/load_modes.h"
#include "graphic/card/section_lookup.h"
#include "graphic/card/section_page.h"
#include "graphic/card/window_numbers.h"
#include "main_form.h"
#include "toolkit/core/liveness.h"
#include "toolkit/core/silent_abort.h"
#include "toolkit/desktop/desktop_services.h"
#include "toolkit/messages/window_messages.h"

#include <QScopeGuard>
#include <algorithm>

using toolkit::isAlive;

namespace {

constexpr int LongestQuoted = 60;

// Anyone on this machine can write to the port. What lacks the fields of its kind is nothing to act on.
bool isReadable(const QString &message)
{
    if (isHostKind(message, "|SCO[SETUP]"))
        return true;
    if (isHostKind(message, "|SCO"))
        return RequestId::fromText(hostField(message, 2)).messageNumber == AnswerForSection;
    for (const char *aboutCard : {"|UNDO|", "|HIDE|", "|DIALOG|"}) {
        if (isHostKind(message, aboutCard))
            return !hostField(message, 3).trimmed().isEmpty();
    }
    if (isHostKind(message, "|INITRES|"))
        return !hostField(message, 3).isEmpty();
    for (const char *known : {"|EXIT|", "|SXM[", "|SRV", "|POPUP|", "<"}) {
        if (isHostKind(message, known))
            return true;
    }
    return false;
}

// As a message, so that a section that fails does not take the program with it.
void reload(tSchedaTabSheet &section, int mode)
{
    toolkit::WindowMessages::send(section.handle(), ReloadXml, 0, mode);
}

bool hasDialog(const TFrmScheda &card)
{
    return card.fDialogHandle && UI_FindWindowByTitle(QString::number(card.fDialogHandle) + QStringLiteral(": "));
}

} // namespace

// One run at the return to the event loop, however many messages have come.
void TMainForm::Dispatch()
{
    if (std::exchange(m_dispatchPosted, true))
        return;
    QMetaObject::invokeMethod(
        this,
        [this] {
            m_dispatchPosted = false;
            ProcessaXml();
        },
        Qt::QueuedConnection);
}

void TMainForm::ProcessaXml()
{
    const DispatcherRun run;
    try {
        takeMessages();
    } catch (const std::exception &error) {
        // Half an action leaves cards and host at odds: the host starts the program anew.
        LogError(QStringLiteral("TMainForm.ProcessaXml"), QStringLiteral("Generico"), {}, &error);
        end();
    }
}

// Takes what may be handled now, in the order of arrival; the rest stays in its place.
void TMainForm::takeMessages()
{
    while (!m_finished) {
        // From the first one each time: what was held back may be admitted now, and an action may have taken others.
        const auto message = m_queue.take([this](const QString &text) { return mayBeTaken(text); });
        if (!message)
            return;
        if (!isReadable(*message)) {
            LogError(QStringLiteral("TMainForm.ProcessaXml"),
                QStringLiteral("Messaggio non riconosciuto: ") + message->left(LongestQuoted), {});
            continue;
        }
        try {
            act(*message);
        } catch (const toolkit::SilentAbort &) {
            // That action was given up, not the ones behind it.
        }
    }
}

bool TMainForm::mayBeTaken(const QString &message) const
{
    // The user has left a card: until the host has said what comes next, nothing else counts.
    if (WaitForHide)
        return isHostKind(message, "|HIDE|") || isHostKind(message, "|UNDO|");
    const bool answersCall = std::any_of(m_waitingCalls.begin(), m_waitingCalls.end(), [&](const QString &id) {
        return message.startsWith(QStringLiteral("|SXM[") + id + QLatin1Char(']'), Qt::CaseInsensitive);
    });
    if (answersCall || (m_initReceived && isHostKind(message, "|SRV")))
        return true;
    if (!m_waitingCalls.isEmpty())
        return false;
    return m_initReceived || isHostKind(message, "|SCO[SETUP]") || isHostKind(message, "|INITRES|")
        || isHostKind(message, "|SXM");
}

void TMainForm::act(const QString &message)
{
    if (isHostKind(message, "|INITRES|")) {
        applyInitDocument(hostFieldsFrom(message, 3));
    } else if (isHostKind(message, "|DIALOG|")) {
        attachDialog(message);
    } else if (isHostKind(message, "|UNDO|")) {
        showCardAgain(message);
    } else if (isHostKind(message, "|HIDE|")) {
        hideCard(message);
    } else if (isHostKind(message, "|EXIT|")) {
        end();
    } else if (isHostKind(message, "|SCO[SETUP]")) {
        applyGlobalSetup(hostFieldsFrom(message, 3));
    } else if (isHostKind(message, "|SXM[")) {
        storeReply(message);
    } else if (isHostKind(message, "|SRV")) {
        // No picture of the component: an empty file name tells the host so.
        SendSocketImmediate(QLatin1Char('|') + hostField(message, 2) + QLatin1Char('|'), true);
    } else if (isHostKind(message, "|SCO")) {
        answerSection(message);
    } else if (isHostKind(message, "|POPUP|")) {
        logTraffic(message, "POPUP");
    } else {
        loadCard(message);
    }
}

void TMainForm::storeReply(const QString &message)
{
    const QString kind = hostField(message, 2);
    const qsizetype open = kind.indexOf(QLatin1Char('[')), close = kind.lastIndexOf(QLatin1Char(']'));
    const QString id = kind.mid(open + 1, close - open - 1).toUpper();
    const QString reply = hostFieldsFrom(message, 3);
    // Answers that come after their call has given up would stay for ever.
    if (!reply.isEmpty() && m_waitingCalls.contains(id))
        m_replies.insert(id, reply);
}

void TMainForm::answerSection(const QString &message)
{
    // An answer for a window that is gone vanishes.
    const RequestId id = RequestId::fromText(hostField(message, 2));
    toolkit::WindowMessages::send(id.handle, AnswerForSection, 0, 0, message);
}

void TMainForm::attachDialog(const QString &message)
{
    guarded("TMainForm.ProcessaXml", QStringLiteral("Dialog"), {}, [&] {
        const QString title = hostField(message, 4).trimmed();
        TFrmScheda *card = GetFormByStackCode(hostField(message, 3));
        if (title.isEmpty() || !card)
            return;
        card->fStringDialogHandle = title;
        card->fDialogHandle = UI_FindWindowByTitle(title);
    });
}

// The user came back to a card; the list says which of its sections want new data.
void TMainForm::showCardAgain(const QString &message)
{
    guarded("TMainForm.ProcessaXml", QStringLiteral("Undo"), {}, [&] {
        const QString code = hostField(message, 3);
        const QString list = hostField(message, 4).trimmed();
        const QPointer<TFrmScheda> card = GetFormByStackCode(code);
        if (!card || (code == QLatin1String("0-1") && list.isEmpty() && card->isVisible()))
            return;
        const bool refresh = ResolveNotifies(card, list);
        if (!isAlive(card))
            return;
        card->fStringDialogHandle.clear();
        card->fDialogHandle = 0;
        card->ConditionalShow();
        if (!refresh)
            return;
        tSchedaTabSheet *focused = card->GetLastFocusedSheet();
        const QString word = list.toUpper();
        if (card->RecF.Programma == QLatin1String("EXD") && focused && word == QLatin1String("*SUB")) {
            if (focused->fTitleLocked)
                reload(*focused, lmReload);
        } else if (card->RecF.Programma == QLatin1String("EXD") && focused && word == QLatin1String("*FIRSTSCHEDA")) {
            tSchedaTabSheet *outermost = GetParentSchedaSheet(focused);
            while (tSchedaTabSheet *host = GetParentSchedaScrollBox(outermost))
                outermost = host;
            if (outermost)
                reload(*outermost, lmReload);
        } else {
            m_toRefresh.push_back(card);
        }
    });
}

// "{id}RELOAD(A)\CLEAR(B)\C" loads sections at once. True when the whole card wants a refresh.
bool TMainForm::ResolveNotifies(const QPointer<TFrmScheda> &card, const QString &list)
{
    if (list.isEmpty())
        return false;
    const qsizetype end = list.indexOf(QLatin1Char('}'));
    const QPointer<tSchedaTabSheet> inside = end < 0 ? nullptr : GetTabSheetByTitle(card, list.left(end + 1));
    const QString rest = list.mid(end + 1);
    const QString word = rest.trimmed().toUpper();
    if (word == QLatin1String("YES") || word == QLatin1String("*SUB") || word == QLatin1String("*FIRSTSCHEDA"))
        return true;
    for (const QString &entry : rest.split(QLatin1Char('\\'), Qt::SkipEmptyParts)) {
        if (!isAlive(card)) // the section before may have closed it
            return false;
        const qsizetype open = entry.indexOf(QLatin1Char('('));
        const QString name = open < 0 ? entry : entry.mid(open + 1, entry.lastIndexOf(QLatin1Char(')')) - open - 1);
        const int mode = open < 0 ? int(lmReload) : int(StringToLoadMode(entry.left(open)));
        tSchedaTabSheet *section =
            isAlive(inside) ? GetAbsoluteTabSheetByTitle(inside, name) : GetTabSheetByTitle(card, name);
        WriteComLog(QStringLiteral("Finestra: ") + card->gCodFinestra + QStringLiteral(" Sezione: ") + name,
            section ? QStringLiteral("  INVIO MESSAGGIO DI NOTIFICA")
                    : QStringLiteral("  SEZIONE DI DESTINAZIONE NON VALIDA!"));
        if (section)
            reload(*section, mode);
    }
    return false;
}

void TMainForm::hideCard(const QString &message)
{
    guarded("TMainForm.ProcessaXml", QStringLiteral("Hide"), {}, [&] {
        WaitForHide = false;
        toolkit::setBusy(false);
        TFrmScheda *card = GetFormByStackCode(hostField(message, 3));
        const QString nextCode = hostField(message, 5).trimmed();
        TFrmScheda *next = GetFormByStackCode(nextCode);
        if (next)
            next->vFormValido = true;
        if (hostField(message, 4).trimmed().toUpper() == QLatin1String("ON")) {
            if (card && card != next && !(card->vFormValido && hasDialog(*card)))
                card->hide();
            RimuoviFormNonAttivi(false);
            if (isAlive(next) && next->isVisible()) // not every desktop goes on to it by itself
                next->activateWindow();
        }
        // It may be a window of the host client.
        if (!next && !nextCode.isEmpty() && nextCode != QLatin1String("0-0") && !initDatas().SesID.isEmpty())
            UI_ActivateWindow(initDatas().SesID + QLatin1Char('-') + nextCode, 0);
        const std::vector<QPointer<TFrmScheda>> toRefresh = std::exchange(m_toRefresh, {});
        for (const QPointer<TFrmScheda> &waiting : toRefresh) {
            if (isAlive(waiting))
                toolkit::WindowMessages::post(waiting->handle(), RefreshCard);
        }
    });
}

void TMainForm::loadCard(const QString &text)
{
    tSchedaDomDocument document;
    if (!document.LoadCustomXml(text, true)) {
        // Whoever wrote it will want to see it; a host that sends nothing else must not fill the screen with windows.
        constexpr int Pause = 60'000;
        const QString path = logFolder() + QStringLiteral("MIVEXD.XML");
        if (UI_SaveTextToFile(path, text) && (!m_unreadableShown.isValid() || m_unreadableShown.elapsed() > Pause)) {
            m_unreadableShown.start();
            toolkit::DesktopServices::current().openFile(path);
        }
        return;
    }
    const XmlNode service = document.root().name() == QLatin1String("Service")
        ? document.root()
        : document.root().selectFirst(QStringLiteral("//Service"));
    const QString function = GetAttributeString(service, QStringLiteral("Funzione"));
    if (function.isEmpty())
        return;
    toolkit::setBusy(true);
    const auto idle = qScopeGuard([] { toolkit::setBusy(false); });
    constexpr int ComponentAt = 2, ComponentLength = 3;
    ShowFormModulo(function.mid(ComponentAt, ComponentLength),
        GetAttributeString(service, QStringLiteral("CodiceFinestra")), text, document);
}

// Unknown names stay as they are: the host may know them.
QString TMainForm::ResolveClientVariables(const QString &text) const
{
    const tMirvalVariables &variables = GraphicSession::current().clientVariables;
    return expandReferences(text, [&variables](const Reference &reference) -> ReferenceValue {
        if (!variables.contains(reference.text))
            return {{}, ReferenceValue::KeepReference};
        return {variables.value(reference.text), ReferenceValue::InsertAndExpand};
    });
}
