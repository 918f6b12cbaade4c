/*
 * Feeds broken and sound XML to tSchedaDomDocument and checks what is repaired, what is refused
 * and which messages reach the user. The same class then carries rows into ConvertXmlStyle, which
 * turns them into a tree of nested objects grouped by column. The outline function flattens such a
 * tree to one line, so that the expected nesting can be written as a string.
 */
#include "common/card/rows_to_tree.h"
#include "common/card/scheda_dom_document.h"
#include "common/xml/xml_attributes.h"
#include "tests/support/message_recorder.h"

#include <gtest/gtest.h>

namespace {

TEST(CardDocument, RepairsNamesAndTellsItOnlyWhereAsked)
{
    MessageRecorder messages;
    tSchedaDomDocument document;
    // In names '#', '@' and '$' turn into _UIN_, _UIC_ and _UID_, while the same signs in values
    // and text stay as they are. The blank missing before z$ is put in as well.
    EXPECT_TRUE(document.LoadCustomXml("<a><VOL#1 x@y=\"a@b\"z$=\"1\">5\" @ home</VOL#1></a>", true));
    EXPECT_EQ(document.toXml(), "<a><VOL_UIN_1 x_UIC_y=\"a@b\" z_UID_=\"1\">5\" @ home</VOL_UIN_1></a>");
    EXPECT_TRUE(messages.shown.isEmpty());

    // With false as second argument the missing blank is no longer repaired and the load fails.
    EXPECT_FALSE(document.LoadCustomXml("<a b=\"1\"c=\"2\"/>", false));
    EXPECT_FALSE(document.LoadCustomXml("<a>" + QString(60000, '\u0001') + "</a>", false));
    EXPECT_FALSE(document.LoadCustomXml("", true));
    EXPECT_TRUE(messages.asked.isEmpty());

    // XML 1.0 does not allow U+0001, so the load succeeds but the user is told.
    EXPECT_TRUE(document.LoadCustomXml("<a>\u0001</a>", true));
    ASSERT_EQ(messages.shown.size(), 1);
    EXPECT_TRUE(messages.shown.first().contains("Errore rilevato: ErrorCode: "));
    // Silent mode suppresses the message and not the repair, hence the count stays at 1 below.
    setSilentMode(true);
    EXPECT_TRUE(document.LoadCustomXml("<a>\u0001</a>", true));
    setSilentMode(false);
    EXPECT_EQ(messages.shown.size(), 1);
}

TEST(CardDocument, TellsTheLevelOfANode)
{
    tSchedaDomDocument document;
    ASSERT_TRUE(document.LoadCustomXml("<a><b/><b><b/></b></a>", true)); // alike in text, not in place
    // Levels count from the children of the root, which have 0; the root itself and a null node
    // give -1.
    EXPECT_EQ(document.GetNodeLevel(document.root().child(0)), 0);
    EXPECT_EQ(document.GetNodeLevel(document.root().child(1).child(0)), 1);
    EXPECT_EQ(document.GetNodeLevel(document.root()), -1);
    EXPECT_EQ(document.GetNodeLevel(XmlNode()), -1);
}

// "Codice[row](children)" of each object, so that a tree reads as one line.
QString outline(const XmlNode &node)
{
    QString text;
    for (const XmlNode &object : node.elements("Oggetto")) {
        text += GetAttributeString(object, "Codice");
        // A node without Fld only stands for a group and carries no row.
        if (object.hasAttribute("Fld"))
            text += "[" + GetAttributeString(object, "Fld") + "]";
        if (object.firstChild())
            text += "(" + outline(object) + ")";
        text += " ";
    }
    return text.trimmed();
}

TEST(RowsToTree, PutsEachRowIntoItsGroupOnce)
{
    tSchedaDomDocument rows;
    ASSERT_TRUE(rows.LoadCustomXml("<U><Griglia><Colonna Cod='N'/><Colonna Cod='CITY' Ogg='CLCIT'/>"
                                   "<Colonna Cod='KIND' Ogg='TA'/></Griglia><Righe><Riga Fld='1|Rome|x'/>"
                                   "<Riga Fld='2|Pisa|x'/><Riga Fld='3|Rome|y'/><Riga Fld='4|Rome|x'/></Righe></U>",
        true));
    EXPECT_EQ(GetXmlDataLayout(rows), XmlDataLayout::Rows);
    // The first row of a group sits on the group's own node and the later ones become its
    // children. With CITY, row 1 makes the node Rome, rows 3 and 4 go below it and row 2 makes
    // Pisa. An unknown column puts the rows into one group with an empty code, and no column gives
    // no objects.
    const struct
    {
        const char *group;
        const char *tree;
    } cases[] = {
        {"", ""},
        {"CITY", "Rome[1|Rome|x](Rome[3|Rome|y] Rome[4|Rome|x]) Pisa[2|Pisa|x]"},
        {"CITY|KIND", "Rome(x[1|Rome|x](x[4|Rome|x]) y[3|Rome|y]) Pisa(x[2|Pisa|x])"},
        {"KIND|CITY|N", "x(Rome(1[1|Rome|x] 4[4|Rome|x]) Pisa(2[2|Pisa|x])) y(Rome(3[3|Rome|y]))"},
        {"NONE", "[1|Rome|x]([2|Pisa|x] [3|Rome|y] [4|Rome|x])"},
    };
    for (const auto &c : cases) {
        const tSchedaDomDocument tree = ConvertXmlStyle(rows, {c.group});
        EXPECT_EQ(outline(tree.root()), c.tree) << c.group;
        EXPECT_EQ(tree.root().child("Griglia").childCount(), 3);
    }
    const tSchedaDomDocument tree = ConvertXmlStyle(rows, {"CITY"});
    EXPECT_EQ(GetXmlDataLayout(tree), XmlDataLayout::Objects);
    // Ogg='CLCIT' is divided after two characters into Tipo and Parametro.
    EXPECT_EQ(tree.root().child("Oggetto").attribute("Tipo"), "CL");
    EXPECT_EQ(tree.root().child("Oggetto").attribute("Parametro"), "CIT");
}

} // namespace
