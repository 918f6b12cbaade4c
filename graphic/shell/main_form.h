#pragma once

#include "command_line.h"
#include "common/card/scheda_dom_document.h"
#include "common/card/variables.h"
#include "common/hostlink/host_link.h"
#include "common/hostlink/receive_queue.h"
#include "common/settings/client_configuration.h"
#include "graphic/card/card_host.h"
#include "send_gate.h"

#include <QElapsedTimer>
#include <QHash>
#include <QObject>
#include <QPointer>
#include <memory>
#include <vector>

struct InitDocument;

// The centre of KorTray: holds the link to the host client, takes its messages in order, keeps the cards, and asks the
// host what the program needs to know.
class TMainForm : public QObject, public CardHost
{
    Q_OBJECT

public:
    explicit TMainForm(const CommandLine &line);
    ~TMainForm() override;

    // Listens and asks for the global setup; what follows is driven by the host's messages. Raises an error when the
    // port is taken.
    void start();

    // main_form.cpp
    void SendToHost(const QString &message) override;
    void SendSocketImmediate(const QString &message, bool trace) override;
    void SendToSelf(const QString &message) override;
    QList<TFrmScheda *> Cards() const override;

    // synchronous_call.cpp
    QString SyncCall(const HostRequest &request) override;
    QString CommandFun(const HostRequest &request);

    // dispatcher.cpp
    void Dispatch() override;
    void ProcessaXml();

    // card_display.cpp
    TFrmScheda *ShowFormModulo(
        const QString &module, const QString &stackCode, const QString &text, const tSchedaDomDocument &document);
    void RimuoviFormNonAttivi(bool all);

    // module_restart.cpp
    void RestartModule();
    // The arguments for a new KorTray that is to take over once this one has ended; empty when none is.
    const QStringList &successorArguments() const { return m_successorArguments; }
    void RequestHostRestart();

signals:
    void setupReceived(); // the host is there
    void sessionStarted(); // and has said who the user is
    // The program has no more to do: the host client ended it, or is gone.
    void finished();

protected:
    void customEvent(QEvent *event) override;

private:
    void end();

    // card_display.cpp
    void hideStack(const QString &stackCode, const TFrmScheda *shown);

    // dispatcher.cpp
    void takeMessages();
    bool mayBeTaken(const QString &message) const;
    void act(const QString &message);
    void answerSection(const QString &message);
    void storeReply(const QString &message);
    void attachDialog(const QString &message);
    void showCardAgain(const QString &message);
    void hideCard(const QString &message);
    bool ResolveNotifies(const QPointer<TFrmScheda> &card, const QString &list);
    void loadCard(const QString &text);
    QString ResolveClientVariables(const QString &text) const;

    // session_start.cpp
    void applyGlobalSetup(const QString &text);
    void applyInitDocument(const QString &text);
    void readConfiguration();
    void setInitDatas(const InitDocument &start);
    void setModes(const tMirvalVariables &variables);
    void readServerVariables();
    void findPictures();

    const CommandLine m_line;
    HostLink m_link;
    ReceiveQueue m_queue;
    SendGate m_gate;
    std::vector<QPointer<TFrmScheda>> m_cards;
    std::vector<QPointer<TFrmScheda>> m_toRefresh; // at the next |HIDE|

    QStringList m_waitingCalls;
    QHash<QString, QString> m_replies;
    double m_adaptiveDivisor = 1; // each unanswered "I_" call makes the next ones wait less

    QElapsedTimer m_unreadableShown; // since the last card document that could not be read was opened for the user
    bool m_initReceived = false;
    bool m_dispatchPosted = false;
    bool m_finished = false;
    int m_mostCards = 30;
    QStringList m_successorArguments;
    SettingsScope m_configuration = {{}, {}}; // which of the server's settings are in force
};
