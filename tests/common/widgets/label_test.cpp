/*
 * Builds labels from small XML documents and checks the text, settings and font height they end up
 * with. An object document supplies the content and a Setup element the appearance. The size is
 * set before the XML is handled, and the text then has to fit into it.
 */
#include "common/widgets/label.h"

#include <gtest/gtest.h>

namespace {

// Holds a label that has gone through loading once; the setup argument is pasted in as attributes
// of the Setup element.
struct Built
{
    tSchedaLabel label;

    explicit Built(const QString &object, const QString &setup = {}, const QSize &size = {200, 40})
    {
        label.resize(size);
        label.ElaboraXml({}, document(object), document("<Setup " + setup + "/>").root());
    }
    static tSchedaDomDocument document(const QString &text)
    {
        tSchedaDomDocument document;
        document.LoadCustomXml(text, true);
        return document;
    }
};

TEST(Label, ShowsTheTextOfItsObject)
{
    // The text comes from Testo, of the root itself if there is no Oggetto. Without Testo the code
    // is shown, and for a date type it is converted first.
    const struct
    {
        const char *document;
        const char *text;
    } cases[] = {
        {"<UiKorvo><Oggetto Codice='7' Testo='Rossi'/></UiKorvo>", "Rossi"},
        {"<UiKorvo Testo='root'/>", "root"},
        {"<UiKorvo><Oggetto Tipo='CN' Codice='7'/></UiKorvo>", "7"},
        {"<UiKorvo><Oggetto Tipo='D8' Parametro='*YYMD' Codice='20150131'/></UiKorvo>", "31/01/2015"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(Built(c.document).label.text(), c.text) << c.document;

    Built label("<UiKorvo><Oggetto Testo='before'/></UiKorvo>");
    // An object without a text leaves the old one standing, and the drop information still
    // describes it.
    label.label.ReloadProcedure(Built::document("<UiKorvo><Oggetto/></UiKorvo>"), {});
    EXPECT_EQ(label.label.text(), "before") << "nothing new to show";
    EXPECT_EQ(label.label.GetDropInfo(), "TIP.1=|PAR.1=|COD.1=|DES.1=before|");
}

TEST(Label, ReadsItsSetup)
{
    const QString text = "<R Testo='x'/>";
    EXPECT_FALSE(Built(text, "WordWrap='Yes'").label.settings().wordWrap) << "only a fixed font wraps";
    EXPECT_TRUE(Built(text, "WordWrap='Yes' FontSize='9'").label.settings().wordWrap);
    EXPECT_TRUE(Built(text, "Selected='1'").label.settings().selected);
    EXPECT_FALSE(Built(text, "Attiva='1'").label.settings().active);
    EXPECT_TRUE(Built("<R Testo='x' Leaf='Yes'/>").label.isEnabled());
    EXPECT_FALSE(Built("<R Testo='x' Leaf='NoSelect'/>").label.isEnabled());
}

TEST(Label, FillsItsPlaceWithTheText)
{
    EXPECT_EQ(Built("<R Testo='x'/>").label.fontHeight(), 33);
    // A flat label has two more pixels for its text.
    EXPECT_EQ(Built("<R Testo='x'/>", "Flat='Yes'").label.fontHeight(), 35);
    const QString wide(60, 'm');
    Built narrow("<R Testo='" + wide + "'/>");
    // Sixty wide letters do not fit into 200 pixels at full height, so the font shrinks until they
    // do.
    EXPECT_LT(narrow.label.fontHeight(), 10);
    // The height must not fall to zero even in a label of 3 by 2 pixels.
    EXPECT_GE(Built("<R Testo='x'/>", {}, {3, 2}).label.fontHeight(), 1) << "hardly any room";
}

} // namespace
