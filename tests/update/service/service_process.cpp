#include "service_process.h"

#include "update/common/service_client.h"

#include <QThread>
#include <gtest/gtest.h>

QString ServiceProcess::program()
{
    return qEnvironmentVariable("KORVO_BIN") + "/KorvoSvc";
}

void ServiceProcess::start()
{
    m_process.setProcessChannelMode(QProcess::ForwardedChannels);
    m_process.start(program(), QStringList());
    ASSERT_TRUE(m_process.waitForStarted());
    ServiceClient client("Test");
    for (int i = 0; i < 2000 && !client.connect(1000); ++i)
        QThread::msleep(5);
}

int ServiceProcess::end()
{
    m_process.terminate();
    return m_process.waitForFinished() ? m_process.exitCode() : -1;
}

void ServiceProcess::kill()
{
    m_process.kill();
    m_process.waitForFinished();
}

void ServiceProcess::order(const ServiceMessage &request) const
{
    ServiceClient client("Test");
    ASSERT_TRUE(client.connect(5000));
    ASSERT_TRUE(client.send(request));
}
