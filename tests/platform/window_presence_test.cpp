#include "platform/window_presence.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QThread>
#include <gtest/gtest.h>

using platform::WindowPresence;

namespace {

// A program with a form that obeys, or one whose form stands whatever it is told.
std::unique_ptr<QProcess> startProgramWithForm(const QString &manner)
{
    auto program = std::make_unique<QProcess>();
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("KORVO_TEST_FORM", manner);
    environment.insert("KORVO_TEST_FOLDERS", qEnvironmentVariable("KORVO_FOLDERS"));
    program->setProcessEnvironment(environment);
    program->start(QCoreApplication::applicationFilePath(), {"--gtest_filter=ProgramWithForm.*"});
    program->waitForStarted();
    return program;
}

void waitForForm(const char *className)
{
    for (int i = 0; i < 500 && !WindowPresence::exists(className); ++i)
        QThread::msleep(10);
}

} // namespace

// Not a test by itself: the program that the next ones start.
TEST(ProgramWithForm, Runs)
{
    const QByteArray manner = qgetenv("KORVO_TEST_FORM");
    if (manner.isEmpty())
        GTEST_SKIP() << "runs only under the tests that start it";
    qputenv("KORVO_FOLDERS", qgetenv("KORVO_TEST_FOLDERS"));
    const WindowPresence form("TfmKorvogo", [&] {
        if (manner == "obeys")
            QCoreApplication::quit();
    });
    QCoreApplication::exec();
}

TEST(WindowPresence, AFormIsSeenAndClosedByOtherPrograms)
{
    EXPECT_FALSE(WindowPresence::exists("TfmKorvogo"));
    EXPECT_TRUE(WindowPresence::closeAll("TfmKorvogo"));
    const auto obedient = startProgramWithForm("obeys");
    waitForForm("TfmKorvogo");
    EXPECT_TRUE(WindowPresence::exists("TfmKorvogo"));
    EXPECT_FALSE(WindowPresence::exists("TfmKorvo"));
    EXPECT_TRUE(WindowPresence::closeAll("TfmKorvogo", 20000));
    EXPECT_TRUE(obedient->waitForFinished());
    EXPECT_EQ(obedient->exitStatus(), QProcess::NormalExit);
}

TEST(WindowPresence, AFormThatStaysGoesWithItsProgram)
{
    const auto stubborn = startProgramWithForm("stays");
    waitForForm("TfmKorvogo");
    EXPECT_TRUE(WindowPresence::closeAll("TfmKorvogo", 100));
    EXPECT_TRUE(stubborn->waitForFinished());
    EXPECT_EQ(stubborn->exitStatus(), QProcess::CrashExit);
    EXPECT_FALSE(WindowPresence::exists("TfmKorvogo")) << "its announcement is still there, but it is dead";
}
