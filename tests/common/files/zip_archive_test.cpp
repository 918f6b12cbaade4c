/*
 * Packs and unpacks real folders with writeZipArchive and ZipArchive, and brings in diff, unzip
 * and libzip so that the two are not checked only against each other. Entries are extracted one at
 * a time by their index, and failures are reported by throwing toolkit::Error. The tests cover the
 * round trip, entries that point outside the target folder, and archives that fail while being
 * written or read.
 */
#include "common/files/zip_archive.h"

#include "platform/file_operations.h"
#include "toolkit/core/error.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <filesystem>
#include <gtest/gtest.h>
#include <zip.h>

namespace {

class ZipArchiveTest : public testing::Test
{
protected:
    QString path(const QString &name) const { return folder.filePath(name); }
    void write(const QString &name, const QByteArray &contents)
    {
        // The name may contain folders, which have to exist before the file can be opened. A
        // failed ASSERT_TRUE leaves only this function, not the test that called it.
        QDir().mkpath(QFileInfo(path(name)).path());
        QFile file(path(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(contents);
    }
    QByteArray read(const QString &name) const
    {
        QFile file(path(name));
        // The fallback text keeps a file that cannot be opened from passing for an empty one.
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(cannot be read)";
    }
    // An archive as somebody else may send it.
    QString foreignArchive(const QByteArray &name, quint32 mode = 0100644)
    {
        const QString archive = path("foreign.zip");
        QFile::remove(archive);
        zip *const file = zip_open(qPrintable(archive), ZIP_CREATE, nullptr);
        // The content is the four bytes of /etc, which become the link's target when the mode says
        // symbolic link. The final 0 tells libzip not to free the buffer; being a literal, it is
        // still there when zip_close reads it.
        const zip_int64_t index = zip_file_add(file, name, zip_source_buffer(file, "/etc", 4, 0), ZIP_FL_ENC_UTF_8);
        // The Unix mode belongs in the upper 16 bits of the attributes: 0100644 is a regular file,
        // 0120777 a symbolic link.
        zip_file_set_external_attributes(file, zip_uint64_t(index), 0, ZIP_OPSYS_UNIX, mode << 16);
        EXPECT_EQ(zip_close(file), 0);
        return archive;
    }
    static void extractAll(const QString &archive, const QString &target)
    {
        ZipArchive zip(archive);
        for (qsizetype i = 0; i < zip.entries().size(); ++i)
            zip.extract(i, target);
    }

    QTemporaryDir folder;
};

} // namespace

TEST_F(ZipArchiveTest, ATreeComesBackAsItWas)
{
    write("tree/sub/Größe €.txt", QByteArray(700000, 'x'));
    write("tree/large", QByteArray(5 << 20, 'y')); // is packed in pieces
    write("tree/run.sh", "#!/bin/sh");
    QFile::setPermissions(path("tree/run.sh"), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    QDir().mkpath(path("tree/empty"));
    writeZipArchive(path("tree.zip"), path("tree/"));
    writeZipArchive(path("tree.zip"), path("tree")); // again, over the first

    // An older read-only run.sh stands in the way, so extraction has to replace its contents and
    // its permissions as well.
    write("back/run.sh", "old");
    QFile::setPermissions(path("back/run.sh"), QFile::ReadOwner);
    extractAll(path("tree.zip"), path("back"));
    QProcess diff;
    diff.start("diff", {"-r", path("tree"), path("back")});
    ASSERT_TRUE(diff.waitForFinished());
    // With -r, diff also names files and folders found on one side only, so silence covers the
    // empty folder too.
    EXPECT_EQ(diff.readAll(), "");
    EXPECT_TRUE(QFileInfo(path("back/run.sh")).isExecutable());
    EXPECT_FALSE(QFileInfo(path("back/sub/Größe €.txt")).isExecutable());
    // Zip keeps times in steps of two seconds. Halving hides the lost second: 101 and 100 both
    // give 50.
    EXPECT_EQ(QFileInfo(path("back/run.sh")).lastModified().toSecsSinceEpoch() / 2,
        QFileInfo(path("tree/run.sh")).lastModified().toSecsSinceEpoch() / 2);

    // Common tools read it too; links are kept, and names that are no text.
    QFile::link("/nowhere", path("tree/link"));
    // The byte e0 at the end is not valid UTF-8 and would not survive a QString, so the name is
    // built as plain bytes.
    std::filesystem::copy(path("tree/run.sh").toStdString(), path("tree/").toStdString() + "Attivit\xe0");
    writeZipArchive(path("tree.zip"), path("tree"));
    QProcess unzip;
    unzip.start("unzip", {"-q", path("tree.zip"), "-d", path("unzipped")});
    ASSERT_TRUE(unzip.waitForFinished());
    EXPECT_EQ(unzip.exitCode(), 0);
    EXPECT_EQ(QFile::symLinkTarget(path("unzipped/link")), "/nowhere");
    // Four files, the folders sub and empty, and the link make seven, so folders have entries of
    // their own.
    EXPECT_EQ(ZipArchive(path("tree.zip")).entries().size(), 7);
    // Hidden names are listed too, to show that no temporary file stays beside the archive.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
        (QStringList{"back", "tree", "tree.zip", "unzipped"}));
}

TEST_F(ZipArchiveTest, AnEmptyFolderMakesAnArchiveWithoutEntries)
{
    QDir().mkpath(path("empty"));
    writeZipArchive(path("empty.zip"), path("empty"));
    EXPECT_TRUE(ZipArchive(path("empty.zip")).entries().isEmpty());
}

TEST_F(ZipArchiveTest, NoEntryLeavesTheTarget)
{
    // These names climb out with .., start at a root or name a drive, with either kind of slash.
    // The last one, a/.., resolves to the target folder itself and is refused as well.
    for (const char *name : {"../out", "a/../../out", "/out", "\\out", "..\\out", "C:\\out", "c:out", "a/.."}) {
        EXPECT_THROW(extractAll(foreignArchive(name), path("in")), toolkit::Error) << name;
        EXPECT_FALSE(QFile::exists(path("out"))) << name;
    }
    EXPECT_THROW(extractAll(foreignArchive("link", 0120777), path("in")), toolkit::Error);
    EXPECT_FALSE(QFileInfo(path("in/link")).isSymLink());

    QDir().mkpath(path("outside"));
    QDir().mkpath(path("in"));
    // The entry's name is harmless here, but a link already in the target would carry it outside.
    // Checking names alone would miss this.
    QFile::link(path("outside"), path("in/planted"));
    EXPECT_THROW(extractAll(foreignArchive("planted/new/x"), path("in")), toolkit::Error);
    EXPECT_TRUE(QDir(path("outside")).isEmpty());

    // Backslashes separate folders, while dots within a longer name and the colon in a:b are
    // ordinary characters.
    extractAll(foreignArchive("sub\\..name..\\a:b"), path("in"));
    EXPECT_EQ(read("in/sub/..name../a:b"), "/etc");
}

TEST_F(ZipArchiveTest, AFailedArchiveIsNoneAndTheOldOneStays)
{
    write("tree/a", "1");
    write("tree/b", "2");
    write("old.zip", "old");
    using namespace platform::FileOperations;
    // Only reading tree/b fails, with EIO; 0 lets other steps go on. The fault stays set until it
    // is replaced, so it is cleared before the next archive is written.
    setFault([](Step step, const QString &at) { return step == Step::Read && at.endsWith("/b") ? EIO : 0; });
    try {
        writeZipArchive(path("old.zip"), path("tree"));
        ADD_FAILURE() << "a file was left out";
    } catch (const toolkit::Error &error) {
        EXPECT_TRUE(errorText(error).contains("tree/b")) << error.what();
    }
    setFault({});
    EXPECT_EQ(read("old.zip"), "old");
    EXPECT_THROW(writeZipArchive(path("new.zip"), path("missing")), toolkit::Error);
    EXPECT_THROW(ZipArchive(path("old.zip")), toolkit::Error);
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
        (QStringList{"old.zip", "tree"}));

    // Damage within an archive is found when the entry is read.
    write("tree/a", QByteArray(5000, 'a'));
    writeZipArchive(path("damaged.zip"), path("tree"));
    QByteArray bytes = read("damaged.zip");
    // PK\1\2 opens the central directory, which follows the entries. The changed byte therefore
    // lies among the entries while the directory stays untouched, and XOR with a value other than
    // zero is certain to alter it.
    bytes[bytes.indexOf("PK\1\2") - 12] = char(bytes[bytes.indexOf("PK\1\2") - 12] ^ 0x55);
    write("damaged.zip", bytes);
    EXPECT_THROW(extractAll(path("damaged.zip"), path("in")), toolkit::Error);
}
