/*
 * Sends messages to the host client from the calling thread and runs the server that receives them
 * on a thread of its own. Sending needs no listening, except to the own port, which is known only
 * after listen().
 */
#include "host_link.h"

#include "host_server.h"
#include "toolkit/core/error.h"

#include <QTcpSocket>

namespace {

constexpr int ConnectMilliseconds = 10000;

} // namespace

HostLink::HostLink(Options options)
    : m_options(std::move(options))
{
    // Without functions of the caller, texts travel as UTF-8.
    if (!m_options.decode)
        m_options.decode = [](const QByteArray &bytes) { return QString::fromUtf8(bytes); };
    if (!m_options.encode)
        m_options.encode = [](const QString &text) { return text.toUtf8(); };
    m_thread.setObjectName(QStringLiteral("host link"));
}

HostLink::~HostLink()
{
    // The server belongs to the other thread and must be deleted there. The request is posted
    // before the thread is told to quit, and Qt still carries it out while the thread ends.
    if (m_server)
        m_server->deleteLater();
    m_thread.quit();
    m_thread.wait();
}

bool HostLink::listen()
{
    m_thread.start();
    m_server = new HostServer(m_options);
    m_server->moveToThread(&m_thread);
    bool listening = false;
    // The server has to open its socket on the thread that will serve it. Blocking until that is
    // done also keeps the reference to the local variable valid.
    QMetaObject::invokeMethod(
        m_server, [this, &listening] { listening = m_server->start(); }, Qt::BlockingQueuedConnection);
    // Asked of the server because ownPort may be 0, in which case the system has chosen the port.
    m_port = m_server->serverPort();
    return listening;
}

bool HostLink::send(const QString &message) const
{
    return sendTo(m_options.peerHost, m_options.peerPort, message);
}

bool HostLink::sendToSelf(const QString &message) const
{
    return sendTo(QStringLiteral("127.0.0.1"), m_port, message);
}

bool HostLink::sendTo(const QString &host, quint16 port, const QString &message) const
{
    QTcpSocket socket;
    socket.connectToHost(host, port);
    if (!socket.waitForConnected(ConnectMilliseconds))
        return false;
    const QByteArray bytes = m_options.encode(message);
    socket.write(bytes);
    while (socket.bytesToWrite() > 0) {
        // No time limit: a host that reads slowly holds the caller up, and only a broken
        // connection ends the wait.
        if (!socket.waitForBytesWritten(-1))
            throw toolkit::Error(socket.errorString());
    }
    socket.disconnectFromHost();
    // The socket may be closed already, and then there is nothing to wait for. The result does not
    // matter, as all bytes have been handed over by now.
    if (socket.state() != QAbstractSocket::UnconnectedState)
        socket.waitForDisconnected(ConnectMilliseconds);
    return true;
}
