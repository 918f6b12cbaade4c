/*
 * Reads and changes attributes and elements through helpers that encode names and unify line
 * breaks, then evaluates conditions on indicators and turns them into attribute lists. Nodes refer
 * to the document they came from, so a change made through a node shows when the document is
 * written. Empty nodes may be read by most helpers, but changing them throws.
 */
#include "common/xml/xml_attributes.h"

#include "common/xml/conditional_attributes.h"
#include "loaded_document.h"

namespace {

TEST(XmlAttributes, KeepNamesAndLineBreaksThatXmlCannotHold)
{
    // The first break is a real line feed after parsing, the second is still escaped text. Both
    // are read as CR LF.
    XmlNode node = loaded("<a n='1&#xA;2&amp;#xD;&amp;#xA;3'/>").root();
    EXPECT_EQ(GetAttributeString(node, "n"), "1\r\n2\r\n3");
    SetAttributeString(node, "A-B@", "x\ry");
    EXPECT_EQ(node.attribute("A_UIM_B_UIC_"), "x\ry");
    EXPECT_EQ(GetAttributeString(node, "A-B@"), "x\r\ny");
    // This lookup takes the name as it stands and misses the encoded A_UIM_B_UIC_. RemoveAttribute
    // does the same, so the value is still there afterwards.
    EXPECT_FALSE(GetAttributeNode(node, "A-B@"));
    RemoveAttribute(node, "A-B@");
    EXPECT_EQ(GetAttributeString(node, "A-B@"), "x\r\ny");
    EXPECT_ANY_THROW(SetAttributeString(node, "a b", "1")); // would make the document unreadable
    EXPECT_ANY_THROW(CreateChildElement(node, "<"));
}

TEST(XmlAttributes, ReadNothingFromAnEmptyNodeAndRefuseToChangeIt)
{
    const XmlNode none;
    EXPECT_EQ(GetAttributeString(none, "a"), "");
    EXPECT_EQ(GetNodeValueDef(none, "a", "x"), "x");
    EXPECT_EQ(GetNodeXml(none, "x"), "");
    EXPECT_EQ(GetMaxNodeDepth(none, "a"), 0);
    EXPECT_ANY_THROW(SetAttributeString(none, "a", ""));
    EXPECT_ANY_THROW(RemoveAttribute(none, "a"));
    // Asking for the attribute node throws too, although it changes nothing.
    EXPECT_ANY_THROW(GetAttributeNode(none, "a"));
    EXPECT_ANY_THROW(CreateFirstChildElement(none, "a"));
    EXPECT_ANY_THROW(RemoveAllChildren(none));
}

TEST(XmlAttributes, PreferAnElementOverAnAttributeAndBothOverTheDefault)
{
    const XmlNode node = loaded("<a b='attribute' c='&#xA;' e=''><b/><d><x>deep</x></d></a>").root();
    // The element wins even though it is empty, so neither the attribute nor the default is used.
    EXPECT_EQ(GetNodeValueDef(node, "b", "-"), "");
    EXPECT_EQ(GetNodeValueDef(node, "c", "-"), "\r\n");
    EXPECT_EQ(GetNodeValueDef(node, "d/x", "-"), "deep");
    // An attribute that is present but empty also beats the default.
    EXPECT_EQ(GetNodeValueDef(node, "e", "-"), "");
    EXPECT_EQ(GetNodeValueDef(node, "f", "-"), "-");
}

TEST(XmlAttributes, BuildAndDescribeElements)
{
    const XmlDocument document = loaded("<?xml version='1.0' encoding='x'?><a><o><o/><o><o/>text</o></o></a>");
    const XmlNode root = document.root();
    // The root itself is not counted: the deepest chain below it is three o elements.
    EXPECT_EQ(GetMaxNodeDepth(root, "o"), 3);
    RemoveAllChildren(root);
    CreateChildElement(root, "last");
    CreateFirstChildElement(root, "first");
    // The heading passed in replaces the document's own declaration with its encoding x.
    EXPECT_EQ(GetNodeXml(document.node(), "<?xml version=\"1.0\" encoding=\"UTF-8\"?>"),
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?><a><first/><last/></a>");
    // A document can have just one root element.
    EXPECT_ANY_THROW(CreateChildElement(document.node(), "second"));
}

TEST(ConditionalAttributes, TestIndicators)
{
    // Numbers are places in the indicator text, counted from one, and N asks for an indicator that
    // is off: (01N02) holds for "10" but not for "11". A place beyond the text counts as off, so
    // (07) fails and (N07) holds for "1". With no indicators at all, (01) holds.
    const struct
    {
        const char *condition;
        const char *indicators;
        bool holds;
    } cases[] = {
        {"", "0", true},
        {"(01)", "", true},
        {"(01)", "1", true},
        {"(01)", "01", false},
        {"(01N02)", "10", true},
        {"(01N02)", "11", false},
        {"(N01 02)", "01", true},
        {"(01)AND(02)", "11", true},
        {"(01)AND(02)", "10", false},
        {"(01)OR(N03)", "000", true},
        {"(01) OR (N03)", "001", false},
        {"(   N01)", "0", true}, // the first slot is blank
        {"(01)(02)", "01", true}, // without an operator the last group counts
        {"(00)", "1", false},
        {"(07)", "1", false},
        {"(N07)", "1", true},
        {"(xx)", "0", true}, // told to the user, counts as on
        {"()", "1", false},
        {"(01", "1", true},
        {"01", "1", false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(EvaluateIndicatorCondition(c.condition, c.indicators), c.holds) << c.condition << " " << c.indicators;
}

TEST(ConditionalAttributes, BecomeOneListOnEachField)
{
    const QString text =
        "<a><f Attributi='old'><Condizioni><Condizione Se='(01)' Allora='RI'/><x Allora='ZZ'/>"
        "<Condizione Se='(N02)' Allora='VI'/></Condizioni><g><Condizioni/></g></f><h Attributi='HI'/></a>";
    const auto settled = [&](const char *indicators) {
        // The attributes are set in the document itself, so each run needs a fresh copy.
        const XmlDocument document = loaded(text);
        ImpostaAttributi(document.root(), indicators);
        return document.toXml();
    };
    // Indicator 1 is off, so RI is not added. (N02) fails, and a failed VI becomes NV. The old
    // list is overwritten, the Condizioni element is gone, and h, which has no conditions, keeps
    // its attributes.
    EXPECT_EQ(settled("01"), "<a><f Attributi=\"NV\"><g Attributi=\"\"/></f><h Attributi=\"HI\"/></a>");
    // Here (N02) holds, and a VI that holds adds nothing to the list. The x element is no
    // Condizione, so its ZZ never appears.
    EXPECT_EQ(settled("10"), "<a><f Attributi=\"RI\"><g Attributi=\"\"/></f><h Attributi=\"HI\"/></a>");
    EXPECT_EQ(settled("11"), "<a><f Attributi=\"RI,NV\"><g Attributi=\"\"/></f><h Attributi=\"HI\"/></a>");
}

} // namespace
