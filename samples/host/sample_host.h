#pragma once

#include "document_folder.h"
#include "host_peer.h"

#include <QStringList>

// Plays the host client: answers what KorTray asks, opens cards and takes the user back through them. Every message is
// told to a listener in readable form.
class SampleHost
{
public:
    struct Options
    {
        quint16 ownPort = 6162;
        quint16 graphicPort = 6161;
        QString documents = defaultDocuments();
        QString firstCard = QStringLiteral("CLIENTI"); // sent once KorTray is ready; empty: none
        std::function<void(const QString &line)> tell;
    };
    static QString defaultDocuments();

    explicit SampleHost(const Options &options);

    quint16 port() const { return m_peer.port(); }
    void setGraphicPort(quint16 port) { m_peer.setGraphicPort(port); }

    // For tests: what came, and a chance to answer in another way. True when the handler has done so.
    const QStringList &received() const { return m_received; }
    std::function<bool(const QString &message)> intercept;
    void send(const QString &message);
    bool isIdle() const { return m_peer.isIdle(); }

    // Opens a card on top of the caller; "0-0" opens the first one.
    void openCard(const QString &name, const BusinessObject &object, const QString &callerStackCode);

private:
    void receive(const QString &message);
    void answerCall(const QStringList &fields);
    void answerSection(const QStringList &fields);
    void runAction(const QStringList &fields);
    void goBack(const QStringList &fields);
    void openPopup(const QStringList &fields);
    QString callAnswer(const QString &id, const FunctionText &function) const;

    Options m_options;
    DocumentFolder m_documents;
    HostPeer m_peer;
    QStringList m_received;
    QMap<QString, QString> m_callers; // a card's stack code → its caller's
};
