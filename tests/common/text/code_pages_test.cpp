/*
 * Converts between Unicode and the bytes of a code page, for plain texts, messages and text files.
 * Calls that name no code page take it from the shared encoding info, which a test changes through
 * the fixture.
 */
#include "common/text/code_pages.h"
#include "common/text/encoding_info.h"
#include "common/text/text_files.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class CodePages : public testing::Test
{
protected:
    // The encoding info outlives a test, so the defaults are put back for the next one.
    void TearDown() override { setEncodingInfo({}); }

    static void configure(int codePage)
    {
        tEncInfo info;
        info.CpXml = codePage;
        setEncodingInfo(info);
    }
};

TEST_F(CodePages, ConvertTextsOfTheHost)
{
    EXPECT_EQ(UI_CodePageToString("\x80 perch\xE9"), "€ perché");
    EXPECT_EQ(UI_CodePageToString("\x80", 1251), "Ђ");
    EXPECT_EQ(UI_CodePageToString("\xB0\xA1", 936), "啊");
    EXPECT_EQ(UI_CodePageToString("\x82", 850), "é");
    // The e and its combining accent are joined first, so they become the single byte E9.
    EXPECT_EQ(UI_StringToCodePage("€ e\u0301"), "\x80 \xE9");
    // A letter may lose its accent, and the last sign gives one question mark although it takes
    // two UTF-16 units.
    EXPECT_EQ(UI_StringToCodePage("č漢𝄞x"), "c??x");
    configure(65001);
    EXPECT_EQ(UI_CodePageToString("perch\xC3\xA9"), "perché");
    EXPECT_EQ(UI_StringToCodePage("č"), "\xC4\x8D");
}

TEST_F(CodePages, MessagesLoseBlanksAtTheirEndExceptInUtf8)
{
    EXPECT_EQ(UI_StringToBytes(" a \r\n\t "), " a");
    EXPECT_EQ(UI_StringToBytes("  "), "");
    EXPECT_EQ(UI_StringToBytes("a \n", 65001), "a \n");
}

TEST_F(CodePages, TextFilesKeepTheirCodePageAndGetOneKindOfLineEnd)
{
    QTemporaryDir folder;
    const QString path = folder.path() + "/text.txt";
    EXPECT_TRUE(UI_SaveTextToFile(folder.path() + "\\text.txt", "perché\nb\r\n"));
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_EQ(file.readAll(), "perch\xE9\nb\r\n");
    // Saving kept both kinds of line end; loading makes them CR LF and drops the last one.
    EXPECT_EQ(UI_LoadTextFromFile(path), "perché\r\nb");
    EXPECT_FALSE(UI_SaveTextToFile(folder.path() + "/none/text.txt", "a"));
    EXPECT_EQ(UI_LoadTextFromFile(folder.path() + "/none"), "");
}

} // namespace
