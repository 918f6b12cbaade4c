#include <QDir>
#include <QDirIterator>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class JavaTreeCompilerTest : public testing::Test
{
protected:
    void writeClass(const QString &path, const QByteArray &name)
    {
        QDir().mkpath(QFileInfo(folder.filePath(path)).path());
        QFile file(folder.filePath(path));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("class " + name + " { }");
    }
    QByteArray read(const QString &path) const
    {
        QFile file(folder.filePath(path));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(none)";
    }
    QStringList compiled() const
    {
        QStringList classes;
        QDirIterator files(folder.path(), {"*.class"}, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
        while (files.hasNext())
            classes += QDir(folder.path()).relativeFilePath(files.next());
        classes.sort();
        return classes;
    }
    int run()
    {
        QProcess program;
        program.setWorkingDirectory(folder.path());
        program.setProcessChannelMode(QProcess::ForwardedChannels);
        program.start(qEnvironmentVariable("KORVO_BIN") + "/JavaTreeCompiler", QStringList());
        EXPECT_TRUE(program.waitForFinished(200'000));
        return program.exitCode();
    }

    QTemporaryDir folder;
};

} // namespace

TEST_F(JavaTreeCompilerTest, CompilesEveryFolderBelowWhateverItIsCalled)
{
    writeClass("Top.java", "Top");
    writeClass("a/One.java", "One");
    writeClass("a/with blank; touch 'oops'/$(touch oops)& x.java", "Two");
    writeClass("a/with blank; touch 'oops'/@it's.java", "Three");
    writeClass("lib.d/inner/Four.java", "Four");
    writeClass("lib.d/Skipped.java", "Skipped");
    writeClass(".hidden/inner/Hidden.java", "Hidden");
    QDir(folder.path()).mkpath("a/empty");
    EXPECT_EQ(run(), 0);

    EXPECT_EQ(compiled(),
        (QStringList{"a/One.class", "a/with blank; touch 'oops'/Three.class", "a/with blank; touch 'oops'/Two.class",
            "lib.d/inner/Four.class"}));
    EXPECT_EQ(read("a/jc.bat"), "javac One.java\n");
    EXPECT_EQ(read("a/empty/jc.bat"), "");
    const QByteArray root = folder.path().toUtf8();
    EXPECT_EQ(read("dirs.txt"),
        root + "/a\n" + root + "/a/empty\n" + root + "/a/with blank; touch 'oops'\n" + root + "/lib.d/inner\n");
    EXPECT_TRUE(QDir(folder.path()).entryList({"oops"}).isEmpty());
}

TEST_F(JavaTreeCompilerTest, WithoutSubFoldersCompilesNothing)
{
    writeClass("Top.java", "Top");
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(read("dirs.txt"), "");
    EXPECT_TRUE(compiled().isEmpty());
    EXPECT_EQ(read("jc.bat"), "(none)");
}

TEST_F(JavaTreeCompilerTest, StopsWhenItsListCannotBeWritten)
{
    writeClass("a/One.java", "One");
    QDir(folder.path()).mkdir("dirs.txt");
    EXPECT_EQ(run(), 1);
    EXPECT_TRUE(compiled().isEmpty());
}
