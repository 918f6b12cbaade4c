/*
 * Checks the file helpers against a real temporary folder and the server path check against a
 * listener on loopback addresses. Paths come in native form and in stored form, with backslashes
 * and another letter case. The server test depends on the order of its steps, because tServerPath
 * remembers the servers that did not answer.
 */
#include "common/files/dropped_files.h"
#include "common/files/files_and_folders.h"
#include "common/files/server_paths.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QUrl>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

class Files : public testing::Test
{
protected:
    // Returns the full path. The default contents are four bytes, which the size check on
    // export.csv relies on.
    QString write(const QString &name, const QByteArray &bytes = "text")
    {
        QFile file(folder.filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
        return file.fileName();
    }

    QTemporaryDir folder;
};

TEST_F(Files, AreFoundUnderStoredPaths)
{
    write("Report.txt");
    const QString stored = QString(folder.path()).replace('/', '\\');
    EXPECT_TRUE(UI_FileExists(stored + "\\REPORT.TXT"));
    EXPECT_FALSE(UI_FileExists(stored + "\\other.txt"));
    EXPECT_FALSE(UI_FileExists(stored));
    EXPECT_TRUE(UI_DirectoryExists(stored + "\\"));
    EXPECT_FALSE(UI_DirectoryExists(stored + "\\report.txt"));
}

TEST_F(Files, AskingWhetherAFileCanBeWrittenLeavesItAlone)
{
    const QString path = write("export.csv");
    EXPECT_TRUE(UI_CanWriteFile(path));
    EXPECT_EQ(QFile(path).size(), 4);
    // A new name can be written if its folder exists, but asking must not leave the file behind.
    EXPECT_TRUE(UI_CanWriteFile(folder.filePath("new.csv")));
    EXPECT_FALSE(QFile::exists(folder.filePath("new.csv")));
    EXPECT_FALSE(UI_CanWriteFile(folder.filePath("none/new.csv")));
    EXPECT_FALSE(UI_CanWriteFile(folder.path()));

    EXPECT_TRUE(UI_IsFolderWritable(folder.path()));
    EXPECT_FALSE(UI_IsFolderWritable(folder.filePath("none")));
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("export.csv"));
}

TEST_F(Files, AreDeletedByMaskAndMadeUnderFreeNames)
{
    write("a.hst");
    write("b.HST.txt");
    QDir(folder.path()).mkdir("c.hst");
    // The mask has to match the whole name, so b.HST.txt stays, and so does a folder whose name
    // matches.
    UI_DeleteFiles(folder.path(), "*.hst");
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot).join(' '), "b.HST.txt c.hst");

    const QString first = UI_CreateTempFileName(folder.path(), "xml");
    const QString second = UI_CreateTempFileName(folder.path(), ".xml");
    // The ending may be given with or without its dot, and the file already exists on return, so
    // its name is taken.
    EXPECT_TRUE(first != second && first.endsWith(".xml") && !second.endsWith("..xml"));
    EXPECT_TRUE(QFile::exists(second));
    EXPECT_ANY_THROW(UI_CreateTempFileName(folder.filePath("none"), "xml"));
}

TEST_F(Files, TellAddressesFromPaths)
{
    EXPECT_TRUE(UI_IsUrl("http://host/a"));
    EXPECT_FALSE(UI_IsUrl("File://host/a"));
    EXPECT_FALSE(UI_IsUrl("C:\\a"));
}

TEST_F(Files, DroppedOnesAreNamedForTheHost)
{
    QMimeData data;
    data.setUrls({QUrl("file:///docs/a b.txt"), QUrl("http://host/c"), QUrl("file:///docs/d.txt")});
    // The http address is dropped. The two files appear twice, first as stored paths and then as
    // bare names.
    EXPECT_EQ(GetDroppedFileNames(data), "*FILE(\\docs\\a b.txt|\\docs\\d.txt) *FILENAME(a b.txt|d.txt)");
}

TEST(ServerPaths, TryEachServerOnce)
{
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    // The system picks a free port, and tServerPath gets it so that its connections reach this
    // listener.
    const quint16 port = server.serverPort();
    tServerPath paths(port);
    EXPECT_TRUE(paths.checkPath("/local/path|C:\\other"));
    EXPECT_TRUE(paths.checkPath("\\\\127.0.0.1\\share\\a.txt"));
    EXPECT_FALSE(paths.checkPath("//127.0.0.2/share"));
    EXPECT_EQ(paths.deniedServers(), QSet<QString>({"127.0.0.2"}));
    EXPECT_TRUE(paths.checkPath("//127.0.0.2/share|//127.0.0.1/share")) << "the last server decides";
    EXPECT_TRUE(paths.checkPath("|//127.0.0.2/share")) << "an empty entry ends the list";

    server.close();
    // The second address would now answer on the same port, so a refusal can only come from what
    // paths remembered.
    ASSERT_TRUE(server.listen(QHostAddress("127.0.0.2"), port));
    EXPECT_FALSE(paths.checkPath("//127.0.0.2/share")) << "asked a server again that had not answered";
}

} // namespace
