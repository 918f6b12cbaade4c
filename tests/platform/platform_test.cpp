#include "platform/named_lock.h"
#include "platform/native_path.h"
#include "platform/standard_folders.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace platform;

namespace {

TEST(NativePath, FindsStoredPathsIgnoringCase)
{
    QTemporaryDir folder;
    QDir(folder.path()).mkpath("Mirval_Ico/J1");
    QFile file(folder.path() + "/Mirval_Ico/J1/F1.png");
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    const QString stored = NativePath::toStored(folder.path()) + "\\MIRVAL_ICO\\j1\\f1.PNG";
    EXPECT_EQ(NativePath::toNative(stored), folder.path() + "/Mirval_Ico/J1/F1.png");
    EXPECT_EQ(NativePath::toNative(folder.path() + "\\mirval_ico\\New\\File.txt"),
        folder.path() + "/Mirval_Ico/New/File.txt");
    EXPECT_EQ(NativePath::toNative(folder.path() + "\\mirval_ico\\"), folder.path() + "/Mirval_Ico/");
}

TEST(StandardFolders, TemporaryFolderIsForItsOwnerOnly)
{
    const QString folder = StandardFolders::temporary();
    const auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    EXPECT_FALSE(QFile::permissions(folder) & others);
    ASSERT_TRUE(QDir(folder).removeRecursively());
    ASSERT_TRUE(QFile::link("/var", folder));
    EXPECT_ANY_THROW(StandardFolders::temporary()) << "followed a link that somebody may have planted";
    QFile::remove(folder);
}

TEST(NamedLock, HoldsBetweenThreadsAndProcessesAndEndsWithItsOwner)
{
    {
        NamedLock held("a/b", 1000);
        EXPECT_TRUE(held.isHeld());
        std::thread([] { EXPECT_FALSE(NamedLock("a/b", 20).isHeld()); }).join();
        EXPECT_TRUE(NamedLock("other", 0).isHeld());
    }
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t child = fork();
    if (child == 0) {
        NamedLock held("from the child", 1000);
        if (write(ready[1], "x", 1) != 1)
            _exit(1);
        pause();
    }
    char byte;
    ASSERT_EQ(read(ready[0], &byte, 1), 1);
    EXPECT_FALSE(NamedLock("from the child", 50).isHeld());
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    EXPECT_TRUE(NamedLock("from the child", 1000).isHeld());
}

} // namespace
