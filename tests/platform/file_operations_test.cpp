#include "platform/file_operations.h"
#include "platform/unfinished_names.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QProcess>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QThread>
#include <cerrno>
#include <gtest/gtest.h>
#include <map>
#include <sys/stat.h>

using namespace platform;
using namespace platform::FileOperations;

namespace {

void write(const QString &path, const QByteArray &contents)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly)) << path.toStdString();
    file.write(contents);
}

QByteArray read(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : "(cannot be read)";
}

// Every entry below the folder with what it holds; links with their target.
std::map<QString, QByteArray> contentsOf(const QString &folder)
{
    std::map<QString, QByteArray> all;
    QDirIterator entries(
        folder, QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
    while (entries.hasNext()) {
        const QFileInfo entry(entries.next());
        const QString name = QDir(folder).relativeFilePath(entry.filePath());
        if (entry.isSymLink())
            all[name] = "-> " + QFile::symLinkTarget(entry.filePath()).toUtf8();
        else
            all[name] = entry.isDir() ? QByteArray("(folder)") : read(entry.filePath());
    }
    return all;
}

class FileOperationsTest : public testing::Test
{
protected:
    void TearDown() override { setFault({}); }
    QString path(const char *name) const { return folder.filePath(QString::fromUtf8(name)); }

    QTemporaryDir folder;
};

} // namespace

TEST_F(FileOperationsTest, OneFileIsCopiedMovedAndDeletedByTheCallersWishes)
{
    write(path("a"), "new");
    write(path("b"), "old");

    EXPECT_EQ(copyFile(path("a"), path("b")).problem, FileProblem::Exists);
    EXPECT_EQ(read(path("b")), "old");
    ASSERT_TRUE(setReadOnly(path("b"), true));
    EXPECT_EQ(copyFile(path("a"), path("b"), Existing::Replace).problem, FileProblem::ReadOnly);
    EXPECT_EQ(deleteFile(path("b")).problem, FileProblem::ReadOnly);
    ASSERT_TRUE(setReadOnly(path("b"), false));
    EXPECT_TRUE(copyFile(path("a"), path("b"), Existing::Replace));
    EXPECT_EQ(read(path("b")), "new");
    EXPECT_TRUE(copyFile(path("a"), path("a"), Existing::Replace)) << "onto itself";
    EXPECT_EQ(read(path("a")), "new");

    EXPECT_EQ(moveFile(path("a"), path("b")).problem, FileProblem::Exists);
    EXPECT_TRUE(moveFile(path("a"), path("b"), Existing::Replace));
    EXPECT_FALSE(QFile::exists(path("a")));
    EXPECT_EQ(copyFile(path("a"), path("c")).problem, FileProblem::Missing);
    EXPECT_TRUE(deleteFile(path("b")));
    EXPECT_EQ(deleteFile(path("b")).problem, FileProblem::Missing);
    EXPECT_TRUE(contentsOf(folder.path()).empty());
}

TEST_F(FileOperationsTest, ATreeKeepsContentsTimesPermissionsAndLinks)
{
    write(path("from/sub/odd \n name"), QByteArray(300000, 'x'));
    write(path("from/run.sh"), "#!/bin/sh");
    QDir().mkpath(path("from/empty"));
    ASSERT_EQ(chmod(qPrintable(path("from/run.sh")), 0755), 0);
    ASSERT_EQ(chmod(qPrintable(path("from/empty")), 0555), 0);
    const QDateTime earlier = QDateTime::fromSecsSinceEpoch(1'000'000'000);
    QFile file(path("from/run.sh"));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(earlier, QFileDevice::FileModificationTime));
    file.close();
    write(path("outside/secret"), "kept");
    ASSERT_TRUE(QFile::link(path("outside"), path("from/link")));
    const auto expected = contentsOf(path("from"));
    ASSERT_EQ(mkfifo(qPrintable(path("from/pipe")), 0600), 0);

    const FileOutcome copied = copyTree(path("from/"), path("new/parent/to/"));
    ASSERT_TRUE(copied) << qPrintable(copied.path + copied.errorText());
    EXPECT_EQ(contentsOf(path("new/parent/to")), expected) << "all but the pipe";
    EXPECT_TRUE(QFileInfo(path("new/parent/to/run.sh")).isExecutable());
    EXPECT_EQ(QFileInfo(path("new/parent/to/run.sh")).lastModified(), earlier);

    // Deleting goes around the link, and through what may not be written.
    EXPECT_TRUE(deleteTree(path("new")).empty());
    EXPECT_FALSE(QFile::exists(path("new")));
    EXPECT_EQ(read(path("outside/secret")), "kept");
    ASSERT_TRUE(QFile::link(path("outside"), path("linked")));
    EXPECT_TRUE(deleteTree(path("linked")).empty());
    EXPECT_EQ(read(path("outside/secret")), "kept");
}

TEST_F(FileOperationsTest, AnExistingTargetIsMergedAndNothingIsWrittenThroughLinksInIt)
{
    write(path("from/sub/a"), "new");
    write(path("from/sub/more/b"), "new");
    write(path("from/linked/c"), "new");
    write(path("to/sub/a"), "old");
    write(path("to/sub/own"), "own");
    ASSERT_TRUE(setReadOnly(path("to/sub/a"), true));
    QDir().mkpath(path("outside"));

    ASSERT_TRUE(QFile::link(path("outside"), path("to/linked")));
    const FileOutcome refused = copyTree(path("from"), path("to"));
    EXPECT_FALSE(refused);
    EXPECT_EQ(refused.path, path("from/linked"));
    EXPECT_TRUE(contentsOf(path("outside")).empty());

    QFile::remove(path("to/linked"));
    EXPECT_TRUE(copyTree(path("from"), path("to")));
    auto expected = contentsOf(path("from"));
    expected[QStringLiteral("sub/own")] = "own";
    EXPECT_EQ(contentsOf(path("to")), expected);
}

