#include "platform/process_table.h"
#include "platform/program_start.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>
#include <QThread>
#include <cerrno>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

using namespace platform;

namespace {

class ProgramStartTest : public testing::Test
{
protected:
    QString script(const QString &name, const QByteArray &lines)
    {
        QFile file(folder.filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("#!/bin/sh\n" + lines);
        file.setPermissions(file.permissions() | QFile::ExeUser | QFile::ExeOther);
        return file.fileName();
    }
    QByteArray printed() const
    {
        QFile file(folder.filePath("out"));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QTemporaryDir folder;
};

} // namespace

TEST(Arguments, AreSplitAndJoinedWithoutLoss)
{
    const struct
    {
        const char *text;
        QStringList arguments;
    } cases[] = {
        {"", {}},
        {"  a   b ", {"a", "b"}},
        {R"("C:\My Korvo\" INSTALLA "" x)", {"C:\\My Korvo\\", "INSTALLA", "", "x"}},
        {R"(-D"a b"c "say ""hi"" ;rm")", {"-Da bc", "say \"hi\" ;rm"}},
        {R"("open end)", {"open end"}},
    };
    for (const auto &[text, arguments] : cases) {
        EXPECT_EQ(splitArguments(text), arguments) << text;
        EXPECT_EQ(splitArguments(joinArguments(arguments)), arguments) << text;
    }
    EXPECT_EQ(joinArguments({"a", "C:\\My Korvo\\"}), "a \"C:\\My Korvo\\\"");
}

TEST_F(ProgramStartTest, GetsItsArgumentsAsTheyAreAndTellsItsExitCode)
{
    const QString program = script("my program.sh", "pwd; for a in \"$@\"; do echo \"<$a>\"; done; exit 3");
    QDir(folder.path()).mkdir("in here");
    const ProgramResult result = startProgram({.program = program,
        .arguments = {"a b", "", "; touch $HOME \\"},
        .folder = folder.filePath("in here"),
        .outputFile = folder.filePath("out"),
        .wait = true});
    EXPECT_TRUE(result);
    EXPECT_EQ(result.exitCode, 3);
    EXPECT_EQ(printed(), folder.filePath("in here").toUtf8() + "\n<a b>\n<>\n<; touch $HOME \\>\n");
    EXPECT_EQ(startProgram({.program = "sh", .arguments = {"-c", "kill -9 $$"}, .wait = true}).exitCode, 128 + 9);
}

TEST_F(ProgramStartTest, SaysWhyNothingWasStarted)
{
    QFile document(folder.filePath("document.txt"));
    ASSERT_TRUE(document.open(QIODevice::WriteOnly));
    for (const bool wait : {false, true}) {
        EXPECT_EQ(startProgram({.program = folder.filePath("missing"), .wait = wait}).systemError, ENOENT);
        EXPECT_EQ(startProgram({.program = document.fileName(), .wait = wait}).systemError, EACCES);
        EXPECT_EQ(startProgram({.program = "sh", .folder = "/missing", .wait = wait}).systemError, ENOENT);
    }
}

TEST_F(ProgramStartTest, OpensADocumentWithItsProgramAndWaits)
{
    QFile document(folder.filePath("a document.txt"));
    ASSERT_TRUE(document.open(QIODevice::WriteOnly));
    script("xdg-open", "sleep 0.1; echo \"opened $1\" > '" + folder.filePath("out").toUtf8() + "'");
    const QByteArray path = qgetenv("PATH");
    qputenv("PATH", folder.path().toUtf8() + ':' + path);
    EXPECT_TRUE(startProgram({.program = document.fileName(), .openDocuments = true}));
    qputenv("PATH", path);
    EXPECT_EQ(printed(), "opened " + document.fileName().toUtf8() + "\n");
}

TEST_F(ProgramStartTest, RunsOnWhenNobodyWaits)
{
    const ProgramResult started = startProgram({.program = "sleep", .arguments = {"60"}});
    ASSERT_TRUE(started);
    const auto [state, process] = ProcessTable::current().find(started.processId);
    EXPECT_EQ(state, ProcessTable::State::Running);
    EXPECT_EQ(process.name(), "sleep");
    EXPECT_TRUE(ProcessTable::current().end(process));

    // A service that ends does not wait for what it has started.
    std::stop_source ending;
    std::jthread stopper([&] {
        QThread::msleep(50);
        ending.request_stop();
    });
    QElapsedTimer time;
    time.start();
    const ProgramResult waited =
        startProgram({.program = "sleep", .arguments = {"60"}, .wait = true, .stop = ending.get_token()});
    EXPECT_LT(time.elapsed(), 30000);
    EXPECT_TRUE(ProcessTable::current().end(ProcessTable::current().find(waited.processId).process));
}

TEST_F(ProgramStartTest, FindsProgramsOfWindowsNamesHere)
{
    script("Koragg", "");
    script("setup.exe", "");
    EXPECT_EQ(findProgramFile(folder.path(), "koragg.EXE"), folder.filePath("Koragg"));
    EXPECT_EQ(findProgramFile(folder.path() + "/", "SETUP.exe"), folder.filePath("setup.exe"));
    EXPECT_EQ(findProgramFile(folder.path(), "none.exe"), folder.filePath("none.exe"));
}

// A login manager that says that `nobody` sits at the computer, and a program of his that knows the screen.
TEST_F(ProgramStartTest, ReachesTheScreenOfTheUserAtTheComputer)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "only the system's account can start programs of others";
    const QByteArray nobody = "65534";
    script("loginctl", "case $1 in show-seat) echo c1;; *) echo " + nobody + ";; esac");
    const QByteArray path = qgetenv("PATH");
    qputenv("PATH", folder.path().toUtf8() + ':' + path);
    const ProgramResult desktop = startProgram({.program = "setpriv",
        .arguments = {
            "--reuid=65534", "--clear-groups", "env", "DISPLAY=:77", "XAUTHORITY=/x", "MARK=his", "sleep", "60"}});
    ASSERT_TRUE(desktop);
    const auto run = [&](ProgramAccount account) {
        startProgram({.program = "/bin/sh",
            .arguments = {"-c", "echo $(id -u) $DISPLAY $XAUTHORITY $MARK"},
            .folder = "/",
            .account = account,
            .outputFile = folder.filePath("out"),
            .wait = true});
        return printed();
    };
    for (int i = 0; i < 100 && run(ProgramAccount::OwnAtConsole) != "0 :77 /x\n"; ++i)
        QThread::msleep(50); // until his program runs
    EXPECT_EQ(printed(), "0 :77 /x\n");
    EXPECT_EQ(run(ProgramAccount::ConsoleUser), "65534 :77 /x his\n");
    EXPECT_TRUE(ProcessTable::current().end(ProcessTable::current().find(desktop.processId).process));
    qputenv("PATH", path);
}
