/*
 * Runs function texts and section events through a card and checks the messages that reach a test
 * host. The fixture opens a card with two sections, answers their first requests and empties the
 * list of sent messages, so a test sees only what it causes itself. Answers go back to the card
 * under the request id taken from a sent message. The last two tests need no card: one checks how
 * function headers are recognised and replaced, the other how controls are found and focused.
 */
#include "card_test_host.h"
#include "common/hostlink/host_message.h"
#include "graphic/card/control_walk.h"
#include "graphic/card/menu_functions.h"
#include "graphic/card/section_lookup.h"
#include "graphic/card/section_page.h"
#include "toolkit/application/held_keys.h"

#include <QCoreApplication>
#include <QPushButton>
#include <gtest/gtest.h>

namespace {

// Two sections, A and B; what happens in A goes to the targets under test.
class Function : public testing::Test
{
protected:
    void open(const QString &targets = {})
    {
        card = &host.open(QStringLiteral(
            "<UiKorvo><Service CodiceFinestra=\"0-1\" Funzione=\"F(EXD;*SCO;) 1(CN;CLI;9)\"/>"
            "<Layout Scheda=\"MB;SCP_SCH;C\" Lib=\"D\"><Sez Name=\"1\" Top=\"50%\"/><Sez Name=\"2\"/>"
            "</Layout><Sez Name=\"1\"><Sub Id=\"A\" Tit=\"Uno\"><LAB><Dati Funzione=\"F(EXB;T;A)\"/>"
            "<Targets>%1</Targets></LAB></Sub></Sez>"
            "<Sez Name=\"2\"><Sub Id=\"B\" Tit=\"Due\"><LAB><Dati Funzione=\"F(EXB;T;B) 1(CN;CLI;[K1])\"/>"
            "</LAB></Sub></Sez></UiKorvo>")
                              .arg(targets));
        // Both sections have asked for their content on opening. They are answered first, so that
        // no section is still waiting when a test begins.
        for (const char *title : {"A", "B"})
            card->XmlReceived("|" + page(title).fRequestId + "|<UiKorvo><Oggetto Testo=\"x\"/></UiKorvo>");
        host.sent.clear();
    }
    tSchedaTabSheet &page(const QString &title) { return *GetTabSheetByTitle(card, title); }
    // Fires an event as if in section A and tells whether a target took it. Loading is put off
    // until after the event, so the host's messages can be checked only once this has returned.
    bool happens(tSchedaEventType event, const QStringList &variables, const QString &cargo = {})
    {
        const bool done = page("A").TargetsOnEvent->ExecuteEvent(event, variables, cargo, false, {"CLI=7"});
        QCoreApplication::processEvents(); // sections are loaded after the event
        return done;
    }

