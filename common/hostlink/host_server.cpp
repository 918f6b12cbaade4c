#include "host_server.h"

#include "platform/free_memory.h"

#include <QHostInfo>
#include <QTcpSocket>
#include <algorithm>

namespace {

constexpr qint64 LargeMessage = 8 * 1024 * 1024;

} // namespace

HostServer::HostServer(const HostLink::Options &options)
    : m_options(options)
{
    setListenBacklogSize(1024);
    setMaxPendingConnections(1024);
    connect(this, &QTcpServer::newConnection, this, [this] {
        while (QTcpSocket *connection = nextPendingConnection())
            accept(connection);
    });
}

bool HostServer::start()
{
    const QHostAddress given(m_options.peerHost);
    if (!given.isNull())
        m_peers = {given};
    else
        m_peers = QHostInfo::fromName(m_options.peerHost).addresses();
    const bool onlyThisMachine =
        std::all_of(m_peers.begin(), m_peers.end(), [](const QHostAddress &peer) { return peer.isLoopback(); });
    return listen(onlyThisMachine ? QHostAddress::LocalHost : QHostAddress::AnyIPv4, m_options.ownPort);
}

bool HostServer::mayConnect(const QHostAddress &address) const
{
    const auto isSame = [&address](const QHostAddress &peer) { return peer.isEqual(address); };
    return address.isLoopback() || std::any_of(m_peers.begin(), m_peers.end(), isSame);
}

void HostServer::accept(QTcpSocket *connection)
{
    connect(connection, &QTcpSocket::disconnected, connection, &QObject::deleteLater);
    if (!mayConnect(connection->peerAddress())) {
        if (m_options.refused)
            m_options.refused(QStringLiteral("Connection refused from ") + connection->peerAddress().toString());
        connection->abort();
        return;
    }
    // The text stays in the connection's own buffer until it is complete: joining the pieces of a large one again and
    // again would hold up the messages of all others.
    connect(connection, &QTcpSocket::readyRead, this, [this, connection] {
        if (connection->bytesAvailable() <= m_options.largestMessage)
            return;
        if (m_options.refused)
            m_options.refused(QStringLiteral("Message larger than %1 bytes dropped").arg(m_options.largestMessage));
        connection->disconnect(this);
        connection->abort();
        returnFreeMemory();
    });
    // Qt tells the end of the peer's stream by this signal, after the last readyRead.
    connect(connection, &QTcpSocket::readChannelFinished, this, [this, connection] { finish(connection); });
}

void HostServer::finish(QTcpSocket *connection)
{
    const qint64 size = connection->bytesAvailable();
    if (size > 0)
        m_options.received(m_options.decode(connection->read(size)));
    connection->disconnectFromHost();
    if (size > LargeMessage)
        returnFreeMemory();
}

// Once the connection is deleted.
void HostServer::returnFreeMemory()
{
    QMetaObject::invokeMethod(
        this, [] { platform::returnFreeMemory(); }, Qt::QueuedConnection);
}
