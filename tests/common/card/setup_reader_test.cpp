/*
 * Describes once, in a static table, which XML attribute fills which member of Settings, and then
 * reads several documents into the same object. Reading repeatedly matters, because the rules
 * differ for an attribute that is missing, empty or unknown, and some members keep their earlier
 * value.
 */
#include "common/card/setup_reader.h"

#include "common/xml/xml_document.h"

#include <gtest/gtest.h>

namespace {

enum Order { None, Ascending, Descending };

struct Settings
{
    bool icons = true;
    bool memoRows = false;
    int rowHeight = 18;
    Order order = None;
    QString sort = "none";
    QString formulas;
};

const SetupReader<Settings> &reader()
{
    // kept() and plain() qualify the entry just before them: DftSort survives a read in which it
    // is missing, and Formulas is taken without solving.
    static const SetupReader<Settings> table =
        SetupReader<Settings>()
            .flag("Icone", &Settings::icons)
            .yesOnly("ShowMemoRows", &Settings::memoRows)
            .number("RowHeight", &Settings::rowHeight, 20)
            .choice("Sort", &Settings::order, {{"ASC", Ascending}, {"DES", Descending}})
            .text("DftSort", &Settings::sort)
            .kept()
            .text("Formulas", &Settings::formulas)
            .plain();
    return table;
}

TEST(SetupReader, TellsMissingFromEmptyAndResetsWhatIsNotKept)
{
    XmlDocument document;
    Settings settings;
    // ASSERT_TRUE returns from this lambda only, so the test itself goes on after a failed load.
    const auto read = [&](const QString &attributes) {
        ASSERT_TRUE(document.load("<Setup " + attributes + "/>"));
        reader().read(settings, document.root());
    };

    read("Icone='No' ShowMemoRows='Yes' RowHeight='30' Sort='des' DftSort='A;D' Formulas='x'");
    EXPECT_FALSE(settings.icons);
    EXPECT_TRUE(settings.memoRows);
    EXPECT_EQ(settings.rowHeight, 30);
    EXPECT_EQ(settings.order, Descending);
    EXPECT_EQ(settings.sort, "A;D");

    // Flags want the exact spelling: 'no' does not switch icons off and 'y' does not switch the
    // rows on. An empty number takes the 20 from the table, and an unknown choice falls back to
    // None. The missing DftSort is kept, the missing Formulas is emptied.
    read("Icone='no' ShowMemoRows='y' RowHeight='' Sort='up'");
    EXPECT_TRUE(settings.icons);
    EXPECT_FALSE(settings.memoRows);
    EXPECT_EQ(settings.rowHeight, 20);
    EXPECT_EQ(settings.order, None);
    EXPECT_EQ(settings.sort, "A;D");
    EXPECT_EQ(settings.formulas, "");

    // A missing number returns to the 18 of the struct, not to the 20 for an empty one. DftSort is
    // present though empty, so this time it is overwritten.
    read("DftSort=''");
    EXPECT_EQ(settings.rowHeight, 18);
    EXPECT_EQ(settings.sort, "");
    // A null node reads like an element without attributes.
    reader().read(settings, XmlNode());
    EXPECT_TRUE(settings.icons);
}

TEST(SetupReader, SolvesFormulasExceptInPlainTexts)
{
    XmlDocument document;
    ASSERT_TRUE(document.load("<Setup DftSort='[x]' Formulas='[x]'/>"));
    Settings settings;
    reader().read(settings, document.root(), [](const XmlNode &node, const QString &name) {
        return GetAttributeString(node, name).replace("[x]", "solved");
    });
    EXPECT_EQ(settings.sort, "solved");
    EXPECT_EQ(settings.formulas, "[x]");
}

} // namespace
