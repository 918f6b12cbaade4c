/*
 * Checks the log files by writing through the public calls and reading the result back from disk:
 * the layout of a line, the name of the file, the rolling to ".BAK", and writers that run at once
 * in threads or processes. Log folder, switch and session identity are state of the process, which
 * the fixture sets before a test and resets after it. The expected line counts include the header
 * that a new file starts with.
 */
#include "common/log/guarded.h"
#include "common/log/log_files.h"
#include "common/log/performance_log.h"
#include "common/log/routine_trace.h"
#include "common/system/program_identity.h"
#include "common/system/user_folders.h"
#include "toolkit/core/error.h"

#include <QDir>
#include <QFile>
#include <QStringList>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

// Gives a test a log folder of its own, which QTemporaryDir deletes together with the fixture.
// TearDown has to reset the settings, because they would otherwise reach later tests in this
// process and point to a deleted folder.
class LogWriter : public testing::Test
{
protected:
    void SetUp() override
    {
        setLogFolder(folder.path() + "/");
        setLogEnabled(true);
        setErrorCount(0);
    }
    void TearDown() override
    {
        setSessionIdentity({});
        setLogFolder({});
        setLogEnabled(false);
    }

    // Splits at CR LF. A file whose last line is complete ends with that pair, so the split leaves
    // one empty text at the end, which is taken off; anything else there is a line written only in
    // part.
    QStringList lines(const QString &path)
    {
        QFile file(path);
        EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << path.toStdString();
        QStringList result = QString::fromUtf8(file.readAll()).split("\r\n");
        EXPECT_EQ(result.takeLast(), "") << "the last line is cut";
        return result;
    }

    QTemporaryDir folder;
};

TEST_F(LogWriter, WritesErrorsWithTheirRoutineAndRaisesThemAgain)
{
    // Of the three calls only the first may leave a line: the header and one error make the 2
    // expected below. SilentAbort passes through unlogged, and a plain result is handed back.
    EXPECT_THROW(
        guarded("tFrmScheda.CaricaXml", "Step3", "0-1", [] { throw toolkit::Error("perch\u00e9"); }), toolkit::Error);
    EXPECT_THROW(guarded("X", [] { throw toolkit::SilentAbort(); }), toolkit::SilentAbort);
    EXPECT_EQ(guarded("X", [] { return 5; }), 5);

    const QStringList written = lines(logFilePath("err"));
    ASSERT_EQ(written.size(), 2);
    EXPECT_EQ(written[0], "TR\tLIVELLO\tDATA\tORA\tUTENTE\tAMBIENTE\tDESCRIZIONE\tDATI\tPMTXML\tSTACK\tVERSIONE");
    const QStringList fields = written[1].split('\t');
    ASSERT_EQ(fields.size(), 11);
    EXPECT_EQ(fields[0] + fields[1] + fields[6] + fields[7] + fields[8] + fields[9],
        "RGERR1tFrmScheda.CaricaXmlStep3|perch\u00e9-10-1");
}

TEST_F(LogWriter, MovesItsFileIntoTheSessionAndNeverOutOfTheFolder)
{
    LogError("A", "before", "0-0");
    setSessionIdentity({"123", "usr1", "env"});
    LogError("B", "after", "0-0");
    // The 3 lines are the header, "before" and "after": the file written without a session was
    // renamed and continued, not left behind next to a new one. The user name appears in capitals.
    EXPECT_EQ(lines(folder.path() + "/123_USR1_LOG_TEST.ERR").size(), 3);
    EXPECT_FALSE(QFile::exists(folder.path() + "/LOG_TEST.ERR"));

    setSessionIdentity({"../../1", "a/b", ""});
    LogError("C", "outside", "0-0");
    EXPECT_EQ(lines(folder.path() + "/..-..-1_A-B_LOG_TEST.ERR").size(), 2);
}

