/*
 * Loads XML that may be slightly broken and checks what gets mended, what is refused and what the
 * user is told. The recorder stands in for the user: it answers questions and keeps the messages,
 * questions and opened files for the checks. Silent mode is shared state that suppresses the
 * questions. The last test covers the node list of the setup document, which needs none of this.
 */
#include "common/xml/kor_dom_document.h"
#include "common/xml/kor_setup_document.h"
#include "tests/support/message_recorder.h"

#include <QFile>
#include <gtest/gtest.h>

namespace {

// One text to load, with the XML expected when the document is written again.
struct Case
{
    QString text;
    QString loaded; // empty: stays broken
    bool replaced; // characters were, and the user was told
};

class RepairingLoad : public testing::Test
{
protected:
    // A test may leave silent mode on, even when it stops early at a failed ASSERT, so it is
    // switched off here.
    ~RepairingLoad() override { setSilentMode(false); }
    MessageRecorder messages;
};

TEST_F(RepairingLoad, MendsWhatIsNearlyWellFormed)
{
    // Missing blanks between attributes are put in without a message. Characters XML does not
    // allow, and a bare & or <, become question marks and are reported. Five such characters are
    // replaced, but the text with six is refused. Tags that do not match are not repaired.
    const Case cases[] = {
        {"<a b=\"1\"/>", "<a b=\"1\"/>", false},
        {"<a b=\"1\"c=\"2\"d='3'e=\"4\"><x/></a>", "<a b=\"1\" c=\"2\" d=\"3\" e=\"4\"><x/></a>", false},
        // Inch signs in texts and values are no ends of values.
        {"<a b=\"1\"c=\"2\">3\"<d e=\"5\"f='6\"'>x > y \"z</d></a>",
            "<a b=\"1\" c=\"2\">3\"<d e=\"5\" f=\"6&quot;\">x &gt; y \"z</d></a>", false},
        {"<a><!-- \" --><![CDATA[\"<]]><b c=\"1\"d=\"2\"/></a>",
            "<a><!-- \" --><![CDATA[\"<]]><b c=\"1\" d=\"2\"/></a>", false},
        {"<a b=\"\u0002\">x\u0002</a>", "<a b=\"?\">x?</a>", true},
        {"<a b=\"R&D &amp; more\">x & y &nbsp; &#1; &#x41;</a>", "<a b=\"R?D &amp; more\">x ? y ?nbsp; ? A</a>", true},
        {QStringLiteral(u"<a>x\0y</a>"), "<a>x?y</a>", true},
        {"<a>1 < 2, <b/></a>", "<a>1 ? 2, <b/></a>", true},
        {"<a b=\"x<y\"/>", "<a b=\"x?y\"/>", true},
        {"<a>\u0001\u0002\u0003\u0004\u0005</a>",
            "<a>????"
            "?</a>",
            true},
        {"<a>\u0001\u0002\u0003\u0004\u0005\u0006</a>", "", false},
        {"<a><b></a>", "", false},
        {"<", "", false},
        {"no document", "", false},
        {"\"", "", false},
    };
    for (const Case &c : cases) {
        // The recorder serves the whole loop, so messages of the case before would count for this
        // one.
        messages.shown.clear();
        tKorDomDocument document;
        EXPECT_EQ(document.LoadCustomXml(c.text), !c.loaded.isEmpty()) << c.text.toStdString();
        // A refused text must also leave the document empty, as the expected text is empty then.
        EXPECT_EQ(document.toXml(), c.loaded);
        EXPECT_EQ(!messages.shown.isEmpty(), c.replaced) << c.text.toStdString();
    }
}

TEST_F(RepairingLoad, OffersToShowWhatStaysBroken)
{
    tKorDomDocument document;
    EXPECT_FALSE(document.LoadCustomXml("<a>\u20ac<b></a>"));
    ASSERT_EQ(messages.asked.size(), 1);
    // The question names the line of the error in the text as it was given, which is a single
    // line.
    EXPECT_TRUE(messages.asked.first().contains("\r\nLine: 1\r\n")) << messages.asked.first().toStdString();
    ASSERT_EQ(messages.opened.size(), 1);
    EXPECT_TRUE(messages.opened.first().endsWith(".xml"));
    QFile file(messages.opened.first());
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    // The opened copy starts with a UTF-8 byte order mark and has line breaks around its tags,
    // though the source had none.
    EXPECT_EQ(file.readAll(), "\xef\xbb\xbf<a>\r\n\u20ac<b>\r\n</a>\r\n");

    setSilentMode(true);
    EXPECT_FALSE(document.LoadCustomXml("<a><b></a>"));
    EXPECT_TRUE(document.LoadCustomXml("<a>\u0001</a>"));
    // Neither of the two silent loads asked anything, so the count is still that of the first
    // load.
    EXPECT_EQ(messages.asked.size(), 1);
    EXPECT_EQ(messages.shown.size(), 1); // replaced characters are told even then
}

TEST_F(RepairingLoad, AsksBeforeItRepairsALargeText)
{
    const QString text = "<a b=\"1\"c=\"2\">" + QString(60000, 'x') + "</a>";
    tKorDomDocument document;
    messages.answer = MessageService::No;
    EXPECT_FALSE(document.LoadCustomXml(text));
    EXPECT_EQ(messages.asked.size(), 2); // whether to repair, and whether to look at the document
    messages.answer = MessageService::Yes;
    EXPECT_TRUE(document.LoadCustomXml(text));
    // Agreeing leads to a successful repair, so just one question is added. In silent mode below,
    // the repair goes ahead without asking.
    EXPECT_EQ(messages.asked.size(), 3);
    setSilentMode(true);
    EXPECT_TRUE(document.LoadCustomXml(text));
    EXPECT_EQ(messages.asked.size(), 3);

    EXPECT_FALSE(document.LoadCustomXml(""));
    // Refusing an empty text leaves the document loaded before it in place.
    EXPECT_EQ(document.root().attribute("c"), "2");
}

TEST_F(RepairingLoad, DescribesTheErrorOfTheLastLoad)
{
    tKorDomDocument document;
    // The attribute c occurs twice, which is an error in the second line.
    EXPECT_FALSE(document.load("<a>\n  <b c='1' c='2'/>\n</a>"));
    const QString text = document.GetParseErrorText(true);
    EXPECT_EQ(text.count("\r\n"), 8);
    EXPECT_TRUE(text.startsWith("ErrorCode: 42\r\nURL: \r\nReason: ")) << text.toStdString();
    EXPECT_TRUE(text.contains("\r\nLine: 2\r\nLinePos: "));
    // The source line is quoted without its indentation.
    EXPECT_TRUE(text.endsWith("\r\n------------------------------------------\r\nSrcText: <b c='1' c='2'/>\r\n"));
}

TEST(SetupDocument, HoldsAListOfNodes)
{
    tKorSetupDocument setups;
    EXPECT_EQ(setups.SDNodesLength(), 0);
    // Past the end the list gives an empty node and does not fail.
    EXPECT_FALSE(setups.SDNodesItem(0));
    setups.SDNodesAdd(setups.SDNodesItem(0));
    ASSERT_TRUE(setups.load("<S><x k='b' n='1'/><x k='a' n='2'/><x n='3'/><x k='b' n='4'/><x k='B' n='5'/></S>"));
    const auto order = [&] {
        QString names;
        for (int i = 0; i < setups.SDNodesLength(); ++i)
            names += setups.SDNodesItem(i).attribute("n");
        return names;
    };
    setups.SDNodesLoadSortedFrom(setups.root().children(), "k");
    // Sorting puts the missing key first and capitals before small letters. Nodes with equal keys
    // come in reverse order of the document, so 4 stands before 1.
    EXPECT_EQ(order(), "35241");
    // The index counts from zero, so this takes out node 5. The two calls after it are outside the
    // list and change nothing.
    setups.SDNodesRemove(1);
    setups.SDNodesRemove(9);
    setups.SDNodesRemove(-1);
    EXPECT_EQ(order(), "3241");
    setups.SDNodesLoadFrom(setups.root().select("x[@k='b']"));
    // The old entries are replaced, and the matching nodes 1 and 4 are held in reverse order.
    EXPECT_EQ(order(), "41");
    setups.SDNodesLoadFrom({});
    EXPECT_EQ(setups.SDNodesLength(), 0);
}

} // namespace
