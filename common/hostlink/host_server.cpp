#include "host_server.h"

#include <QHostInfo>
#include <QTcpSocket>
#include <algorithm>
#include <memory>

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
    auto bytes = std::make_shared<QByteArray>();
    connect(connection, &QTcpSocket::readyRead, connection, [this, connection, bytes] {
        *bytes += connection->readAll();
        if (bytes->size() <= m_options.largestMessage)
            return;
        if (m_options.refused)
            m_options.refused(QStringLiteral("Message larger than %1 bytes dropped").arg(m_options.largestMessage));
        bytes->clear();
        connection->disconnect(this);
        connection->abort();
    });
    // Qt tells the end of the peer's stream by this signal, after the last readyRead.
    connect(connection, &QTcpSocket::readChannelFinished, this, [this, connection, bytes] {
        *bytes += connection->readAll();
        finish(connection, *bytes);
        bytes->clear();
    });
}

void HostServer::finish(QTcpSocket *connection, const QByteArray &bytes)
{
    if (!bytes.isEmpty() && bytes.size() <= m_options.largestMessage)
        m_options.received(m_options.decode(bytes));
    connection->disconnectFromHost();
}
