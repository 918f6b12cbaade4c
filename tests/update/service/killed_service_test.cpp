// Kills the real service at random moments while it works, 200 times in all, and looks at what it leaves.

#include "common/files/zip_archive.h"
#include "platform/file_operations.h"
#include "service_process.h"
#include "tests/support/http_server.h"
#include "update/common/service_client.h"
#include "update/common/service_names.h"
#include "update/common/service_requests.h"

#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QThread>
#include <gtest/gtest.h>

using namespace ServiceRequests;

namespace {

constexpr int rounds = 50; // of each test
constexpr int files = 150;

class KilledService : public testing::Test
{
protected:
    // The same number and version give the same bytes.
    static QByteArray content(int number, char version)
    {
        return QByteArray(20000 + number * 100, version) + QByteArray::number(number);
    }
    static QString nameOf(int number) { return QString("d%1/f%2").arg(number % 7).arg(number); }

    QString path(const QString &name) const { return m_folder.filePath(name); }

    void writeTree(const QString &folder, char version) const
    {
        for (int i = 0; i < files; ++i) {
            QFile file(path(folder) + '/' + nameOf(i));
            QDir().mkpath(QFileInfo(file).path());
            ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(content(i, version)) > 0);
        }
    }

    static QByteArray read(const QString &path)
    {
        QFile file(path);
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }

    // Lets the service work for a random part of the time that the whole step takes.
    void killWhileItDoes(const QList<ServiceMessage> &requests, int milliseconds)
    {
        m_service.start();
        for (const ServiceMessage &request : requests)
            m_service.order(request);
        QThread::usleep(QRandomGenerator::global()->bounded(milliseconds * 1000));
        m_service.kill();
    }

    QTemporaryDir m_folder;
    ServiceProcess m_service;
};

} // namespace

TEST_F(KilledService, LeavesWholeFilesOfOneVersionWhereItCopied)
{
    writeTree("old", 'a');
    writeTree("new", 'b');
    for (int round = 0; round < rounds; ++round) {
        // Every second time the folder is new.
        platform::FileOperations::deleteTree(path("out"));
        if (round % 2)
            ASSERT_TRUE(platform::FileOperations::copyTree(path("old"), path("out")));
        killWhileItDoes({copyFolder(path("new"), path("out"))}, 40);
        for (int i = 0; i < files; ++i) {
            const QByteArray found = read(path("out/" + nameOf(i)));
            ASSERT_TRUE(found == content(i, 'b') || found == (round % 2 ? content(i, 'a') : QByteArray()))
                << "round " << round << " file " << i << " has " << found.size() << " bytes";
        }
    }
    // What it could not finish goes when the copy is made again.
    platform::FileOperations::deleteTree(path("out"));
    m_service.start();
    ServiceClient client("Test");
    ASSERT_TRUE(client.connect(5000) && client.ask(copyFolder(path("new"), path("out"))));
    QDirIterator left(m_folder.path(), {".korvo-*"}, QDir::AllEntries | QDir::Hidden, QDirIterator::Subdirectories);
    EXPECT_FALSE(left.hasNext()) << left.next().toStdString();
}

TEST_F(KilledService, LosesNoFileThatItMoves)
{
    QDir().mkpath(path("in"));
    for (int round = 0; round < rounds; ++round) {
        QList<ServiceMessage> moves;
        for (int i = 0; i < 10; ++i) {
            const QString source = path("in/%1").arg(i);
            QFile file(source);
            ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(content(i, 'a')) > 0);
            moves += copyFile({.source = source, .target = path("out/%1").arg(i), .deleteSource = true});
        }
        killWhileItDoes(moves, 20);
        for (int i = 0; i < 10; ++i) {
            const QByteArray moved = read(path("out/%1").arg(i));
            EXPECT_TRUE(moved == content(i, 'a') || moved.isEmpty());
            EXPECT_TRUE(!moved.isEmpty() || read(path("in/%1").arg(i)) == content(i, 'a'));
        }
        platform::FileOperations::deleteTree(path("out"));
    }
}

TEST_F(KilledService, HasEveryFileInTheFolderOrInItsBackup)
{
    writeTree("all", 'a');
    for (int round = 0; round < rounds; ++round) {
        platform::FileOperations::deleteTree(path("app"));
        platform::FileOperations::deleteTree(path("backup"));
        ASSERT_TRUE(platform::FileOperations::copyTree(path("all"), path("app")));
        killWhileItDoes(
            {backUp({.source = path("app"), .folder = path("backup"), .archiveName = "a.zip", .emptySource = true})},
            150);
        if (QFile::exists(path("backup/a.zip"))) {
            ZipArchive archive(path("backup/a.zip"));
            for (qsizetype i = 0; i < archive.entries().size(); ++i)
                archive.extract(i, path("app"));
        }
        for (int i = 0; i < files; ++i)
            ASSERT_EQ(read(path("app/" + nameOf(i))), content(i, 'a')) << "round " << round << " file " << i;
    }
}

TEST_F(KilledService, NamesADownloadWhenItIsComplete)
{
    const QByteArray package = content(30'000, 'p');
    const HttpServer server(std::map<QByteArray, QByteArray>{{"/package", package}});
    for (int round = 0; round < rounds; ++round) {
        QFile::remove(path("package"));
        killWhileItDoes(
            {{"1",
                {{ServiceNames::request, ServiceNames::downloadAny}, {ServiceNames::address, server.url()},
                    {ServiceNames::remoteName, "package"}, {ServiceNames::localFile, path("package")},
                    {ServiceNames::bufferSize, "8"}, {ServiceNames::pause, "0"}, {ServiceNames::connectionKind, "3"}}}},
            40);
        ASSERT_TRUE(!QFile::exists(path("package")) || read(path("package")) == package) << "round " << round;
    }
}
