#include "platform/file_operations.h"
#include "platform/standard_folders.h"
#include "service_fixture.h"
#include "update/common/service_names.h"

#include <QDir>
#include <QFile>

namespace FileOperations = platform::FileOperations;
using namespace ServiceRequests;

namespace {

class FileRequestsTest : public ServiceTest
{
protected:
    ~FileRequestsTest() override { FileOperations::setFault({}); }

    // From now on this step fails for the file as if another program held it.
    void lock(FileOperations::Step step, const QString &path)
    {
        FileOperations::setFault([step, path](FileOperations::Step current, const QString &file) {
            return current == step && file == path ? EACCES : 0;
        });
    }
    void unlockAndRestart()
    {
        FileOperations::setFault({});
        startService();
    }
};

} // namespace

TEST_F(FileRequestsTest, CopyMoveAndDeleteFiles)
{
    const QString source = file("work/a.txt", "new");
    const QString target = path("work/deep/er/b.txt");
    EXPECT_EQ(ask(copyFile({.source = source, .target = target})).text,
        "File Copy operation completed successfully - " + source + " -> " + target);
    EXPECT_EQ(read("work/deep/er/b.txt"), "new");

    file("work/a.txt", "newer");
    const ServiceAnswer refused = ask(copyFile({.source = source, .target = target, .replaceTarget = false}));
    EXPECT_FALSE(refused);
    EXPECT_EQ(refused.text, "The file: " + target + " Already Exist");
    EXPECT_EQ(ask(copyFile({.source = source, .target = target, .deleteSource = true})).text,
        "File " + source + " succesfully removed\r\nFile Copy operation completed successfully - " + source + " -> "
            + target);
    EXPECT_EQ(read("work/deep/er/b.txt"), "newer");
    EXPECT_EQ(read("work/a.txt"), "missing");

    EXPECT_EQ(ask(deleteFile(target)).text, "File " + target + " succesfully removed ");
    EXPECT_EQ(read("work/deep/er/b.txt"), "missing");
    const ServiceAnswer gone = ask(deleteFile(target));
    EXPECT_FALSE(gone);
    EXPECT_EQ(gone.text, "The file: " + target + " Does Not Exist");
    EXPECT_EQ(ask(deleteFile(" ")).text, "The first parameter (FileInp) is empty");
}

TEST_F(FileRequestsTest, KeepAFileThatIsMovedOntoItself)
{
    const QString source = file("work/a.txt");
    ASSERT_TRUE(QFile::link(path("work"), path("link")));
    for (const QString &target : {source, path("link/a.txt")}) {
        EXPECT_TRUE(ask(copyFile({.source = source, .target = target, .deleteSource = true})));
        EXPECT_EQ(read("work/a.txt"), "text") << target;
    }
}

TEST_F(FileRequestsTest, TouchReadOnlyFilesOnlyWhenAllowed)
{
    const QString source = file("work/new.txt", "new"), target = file("work/old.txt", "old");
    FileOperations::setReadOnly(target, true);
    const ServiceAnswer refused = ask(copyFile({.source = source, .target = target, .ignoreReadOnly = false}));
    EXPECT_EQ(refused.text, "Unable to copy on read-only file: " + target);
    EXPECT_EQ(ask(deleteFile(target, false)).text, "Unable to delete read-only file: " + target);
    EXPECT_EQ(read("work/old.txt"), "old");
    EXPECT_TRUE(ask(copyFile({.source = source, .target = target})));
    EXPECT_EQ(read("work/old.txt"), "new");
    FileOperations::setReadOnly(target, true);
    EXPECT_TRUE(ask(deleteFile(target)));
}

TEST_F(FileRequestsTest, LeaveLockedFilesForTheNextStart)
{
    const QString source = file("work/new.txt", "new"), target = file("work/old.txt", "old");
    lock(FileOperations::Step::Remove, target);
    EXPECT_FALSE(ask(deleteFile(target)));
    EXPECT_EQ(ask(deleteFile(target, true, true)).text,
        "File " + target + " succesfully removed (MOVEFILE_DELAY_UNTIL_REBOOT)");
    EXPECT_EQ(read("work/old.txt"), "old");
    unlockAndRestart();
    EXPECT_EQ(read("work/old.txt"), "missing");

    file("work/old.txt", "old");
    lock(FileOperations::Step::Place, target);
    const ServiceAnswer scheduled = ask(copyFile({.source = source, .target = target, .scheduleLocked = true}));
    EXPECT_TRUE(scheduled);
    EXPECT_EQ(scheduled.text, "UNKNOW");
    EXPECT_EQ(read("work/old.txt"), "old");
    unlockAndRestart();
    EXPECT_EQ(read("work/old.txt"), "new");
    EXPECT_EQ(read("work/new.txt"), "missing");
}

TEST_F(FileRequestsTest, ForgetALockedFileOnceItWasReplaced)
{
    file("work/new/old.txt", "new");
    const QString target = file("work/old.txt", "old");
    lock(FileOperations::Step::Remove, target);
    EXPECT_TRUE(ask(deleteFile(target, true, true)));
    EXPECT_TRUE(ask(copyFolder(path("work/new"), path("work"))));
    unlockAndRestart();
    EXPECT_EQ(read("work/old.txt"), "new");
}

TEST_F(FileRequestsTest, RememberALockedFileThatChangedAndWasNamedAgain)
{
    const QString target = file("work/old.txt", "old");
    lock(FileOperations::Step::Remove, target);
    EXPECT_TRUE(ask(deleteFile(target, true, true)));
    file("work/old.txt", "changed");
    EXPECT_TRUE(ask(deleteFile(target, true, true)));
    startService(); // while it is still locked
    EXPECT_EQ(read("work/old.txt"), "changed");
    unlockAndRestart();
    EXPECT_EQ(read("work/old.txt"), "missing");
}

