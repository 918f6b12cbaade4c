/*
 * Declares a TCP server that reads its settings through a reference to HostLink's options.
 */
#pragma once

#include "host_link.h"

#include <QHostAddress>
#include <QList>
#include <QTcpServer>

class QTcpSocket;

// The listening half of HostLink; lives on its thread.
class HostServer : public QTcpServer
{
public:
    explicit HostServer(const HostLink::Options &options);

    bool start();

private:
    void accept(QTcpSocket *connection);
    void finish(QTcpSocket *connection);
    void returnFreeMemory();
    bool mayConnect(const QHostAddress &address) const;

    // Held by reference, so the options object must outlive the server.
    const HostLink::Options &m_options;
    QList<QHostAddress> m_peers;
};
