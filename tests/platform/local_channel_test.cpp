#include "platform/local_channel.h"
#include "platform/standard_folders.h"

#include <QFile>
#include <atomic>
#include <chrono>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

using namespace platform;
using namespace std::chrono_literals;

namespace {

const QString name = QStringLiteral("TestChannel");

struct Server
{
    std::atomic<int> handled = 0;
    std::atomic<int> begun = 0;
    std::atomic<int> failures = 0;
    ChannelServer server{name, ChannelUsers::OwnUser,
        {.message = [this](const QByteArray &message) -> std::optional<QByteArray> {
             if (message == "end")
                 return std::nullopt;
             ++begun;
             if (message == "slow")
                 std::this_thread::sleep_for(100ms);
             ++handled;
             return "answer to " + message;
         },
            .failed = [this](int, const QString &) { ++failures; }}};
};

bool becomes(const std::function<bool()> &condition)
{
    for (int i = 0; i < 500 && !condition(); ++i)
        std::this_thread::sleep_for(10ms);
    return condition();
}

QByteArray ask(ChannelClient &client, const QByteArray &message)
{
    return client.send(message) ? client.receive().value_or("connection ended") : "not sent";
}

QByteArray channelFile()
{
    return QFile::encodeName(StandardFolders::temporary() + QLatin1Char('/') + name);
}

// Writes bytes that no client of ours would send.
void sendRaw(const QByteArray &bytes)
{
    const int raw = socket(AF_UNIX, SOCK_STREAM, 0);
    sockaddr_un address = {};
    address.sun_family = AF_UNIX;
    qstrncpy(address.sun_path, channelFile().constData(), sizeof address.sun_path);
    ASSERT_EQ(connect(raw, reinterpret_cast<sockaddr *>(&address), sizeof address), 0);
    ASSERT_EQ(write(raw, bytes.constData(), size_t(bytes.size())), bytes.size());
    close(raw);
}

} // namespace

TEST(LocalChannel, CarriesMessagesOfAnySizeUpToItsLimit)
{
    Server server;
    ChannelClient client;
    ASSERT_TRUE(client.open(name, 1000));
    const QByteArray large(largestChannelMessage - 20, 'x');
    for (const QByteArray &message : {QByteArray("first"), QByteArray(), QByteArray("a\0b", 3), large})
        EXPECT_EQ(ask(client, message), "answer to " + message);
    EXPECT_FALSE(client.send(QByteArray(largestChannelMessage + 1, 'x')));
    EXPECT_EQ(ask(client, "still there"), "answer to still there");
}

TEST(LocalChannel, BrokenMessagesEndTheirOwnConnectionOnly)
{
    Server server;
    ChannelClient bystander;
    ASSERT_TRUE(bystander.open(name, 1000));
    sendRaw("\x05"); // ends within the length
    sendRaw(QByteArray("\x05\0\0\0ab", 6)); // ends within the text
    sendRaw("\xff\xff\xff\xffGET / HTTP/1.1\r\n\r\n"); // announces more than a message may hold
    EXPECT_TRUE(becomes([&] { return server.failures == 3; }));
    ChannelClient refused;
    ASSERT_TRUE(refused.open(name, 1000));
    EXPECT_EQ(ask(refused, "end"), "connection ended");
    EXPECT_EQ(ask(bystander, "hello"), "answer to hello");
    EXPECT_EQ(server.handled, 1);
}

TEST(LocalChannel, CarriesOutWhatAClientAskedForBeforeItLeft)
{
    Server server;
    {
        ChannelClient client;
        ASSERT_TRUE(client.open(name, 1000));
        ASSERT_TRUE(client.send("slow"));
    }
    EXPECT_TRUE(becomes([&] { return server.handled == 1; }));
}

TEST(LocalChannel, AnswersTwoHundredClientsAtOnce)
{
    Server server;
    std::atomic<int> right = 0;
    std::vector<std::thread> clients;
    for (int i = 0; i < 200; ++i) {
        clients.emplace_back([&right, i] {
            ChannelClient client;
            if (!client.open(name, 10000))
                return;
            for (int question = 0; question < 20; ++question) {
                const QByteArray text = QByteArray::number(i) + '/' + QByteArray::number(question);
                right += ask(client, text) == "answer to " + text;
            }
        });
    }
    for (std::thread &client : clients)
        client.join();
    EXPECT_EQ(right, 200 * 20);
}

TEST(LocalChannel, ServerEndsWithItsAnswersGivenAndClientsStillThere)
{
    auto server = std::make_unique<Server>();
    ChannelClient idle, waiting;
    ASSERT_TRUE(idle.open(name, 1000) && waiting.open(name, 1000));
    ASSERT_TRUE(waiting.send("slow"));
    ASSERT_TRUE(becomes([&] { return server->begun == 1; }));
    server.reset();
    EXPECT_EQ(waiting.receive(), "answer to slow");
    EXPECT_EQ(idle.receive(), std::nullopt);
    EXPECT_FALSE(idle.open(name, 5000)) << "nobody serves the name, and the client knows at once";
    EXPECT_EQ(idle.lastError(), ENOENT);
}

TEST(LocalChannel, OneServerANameAndOnlyItsUserMayOpenIt)
{
    Server server;
    struct stat info;
    ASSERT_EQ(stat(channelFile().constData(), &info), 0);
    EXPECT_EQ(info.st_mode & 0777, 0600u);
    EXPECT_THROW(Server second, std::runtime_error);
    ChannelClient client;
    ASSERT_TRUE(client.open(name, 1000));
    EXPECT_EQ(ask(client, "hello"), "answer to hello");
}

TEST(LocalChannel, TakesTheNameOfAKilledServer)
{
    QFile left(QFile::decodeName(channelFile()));
    ASSERT_TRUE(left.open(QFile::WriteOnly));
    Server server;
    ChannelClient client;
    ASSERT_TRUE(client.open(name, 1000));
    EXPECT_EQ(ask(client, "hello"), "answer to hello");
}
