#pragma once

#include <QQueue>
#include <QTcpServer>
#include <QTcpSocket>
#include <functional>

// The host's end of the link: receives one message a connection, and sends them one after the other, each only when
// KorTray has closed the connection of the former. That keeps their order.
class HostPeer : public QObject
{
public:
    // Port 0 takes a free one.
    HostPeer(quint16 ownPort, std::function<void(const QString &)> received);

    quint16 port() const { return m_server.serverPort(); }
    void setGraphicPort(quint16 port) { m_graphicPort = port; }

    void send(const QString &message);
    bool isIdle() const { return m_waiting.isEmpty() && !m_sending; }

private:
    void accept(QTcpSocket *connection);
    void sendNext();

    QTcpServer m_server;
    std::function<void(const QString &)> m_received;
    quint16 m_graphicPort = 0;
    QQueue<QString> m_waiting;
    bool m_sending = false;
};