    CardTestHost host;
    TFrmScheda *card = nullptr;
};

TEST_F(Function, GoesToTheHostAsAnAction)
{
    open("<Target Where=\"B\" When=\"RETURN\" Action=\"RELOAD\"/><Target Where=\"A\" When=\"RETURN\"/>");
    // The names of the targets of RETURN are appended to the id of the asking section: one with
    // its action around it, the other, which has none, bare.
    const QString notify = " NOTIFY(" + page("A").fRequestId + "RELOAD(B)\\A)";
    card->fVariables.set("N", "5");
    // A blank text, *NONE and an unknown variable send nothing at all. A NOTIFY already written
    // suppresses the one otherwise added. INPUT leaves the function and joins the cargo, with its
    // inner brackets intact. Held keys are added to the digits already in K: K(010) with key 16
    // becomes K(011).
    const struct
    {
        const char *written;
        int held; // key
        QString function;
        const char *cargo;
    } cases[] = {
        {"  ", 0, {}, ""},
        {"*NONE", 0, {}, ""},
        {"[ABSENT]", 0, {}, ""},
        {"F(EXB;X;Y) 1(CN;CLI;[N])", 0, "F(EXB;X;Y) 1(CN;CLI;5) K(000)" + notify, "data|"},
        {"F(EXB;*SELF;*SCHEDA)", 16, "F(EXB;A;A) K(001)" + notify, "data|"},
        {"F(EXB;X;Y) K(010)", 16, "F(EXB;X;Y) K(011)" + notify, "data|"},
        {"F(EXB;X;Y) NOTIFY(Z) INPUT(a(b))", 0, "F(EXB;X;Y) NOTIFY(Z)  K(000)", "data a(b)|"},
        {"F(EXB;X;Y) W(1) K(000)", 17, "F(EXB;X;Y) W(1) K(010)" + notify, "data|"},
        {"F(EXB;X;Y) P(W(1))", 0, "F(EXB;X;Y) P(W(1)) K(000)" + notify, "data|"},
    };
    for (const auto &c : cases) {
        host.sent.clear();
        // The key is held only during the call and released right after it, so it cannot colour
        // the next case.
        if (c.held)
            toolkit::HeldKeys::set(c.held, true);
        card->ExecuteFunction(c.written, "data", &page("A"), {}, {});
        toolkit::HeldKeys::clear();
        // When nothing was sent this is an empty text, whose fields are empty too, as the first
        // three cases expect.
        const QString message = host.sent.value(0);
        // Spaces are evened out on both sides, because taking a part out of a function leaves
        // gaps.
        EXPECT_EQ(hostField(message, 3).simplified(), c.function.simplified()) << c.written;
        EXPECT_EQ(hostFieldsFrom(message, 15), c.cargo) << c.written;
        if (!message.isEmpty()) {
            EXPECT_EQ(hostField(message, 4) + "/" + hostField(message, 5), "CNCLI/9") << "the card's own object";
        }
    }
}

TEST_F(Function, WaitsForItsAnswerAndKeepsItInAVariable)
{
    open();
    // The call below does not return before its answer is there, so the answer has to come from
    // inside the wait. Taking the message off the list keeps it from being answered twice.
    host.onDispatch = [this] {
        if (!host.sent.isEmpty())
            card->XmlReceived("|" + hostField(host.sent.takeFirst(), 2) + "|<R/>");
    };
    // The same answer is both returned and stored in the session under the name given in VAR.
    EXPECT_EQ(card->ExecuteFunction("F(EXB;X;Y) W(VAR(ANSWER))", {}, &page("A"), {}, {}), "<R/>");
    EXPECT_EQ(GraphicSession::current().clientVariables.value("ANSWER"), "<R/>");
}

TEST_F(Function, AnsweredWithActionsRunsThem)
{
    open();
    card->ExecuteFunction("F(EXB;X;Y) TO(*REQ)", {}, &page("A"), {}, {});
    const QString id = hostField(host.sent.value(0), 2);
    // Removes the request itself, so the two messages counted below are those of the actions.
    host.sent.clear();
    card->XmlReceived("|" + id
        + "|<UiKorvo><Actions><Action Type=\"EXECUTE\" Exec=\"F(EXD;Z;)\"/><Action Type=\"DINAMIC\" Exec=\"LOAD(B)\"/>"
          "</Actions></UiKorvo>");
    ASSERT_EQ(host.sent.size(), 2);
    EXPECT_TRUE(hostField(host.sent[0], 3).startsWith("F(EXD;Z;)"));
    // LOAD(B) sends the function of section B itself, after the first action's message and in the
    // order of the document.
    EXPECT_TRUE(hostField(host.sent[1], 3).startsWith("F(EXB;T;B)"));
}

TEST_F(Function, OfAnotherSectionGetsTheObjectOfTheEvent)
{
    // CLICK loads another section, DBLCLICK runs a function of its own, and CHANGE is bound to one
    // source.
    open("<Target Where=\"B\" When=\"CLICK\" Sec.Var=\"X(1) Y(a(b)\" Title=\"Cliente [K1]\" Focus=\"Yes\"/>"
         "<Target When=\"DBLCLICK\" Exec=\"F(EXD;T;DET) 1([T1];[P1];[K1])\"/>"
         "<Target Where=\"B\" When=\"CHANGE\" Source=\"LIST\"/>");
    // A variable of the section where the event happens must be known in the target section too.
    page("A").Variables.set("OWN", "mine");
    EXPECT_TRUE(happens(sevOnClick, {"T1=CN", "P1=CLI", "K1=7"}));
    ASSERT_EQ(host.sent.size(), 1);
    // B's own function has [K1] in it, which is filled from the event: K1=7 gives 1(CN;CLI;7).
    EXPECT_TRUE(hostField(host.sent.last(), 3).startsWith("F(EXB;T;B) 1(CN;CLI;7) SS("));
    // The bracket of Y is never closed, so its value runs to the end of the text: a(b).
    EXPECT_EQ(page("B").Variables.value("X") + page("B").Variables.value("Y") + page("B").Variables.value("OWN"),
        "1a(b)mine");
    EXPECT_EQ(page("B").Caption().trimmed(), "Cliente 7");
    EXPECT_EQ(card->GetLastFocusedSheet(), &page("B"));

    happens(sevOnDblClick, {"T1=CN", "P1=CLI", "K1=8"});
    // Only one message more: a target with a function of its own does not load B again.
    ASSERT_EQ(host.sent.size(), 2);
    EXPECT_TRUE(hostField(host.sent.last(), 3).startsWith("F(EXD;T;DET) 1(CN;CLI;8) K("));

    // A target bound to a source stays silent when the event names none or another one; the name
    // matches in any case. DROP has no target here, so nothing takes it.
    EXPECT_FALSE(happens(sevOnChange, {}));
    EXPECT_FALSE(happens(sevOnChange, {"*SOURCE=OTHER"}));
    EXPECT_TRUE(happens(sevOnChange, {"*SOURCE=list"}));
    EXPECT_FALSE(happens(sevOnDrop, {}));
}

TEST_F(Function, AfterADropKnowsWhatFellWhere)
{
    open("<Target When=\"DROP\" Exec=\"F(EXU;T;DRP) 1([FROM.T1];[FROM.P1];[FROM.K1]) 2([TO.T1];;[FROM.CLI])\"/>");
    // Left over from an earlier drop. It must be gone afterwards, or functions would mix old
    // values with new ones.
    page("A").Variables.set("FROM.DES", "old");
    // The cargo describes what fell, and its TIP, PAR and COD become FROM.T1, FROM.P1 and FROM.K1.
    // The event's own variables describe the place and become TO, so T1=AR fills [TO.T1].
    happens(sevOnDrop, {"T1=AR"}, "TIP.1=CN|PAR.1=CLI|COD.1=7|*FILE(a|b)rest");
    ASSERT_EQ(host.sent.size(), 1);
    EXPECT_TRUE(hostField(host.sent[0], 3).startsWith("F(EXU;T;DRP) 1(CN;CLI;7) 2(AR;;7)"))
        << host.sent[0].toStdString();
    // The files are taken out of their brackets and sent along with the rest of the cargo; in the
    // variable they are parted by semicolons instead of bars.
    EXPECT_EQ(hostFieldsFrom(host.sent[0], 15), "a|brest|");
    EXPECT_EQ(page("A").Variables.value("FROM.FILE"), "a;b");
    EXPECT_FALSE(page("A").Variables.contains("FROM.DES"));
}

TEST(MenuFunctions, AreKnownByTheirHeader)
{
    // Both the first part, INT, and the service decide: the same method under EXD is no menu
    // function. DLP.GEN at the start of the method makes it generic. The text key is what follows
    // DLP., and a lone asterisk where there is none.
    const struct
    {
        const char *function;
        bool isMenu, isGeneric;
        const char *textKey;
    } cases[] = {
        {"F(INT;JA_00_12;DLP.BCK)", true, false, "*BCK"},
        {"F(INT;JA_00_12;DLP.GENX) 1(A;B;C)", true, true, "*GENX"},
        {"F(INT;JA_00_12;GE)", true, false, "*"},
        {"F(EXD;JA_00_12;DLP.BCK)", false, false, "*"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(IsMenuFunction(c.function), c.isMenu) << c.function;
        EXPECT_EQ(IsGenericMenuFunction(c.function), c.isGeneric) << c.function;
        EXPECT_EQ(GetMenuTextKey(c.function), c.textKey) << c.function;
    }
    // Empty arguments leave their part of the header alone, so only the service changes. A text
    // without a header comes back untouched, even when a new part is given.
    EXPECT_EQ(ReplaceFunctionHeader("F(EXD;SVC;MTH) 1(A;B;C)", {}, "NEW", {}), "F(EXD;NEW;MTH) 1(A;B;C)");
    EXPECT_EQ(ReplaceFunctionHeader("no function", "X", {}, {}), "no function");
}

TEST(ControlWalk, FindsControlsByClassAndGoesToTheNextOne)
{
    // Declared before its children, so that they are destroyed first and detach themselves. In the
    // other order the window would delete objects that live on the stack.
    QWidget window;
    QPushButton first(&window), second(&window);
    QWidget panel(&window);
    QPushButton inner(&panel), last(&window);
    second.setEnabled(false);
    int found = 0;
    // Asks for a stop at the third of the four buttons, to show that the walk really ends there.
    const auto visit = [&found](QWidget *, bool &stop) {
        stop = ++found == 3;
        return false;
    };
    // The class name matches in any case. False means that the walk was stopped, true that it
    // reached its end, as it does below where no control matches.
    EXPECT_FALSE(WalkControlsByClassName(&window, "qpushbutton", visit));
    EXPECT_EQ(found, 3);
    EXPECT_TRUE(WalkControlsByClassName(&window, "QLabel", visit));

    // The controls are shown with their window before the focus is moved. The window's focusWidget
    // is asked because it answers even when the window is not the active one.
    window.show();
    FocusNextTabSibling(&first, false);
    EXPECT_EQ(window.focusWidget(), &last) << "neither the disabled one nor the one in another panel";
    // Past the last control it starts again at the first, and backwards from the first it ends at
    // the last.
    FocusNextTabSibling(&last, false);
    EXPECT_EQ(window.focusWidget(), &first);
    FocusNextTabSibling(&first, true);
    EXPECT_EQ(window.focusWidget(), &last);
}

} // namespace
