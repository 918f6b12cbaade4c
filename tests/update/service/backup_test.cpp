#include "common/files/zip_archive.h"
#include "platform/file_operations.h"
#include "service_fixture.h"
#include "update/common/service_names.h"

#include <QDir>
#include <QFile>

using namespace ServiceRequests;

namespace {

class BackupTest : public ServiceTest
{
protected:
    BackupTest()
    {
        file("work/app/korinst.ver", "marker");
        file("work/app/sub/b.txt", "b");
        file("work/app/sub/korinst.ver", "not at the top");
    }
    ~BackupTest() override { platform::FileOperations::setFault({}); }

    Backup backup(bool emptySource = false) const
    {
        return {.source = path("work/app"),
            .folder = path("work/backup"),
            .archiveName = "a.zip",
            .emptySource = emptySource};
    }
    QStringList archived() const
    {
        QStringList names;
        const ZipArchive archive(path("work/backup/a.zip"));
        for (const ZipArchive::Entry &entry : archive.entries())
            names += entry.name;
        names.sort();
        return names;
    }
};

const QStringList everything = {"korinst.ver", "sub/", "sub/b.txt", "sub/korinst.ver"};

} // namespace

TEST_F(BackupTest, HoldsTheWholeFolderAndLeavesIt)
{
    file("work/backup/a.zip", "an earlier one");
    const ServiceAnswer answer = ask(backUp(backup()));
    EXPECT_EQ(
        answer.text, "Backup completed successfully: " + path("work/app/") + " -> " + path("work/backup/") + "a.zip");
    EXPECT_EQ(archived(), everything);
    EXPECT_EQ(read("work/app/sub/b.txt"), "b");
}

TEST_F(BackupTest, EmptiesTheFolderButForTheNameToKeep)
{
    ServiceMessage request = backUp(backup(true));
    request.values[ServiceNames::keptName] = "korinst.ver";
    EXPECT_TRUE(ask(request));
    EXPECT_EQ(archived(), everything);
    EXPECT_EQ(QDir(path("work/app")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot), QStringList("korinst.ver"));
    EXPECT_TRUE(ask(backUp(backup(true))));
    EXPECT_FALSE(QDir(path("work/app")).exists());
}

TEST_F(BackupTest, EmptiesTheFolderBehindALink)
{
    ASSERT_TRUE(QDir().rename(path("work/app"), path("work/app-4")));
    ASSERT_TRUE(QFile::link("app-4", path("work/app")));
    EXPECT_TRUE(ask(backUp(backup(true))));
    EXPECT_EQ(archived(), everything);
    EXPECT_FALSE(QDir(path("work/app-4")).exists());
}

TEST_F(BackupTest, IsAFailureWhenOneFileCannotBeRead)
{
    file("work/backup/a.zip", "an earlier one");
    platform::FileOperations::setFault([](platform::FileOperations::Step step, const QString &file) {
        return step == platform::FileOperations::Step::Read && file.endsWith("b.txt") ? EIO : 0;
    });
    const ServiceAnswer answer = ask(backUp(backup(true)));
    EXPECT_FALSE(answer);
    EXPECT_TRUE(answer.text.startsWith("eseguiBackup: ") && answer.text.contains("b.txt")) << answer.text.toStdString();
    EXPECT_EQ(read("work/app/sub/b.txt"), "b");
    EXPECT_EQ(QDir(path("work/backup")).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
        QStringList("a.zip"));
    EXPECT_EQ(read("work/backup/a.zip"), "an earlier one");
}

TEST_F(BackupTest, SucceedsWhenALockedFileStays)
{
    const QString locked = path("work/app/sub/b.txt");
    platform::FileOperations::setFault([&](platform::FileOperations::Step step, const QString &file) {
        return step == platform::FileOperations::Step::Remove && file == locked ? EBUSY : 0;
    });
    EXPECT_TRUE(ask(backUp(backup(true))));
    EXPECT_EQ(archived(), everything);
    EXPECT_EQ(read("work/app/sub/b.txt"), "b");
    EXPECT_EQ(read("work/app/sub/korinst.ver"), "missing");
}

TEST_F(BackupTest, RefusesWhatWouldReachProtectedFoldersOrDeleteItself)
{
    file("system/core.txt", "core");
    ASSERT_TRUE(QFile::link(path("work/app/sub"), path("work/link")));
    Backup order = backup(true);
    const auto refuses = [&](const QString &text) { EXPECT_EQ(ask(backUp(order)).text, text); };
    order.archiveName = "../../system/core.txt";
    refuses("Unable to copy in " + path("system"));
    order = backup(true);
    order.source = path("system");
    refuses("Unable to delete " + path("system"));
    order = backup(true);
    order.folder = path("work/app/backup");
    refuses("Unable to delete " + path("work/app"));
    order.folder = path("work/link");
    refuses("Unable to delete " + path("work/app"));
    order = backup();
    order.source = path("work/none");
    refuses("eseguiBackup: No source " + path("work/none/"));
    EXPECT_EQ(read("system/core.txt"), "core");
    EXPECT_EQ(read("work/app/sub/b.txt"), "b");
}