TEST_F(LogWriter, RollsFilesOverTenMebibytes)
{
    QFile file(logFilePath("log"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // 10485758 bytes and the two of the line end make 10485760, exactly 10 * 1024 * 1024. A file
    // at the limit still takes the next line; the one after that finds it above the limit and
    // rolls it, so the new file holds a header and one line.
    file.write(QByteArray(10485758, 'x') + "\r\n");
    file.close();
    WriteLogLine({.recordType = "INFO", .description = "exactly 10 MiB", .data = ""});
    EXPECT_FALSE(QFile::exists(logFilePath("log") + ".BAK"));
    WriteLogLine({.recordType = "INFO", .description = "rolled", .data = ""});
    EXPECT_TRUE(QFile::exists(logFilePath("log") + ".BAK"));
    EXPECT_EQ(lines(logFilePath("log")).size(), 2);
}

TEST_F(LogWriter, ThreadsLoseNoLine)
{
    constexpr int Lines = 2000;
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t) {
        // The writer number is captured by value, since the loop changes t while the threads run.
        threads.emplace_back([t] {
            for (int i = 0; i < Lines; ++i)
                WriteLogLine({.recordType = "INFO", .description = QString::number(t), .data = QString::number(i)});
        });
    }
    for (std::thread &thread : threads)
        thread.join();
    const QStringList written = lines(logFilePath("log"));
    EXPECT_EQ(written.size(), 4 * Lines + 1);
    // Ten tabs separate eleven fields. Two lines written into each other would show up here even
    // if the number of lines were right.
    for (const QString &line : written)
        EXPECT_EQ(line.count('\t'), 10);
}

// Forked before this process has used the lock: an open one would be shared instead of held.
pid_t writeInAnotherProcess(const QString &kind, int writer, int count)
{
    const pid_t child = fork();
    if (child == 0) {
        for (int i = 0; i < count; ++i) {
            WriteLogLine({.recordType = "INFO",
                .description = QString::number(writer),
                .data = QString::number(i).rightJustified(30, '0'),
                .fileKind = kind});
        }
        // Leaves without running destructors or exit handlers. Returning instead would let the
        // child go on with the test as a second process and finally delete the temporary folder
        // that the parent still reads.
        _exit(0);
    }
    return child;
}

TEST_F(LogWriter, ProcessesLoseNoLineWhenTheFileIsRolled)
{
    constexpr int Lines = 100000;
    const QString kind = "cmn";
    // The list is built completely before the loop body starts, so both children are forked before
    // the first wait and write at the same time.
    for (const pid_t child : {writeInAnotherProcess(kind, 0, Lines), writeInAnotherProcess(kind, 1, Lines)}) {
        int status = -1;
        waitpid(child, &status, 0);
        ASSERT_EQ(status, 0);
    }

    QStringList all;
    // The rolled file comes first because it holds the older lines, and mid(1) drops the header of
    // both. The order matters for the counting below.
    for (const QString &path : {QString(logFilePath(kind) + ".BAK"), logFilePath(kind)})
        all += lines(path).mid(1);
    ASSERT_EQ(all.size(), 2 * Lines);
    // Holds the next number expected from either writer. The lines of the two may mix, but those
    // of one writer must run 0, 1, 2 and so on, so a lost, doubled or swapped line fails at once.
    int next[2] = {0, 0};
    for (const QString &line : all) {
        const QStringList fields = line.split('\t');
        ASSERT_EQ(fields.size(), 11) << line;
        ASSERT_EQ(fields[7].toInt(), next[fields[6].toInt()]++) << line;
    }
}

TEST_F(LogWriter, NotesHowLongComponentsTook)
{
    RoutineTrace::setEnabled(true);
    // The object is a temporary that is destroyed at the end of the statement. While tracing is on
    // it accounts for two lines after the header; the one made after switching it off adds none.
    RoutineTrace("A.B");
    RoutineTrace::setEnabled(false);
    RoutineTrace("C.D");
    EXPECT_EQ(lines(logFilePath("pr")).size(), 3);

    // UI_PerformanceLog writes to the same file with nine columns instead of eleven, so the trace
    // lines must go first for a fresh header to be written.
    QFile::remove(logFilePath("pr"));
    // A start two seconds in the past gives a duration of at least 2000 ms without any waiting.
    const QDateTime start = QDateTime::currentDateTime().addSecs(-2);
    UI_PerformanceLog({"card", "1", "MAT", "title", "step", "F(EXB;X;Y)", start});
    const QStringList written = lines(folder.path() + "/LOG_TEST.PR");
    ASSERT_EQ(written.size(), 2);
    EXPECT_EQ(written[0].split('\t')[6], "Durata in millisecondi(TIME|NR|15)");
    const QStringList fields = written[1].split('\t');
    ASSERT_EQ(fields.size(), 9);
    EXPECT_EQ(fields[2], "EXB");
    EXPECT_GE(fields[6].toInt(), 2000);
    EXPECT_EQ(fields[7], start.toString("yyyyMMdd"));
}

TEST(UserFolders, BelongToTheSessionExceptForLogs)
{
    UI_InitUserFolders();
    const QString logs = logFolder();
    // The empty second part adds no folder level, and "../a b" becomes the one name "..-a-b". Only
    // the data folders follow the session; the log folder stays as the first call set it.
    UI_InitUserFolders("SYS", "", "../a b");
    EXPECT_TRUE(userFolders().dataCache.endsWith("/Mirval/DataCache/SYS/..-a-b/"));
    EXPECT_TRUE(QDir(userFolders().dataCache).exists());
    EXPECT_TRUE(QDir(userFolders().autoFill).exists());
    EXPECT_EQ(logFolder(), logs);
    EXPECT_TRUE(QDir(logs).exists());
    setLogFolder({});
}

} // namespace
