/*
 * Loads XML text into documents and checks what is refused, what is written back and how node
 * handles behave once the tree around them changes. Reading is judged by the error's reason and
 * offset or by the resulting tree, writing by the exact text and by loading that text again. The
 * node tests hold on to handles across removal, moves between documents and a reload. Each test
 * builds its own documents, so their order does not matter.
 */
#include "loaded_document.h"

#include <QStringList>

namespace {

TEST(XmlDocument, RefusesWhatAStrictParserRefusesAndTellsThePlace)
{
    const struct
    {
        QString text;
        // Counted in UTF-16 units from 0, a leading byte order mark included: with the mark at 0
        // and the tag at 1 to 3, the control character stands at 4. A value of -1 leaves the place
        // unchecked.
        qsizetype offset;
    } cases[] = {
        {"", 0},
        {"<a b=\"1\"c=\"2\"/>", 8},
        {"<a b=\"1\" b=\"2\"/>", -1},
        {"<a>\u20ac \u0001</a>", 5},
        {QStringLiteral(u"\ufeff<a>\u0001</a>"), 4},
        {QStringLiteral(u"<\0a\0/\0>\0"), 1}, // looks like UTF-16
        {"<a>x & y</a>", -1},
        {"<a>&nbsp;</a>", -1},
        {"<a><b></a>", -1},
        {"<a/><b/>", 4},
        {" <?xml version=\"1.0\"?><a/>", -1},
        {"<!DOCTYPE a [<!ENTITY b \"bbbb\">]><a>&b;</a>", -1},
        {QString("<a>").repeated(100000), -1},
        {QString("<a>").repeated(3000) + QString("</a>").repeated(3000), -1},
    };
    // The case with 3000 opening and 3000 closing tags is well formed, so its depth alone has to
    // get it refused.
    for (const auto &c : cases) {
        XmlDocument document;
        EXPECT_FALSE(document.load(c.text)) << c.text.left(60).toStdString();
        EXPECT_FALSE(document.root());
        EXPECT_FALSE(document.error().reason.isEmpty()) << c.text.left(60).toStdString();
        if (c.offset >= 0)
            EXPECT_EQ(document.error().offset, c.offset) << c.text.left(60).toStdString();
    }
}

TEST(XmlDocument, IgnoresTheDeclaredEncodingAndWhiteSpaceBetweenElements)
{
    // The text is already decoded, so the euro sign must survive although ISO-8859-1 has none.
    // Blanks alone between tags make no node, which leaves two children in the root and none in b;
    // the blanks after x belong to a text and stay.
    const XmlDocument document = loaded("<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>\r\n<a>\r\n  <b "
                                        "c=\"perch\u00e9 \u20ac\"> </b>\r\n  <d>x  </d></a>");
    EXPECT_EQ(document.root().childCount(), 2);
    EXPECT_EQ(document.root().child("b").attribute("c"), "perch\u00e9 \u20ac");
    EXPECT_EQ(document.root().child("b").childCount(), 0);
    EXPECT_EQ(document.root().child("d").text(), "x  ");
}

TEST(XmlDocument, WritesWhatHostsRead)
{
    XmlDocument document = loaded("<?xml version=\"1.0\" encoding=\"UTF-8\"?><a><b></b><![CDATA[<x>]]><!--c--></a>");
    // Line breaks and tabs have to leave as character references, because a parser turns bare ones
    // in an attribute into spaces and the reload below would no longer match.
    document.root().child("b").setAttribute("v", "1\r\n\t<\"&>");
    document.root().appendElement("t").setText("\"a\" < b & c");
    const QString text = document.toXml();
    EXPECT_EQ(text,
        "<?xml version=\"1.0\"?><a><b v=\"1&#xD;&#xA;&#x9;&lt;&quot;&amp;&gt;\"/><![CDATA[<x>]]><!--c-->"
        "<t>\"a\" &lt; b &amp; c</t></a>");
    EXPECT_EQ(loaded(text).root().child("b").attribute("v"), "1\r\n\t<\"&>");
}

TEST(XmlDocument, ReadsBackWhatItWrote)
{
    for (const QString text : {"<a xmlns:s=\"x&amp;y\" s:b=\"1\"><s:c xmlns=\"\"/></a>"})
        EXPECT_EQ(loaded(text).toXml(), text);
}

TEST(XmlNode, RemovedNodesAndReloadedTreesStayReadable)
{
    XmlDocument document = loaded("<a><b v='1'><c/></b><b v='2'/></a>");
    const XmlNode first = document.root().child("b");
    XmlNode attribute = first.attributeNode("v");
    // The temporary copy names the same node as the const handle, so what it removes is gone for
    // the handle too: the text expected below has no attribute v.
    XmlNode(first).remove();
    EXPECT_EQ(document.root().childCount(), 1);
    XmlNode(first).removeAttribute("v");
    for (int i = 0; i < 1000; ++i) { // far more than are kept unheld
        document.root().appendElement("x");
        document.root().lastChild().remove();
    }
    EXPECT_TRUE(document.load("<other/>"));
    EXPECT_EQ(first.toXml(), "<b><c/></b>");
    EXPECT_EQ(attribute.text(), "1");
    EXPECT_EQ(first.child("c").parent(), first);
}

TEST(XmlNode, MovesAndCopies)
{
    XmlDocument document = loaded("<a><b n='1'/><b n='2'/><b n='3'/></a>");
    XmlNode root = document.root();
    const auto order = [&] {
        QString names;
        for (const XmlNode &node : root.elements("b"))
            names += node.attribute("n");
        return names;
    };
    // The first argument moves in front of the second: 123 becomes 312. Putting a node in front of
    // itself, further down, has to leave the order alone.
    root.insert(root.lastChild(), root.firstChild());
    EXPECT_EQ(order(), "312");
    root.append(root.firstChild());
    EXPECT_EQ(order(), "123");
    root.insert(root.firstChild(), root.firstChild());
    EXPECT_EQ(order(), "123");
    // A node cannot go below its own descendant, as the tree would become a ring.
    EXPECT_ANY_THROW(root.child(0).append(root));

    XmlDocument other = loaded("<o><b n='4'/></o>");
    root.appendCopy(other.root().child("b"));
    EXPECT_EQ(order(), "1234");
    EXPECT_EQ(other.root().childCount(), 1);
    XmlNode moved = root.append(other.root().child("b"));
    EXPECT_EQ(other.root().childCount(), 0);
    EXPECT_EQ(moved.parent(), root);
    EXPECT_EQ(root.childWith("b", "n", "3"), root.child(2));
    // Both the copy and the node moved over from the other document carry n='4'.
    EXPECT_EQ(root.select("b[@n='4']").size(), 2);
    EXPECT_ANY_THROW(root.select("b["));
    root.appendElement("t").setText("x");
    root.lastChild().firstChild().setText("1 < 2 & 3");
    EXPECT_EQ(root.lastChild().toXml(), "<t>1 &lt; 2 &amp; 3</t>");
    root.lastChild().remove();
    const XmlDocument copy = root.copyToDocument();
    root.removeChildren();
    EXPECT_EQ(copy.root().childCount(), 5);
}

} // namespace