TEST_F(FileRequestsTest, AreServedThoughTheListOfLockedFilesCannotBeWritten)
{
    const QString list = platform::StandardFolders::commonApplicationData() + "/Korvosvc/restart.json";
    const QString target = file("work/old.txt");
    lock(FileOperations::Step::Remove, target);
    EXPECT_TRUE(ask(deleteFile(target, true, true)));
    // At its start the service reads the list, deletes the file and writes the list: a folder is in the way by then.
    FileOperations::setFault([&](FileOperations::Step step, const QString &path) {
        if (step == FileOperations::Step::Remove && path == target)
            EXPECT_TRUE(QFile::remove(list) && QDir().mkdir(list));
        return 0;
    });
    EXPECT_NO_THROW(startService());
    FileOperations::setFault({});
    EXPECT_EQ(read("work/old.txt"), "missing");
    EXPECT_TRUE(QDir().rmdir(list));
    EXPECT_TRUE(ask(deleteFile(file("work/next.txt"))));
}

TEST_F(FileRequestsTest, CopyAndDeleteFolders)
{
    file("work/in/a.txt", "a");
    file("work/in/sub/b.txt", "b");
    QDir().mkpath(path("work/in/empty"));
    const QString source = path("work/in"), target = path("work/out");
    EXPECT_EQ(
        ask(copyFolder(source, target)).text, "Directory Copy Completed successfully - " + source + " -> " + target);
    EXPECT_EQ(read("work/out/sub/b.txt"), "b");
    EXPECT_TRUE(QDir(path("work/out/empty")).exists());
    EXPECT_EQ(ask(copyFolder(source, target, false)).text, "The directory: " + target + " Already Exist");
    file("work/in/a.txt", "newer");
    EXPECT_TRUE(ask(copyFolder(source, target)));
    EXPECT_EQ(read("work/out/a.txt"), "newer");

    EXPECT_EQ(ask(deleteFolder(target)).text, "Directory " + target + " succesfully removed ");
    EXPECT_FALSE(QDir(target).exists());
    EXPECT_EQ(ask(deleteFolder(target)).text, "Directory :" + target + " Does Not Exist");
}

TEST_F(FileRequestsTest, NeverTakeARootForAnEmptyText)
{
    file("work/in/a.txt");
    for (const char *folder : {"", " ", "\\"})
        EXPECT_EQ(ask(deleteFolder(folder)).text, "The first parameter (DirInp) is empty") << folder;
    const auto answer =
        answerTo({{ServiceNames::request, ServiceNames::copyFolder}, {ServiceNames::sourceFolder, path("work/in")},
            {ServiceNames::targetFolder, "/"}, {ServiceNames::replaceTarget, "S"}});
    EXPECT_EQ(answer[ServiceNames::responseText], "Unable to copy in /");
    EXPECT_EQ(read("work/in/a.txt"), "text");
}

TEST_F(FileRequestsTest, NeverReachProtectedFolders)
{
    file("system/core.txt", "core");
    file("system/sub/core.txt", "core");
    file("programs/core.txt", "core");
    const QString source = file("work/new.txt", "new");
    ASSERT_TRUE(QFile::link(path("system"), path("work/link")));
    ASSERT_TRUE(QFile::link(path("work/link"), path("work/second")));
    ASSERT_TRUE(QDir().mkpath(path("programs/app")));

    const QString spellings[] = {
        path("system"),
        path("system/"),
        path("system/sub"),
        path("system/not yet there"),
        path("programs"),
        path("work/../system"),
        path("work/link"),
        path("work/link/sub"),
        path("work/second/not/there"),
        path("work/link/../link"),
        path("SYSTEM"),
        path("work") + "\\..\\system",
        "/" + path("work"), // as on the network
        m_folder.path(), // holds them
        "/",
    };
    for (const QString &folder : spellings) {
        SCOPED_TRACE(folder.toStdString());
        const QString name = folder + "/core.txt";
        EXPECT_FALSE(ask(copyFile({.source = source, .target = name})));
        EXPECT_FALSE(ask(copyFolder(path("work"), folder)));
        EXPECT_FALSE(ask(deleteFile(name)));
        EXPECT_FALSE(ask(deleteFolder(folder)));
        EXPECT_FALSE(ask(copyFile({.source = name, .target = path("work/taken.txt"), .deleteSource = true})));
    }
    for (const char *name : {"system/core.txt", "system/sub/core.txt", "programs/core.txt"})
        EXPECT_EQ(read(name), "core") << name;
    EXPECT_EQ(QDir(path("system")).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot).size(), 2);
    EXPECT_TRUE(ask(copyFile({.source = source, .target = path("programs/app/new.txt")})));
    EXPECT_TRUE(ask(copyFile({.source = path("system/core.txt"), .target = path("work/copy.txt")})));
}

TEST_F(FileRequestsTest, WorkBesideLinksInATreeAndNotThroughThem)
{
    file("system/core.txt", "core");
    file("work/in/data/core.txt", "changed");
    ASSERT_TRUE(QDir().mkpath(path("work/out")));
    ASSERT_TRUE(QFile::link(path("system"), path("work/out/data")));
    ask(copyFolder(path("work/in"), path("work/out")));
    EXPECT_EQ(read("system/core.txt"), "core");
    ask(deleteFolder(path("work/out")));
    EXPECT_EQ(read("system/core.txt"), "core");
}
