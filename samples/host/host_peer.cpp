/*
 * Carries messages over local TCP connections, one message to a connection, with the end of the
 * connection as the end of the message. Incoming bytes are gathered until the peer disconnects and
 * then decoded in one piece. Outgoing messages wait in a queue; the end of one connection starts
 * the next, driven by signals of the event loop.
 */
#include "host_peer.h"

#include "half_close.h"

#include <QStringDecoder>
#include <QStringEncoder>
#include <memory>

namespace {

constexpr char codePage[] = "windows-1252"; // what KorTray speaks when it is not told otherwise

} // namespace

HostPeer::HostPeer(quint16 ownPort, std::function<void(const QString &)> received)
    : m_received(std::move(received))
{
    connect(&m_server, &QTcpServer::newConnection, this, [this] {
        while (QTcpSocket *connection = m_server.nextPendingConnection())
            accept(connection);
    });
    m_server.listen(QHostAddress::LocalHost, ownPort);
}

void HostPeer::accept(QTcpSocket *connection)
{
    // Both handlers share this buffer, since a message may arrive in several parts.
    auto bytes = std::make_shared<QByteArray>();
    connect(connection, &QTcpSocket::readyRead, this, [=] { *bytes += connection->readAll(); });
    connect(connection, &QTcpSocket::disconnected, this, [=, this] {
        *bytes += connection->readAll();
        // A connection that closes without bytes, such as a mere probe of the port, is not
        // reported as a message.
        connection->deleteLater();
        if (!bytes->isEmpty())
            m_received(QStringDecoder(codePage).decode(*bytes));
    });
}

void HostPeer::send(const QString &message)
{
    m_waiting.enqueue(message);
    if (!m_sending)
        sendNext();
}

void HostPeer::sendNext()
{
    // Stays true until the queue is found empty, so that send() does not open a second connection
    // beside the running one.
    m_sending = !m_waiting.isEmpty();
    if (!m_sending)
        return;
    auto *connection = new QTcpSocket(this);
    const QByteArray bytes = QStringEncoder(codePage).encode(m_waiting.dequeue());
    connect(connection, &QTcpSocket::connected, this, [=] { connection->write(bytes); });
    connect(connection, &QTcpSocket::bytesWritten, this, [=] {
        // Closing for writing marks the end of the message for KorTray, so it has to wait until
        // the last byte has left the buffer.
        if (connection->bytesToWrite() == 0)
            closeForWriting(connection->socketDescriptor());
    });
    // Also when KorTray is gone: the next message then fails just as quickly.
    connect(connection, &QTcpSocket::stateChanged, this, [=, this](QAbstractSocket::SocketState state) {
        if (state != QAbstractSocket::UnconnectedState)
            return;
        connection->deleteLater();
        sendNext();
    });
    connection->connectToHost(QHostAddress::LocalHost, m_graphicPort);
}
