/*
 * Splits a text at its semicolons into an ObjectKey and writes the key back in the differing forms
 * for host, drop and events.
 */
#include "common/card/object_key.h"

#include <gtest/gtest.h>

TEST(ObjectKey, IsReadAndWrittenInTheFormsOfHostAndEvents)
{
    ObjectKey key = ObjectKey::fromText("CN;CLI;%1;x");
    // The fourth part is dropped, as toText confirms.
    EXPECT_EQ(key.code, "%1");
    EXPECT_EQ(key.toText(), "CN;CLI;%1");
    EXPECT_FALSE(key.isBlank());
    EXPECT_TRUE(ObjectKey::fromText(" ; ;").isBlank());

    key.text = "Rossi & C.";
    EXPECT_EQ(key.dropText(), "TIP.1=CN|PAR.1=CLI|COD.1=%1|DES.1=Rossi & C.|");
    EXPECT_EQ(key.eventLines().join(' '), "T1=CN P1=CLI K1=%1 Tx=Rossi & C.");
    key.function = " F(EXB;A;B) ";
    // The function is trimmed and written last.
    EXPECT_EQ(key.eventLines().last(), "Fu=F(EXB;A;B)");
}
