/*
 * Reads the version resource of a prepared Windows library, once through the class and once
 * through the function that fills a plain record. Files without such a resource must give empty
 * answers, and damaged copies of the library must at least be survived.
 */
#include "common/system/version_resource.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

// data/versions.dll was made of data/versions.rc with the windres and ld of MinGW.
const QString library = TEST_DATA "/versions.dll";

TEST(VersionResource, IsReadFromALibraryForWindows)
{
    const VersionResource resource(library);
    EXPECT_EQ(resource.fileVersion(), "5.1.0.12");
    EXPECT_EQ(resource.translations(), QStringList({"040904b0", "041004e4"}));
    // The key is found whatever its case: the list above has it as 040904b0.
    EXPECT_EQ(resource.text("040904B0", "CompanyName"), "Test é Company");
    EXPECT_EQ(resource.text("041004e4", "ProductName"), "Korvo it");
    // A text missing in one translation is not borrowed from another.
    EXPECT_EQ(resource.text("041004e4", "CompanyName"), "");

    const TFileVersionInfo info = UI_GetFileVersionInfo(library);
    EXPECT_EQ(info.FileFunction, "DLL");
    EXPECT_EQ(info.ProductName, "Korvo");
    EXPECT_EQ(info.Comments, "");
    EXPECT_TRUE(info.DebugBuild && info.PreRelease && !info.Patched);
}

TEST(VersionResource, OtherFilesHaveNone)
{
    for (const char *path : {"/none", "/proc/self/exe", "/"}) {
        EXPECT_FALSE(VersionResource(path).exists()) << path;
        EXPECT_EQ(UI_GetFileVersionInfo(path).FileType, "") << path;
    }
}

TEST(VersionResource, DamagedFilesDoNoHarm)
{
    QFile original(library);
    ASSERT_TRUE(original.open(QIODevice::ReadOnly));
    const QByteArray bytes = original.readAll();
    QTemporaryDir folder;
    const QString path = folder.filePath("damaged.dll");
    for (qsizetype at = 0; at < bytes.size(); at += 3) {
        // Where the offset is a multiple of 21 the copy is cut there, as at 0 and 21; elsewhere it
        // keeps its length and has one byte inverted. A cut copy ends before the offset, hence the
        // size check below.
        QByteArray damaged = bytes.left(at % 7 ? bytes.size() : at);
        if (at < damaged.size())
            damaged[at] = char(~damaged[at]);
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(damaged);
        file.close();
        // The answer is ignored, because coming back at all is what counts.
        VersionResource(path).fileVersion();
        file.remove(); // writing over it would wait for the disk
    }
}

} // namespace
