#pragma once

#include <QTcpServer>

// A port of this machine that nobody listens on now.
inline quint16 freePort()
{
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    return server.serverPort();
}
