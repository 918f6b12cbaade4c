#include "service_fixture.h"
#include "tests/support/http_server.h"
#include "update/common/service_names.h"

#include <QFile>
#include <latch>

using namespace ServiceRequests;

namespace {

const QByteArray package(5'000'000, 'p');
constexpr qsizetype firstPart = 1'048'576;

class DownloadTest : public ServiceTest
{
protected:
    ServiceMessage update(const HttpServer &server) const
    {
        return downloadUpdate({.address = server.url(),
            .package = {"Get?action=UPDATE", path("work/mirval.zip")},
            .version = {"Get?action=INFO", path("work/update.info")},
            .checksum = {"Get?action=MD5", path("work/mirval.zip.md5")}});
    }
    QMap<QString, QString> anyFile(
        const QString &address, const QString &name, const QString &localFile, const QString &kind = "3") const
    {
        return answerTo({{ServiceNames::request, ServiceNames::downloadAny}, {ServiceNames::address, address},
            {ServiceNames::remoteName, name}, {ServiceNames::localFile, localFile}, {ServiceNames::bufferSize, "8"},
            {ServiceNames::pause, "1000"}, {ServiceNames::connectionKind, kind}});
    }
    QString state() const { return ask(downloadState()).text; }
    // Asks until the service says something else.
    QString stateAfter(const QString &text) const
    {
        for (int i = 0; i < 500 && state() == text; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return state();
    }
};

// Sends the first part of the package and the rest when the test says so.
struct SlowServer
{
    std::latch goOn{1};
    HttpServer server{[this](const HttpServer::Request &, QTcpSocket &client) {
        client.write("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + QByteArray::number(package.size())
            + "\r\n\r\n" + package.left(firstPart));
        while (client.bytesToWrite() > 0 && client.waitForBytesWritten(1000)) { }
        goOn.wait();
        client.write(package.mid(firstPart));
        while (client.bytesToWrite() > 0 && client.waitForBytesWritten(1000)) { }
    }};
};

} // namespace

TEST_F(DownloadTest, BringsAnUpdateAndSaysSoWhileItsFilesAreThere)
{
    const HttpServer server(
        {{"/Get?action=UPDATE", package}, {"/Get?action=INFO", "20150708"}, {"/Get?action=MD5", "sum"}});
    EXPECT_EQ(state(), "NO-Download");
    const ServiceAnswer answer = ask(update(server));
    EXPECT_EQ(answer.text,
        "Download completed successfully: " + server.url("Get?action=UPDATE") + " -> " + path("work/mirval.zip")
            + " 8 1000");
    EXPECT_EQ(read("work/mirval.zip"), package);
    EXPECT_EQ(read("work/update.info"), "20150708");
    EXPECT_EQ(read("work/mirval.zip.md5"), "sum");
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(ask(downloadState()));
        EXPECT_EQ(state(), "Download completed successfully -> 0 0");
    }
    QFile::remove(path("work/mirval.zip.md5"));
    EXPECT_EQ(state(), "Parameter dest or desVer or fdesMd5 does not exist");
    EXPECT_EQ(state(), "NO-Download");
}

TEST_F(DownloadTest, NeverLeavesAnOldPackageBesideANewVersionFile)
{
    file("work/mirval.zip", "old");
    file("work/mirval.zip.md5", "old");
    const HttpServer server(std::map<QByteArray, QByteArray>{{"/Get?action=INFO", "20150708"}});
    const ServiceAnswer answer = ask(update(server));
    EXPECT_FALSE(answer);
    EXPECT_TRUE(answer.text.startsWith("TrasferisceDaWWW-http.get:") && answer.text.contains("404")) << answer.text;
    EXPECT_EQ(read("work/update.info"), "20150708");
    EXPECT_EQ(read("work/mirval.zip"), "");
    EXPECT_EQ(read("work/mirval.zip.md5"), "missing");
    EXPECT_EQ(state(), "NO-Download");
}

TEST_F(DownloadTest, TellsHowFarItIsAndMakesOneAtATime)
{
    SlowServer slow;
    std::thread first(
        [&] { EXPECT_EQ(anyFile(slow.server.url(), "a", path("work/a"))[ServiceNames::response], "KORVORESP-OK"); });
    QString text = stateAfter("NO-Download");
    if (text.startsWith("Waiting"))
        text = stateAfter(text);
    for (int i = 0; i < 500 && !text.endsWith(QString::number(firstPart) + "/5000000"); ++i)
        text = stateAfter(text);
    EXPECT_EQ(text, "Download in progress 1048576/5000000");
    EXPECT_EQ(read("work/a"), "missing");
    EXPECT_EQ(anyFile(slow.server.url(), "b", path("work/b"))[ServiceNames::responseText],
        "Another download already in progress");
    slow.goOn.count_down();
    first.join();
    EXPECT_EQ(read("work/a"), package);
    EXPECT_EQ(state(), "NO-Download: no files");
    EXPECT_EQ(state(), "NO-Download");
}

TEST_F(DownloadTest, AsksForLowerCaseNamesExceptOfTheUpdateServer)
{
    const HttpServer server({{"/Mirval.Zip", "as given"}, {"/mirval.zip", "lower"}});
    anyFile(server.url(), "Mirval.Zip", path("work/a"), "3");
    EXPECT_EQ(read("work/a"), "as given");
    anyFile(server.url(), "Mirval.Zip", path("work/a"), "0");
    EXPECT_EQ(read("work/a"), "lower");
}

TEST_F(DownloadTest, WritesWhereItMayAndNotThroughLinks)
{
    file("system/core.txt", "core");
    ASSERT_TRUE(QFile::link(path("system"), path("work/folder")));
    ASSERT_TRUE(QFile::link(path("system/core.txt"), path("work/file")));
    const HttpServer server(std::map<QByteArray, QByteArray>{{"/a", "new"}});
    for (const char *name : {"system/core.txt", "work/folder/core.txt", "work/none/a.txt"}) {
        const QString text = anyFile(server.url(), "a", path(name))[ServiceNames::responseText];
        EXPECT_TRUE(text.startsWith("TrasferisceDaWWW-create ListaOut:")) << text;
    }
    EXPECT_EQ(anyFile(server.url(), "a", path("work/file"))[ServiceNames::response], "KORVORESP-OK");
    EXPECT_EQ(read("work/file"), "new");
    EXPECT_EQ(read("system/core.txt"), "core");
}

TEST_F(DownloadTest, EndsWithTheService)
{
    SlowServer slow;
    std::thread client(
        [&] { EXPECT_EQ(anyFile(slow.server.url(), "a", path("work/a"))[ServiceNames::response], "KORVORESP-KO"); });
    stateAfter("NO-Download");
    m_engine.reset();
    client.join();
    slow.goOn.count_down();
}
