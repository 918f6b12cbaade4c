#include "guard/start_form.h"

#include "tests/support/message_recorder.h"
#include "tests/support/process_stand_in.h"
#include "toolkit/application/pump_until.h"

#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>
#include <gtest/gtest.h>

namespace {

// The programs of a session, and the guard as the host client starts it.
class GuardTest : public testing::Test
{
protected:
    GuardTest()
    {
        QFile::remove(logPath);
        for (QProcess &program : session) {
            program.start("sleep", {"60"});
            program.waitForStarted();
        }
        QFile(lockFile).open(QIODevice::WriteOnly);
        arguments = {"-JAVA:" + QString::number(session[0].processId()),
            "-kortray: " + QString::number(session[1].processId()),
            "-KORUICLT:" + QString::number(session[2].processId()), "-LOCKFILE:" + lockFile};
    }
    ~GuardTest() override
    {
        for (QProcess &program : session) {
            program.kill();
            program.waitForFinished();
        }
    }

    int alive()
    {
        int count = 0;
        for (QProcess &program : session)
            count += !program.waitForFinished(0) && program.state() != QProcess::NotRunning;
        return count;
    }
    void startGuard(const QStringList &more = {})
    {
        guard.start(qEnvironmentVariable("KORVO_BIN") + "/ContinuityGuard", arguments + more);
        ASSERT_TRUE(guard.waitForStarted());
    }
    QByteArray log() const
    {
        QFile file(logPath);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void waitForLog(const QByteArray &text) const
    {
        for (int i = 0; i < 1000 && !log().contains(text); ++i)
            QThread::msleep(10);
    }

    const QString logPath = qEnvironmentVariable("KORVO_FOLDERS") + "/AppData/Mirval/Log/CONTINUITYGUARD.LOG";
    QTemporaryDir folder;
    QString lockFile = folder.filePath("lock");
    QProcess session[3];
    QStringList arguments;
    QProcess guard;
};

} // namespace

TEST(GuardArguments, AreReadByTheirPrefixes)
{
    const GuardArguments read = GuardArguments::read({"-java: 12 ", "-KORTRAY:x", "-KORUICLT:-3", "-LockFile: /a b ",
        "-STARTPAR:lost", "early", "-STARTCMD: run me", "-STARTPAR:a b", "c", "d e", "-MESSAGE:no"});
    EXPECT_EQ(read.java, 12);
    EXPECT_EQ(read.kortray, 0);
    EXPECT_EQ(read.koruiclt, 0);
    EXPECT_EQ(read.lockFile, "/a b");
    EXPECT_EQ(read.startCommand, " run me");
    EXPECT_EQ(read.startParameters, "a b c \"d e\"");
    EXPECT_FALSE(read.showMessage);
    EXPECT_TRUE(GuardArguments::read({"-MESSAGE:"}).showMessage);
}

TEST(ProcessWatch, NeitherMistakesNorEndsWhoGotTheNumberLater)
{
    ProcessStandIn table;
    const platform::Process java = table.add("java"), tray = table.add("KorTray");
    ProcessWatch watch;
    watch.add("JAVA", java.id);
    watch.add("KORTRAY", tray.id);
    watch.add("KORUICLT", 0);
    EXPECT_TRUE(watch.findDead().empty());

    table.running[0].startTime += 1;
    ASSERT_EQ(watch.findDead().size(), 1u);
    EXPECT_EQ(watch.findDead()[0].name, "JAVA");
    EXPECT_EQ(watch.endAll().size(), 1u);
    EXPECT_EQ(table.ended, std::vector{tray});
}

TEST_F(GuardTest, EndsTheOthersAndRestartsTheClient)
{
    const QString client = folder.filePath("my client");
    QFile script(client);
    ASSERT_TRUE(script.open(QIODevice::WriteOnly));
    script.write("#!/bin/sh\nfor a in \"$@\"; do echo \"<$a>\"; done > '" + client.toUtf8() + ".out'");
    script.setPermissions(script.permissions() | QFile::ExeUser);
    script.close();
    startGuard({"-MESSAGE:NO", "-STARTCMD:" + client, "-STARTPAR:--FILE \"a b\"", "c d;"});
    waitForLog("INITSTRING");
    EXPECT_EQ(alive(), 3);

    QElapsedTimer time;
    time.start();
    session[1].kill();
    EXPECT_TRUE(guard.waitForFinished());
    EXPECT_LT(time.elapsed(), 5000) << "usually half a second; the machine may be busy";
    EXPECT_EQ(guard.exitCode(), 0);
    EXPECT_EQ(alive(), 0);
    EXPECT_FALSE(QFile::exists(lockFile));
    QFile started(client + ".out");
    for (int i = 0; i < 500 && started.size() < 20; ++i)
        QThread::msleep(10);
    ASSERT_TRUE(started.open(QIODevice::ReadOnly));
    EXPECT_EQ(started.readAll(), "<--FILE>\n<a b>\n<c d;>\n");
    for (const char *line : {"\tParamStr\t", "\tSTART\t", "\tNOT FOUND\tKORTRAY \t", "\tRESTART\t", "\tSTOP\t"})
        EXPECT_TRUE(log().contains(line)) << line;
}

TEST_F(GuardTest, GoesWithoutActingWhenTheLockFileGoes)
{
    startGuard();
    waitForLog("INITSTRING");
    QFile::remove(lockFile);
    session[0].kill(); // the client ends in order
    EXPECT_TRUE(guard.waitForFinished());
    EXPECT_EQ(alive(), 2);
}

TEST_F(GuardTest, EndsAtOnceWithNothingToWatch)
{
    arguments = {"-JAVA:0"};
    startGuard();
    EXPECT_TRUE(guard.waitForFinished());
    EXPECT_EQ(guard.exitCode(), 0);
}

TEST_F(GuardTest, TellsTheUserFirstAndLooksAgainAfterwards)
{
    struct : MessageRecorder
    {
        void show(const QString &text) override
        {
            MessageRecorder::show(text);
            whileShown();
        }
        std::function<void()> whileShown;
    } messages;
    const QStringList commandLine = QStringList{"ContinuityGuard"} + arguments;

    // While the message stands there, the client ends in order.
    messages.whileShown = [&] { QFile::remove(lockFile); };
    session[2].kill();
    session[2].waitForFinished();
    TStartForm first(commandLine + QStringList{"-STARTCMD:/none/korvogo", "-STARTPAR:x"});
    toolkit::pumpUntil([&] { return !first.isWatching(); }, 20000);
    EXPECT_EQ(messages.shown,
        QStringList{
            "ATTENZIONE: E' stato rilevato un malfunzionamento. L'applicazione /none/korvogo x verrà riavviata."});
    EXPECT_EQ(alive(), 2);

    messages.shown.clear();
    messages.whileShown = [] {};
    QFile(lockFile).open(QIODevice::WriteOnly);
    TStartForm second(commandLine);
    EXPECT_EQ(second.isWatching(), true);
    toolkit::pumpUntil([&] { return !second.isWatching(); }, 20000);
    EXPECT_EQ(messages.shown, QStringList{"ATTENZIONE: E' stato rilevato un problema. L'applicazione verrà chiusa."});
    EXPECT_EQ(alive(), 0);
}
