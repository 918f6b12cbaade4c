#include "common/log/log_files.h"
#include "toolkit/core/format_settings.h"
#include "update/common/update_description.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class Descriptions : public testing::Test
{
protected:
    Descriptions() { setLogFolder(m_folder.path() + '/'); }
    QString file(const QString &name, const QByteArray &text)
    {
        QFile file(m_folder.filePath(name));
        EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write(text) == text.size());
        return file.fileName();
    }
    QTemporaryDir m_folder;
};

} // namespace

TEST_F(Descriptions, AreReadWithAnyLineEndAndByteMark)
{
    for (const char *text : {"20150708 101500\r\nUPDATE\r\nC a\r\n\r\nD b\r\n",
             "\xEF\xBB\xBF"
             "20150708 101500\nUPDATE\nC a\n\nD b",
             " 20150708 101500 \rUPDATE\rC a\r\rD b\r"}) {
        const auto description = UpdateDescription::read(file("update.info", text));
        ASSERT_TRUE(description);
        EXPECT_EQ(description->version(), "20150708 101500");
        EXPECT_EQ(description->date(), QDateTime(QDate(2015, 7, 8), QTime(10, 15)));
        EXPECT_TRUE(description->isUpdate());
        EXPECT_FALSE(description->isRelease());
        EXPECT_EQ(description->instructions(), QStringList({"C a", "", "D b"}));
    }
    EXPECT_FALSE(UpdateDescription::read(m_folder.filePath("missing")));
}

TEST_F(Descriptions, KnowDatesInThreeForms)
{
    toolkit::FormatSettings::setCurrent({});
    const QDate day(2015, 7, 8);
    const struct
    {
        const char *line;
        QDateTime date;
    } cases[] = {
        {"20150708 101500", QDateTime(day, QTime(10, 15))},
        {"20150708", day.startOfDay()},
        {"08/07/2015", day.startOfDay()},
        {"08/07/2015 with a remark", day.startOfDay()},
        {"20150708 25:00 no time", day.startOfDay()},
        {"", {}},
        {"20151308", {}},
        {"version 4", {}},
    };
    for (const auto &entry : cases)
        EXPECT_EQ(UpdateDescription::dateOf(entry.line), entry.date) << entry.line;
}

TEST_F(Descriptions, TellWhichUpdateIsNewer)
{
    const QString older = file("older", "20150708 101500\nUPDATE\n");
    const QString newer = file("newer", "20150708 101501\nUPDATE\n");
    const QString empty = file("empty", "");
    const QString undated = file("undated", "version 4\n");
    const QString missing = m_folder.filePath("missing");
    EXPECT_TRUE(VersioneDiversa(newer, older));
    EXPECT_FALSE(VersioneDiversa(older, newer));
    EXPECT_FALSE(VersioneDiversa(older, older));
    EXPECT_TRUE(VersioneDiversa(older, missing));
    EXPECT_TRUE(VersioneDiversa(older, empty));
    EXPECT_FALSE(VersioneDiversa(missing, older));
    EXPECT_FALSE(VersioneDiversa(empty, missing));
    EXPECT_FALSE(VersioneDiversa(undated, older));
}
