/*
 * Runs HttpFetch against a small server inside the test, which either answers from a table or
 * through a handler that can misbehave on purpose. Results come back as bytes or as a file, and
 * failures as toolkit::Error, whose text failureOf returns for comparison. Besides the transfer
 * itself, the tests check what a failed one leaves on disk, how soon a stalled one ends, and that
 * an unknown certificate stops it before a request is sent.
 */
#include "common/net/http_fetch.h"

#include "tests/support/http_server.h"
#include "toolkit/core/error.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

class HttpFetchTest : public testing::Test
{
protected:
    // Returns "(none)" for a file that cannot be opened, which tells it apart from an empty one.
    QByteArray read(const QString &name) const
    {
        QFile file(folder.filePath(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(none)";
    }
    // Catches toolkit::Error only; an exception of another type leaves the helper and fails the
    // test. "(none)" means the fetch succeeded.
    static std::string failureOf(const std::function<void()> &fetch)
    {
        try {
            fetch();
        } catch (const toolkit::Error &error) {
            return error.what();
        }
        return "(none)";
    }

    QTemporaryDir folder;
};

} // namespace

TEST_F(HttpFetchTest, FetchesToBytesAndFilesAndTellsHowFarItIs)
{
    const QByteArray package(3'000'000, 'p');
    // The table holds the path with %20 while the fetch below is given a plain space: the space
    // has to be encoded, but the question mark and ampersand of the query must stay as they are.
    const HttpServer server({{"/a%20package.zip?v=1&p=x", package}, {"/small", "small"}});
    EXPECT_EQ(
        (HttpFetch{.url = server.url("small"), .headers = {"User-Agent: Mozilla/3.0", "Accept: text/html"}}).toBytes(),
        "small");
    const QByteArray head = server.requests().front().head;
    EXPECT_TRUE(head.contains("User-Agent: Mozilla/3.0\r\n") && head.contains("Accept: text/html\r\n")) << head.data();
    EXPECT_FALSE(head.contains("Accept-Encoding")) << "a packed answer would not match its checksum";

    std::vector<std::pair<qint64, qint64>> steps;
    HttpFetch{.url = server.url("a package.zip?v=1&p=x"),
        .progress = [&](qint64 received, qint64 total) { steps.emplace_back(received, total); }}
        .toFile(folder.filePath("package.zip"));
    EXPECT_EQ(read("package.zip"), package);
    // Checked with ASSERT because front and back of an empty vector are undefined. The first
    // report has received nothing yet, and the last must equal the total, 3000000 of 3000000.
    ASSERT_GE(steps.size(), 2u);
    EXPECT_EQ(steps.front().first, 0);
    EXPECT_EQ(steps.back(), std::pair(qint64(package.size()), qint64(package.size())));
}

TEST_F(HttpFetchTest, AFailureLeavesTheOldFile)
{
    // "/cut" announces 1000 bytes and sends 9, so the transfer ends with 991 missing. "/away"
    // redirects to a local file, which must be refused just like a file address given directly.
    const HttpServer server([](const HttpServer::Request &request, QTcpSocket &client) {
        if (request.target == "/cut")
            client.write("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nonly this");
        else if (request.target == "/away")
            HttpServer::answer(client, "302 Found", {}, "Location: file:///etc/passwd\r\n");
        else
            HttpServer::answer(client, "404 Not Found", "nothing here");
        client.waitForBytesWritten();
    });
    QFile old(folder.filePath("old"));
    ASSERT_TRUE(old.open(QIODevice::WriteOnly) && old.write("old") == 3);
    old.close();
    const struct
    {
        // The reason is a piece of the error text expected for that address. Nothing is expected
        // to listen on port 1, so that attempt fails while connecting.
        QString url;
        const char *reason;
    } cases[] = {
        {server.url("missing"), "404"},
        {server.url("cut"), "remaining"},
        {server.url("away"), "file"},
        {"file:///etc/passwd", "file"},
        {"ftp://localhost/x", "ftp"},
        {"http://localhost:1/", "connect"},
    };
    for (const auto &[url, reason] : cases)
        EXPECT_THAT(failureOf([&] { HttpFetch{.url = url}.toFile(old.fileName()); }), HasSubstr(reason));
    EXPECT_THAT(
        failureOf([&] { HttpFetch{.url = server.url("x")}.toFile("/missing/file"); }), HasSubstr("/missing/file"));
    EXPECT_EQ(read("old"), "old");
    // Hidden files are listed too, so a partial download left under a temporary name would also be
    // noticed.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList{"old"});
}

TEST_F(HttpFetchTest, IsStoppedFromAnotherThreadAndGivesUpASilentServer)
{
    std::stop_source ending;
    // Sends the start of an answer and then keeps the connection open for up to 20 seconds, so
    // that the client has to end it. For "/stop" the handler itself requests the stop, at a moment
    // when the transfer is surely under way.
    const HttpServer server([&](const HttpServer::Request &request, QTcpSocket &client) {
        client.write("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nonly this");
        client.waitForBytesWritten();
        if (request.target == "/stop")
            ending.request_stop();
        client.waitForDisconnected(20000);
    });
    QElapsedTimer time;
    time.start();
    EXPECT_THAT(failureOf([&] { HttpFetch{.url = server.url("stop"), .stop = ending.get_token()}.toBytes(); }),
        HasSubstr("stopped"));
    EXPECT_THAT(
        failureOf([&] { HttpFetch{.url = server.url("silent"), .silentSeconds = 1}.toBytes(); }), HasSubstr("slow"));
    // Below the 20 seconds the handler would wait, so neither fetch can have ended merely because
    // the server gave up.
    EXPECT_LT(time.elapsed(), 15000);
}

TEST_F(HttpFetchTest, RefusesAServerThatCannotProveWhoItIs)
{
    QProcess openssl;
    openssl.setWorkingDirectory(folder.path());
    // Makes a certificate signed by its own key, for which no authority known to the client
    // vouches. The option -nodes leaves the key unencrypted, so QSslKey can read it without a
    // passphrase.
    openssl.start("openssl",
        {"req", "-x509", "-newkey", "rsa:2048", "-nodes", "-subj", "/CN=localhost", "-addext",
            "subjectAltName=DNS:localhost", "-keyout", "key", "-out", "certificate"});
    ASSERT_TRUE(openssl.waitForFinished() && openssl.exitCode() == 0);
    QSslConfiguration secure = QSslConfiguration::defaultConfiguration();
    secure.setLocalCertificate(QSslCertificate(read("certificate")));
    secure.setPrivateKey(QSslKey(read("key"), QSsl::Rsa));
    const HttpServer server(
        [](const auto &, QTcpSocket &client) { HttpServer::answer(client, "200 OK", "x"); }, secure);
    EXPECT_THAT(failureOf([&] { HttpFetch{.url = server.url()}.toBytes(); }), HasSubstr("certificate"));
    // The refusal comes during the TLS handshake, before path or headers of the request have been
    // sent.
    EXPECT_TRUE(server.requests().empty());
}
