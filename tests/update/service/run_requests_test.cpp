#include "service_fixture.h"
#include "update/common/service_names.h"

#include <QElapsedTimer>
#include <QFile>
#include <QThread>
#include <thread>

using namespace ServiceRequests;

namespace {

class RunRequestsTest : public ServiceTest
{
protected:
    // A program that runs these commands of the shell.
    void program(const QString &name, const QByteArray &commands)
    {
        QFile::setPermissions(file("work/" + name, "#!/bin/sh\n" + commands + '\n'),
            QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    QByteArray readWhenThere(const QString &name)
    {
        for (int i = 0; i < 500 && read(name).isEmpty() + (read(name) == "missing"); ++i)
            QThread::msleep(10);
        return read(name);
    }
};

} // namespace

TEST_F(RunRequestsTest, TellHowAProgramEnded)
{
    program("good.sh", "pwd >out; printf '<%s>' \"$@\" >>out");
    program("bad.sh", "exit 3");
    EXPECT_TRUE(ask(runProgram({.program = "good.sh", .parameters = "a \"b c\" ; $HOME", .folder = path("work")})));
    EXPECT_EQ(read("work/out"), path("work").toUtf8() + "\n<a><b c><;><$HOME>");
    EXPECT_EQ(ask(runProgram({.program = "bad.sh", .parameters = "x", .folder = path("work")})).text,
        "Error Number : -3\r\ninto : " + path("work/bad.sh") + "\r\nParam : x");
    EXPECT_EQ(ask(runProgram({.program = "none.sh", .parameters = "", .folder = path("work")})).text,
        "Error : No such file or directory\r\nExecuting " + path("work/none.sh"));
}

TEST_F(RunRequestsTest, WaitUnlessTheClientSaysNo)
{
    program("slow.sh", "sleep 0.3; echo done >out");
    for (const char *no : {"no", "0", " False"}) {
        QFile::remove(path("work/out"));
        const auto answer = answerTo({{ServiceNames::request, "korvoupdateexoth"}, {ServiceNames::program, "slow.sh"},
            {ServiceNames::programFolder, path("work")}, {ServiceNames::wait, no}});
        EXPECT_EQ(answer[ServiceNames::response], "KORVORESP-OK");
        EXPECT_EQ(read("work/out"), "missing") << no;
        EXPECT_EQ(readWhenThere("work/out"), "done\n");
    }
    QFile::remove(path("work/out"));
    answerTo({{ServiceNames::request, ServiceNames::runOther}, {ServiceNames::program, "slow.sh"},
        {ServiceNames::programFolder, path("work")}});
    EXPECT_EQ(read("work/out"), "done\n");
}

TEST_F(RunRequestsTest, StartUpdaterAndUnzipHelperByTheirNames)
{
    program("Koragg", "echo updater \"$@\" >out");
    program("KorUnzip", "echo helper \"$@\" >out");
    QMap<QString, QString> values = {{ServiceNames::request, ServiceNames::runUpdater},
        {ServiceNames::programFolder, path("work")}, {ServiceNames::parameters, "EN AGGIORNA"}};
    EXPECT_EQ(answerTo(values), (QMap<QString, QString>{{ServiceNames::response, "KORVORESP-OK"}}));
    EXPECT_EQ(read("work/out"), "updater EN AGGIORNA\n");

    values[ServiceNames::request] = ServiceNames::runUnzipHelper;
    values[ServiceNames::answer] = "N";
    EXPECT_TRUE(answerTo(values).isEmpty());
    EXPECT_EQ(read("work/out"), "helper EN AGGIORNA\n");
}

TEST_F(RunRequestsTest, BackUpBeforeTheUnzipHelperAndOnlyThenStartIt)
{
    program("KorUnzip", "echo started >out");
    file("work/app/a.txt");
    QMap<QString, QString> values = {{ServiceNames::request, ServiceNames::runUnzipHelper},
        {ServiceNames::programFolder, path("work")}, {ServiceNames::backupSource, path("work/none")},
        {ServiceNames::backupFolder, path("work/backup")}, {ServiceNames::archiveName, "a.zip"}};
    EXPECT_TRUE(answerTo(values).isEmpty());
    EXPECT_EQ(read("work/out"), "missing");
    values[ServiceNames::backupSource] = path("work/app");
    EXPECT_EQ(answerTo(values)[ServiceNames::response], "KORVORESP-OK");
    EXPECT_EQ(read("work/out"), "started\n");
    EXPECT_TRUE(QFile::exists(path("work/backup/a.zip")));
}

TEST_F(RunRequestsTest, ExecuteAnythingAndAlwaysCallItASuccess)
{
    program("tool.sh", "echo \"$1\" >out");
    QMap<QString, QString> values = {{"COMMAND", "execute"}, {"FILENAME", path("work/tool.sh")}, {"PARAMS", "\"a b\""}};
    EXPECT_EQ(answerTo(values), (QMap<QString, QString>{{ServiceNames::response, "SUCCESS"}}));
    EXPECT_EQ(readWhenThere("work/out"), "a b\n");
    values["FILENAME"] = path("work/none.sh");
    EXPECT_EQ(answerTo(values)[ServiceNames::response], "SUCCESS");
}

TEST_F(RunRequestsTest, DoNotKeepTheServiceFromStopping)
{
    program("endless.sh", "echo $$ >pid; sleep 5");
    std::thread client(
        [this] { EXPECT_FALSE(ask(runProgram({.program = "endless.sh", .parameters = "", .folder = path("work")}))); });
    EXPECT_NE(readWhenThere("work/pid"), "missing");
    QElapsedTimer time;
    time.start();
    m_engine.reset();
    EXPECT_LT(time.elapsed(), 3000);
    client.join();
}