TEST_F(FileOperationsTest, ATargetWithinTheSourceEnds)
{
    write(path("a/file"), "x");
    EXPECT_TRUE(copyTree(path("a"), path("a/b/new")));
    EXPECT_EQ(contentsOf(path("a/b/new")), (std::map<QString, QByteArray>{{"b", "(folder)"}, {"file", "x"}}));
    EXPECT_TRUE(copyTree(path("a"), path("a/b")));
    EXPECT_EQ(read(path("a/b/file")), "x");
    EXPECT_FALSE(QFile::exists(path("a/b/b/b")));
}

TEST_F(FileOperationsTest, EmptyingSparesAFileAtTheTopOnly)
{
    write(path("a/korinst.ver"), "kept");
    write(path("a/sub/korinst.ver"), "goes");
    write(path("a/other"), "goes");
    EXPECT_TRUE(deleteTree(path("a"), {.sparedFile = QStringLiteral("KORINST.VER")}).empty());
    EXPECT_EQ(contentsOf(path("a")), (std::map<QString, QByteArray>{{"korinst.ver", "kept"}}));
    EXPECT_TRUE(deleteTree(path("a"), {.keepFolder = true}).empty());
    EXPECT_TRUE(QDir(path("a")).isEmpty());
    EXPECT_TRUE(deleteTree(path("missing")).empty());

    setFault([](Step, const QString &) { return EPERM; }); // should the next lines ever fail, nothing goes
    for (const char *dangerous : {"", "/", "//", "/tmp/.."})
        EXPECT_EQ(deleteTree(QString::fromLatin1(dangerous)).size(), 1u) << dangerous;
}

TEST_F(FileOperationsTest, AFailureIsToldAndLeavesOldFilesWhole)
{
    write(path("from/a"), "new");
    write(path("from/locked"), "new");
    write(path("to/locked"), "old");
    int error = ENOSPC;
    setFault([&](Step step, const QString &at) { return step == Step::Write && at.endsWith("locked") ? error : 0; });
    const FileOutcome full = copyTree(path("from"), path("to"));
    EXPECT_EQ(full.problem, FileProblem::Other);
    EXPECT_EQ(full.systemError, ENOSPC);
    EXPECT_EQ(full.path, path("from/locked"));
    EXPECT_FALSE(full.errorText().isEmpty());
    EXPECT_FALSE(copyTree(path("from"), path("new")));
    EXPECT_FALSE(QFile::exists(path("new"))) << "half a tree has no name";
    error = EBUSY;
    EXPECT_EQ(copyFile(path("from/locked"), path("to/locked"), Existing::Replace).problem, FileProblem::Locked);
    EXPECT_EQ(read(path("to/locked")), "old");
    for (const auto &[name, contents] : contentsOf(folder.path()))
        EXPECT_FALSE(name.contains(QStringLiteral(".korvo-"))) << qPrintable(name);

    setFault([&](Step step, const QString &at) { return step == Step::Remove && at.endsWith("locked") ? EBUSY : 0; });
    const std::vector<FileOutcome> left = deleteTree(path("from"));
    ASSERT_EQ(left.size(), 2u) << "the file, and the folder that still holds it";
    EXPECT_EQ(left[0].problem, FileProblem::Locked);
    EXPECT_EQ(contentsOf(path("from")).size(), 1u);
}

namespace {

constexpr int FilesOfEachVersion = 60;

// Files that tell by every byte of which version they are.
void writeVersion(const QString &folder, char version)
{
    for (int i = 0; i < FilesOfEachVersion; ++i)
        write(QStringLiteral("%1/sub%2/%3").arg(folder).arg(i % 5).arg(i), QByteArray(i * 7000, version));
}

bool isWhole(const QByteArray &contents, qsizetype size)
{
    return contents.size() == size && (size == 0 || contents.count(contents.front()) == size);
}

} // namespace

// Not a test by itself: the process that the next one starts and kills.
TEST(KilledCopy, WorkerCopiesUntilItIsKilled)
{
    const QStringList job = qEnvironmentVariable("KORVO_COPY_UNTIL_KILLED").split(u'|');
    if (job.size() != 3)
        GTEST_SKIP() << "runs only under the test that kills it";
    for (;;) {
        copyTree(job[0], job[2]);
        copyTree(job[1], job[2]);
        deleteTree(job[2] + "/sub3");
    }
}

TEST_F(FileOperationsTest, AKilledCopyLeavesNoHalfWrittenFileUnderItsName)
{
    writeVersion(path("one"), '1');
    writeVersion(path("two"), '2');
    for (int round = 0; round < 25; ++round) {
        QProcess worker;
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("KORVO_COPY_UNTIL_KILLED", path("one") + '|' + path("two") + '|' + path("to"));
        worker.setProcessEnvironment(environment);
        worker.start(QCoreApplication::applicationFilePath(), {"--gtest_filter=KilledCopy.*"});
        ASSERT_TRUE(worker.waitForStarted());
        while (!QFile::exists(path("to")))
            QThread::msleep(1);
        QThread::usleep(QRandomGenerator::global()->bounded(60000));
        worker.kill();
        worker.waitForFinished();

        for (const auto &[name, contents] : contentsOf(path("to"))) {
            if (contents != "(folder)" && !name.contains(".korvo-"))
                EXPECT_TRUE(isWhole(contents, QFileInfo(name).fileName().toInt() * 7000)) << qPrintable(name);
        }
    }
    EXPECT_TRUE(copyTree(path("two"), path("to")));
    EXPECT_EQ(contentsOf(path("to")), contentsOf(path("two"))) << "with nothing left of the killed copies";
}
