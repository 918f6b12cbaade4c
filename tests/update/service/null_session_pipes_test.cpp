#include "common/log/log_files.h"
#include "platform/standard_folders.h"
#include "update/service/operations/null_session_pipes.h"

#include <gtest/gtest.h>

namespace {
const QString key = "SYSTEM\\CurrentControlSet\\Services\\LanManServer\\Parameters\\";
const QString list = "NullSessionPipes";
} // namespace

TEST(NullSessionPipes, ListEachNameOnceAndAtTheEnd)
{
    setLogFolder(platform::StandardFolders::temporary() + '/');
    platform::MemorySettings registry;
    EXPECT_TRUE(RegisterNullSessionPipe("mine", false, &registry));
    EXPECT_FALSE(registry.hasKey(key)) << "nothing is made to remove a name from it";
    EXPECT_TRUE(RegisterNullSessionPipe("mine", true, &registry));
    EXPECT_EQ(registry.value(key, list).toStringList(), QStringList({"mine"}));
    registry.setValue(key, list, QStringList({"mine", "other", "mine", "Mine"}));
    EXPECT_TRUE(RegisterNullSessionPipe("mine", true, &registry));
    EXPECT_EQ(registry.value(key, list).toStringList(), QStringList({"other", "Mine", "mine"}));
    EXPECT_TRUE(RegisterNullSessionPipe("mine", false, &registry));
    EXPECT_EQ(registry.value(key, list).toStringList(), QStringList({"other", "Mine"}));
    EXPECT_TRUE(RegisterNullSessionPipe("mine", true, nullptr)) << "a system without registry keeps no list";
}
