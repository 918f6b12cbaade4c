/*
 * Checks the bar-separated texts exchanged with a host, the ids that name a window in them, and
 * their way over local TCP connections. A message ends when its sender closes the connection, so
 * each connection carries one. HostLink hands finished texts to one callback and refused ones to
 * another; the fixture puts them into two queues, and next() waits on the first.
 */
#include "common/hostlink/host_link.h"
#include "common/hostlink/host_message.h"
#include "common/hostlink/receive_queue.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <gtest/gtest.h>
#include <thread>

namespace {

TEST(HostMessage, BuildsTheFormsThatHostsKnow)
{
    HostMessage start{.kind = "ACTION", .function = "F(EXD;*SCO;)", .end = HostMessage::ClosingBar};
    start.objects = {"", ""};
    EXPECT_EQ(start.toText(), "|ACTION|F(EXD;*SCO;)||| | | | | | | | |0-0||");
    HostMessage section{.kind = "SCO[H=1;M=2157]-{A}", .function = "F(EXB;X;Y)", .stackCode = "0-1"};
    section.filler = HostMessage::EmptyFields;
    EXPECT_EQ(section.toText(), "|SCO[H=1;M=2157]-{A}|F(EXB;X;Y)|||||||||||0-1|");
    section.payload = "a|b";
    // The empty text before the leading bar counts as field 1, so the stack code is field 14 and
    // the payload begins at 15. The payload may contain bars itself and is therefore read as
    // everything from there on.
    EXPECT_EQ(hostFieldsFrom(section.toText(), 15), "a|b");
    EXPECT_EQ(hostField(section.toText(), 14), "0-1");
    EXPECT_EQ(hostField(section.toText(), 40), "");
    EXPECT_TRUE(isHostKind("|Hide|0-1|", "|HIDE|"));
}

TEST(RequestId, ReadsOnlyWhatNamesAWindow)
{
    const RequestId id{.handle = 1001, .messageNumber = 2157, .unique = "{6F9619FF}"};
    EXPECT_EQ(id.toText(), "SCO[H=1001;M=2157]-{6F9619FF}");
    const RequestId back = RequestId::fromText(id.toText());
    EXPECT_EQ(back.handle, 1001);
    EXPECT_EQ(back.unique, "{6F9619FF}");
    // Handle 0 means that no window is named. A missing, negative or oversized number gives it,
    // and so does a missing closing bracket.
    for (const char *text :
        {"", "SCO", "SCO[H=;M=2157]", "SCO[H=x;M=2157]", "SCO[H=1001", "SCO[H=99999999999;M=1]", "SCO[H=-5;M=2157]"})
        EXPECT_EQ(RequestId::fromText(text).handle, 0) << text;
}

class Link : public testing::Test
{
protected:
    // The callbacks refer to this fixture, so a link must not outlive it; the tests keep theirs as
    // locals.
    HostLink::Options options()
    {
        HostLink::Options result;
        result.received = [this](const QString &text) { queue.append(text); };
        result.refused = [this](const QString &text) { refused.append(text); };
        result.largestMessage = 5'000'000;
        return result;
    }

    QString next()
    {
        // Gives up after 500 waits of 10 ms, about five seconds, so that a lost message fails a
        // comparison instead of hanging the test.
        for (int i = 0; i < 500; ++i) {
            if (const auto text = queue.take([](const QString &) { return true; }))
                return *text;
            queue.waitForNew(10);
        }
        return "nothing came";
    }

    ReceiveQueue queue;
    ReceiveQueue refused;
};

TEST_F(Link, BringsLargeMessagesWholeAndInTheOrderOfTheirCloses)
{
    HostLink link(options());
    ASSERT_TRUE(link.listen());
    // Seven characters repeated 400,000 times make 2.8 million, below the limit of 5 million but
    // enough to arrive in many pieces.
    const QString large = QString("perch\u00e9 ").repeated(400'000);
    EXPECT_TRUE(link.sendToSelf(large));
    EXPECT_EQ(next(), large);
    for (int i = 0; i < 50; ++i) {
        QTcpSocket peer;
        peer.connectToHost("127.0.0.1", link.port());
        ASSERT_TRUE(peer.waitForConnected());
        peer.write(QByteArray::number(i));
        peer.disconnectFromHost();
        // Each peer is closed before the next one connects, which fixes the expected order. The
        // state is looked at first because waitForDisconnected returns false on a socket that is
        // already unconnected.
        ASSERT_TRUE(peer.state() == QAbstractSocket::UnconnectedState || peer.waitForDisconnected());
    }
    for (int i = 0; i < 50; ++i)
        EXPECT_EQ(next(), QString::number(i));
}

TEST_F(Link, OutlivesGarbageAndCrowds)
{
    HostLink link(options());
    ASSERT_TRUE(link.listen());
    std::vector<std::unique_ptr<QTcpSocket>> crowd;
    for (int i = 0; i < 400; ++i) { // half a message each, never ended
        crowd.push_back(std::make_unique<QTcpSocket>());
        crowd.back()->connectToHost("127.0.0.1", link.port());
        ASSERT_TRUE(crowd.back()->waitForConnected());
        crowd.back()->write("|SXM[");
        crowd.back()->waitForBytesWritten();
    }
    QTcpSocket endless;
    endless.connectToHost("127.0.0.1", link.port());
    ASSERT_TRUE(endless.waitForConnected());
    const QByteArray chunk(1'000'000, 'x');
    // Up to 50 million bytes are offered against a limit of 5 million, so the link has to cut the
    // connection before the loop runs out.
    for (int i = 0; i < 50 && endless.state() == QAbstractSocket::ConnectedState; ++i) {
        endless.write(chunk);
        endless.waitForBytesWritten(200);
    }
    EXPECT_NE(endless.state(), QAbstractSocket::ConnectedState) << "read without end";
    EXPECT_TRUE(link.sendToSelf("still here"));
    EXPECT_EQ(next(), "still here");
    EXPECT_FALSE(refused.isEmpty());
}

TEST_F(Link, TellsThatTheHostIsGone)
{
    // Listening and closing again yields a port number on which nobody answers.
    QTcpServer closed;
    closed.listen(QHostAddress::LocalHost);
    HostLink::Options o = options();
    o.peerPort = closed.serverPort();
    closed.close();
    EXPECT_FALSE(HostLink(o).send("x"));
}

TEST(ReceiveQueue, LeavesWhatTheRuleRefusesInItsPlace)
{
    ReceiveQueue queue;
    for (const char *text : {"a1", "b1", "a2", "b2"})
        queue.append(text);
    const auto isB = [](const QString &text) { return text.startsWith('b'); };
    EXPECT_EQ(queue.take(isB), "b1");
    EXPECT_EQ(queue.take(isB), "b2");
    EXPECT_EQ(queue.take(isB), std::nullopt);
    EXPECT_EQ(queue.take([](const QString &) { return true; }), "a1");
    // waitForNew tells of arrivals since the last wait, not of what is still queued: the second
    // call is false although a2 has not been taken.
    EXPECT_TRUE(queue.waitForNew(0));
    EXPECT_FALSE(queue.waitForNew(1));
}

} // namespace
