#include "platform/systemd_services_linux.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace platform;

namespace {

// Stands in for systemd: keeps the state of its one service in files beside itself.
const char *const systemctlScript = R"sh(#!/bin/sh
cd "$(dirname "$0")" || exit 1
case "$*" in
  is-system-running) cat system ;;
  *LoadState*) if [ -f units/*.service ]; then echo LoadState=loaded; else echo LoadState=not-found; fi ;;
  *ActiveState*) echo "ActiveState=$(cat active)" ;;
  *ExecStart*) path=$(sed -n 's/^ExecStart="\(.*\)"$/\1/p' units/*.service)
    echo "ExecStart={ path=$path ; argv[]=$path ; ignore_errors=no }" ;;
  start*) cat started >active ;;
  stop*) echo inactive >active ;;
esac
)sh";

class Services : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(QDir(m_folder.path()).mkdir("units"));
        write("system", "running");
        write("started", "active");
        write("active", "inactive");
        write("systemctl", systemctlScript);
        write("groupadd", "#!/bin/sh\necho \"$*\" >\"$(dirname \"$0\")/group\"\n");
        qputenv("PATH", QFile::encodeName(m_folder.path()) + ':' + m_path);
    }
    void TearDown() override { qputenv("PATH", m_path); }

    void write(const QString &name, const QByteArray &text)
    {
        QFile file(m_folder.filePath(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(text) == text.size());
        file.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    QByteArray read(const QString &name)
    {
        QFile file(m_folder.filePath(name));
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }

    const QByteArray m_path = qgetenv("PATH");
    QTemporaryDir m_folder;
    SystemdServices m_services{m_folder.filePath("units")};
    const ServiceDescription m_service{
        "TestService", "Test", "A service for tests", "/opt/my tools/TestService", "testers"};
};

} // namespace

TEST_F(Services, LiveFromInstallationToRemoval)
{
    EXPECT_EQ(m_services.state("TestService"), ServiceState::None);
    m_services.install(m_service);
    EXPECT_EQ(read("group"), "--force --system testers\n");
    EXPECT_EQ(m_services.state("TestService"), ServiceState::Stopped);
    EXPECT_EQ(m_services.programPath("TestService"), m_service.program);
    EXPECT_TRUE(m_services.start("TestService"));
    EXPECT_EQ(m_services.state("TestService"), ServiceState::Running);
    EXPECT_TRUE(m_services.stop("TestService"));
    m_services.remove("TestService");
    EXPECT_EQ(m_services.state("TestService"), ServiceState::None);
}

TEST_F(Services, TellOfAServiceThatDoesNotStart)
{
    m_services.install(m_service);
    write("started", "failed");
    EXPECT_FALSE(m_services.start("TestService"));
}

TEST_F(Services, InstallNothingWhereNoSystemdRuns)
{
    write("system", "offline");
    EXPECT_THROW(m_services.install(m_service), std::runtime_error);
    EXPECT_TRUE(QDir(m_folder.filePath("units")).isEmpty());
}
