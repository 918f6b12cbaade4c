#pragma once

#include <QSslConfiguration>
#include <QSslKey>
#include <QSslSocket>
#include <QTcpServer>
#include <functional>
#include <future>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

// A real HTTP server on a free port of this machine, with a thread of its own; it serves one request after the other.
class HttpServer
{
public:
    struct Request
    {
        QByteArray target; // path and query
        QByteArray head; // all lines
    };
    // Writes the whole answer; see `answer`.
    using Handler = std::function<void(const Request &request, QTcpSocket &client)>;

    explicit HttpServer(Handler handler, const QSslConfiguration &secure = {})
        : m_handler(std::move(handler))
        , m_secure(secure)
        , m_thread([this](std::stop_token stop) { run(stop); })
    {
        m_port = m_started.get_future().get();
    }
    // Answers 404 to what is not in the table.
    explicit HttpServer(std::map<QByteArray, QByteArray> contents)
        : HttpServer([contents = std::move(contents)](const Request &request, QTcpSocket &client) {
            const auto found = contents.find(request.target);
            found == contents.end() ? answer(client, "404 Not Found", "none") : answer(client, "200 OK", found->second);
        })
    {
    }

    QString url(const QString &target = {}) const
    {
        return QStringLiteral("%1://localhost:%2/%3")
            .arg(m_secure.isNull() ? QStringLiteral("http") : QStringLiteral("https"))
            .arg(m_port)
            .arg(target);
    }
    std::vector<Request> requests() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_requests;
    }

    static void answer(
        QTcpSocket &client, const QByteArray &status, const QByteArray &body, const QByteArray &headers = {})
    {
        client.write("HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: "
            + QByteArray::number(body.size()) + "\r\n" + headers + "\r\n" + body);
        while (client.bytesToWrite() > 0 && client.waitForBytesWritten(1000)) { }
    }

private:
    class Listener : public QTcpServer
    {
    public:
        qintptr next = -1;

    protected:
        void incomingConnection(qintptr descriptor) override { next = descriptor; }
    };

    void run(const std::stop_token &stop)
    {
        Listener listener;
        listener.listen(QHostAddress::LocalHost);
        m_started.set_value(listener.serverPort());
        while (!stop.stop_requested()) {
            if (listener.waitForNewConnection(20) && listener.next >= 0)
                serve(std::exchange(listener.next, -1));
        }
    }

    void serve(qintptr descriptor)
    {
        QSslSocket client;
        client.setSocketDescriptor(descriptor);
        if (!m_secure.isNull()) {
            client.setSslConfiguration(m_secure);
            client.startServerEncryption();
            if (!client.waitForEncrypted(5000))
                return;
        }
        Request request;
        while (!request.head.contains("\r\n\r\n") && client.waitForReadyRead(5000))
            request.head += client.readAll();
        request.target = request.head.split(' ').value(1);
        {
            const std::scoped_lock lock(m_mutex);
            m_requests.push_back(request);
        }
        m_handler(request, client);
        client.disconnectFromHost();
        if (client.state() != QAbstractSocket::UnconnectedState)
            client.waitForDisconnected(1000);
    }

    Handler m_handler;
    QSslConfiguration m_secure;
    mutable std::mutex m_mutex;
    std::vector<Request> m_requests;
    std::promise<quint16> m_started;
    quint16 m_port = 0;
    std::jthread m_thread;
};
