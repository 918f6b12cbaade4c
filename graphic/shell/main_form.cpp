#include "main_form.h"

#include "card_window.h"
#include "common/log/log_writer.h"
#include "common/messages/message_service.h"
#include "common/system/program_identity.h"
#include "common/system/user_folders.h"
#include "common/text/code_pages.h"
#include "common/text/translated_texts.h"
#include "communication_log.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/window_numbers.h"
#include "toolkit/core/error.h"
#include "toolkit/core/liveness.h"
#include "toolkit/desktop/desktop_services.h"
#include "toolkit/messages/window_messages.h"

#include <algorithm>

namespace {

// What travels for variables would drown the rest.
bool isAboutVariables(const QString &message)
{
    return message.contains(QLatin1String("SXM[GETVARIABLE")) || message.contains(QLatin1String("SXM[SETVARIABLE"));
}

HostLink::Options linkOptions(const CommandLine &line, TMainForm &form, ReceiveQueue &queue)
{
    HostLink::Options options;
    options.ownPort = line.ownPort;
    options.peerHost = line.host;
    options.peerPort = line.hostPort;
    options.decode = [](const QByteArray &bytes) { return UI_CodePageToString(bytes).trimmed(); };
    options.encode = [](const QString &text) { return UI_StringToBytes(text); };
    options.received = [&form, &queue](const QString &text) {
        queue.append(text);
        if (!isAboutVariables(text))
            logTraffic(text, "Socket IN  ->");
        QMetaObject::invokeMethod(
            &form, [&form] { form.Dispatch(); }, Qt::QueuedConnection);
    };
    options.refused = [](const QString &text) { logTraffic(text, "Socket IN  ->"); };
    return options;
}

} // namespace

TMainForm::TMainForm(const CommandLine &line)
    : m_line(line)
    , m_link(linkOptions(m_line, *this, m_queue))
{
    UI_InitUserFolders(); // the log goes there
    setGraphicVersions({QStringLiteral("V4R1M150315-02N Stable"), QStringLiteral("09/07/2015")});
    GraphicSession::current().host = this;
    HostRequests &requests = hostRequests();
    requests.syncCall = [this](const HostRequest &request) { return SyncCall(request); };
    requests.commandFun = [this](const HostRequest &request) { return CommandFun(request); };
}

TMainForm::~TMainForm()
{
    hostRequests() = {};
    RimuoviFormNonAttivi(true);
    GraphicSession::current().host = nullptr;
}

void TMainForm::start()
{
    if (!m_link.listen())
        throw toolkit::Error(QStringLiteral("Port %1 is taken").arg(m_line.ownPort));
    logTraffic(m_line.text, "PARAMETRI  ->");
    SendToHost(QStringLiteral("|SCO[SETUP]|F(EXD;*SCO;) 2(MB;SCP_SCH;J3_SET_STD)||||||||||||"));
}

void TMainForm::SendToHost(const QString &message)
{
    const bool isUndo = message.startsWith(QLatin1String("|UNDO|"));
    const SendGate::State state{
        int(Cards().size()), m_mostCards, WaitForHide, GraphicSession::current().modes.autoRestart};
    const auto tell = [](const char *key, const char *text) {
        UI_ShowMessage(translatedTexts().GetStringByNameDef(QString::fromLatin1(key), QString::fromUtf8(text)));
    };
    switch (m_gate.decide(message, state)) {
    case SendGate::Send:
        if (isBusyAction(message))
            toolkit::setBusy(true); // until the host answers
        SendSocketImmediate(message, true);
        break;
    case SendGate::Drop:
        break;
    case SendGate::TooManyCards:
        tell("DLP.0356",
            "Raggiunto il limite massimo di schede attive in Mirval. Chiudere una o più schede per continuare.");
        return;
    case SendGate::TooManyObjects:
        tell("DLP.0490",
            "Raggiunto il limite massimo di risorse allocabili da Mirval. Chiudere una o più schede per continuare.");
        return;
    case SendGate::Restart:
        toolkit::WindowMessages::post(
            toolkit::WindowMessages::handleOf(this), state.autoRestart ? ::RequestHostRestart : ::RestartModule);
        return;
    }
    if (isUndo)
        WaitForHide = true;
}

void TMainForm::SendSocketImmediate(const QString &message, bool trace)
{
    if (m_finished)
        return;
    try {
        if (!m_link.send(message)) {
            // The host client is gone, and with it the reason to be here. A box would keep the program, and its port.
            LogError(QStringLiteral("TMainForm.SendSocketImmediate"), QStringLiteral("Host Java non trovato"), {});
            end();
            return;
        }
    } catch (const toolkit::Error &error) {
        LogError(QStringLiteral("TMainForm.SendSocketImmediate"), QStringLiteral("Generico"), {}, &error);
        if (!silentMode())
            throw;
    }
    if (trace)
        logTraffic(message, "Socket OUT <-");
}

void TMainForm::SendToSelf(const QString &message)
{
    if (!m_finished && m_link.sendToSelf(message))
        logTraffic(message, "Socket OUT <-");
}

void TMainForm::end()
{
    if (!std::exchange(m_finished, true))
        emit finished();
}

QList<TFrmScheda *> TMainForm::Cards() const
{
    QList<TFrmScheda *> alive;
    for (const QPointer<TFrmScheda> &card : m_cards) {
        if (toolkit::isAlive(card))
            alive << card;
    }
    return alive;
}

void TMainForm::customEvent(QEvent *event)
{
    const toolkit::WindowMessage *message = toolkit::windowMessageIn(event);
    if (message && message->number == ::RestartModule)
        RestartModule();
    else if (message && message->number == ::RequestHostRestart)
        RequestHostRestart();
}
