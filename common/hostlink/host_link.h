#pragma once

#include <QByteArray>
#include <QString>
#include <QThread>
#include <functional>
#include <memory>

class HostServer;

// The two-way link to the host client over TCP. One message a connection: the sender connects, writes the whole text
// and closes; the receiver reads to the end. Reading happens on a thread of its own, so neither a busy main thread nor
// one that waits for an answer can hold a sender up.
class HostLink
{
public:
    struct Options
    {
        quint16 ownPort = 0; // 0 takes a free one
        QString peerHost = QStringLiteral("127.0.0.1"); // besides this machine the only one that may connect
        quint16 peerPort = 0;
        qint64 largestMessage = 128 * 1024 * 1024;
        std::function<QString(const QByteArray &)> decode;
        std::function<QByteArray(const QString &)> encode;
        // On the link's thread, once a message is complete and before its connection is closed: a peer that waits for
        // the close knows that its message has its place in the order.
        std::function<void(const QString &)> received;
        std::function<void(const QString &)> refused; // a text for the log
    };

    explicit HostLink(Options options);
    ~HostLink();
    HostLink(const HostLink &) = delete;
    HostLink &operator=(const HostLink &) = delete;

    // False when the port is taken.
    bool listen();
    quint16 port() const { return m_port; }

    // Blocks until the message is written. False when the host cannot be reached: the program decides what that means.
    // Raises an error when the connection breaks on the way.
    bool send(const QString &message) const;
    // The same to the own port: what a program tells itself goes the way of a received message.
    bool sendToSelf(const QString &message) const;

private:
    bool sendTo(const QString &host, quint16 port, const QString &message) const;

    Options m_options;
    QThread m_thread;
    HostServer *m_server = nullptr; // lives on the thread
    quint16 m_port = 0;
};
