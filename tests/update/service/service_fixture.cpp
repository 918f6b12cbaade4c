#include "service_fixture.h"

#include "update/common/service_names.h"

#include <QDir>
#include <QFile>

ServiceTest::ServiceTest()
{
    for (const char *name : {"system", "programs", "work"})
        QDir(m_folder.path()).mkdir(name);
    startService();
}

void ServiceTest::startService()
{
    m_engine.reset();
    m_engine = std::make_unique<TKorvoSvcMainEngine>(
        ServiceNames::channel, true, ProtectedFolders({{path("system")}, {path("programs")}}));
}

QString ServiceTest::file(const QString &name, const QByteArray &text) const
{
    QFile file(path(name));
    QDir().mkpath(QFileInfo(file).path());
    EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write(text) == text.size()) << name.toStdString();
    return file.fileName();
}

QByteArray ServiceTest::read(const QString &name) const
{
    QFile file(path(name));
    return file.open(QFile::ReadOnly) ? file.readAll() : "missing";
}

ServiceAnswer ServiceTest::ask(const ServiceMessage &request) const
{
    ServiceClient client("Test");
    EXPECT_TRUE(client.connect(5000));
    return client.ask(request);
}

QMap<QString, QString> ServiceTest::answerTo(const QMap<QString, QString> &values) const
{
    platform::ChannelClient client;
    EXPECT_TRUE(client.open(ServiceNames::channel, 5000));
    EXPECT_TRUE(client.send(ServiceMessage{"question", values}.toBytes()));
    const std::optional<ServiceMessage> answer = ServiceMessage::fromBytes(client.receive().value_or(""));
    EXPECT_TRUE(answer && answer->id == "question");
    return answer ? answer->values : QMap<QString, QString>();
}
