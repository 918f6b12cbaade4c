#include "platform/process_table.h"
#include "tests/support/process_stand_in.h"

#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace platform;

TEST(ProcessTable, FindsProgramsByNameAndByPath)
{
    ProcessStandIn table;
    table.add("/tmp/user/Koragg/4.1/UPDATER/KorUnzip");
    table.add("/opt/korvo/UPDATER/Koragg");
    table.add("C:\\Korvo\\Korvogo.exe");
    const struct
    {
        const char *text;
        std::vector<QString> found;
    } cases[] = {
        {"koragg", {"Koragg"}},
        {" KORAGG.EXE ", {"Koragg"}},
        {"unzip.exe", {"KorUnzip"}},
        {"/opt/korvo/", {"Koragg"}},
        {"c:\\korvo\\korvogo.exe", {"Korvogo.exe"}},
        {"kor", {"KorUnzip", "Koragg", "Korvogo.exe"}},
        {"  ", {}},
    };
    for (const auto &[text, found] : cases) {
        std::vector<QString> names;
        for (const Process &process : table.named(text))
            names.push_back(process.name());
        EXPECT_EQ(names, found) << text;
    }
    EXPECT_TRUE(table.endAll("koragg"));
    EXPECT_FALSE(table.endAll("koragg"));
    EXPECT_EQ(table.running.size(), 2u);
}

TEST(ProcessTable, KnowsARealProcessUntilItHasEnded)
{
    QTemporaryDir folder;
    const QString program = folder.filePath("my program (1)");
    ASSERT_TRUE(QFile::copy("/bin/sleep", program));
    QProcess child;
    child.start(program, {"60"});
    ASSERT_TRUE(child.waitForStarted());
    // An update replaces the files of running programs.
    QFile::remove(program);

    ProcessTable &table = ProcessTable::current();
    const auto [state, process] = table.find(child.processId());
    ASSERT_EQ(state, ProcessTable::State::Running);
    EXPECT_EQ(process.path, program);
    ASSERT_EQ(table.named("my program").size(), 1u);
    EXPECT_EQ(table.named("my program").front(), process);

    Process another = process;
    another.startTime += 1;
    EXPECT_FALSE(table.isRunning(another)) << "the number was given away again";
    EXPECT_TRUE(table.end(another)) << "it is gone";
    EXPECT_TRUE(table.isRunning(process)) << "and nobody else was hit";

    EXPECT_TRUE(table.end(process));
    EXPECT_FALSE(table.isRunning(process)) << "though its parent has not asked for the result yet";
    child.waitForFinished();
    EXPECT_EQ(table.find(process.id).state, ProcessTable::State::Gone);
}

TEST(ProcessTable, ProgramsOfAnotherTestAreOutOfReach)
{
    QProcess child;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("KORVO_FOLDERS", "/elsewhere");
    child.setProcessEnvironment(environment);
    child.start("sleep", {"60"});
    ASSERT_TRUE(child.waitForStarted());
    EXPECT_FALSE(ProcessTable::current().endAll("sleep"));
    EXPECT_TRUE(ProcessTable::current().find(child.processId()).state == ProcessTable::State::Running);
    child.kill();
    child.waitForFinished();
}
