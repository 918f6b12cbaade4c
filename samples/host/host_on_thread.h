#pragma once

#include "sample_host.h"

#include <QThread>
#include <memory>

// The sample host on a thread of its own, for programs that hold both ends: KorTray stands still while it waits for an
// answer, so a host in the same thread would never give one.
class HostOnThread
{
public:
    explicit HostOnThread(const SampleHost::Options &options)
    {
        m_worker.moveToThread(&m_thread);
        m_thread.start();
        run([&] { m_host = std::make_unique<SampleHost>(options); });
    }
    ~HostOnThread()
    {
        run([this] { m_host.reset(); });
        m_thread.quit();
        m_thread.wait();
    }

    // Runs the body on the host's thread and waits for its end.
    template<typename Body>
    void run(Body &&body)
    {
        QMetaObject::invokeMethod(&m_worker, std::forward<Body>(body), Qt::BlockingQueuedConnection);
    }
    SampleHost &host() { return *m_host; } // within run()

    quint16 port()
    {
        quint16 port = 0;
        run([&] { port = m_host->port(); });
        return port;
    }
    qsizetype count(const QString &text) // messages that hold it
    {
        qsizetype count = 0;
        run([&] { count = m_host->received().filter(text).size(); });
        return count;
    }
    void send(const QString &message)
    {
        run([&] { m_host->send(message); });
    }

private:
    QThread m_thread;
    QObject m_worker;
    std::unique_ptr<SampleHost> m_host;
};
