/*
 * Opens cards from XML documents against the test host and checks what they ask for, how answers
 * turn into components, and how variables, the page index and closing behave. Opening a card puts
 * its requests in the host's sent list and the content it carries itself in toSelf; deliver brings
 * the latter back, while a test hands over the former's answers through XmlReceived under the
 * request's id. The fixture makes a fresh host for each test, which also resets the session, so
 * settings changed in one test do not reach the next.
 */
#include "card_test_host.h"
#include "common/hostlink/host_message.h"
#include "common/widgets/label.h"
#include "graphic/card/section_lookup.h"
#include "graphic/card/section_page.h"
#include "graphic/card/section_scrollbox.h"
#include "tests/support/pictures.h"

#include <gtest/gtest.h>

namespace {

// TESTA carries its content, while ELENCO and DOPO name a function to ask for. The last two share
// section B, so DOPO lies behind ELENCO at first.
const QString twoSections = QStringLiteral(
    "<UiKorvo><Service CodiceFinestra=\"0-1\" Titolo1=\"Clienti\" Funzione=\"F(EXD;*SCO;) 1(CN;CLI;000001)\"/>"
    "<Setup><Program><EXD><LAY Width=\"1000\" Height=\"700\" PosX=\"CENTER\"/></EXD></Program></Setup>"
    "<Layout Scheda=\"MB;SCP_SCH;CLIENTI\" Lib=\"DEMO\"><Sez Name=\"A\" Top=\"30%\"/><Sez Name=\"B\"/></Layout>"
    "<Sez Name=\"A\"><Sub Id=\"TESTA\" Tit=\"Testa\"><LAB><Dati Mode=\"IntFun\"><UiKorvo><Oggetto Testo=\"Rossi\"/>"
    "</UiKorvo></Dati></LAB></Sub></Sez>"
    "<Sez Name=\"B\"><Sub Id=\"ELENCO\" Tit=\"Elenco\"><LAB><Dati Funzione=\"F(EXB;DEMO_01;LIS)\"/>"
    "<Targets><Target Where=\"TESTA\" When=\"CLICK\" Sec.Var=\"X([K1])\"/></Targets></LAB></Sub>"
    "<Sub Id=\"DOPO\" Tit=\"Dopo\"><LAB><Dati Funzione=\"F(EXB;DEMO_01;DOP)\"/></LAB></Sub></Sez></UiKorvo>");

class Card : public testing::Test
{
protected:
    CardTestHost host;
};

TEST_F(Card, AsksOnlyForWhatIsSeenAndNotForWhatItCarries)
{
    TFrmScheda &card = host.open(twoSections);
    // One request for three pages: TESTA needs none, and DOPO is not asked for while it is not
    // seen. The one message to the card itself, checked below, brings the content of TESTA.
    ASSERT_EQ(host.sent.size(), 1) << host.sent.join("\n").toStdString();
    const QString request = host.sent.first();
    EXPECT_TRUE(request.startsWith(QStringLiteral("|SCO[H=%1;M=2157]-{").arg(card.handle())));
    EXPECT_TRUE(hostField(request, 3).startsWith("F(EXB;DEMO_01;LIS) SS(Context(CLIENTI/ELENCO) CGr(LAB) ID({"));
    EXPECT_EQ(hostField(request, 14), "0-1");
    EXPECT_EQ(host.toSelf.size(), 1);

    // The layout is right before the event loop ran once.
    tSchedaTabSheet *top = GetTabSheetByTitle(&card, "testa");
    ASSERT_TRUE(top);
    EXPECT_EQ(FindParentScrollbox(top)->height(), card.MainPanel->height() * 30 / 100);
}

TEST_F(Card, BuildsEachSectionFromItsOwnAnswer)
{
    TFrmScheda &card = host.open(twoSections);
    host.deliver();
    const auto labelOf = [&card](const char *title) {
        // Null as long as the page has no component, or one of another type, which lets the tests
        // ask whether an answer has arrived.
        return dynamic_cast<tSchedaLabel *>(GetTabSheetByTitle(&card, title)->Componente());
    };
    ASSERT_TRUE(labelOf("TESTA"));
    EXPECT_EQ(labelOf("TESTA")->text(), "Rossi");

    const QString id = hostField(host.sent.first(), 2);
    // An id that no section waits for must leave ELENCO empty, not fill it with whatever came.
    card.XmlReceived("|SCO[H=1;M=2157]-{unknown}|<UiKorvo/>");
    EXPECT_FALSE(labelOf("ELENCO"));
    // The bar in the text also separates the fields of a message, so the body must be taken whole
    // and not cut at "a".
    card.XmlReceived(
        QStringLiteral("|%1|<UiKorvo><Service DSep=\",\" TSep=\".\"/><Oggetto Testo=\"a|b\"/></UiKorvo>").arg(id));
    ASSERT_TRUE(labelOf("ELENCO"));
    EXPECT_EQ(labelOf("ELENCO")->text(), "a|b");
    savePictureOf(card, "card_with_labels");
}

TEST_F(Card, SolvesVariablesFromTheInnerToTheOuterScope)
{
    TFrmScheda &card = host.open(twoSections);
    tSchedaTabSheet *page = GetTabSheetByTitle(&card, "ELENCO");
    card.fVariables.set("N", "ABCDEFG");
    card.fVariables.set("L", "a;b;c");
    card.fVariables.set("SELF", "[SELF]");
    card.fVariables.set("A", "[B]");
    card.fVariables.set("B", "[A]");
    // X stands both in the page and in the session; the page is nearer and wins, so "A[X]B" gives
    // A1B.
    page->Variables.set("X", "1");
    GraphicSession::current().clientVariables.set("X", "2");
    // A part is given as start and length, counted from 1: [N:2:3] takes BCD, [N:6:5] stops at the
    // end with FG, and a start of 0 gives the whole value. Brackets that hold no variable name,
    // such as [12:30] or [a|b], stay as they are, whereas an unknown name becomes empty.
    const struct
    {
        const char *formula;
        const char *expected;
    } cases[] = {
        {"A[X]B", "A1B"},
        {"A[ABSENT]B", "AB"},
        {"[12:30] [5]", "[12:30] [5]"},
        {"[X] [a|b] [X]", "1 [a|b] [X]"},
        {"[N:2:3]", "BCD"},
        {"[N:6:5]", "FG"},
        {"[N:0:3]", "ABCDEFG"},
        {"[L(2)]", "b"},
        {"[SELF]", ""},
        {"[*SELF]", "ELENCO"},
        {"[*ISSUB]", "0"},
        {"[*SCHMEM]", "MB;SCP_SCH;CLIENTI"},
        {"x[]y", "xy"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(card.SolveFormula(c.formula, page, ttText).toStdString(), c.expected) << c.formula;
    // A names B and B names A, so solving has to stop by itself instead of going round.
    EXPECT_FALSE(card.SolveFormula("[A]", page, ttText).contains("A")) << "two variables that name each other";
    page->Variables.set("H", "<&>");
    EXPECT_EQ(card.SolveFormula("[H]", page, ttXml), "&lt;&amp;&gt;");
}

TEST_F(Card, ShowsOneSectionOfManyPagesWithAnIndex)
{
    GraphicSession::current().display.treeIndex = true;
    const auto sections = [this](const QString &document) {
        tSchedaDomDocument xml;
        TFrmScheda card;
        // ReformXml fills the document from the text and rearranges it. The result lists the
        // sections directly below the root, then the index entries as code=title.
        card.ReformXml(xml, document);
        QStringList names;
        for (const XmlNode &section : xml.root().elements("Sez"))
            names << section.attribute("Name");
        for (const XmlNode &entry : xml.root().select("//Oggetto[@Tipo='SOTTOSEZIONE']"))
            names << entry.attribute("Codice") + "=" + entry.attribute("Testo");
        return names.join(" ");
    };
    // One section with two pages is split into three, and a page without an Id enters the index
    // under its title. A card that has two sections already keeps them and gets no index.
    EXPECT_EQ(
        sections(
            "<UiKorvo><Layout><Sez Name=\"X\"/></Layout><Sez Name=\"X\"><Sub Id=\"A\" Tit=\"Uno\"/><Sub Tit=\"Due\"/>"
            "</Sez></UiKorvo>"),
        "SB SA SC A=Uno Due=Due");
    EXPECT_EQ(sections(twoSections), "A B");
}

TEST_F(Card, AddsThePagesOfAnInnerCardToTheIndex)
{
    GraphicSession::current().display.treeIndex = true;
    TFrmScheda card;
    tSchedaDomDocument document;
    XmlDocument entries;
    ASSERT_TRUE(card.AddXml(document,
        "<UiKorvo><Layout><Sez Name=\"SA\"/></Layout><Sez Name=\"SA\"><Sub Id=\"A\" Tit=\"Uno\"/></Sez></UiKorvo>",
        entries));
    // The page is now listed in entries, and its own title in the document gives way to *NONE.
    EXPECT_EQ(entries.root().firstElement().attribute("Codice"), "A");
    EXPECT_EQ(document.root().selectFirst("Sez/Sub").attribute("Tit"), "*NONE");
}

TEST_F(Card, SurvivesClosingWhileItsSectionsLoad)
{
    host.open(twoSections);
    TFrmScheda *card = host.cards.front().get();
    const QString id = hostField(host.sent.first(), 2);
    // Taken out of the queue so that it can arrive after the card has been cleared, as can the
    // answer to the request sent before. Neither may disturb the refresh that follows, which has
    // to fill TESTA again.
    const QString late = host.toSelf.takeFirst();
    card->FormClear();
    card->XmlReceived(late);
    card->XmlReceived("|" + id + "|<UiKorvo/>");
    card->XmlRefresh(twoSections);
    host.deliver();
    EXPECT_TRUE(GetTabSheetByTitle(card, "TESTA")->Componente());
}

} // namespace
