#include "common/log/log_files.h"
#include "platform/standard_folders.h"
#include "service_fixture.h"
#include "service_process.h"
#include "update/common/service_names.h"
#include "update/common/system_error_text.h"

#include <QFile>
#include <QThread>
#include <atomic>
#include <sys/socket.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

using namespace ServiceRequests;

namespace {

class ProtocolTest : public ServiceTest
{
};

} // namespace

TEST_F(ProtocolTest, AnswersWhatItDoesNotKnow)
{
    const auto unknown = [](const char *text) {
        return QMap<QString, QString>{{ServiceNames::response, "KORVORESP-KO"}, {ServiceNames::responseText, text}};
    };
    EXPECT_EQ(answerTo({}), unknown("Command unknown "));
    EXPECT_EQ(answerTo({{ServiceNames::request, "KORVOUPDATEENDBACK"}}), unknown("Command unknown KORVOUPDATEENDBACK"));
    EXPECT_EQ(answerTo({{ServiceNames::request, ServiceNames::downloadAny}, {ServiceNames::bufferSize, "8 kB"}}),
        unknown("ERROR: '8 kB' is not a valid integer value"));
}

TEST_F(ProtocolTest, KnowsKeysInAnyCaseAndTheWordsForYes)
{
    const QString source = file("work/new.txt", "new");
    const struct
    {
        const char *flag;
        bool isYes;
    } cases[] = {{"si", true}, {" 1", true}, {"true", true}, {"Vero", true}, {"yes", false}, {"", false}, {"N", false}};
    for (const auto &entry : cases) {
        file("work/old.txt", "old");
        answerTo({{ServiceNames::request, "korvoupdatecpfl"}, {ServiceNames::sourceFile, source},
            {ServiceNames::targetFile, path("work/old.txt")}, {ServiceNames::replaceTarget, entry.flag}});
        EXPECT_EQ(read("work/old.txt"), entry.isYes ? "new" : "old") << entry.flag;
    }
}

TEST_F(ProtocolTest, EndsOnlyTheConnectionThatSendsNoMessage)
{
    platform::ChannelClient honest;
    ASSERT_TRUE(honest.open(ServiceNames::channel, 1000));
    for (const char *bytes :
        {"", "GET / HTTP/1.1", "[1, 2]", "{\"id\": 7}", "{\"id\": \"7\", \"values\": {\"a\": 1}}"}) {
        platform::ChannelClient client;
        ASSERT_TRUE(client.open(ServiceNames::channel, 1000) && client.send(bytes));
        EXPECT_FALSE(client.receive()) << bytes;
    }
    EXPECT_EQ(m_engine->fLastMessage(), "Server error: 0 not a message");
    ASSERT_TRUE(honest.send(downloadState().toBytes()));
    EXPECT_TRUE(honest.receive());
}

TEST_F(ProtocolTest, GivesTwoHundredClientsTheirOwnAnswers)
{
    std::atomic<int> right = 0;
    std::vector<std::thread> clients;
    for (int i = 0; i < 200; ++i) {
        clients.emplace_back([this, i, &right] {
            const QString source = file(QString("work/in/%1").arg(i), QByteArray::number(i));
            const QString target = path(QString("work/out/%1").arg(i));
            ServiceClient client("Test");
            if (!client.connect(10000))
                return;
            const ServiceAnswer copied = client.ask(copyFile({.source = source, .target = target}));
            const ServiceAnswer refused =
                client.ask(copyFile({.source = source, .target = target, .replaceTarget = false}));
            right += copied.text.endsWith(source + " -> " + target)
                && refused.text == "The file: " + target + " Already Exist"
                && read(QString("work/out/%1").arg(i)).toInt() == i;
        });
    }
    for (std::thread &client : clients)
        client.join();
    EXPECT_EQ(right, 200);
}

TEST_F(ProtocolTest, LogsItsSteps)
{
    ask(deleteFile(path("work/none.txt")));
    QFile log(logFilePath("log"));
    ASSERT_TRUE(log.open(QFile::ReadOnly));
    const QByteArray text = log.readAll();
    EXPECT_TRUE(log.fileName().contains("/Korvosvc/")) << log.fileName().toStdString();
    EXPECT_TRUE(text.contains("Engine created: KorvoUpdateMainService - True"));
    EXPECT_TRUE(text.contains("none.txt Does Not Exist"));
}

TEST(SystemErrorText, IsTheSystemsOwn)
{
    EXPECT_EQ(GetSystemErrorText(0), "Unknow 0");
    EXPECT_EQ(GetSystemErrorText(EACCES), "Permission denied");
    EXPECT_EQ(GetSystemErrorText(99999), "");
}

TEST(ProtectedFoldersOfSystem, LeaveRoomForProgramsAndUsers)
{
    const ProtectedFolders folders;
    for (const char *path :
        {"/", "/usr", "/usr/local/x", "/ETC/ssh", "/proc/self/root/etc", "/opt", "//server/share", ""})
        EXPECT_TRUE(folders.IsProtectedFolder(path)) << path;
    for (const char *path : {"/opt/korvo", "/home/anna", "/etcetera", "/library"})
        EXPECT_FALSE(folders.IsProtectedFolder(path)) << path;
    EXPECT_FALSE(folders.IsProtectedFolder("//server/share", ProtectedFolders::Network::Allowed));
}

TEST(ServiceProgram, ServesUntilItIsAskedToEnd)
{
    // The system listens here for the word that the service runs.
    const QByteArray notifyPath = QFile::encodeName(platform::StandardFolders::temporary() + "/notify");
    sockaddr_un address = {.sun_family = AF_UNIX, .sun_path = {}};
    qstrncpy(address.sun_path, notifyPath.constData(), sizeof address.sun_path);
    const int notify = socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    ASSERT_EQ(bind(notify, reinterpret_cast<sockaddr *>(&address), sizeof address), 0);
    qputenv("NOTIFY_SOCKET", notifyPath);

    ServiceProcess service;
    service.start();
    QByteArray word(100, '\0');
    for (int i = 0; i < 500 && recv(notify, word.data(), size_t(word.size()), 0) < 0; ++i)
        QThread::msleep(10);
    EXPECT_STREQ(word.constData(), "READY=1");
    qunsetenv("NOTIFY_SOCKET");
    close(notify);

    QProcess second;
    second.start(ServiceProcess::program(), QStringList());
    EXPECT_TRUE(second.waitForFinished());
    EXPECT_EQ(second.exitCode(), 1);
    EXPECT_TRUE(second.readAllStandardError().contains("Address already in use"));
    EXPECT_EQ(service.end(), 0);
    ServiceClient client("Test");
    EXPECT_FALSE(client.connect(100));
}
