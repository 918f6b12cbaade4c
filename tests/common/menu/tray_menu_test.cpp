/*
 * Builds tray menus from small XML documents and checks them in two ways: outline turns the
 * visible tree into one line of text, and the log of Card shows which callbacks a click, an opened
 * entry or a shortcut led to. The menu is compiled for one object, its subject, and commands run
 * for that object. Entries marked as having children fetch them through a callback when they are
 * opened. The last test drives a real popup with keys and saves pictures of it.
 */
#include "common/menu/tray_popup_menu.h"

#include "common/card/init_datas.h"
#include "common/paint/display_styles.h"
#include "tests/support/pictures.h"
#include "toolkit/messages/window_messages.h"

#include <QApplication>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

using toolkit::MenuItem;

// std::make_shared in Card needs a complete type, for which an empty class is enough. It has to
// stay outside the unnamed namespace, where the same name would declare a different type.
class tTargetsOnEvent
{
};

namespace {

// Stands in for the card and notes what reaches it.
struct Card
{
    // The callbacks capture this, so a Card must stay where it was made and outlive the use of the
    // menus it serves; a copy would still write into the log of the first.
    Card()
    {
        callbacks.ExecuteFunction = [this](const QString &function, const QString &, QWidget *, const ObjectKey &object,
                                        const EventTargets &) {
            log << function + " for " + object.code;
            return QString();
        };
        callbacks.SendSocket = [this](const QString &message) { log << message; };
        // Puts a name with an ampersand in place of the variable and logs nothing, so solving
        // captions doesn't disturb the expected logs.
        callbacks.SolveFormula = [](const QString &formula, QWidget *, tTextType) {
            return QString(formula).replace("[NAME]", "Rossi & C.");
        };
        callbacks.GetSynchronousXml = [this](const CardRequest &request) {
            log << request.function + " asks for " + request.objects.first().code;
            return answer;
        };
        callbacks.AddTargetEvent = [](const XmlNode &) { return std::make_shared<tTargetsOnEvent>(); };
        callbacks.ExecuteEventIndipendent = [this](const EventTargets &, tSchedaEventType, const QStringList &variables,
                                                const QString &, const QStringList &) {
            log << variables.join(' ');
            return true;
        };
        // Lets the menu fetch the additional entries of the section and set the pointer anew. Both
        // work on the addon of this Card, so a test can see whether the menu has taken them.
        callbacks.CallbacksOf = [this](QWidget *) {
            SectionCallbacks section;
            section.GetAddonPopup = [this] { return addon; };
            section.SetAddonPopup = [this](const std::shared_ptr<TTrayPopUpMenu> &menu) { addon = menu; };
            return section;
        };
    }

    CardCallbacks callbacks;
    std::shared_ptr<TTrayPopUpMenu> addon;
    QString answer;
    QStringList log;
};

// The first three parts return as 1(CN;COD_CLI;0001) in commands; the last two fill Dec(...) and
// Fun(...) of the message to the cart.
const ObjectKey Customer{"CN", "COD_CLI", "0001", "Rossi", "F(EXD;*SCO;) 1(CN;COD_CLI;0001)"};

// Wraps the entries in a root element whose own caption must not become an entry. The "1-2" set
// here comes back as the last field of the cart message.
std::shared_ptr<TTrayPopUpMenu> makeMenu(Card &card, const ObjectKey &object, const QString &entries)
{
    const auto menu = std::make_shared<TTrayPopUpMenu>(card.callbacks);
    menu->vCodFin = "1-2";
    menu->CompilaTrayMenu(object, "<Base Testo='no entry'>" + entries + "</Base>");
    return menu;
}

// "caption" of an enabled entry, "(caption)" of a disabled one; "{…}" around the entries of its own.
QString outline(const MenuItem &menu)
{
    QStringList texts;
    for (const auto &item : menu.children()) {
        if (!item->visible)
            continue;
        // A separator is written without parentheses even if it is disabled, so it reads "-" in
        // the expected texts.
        QString text = item->enabled || item->isSeparator() ? item->caption : "(" + item->caption + ")";
        if (!item->children().isEmpty())
            text += "{" + outline(*item) + "}";
        texts << text;
    }
    return texts.join(' ');
}

MenuItem::Pointer entry(const MenuItem &menu, const QString &caption)
{
    // Looks through the entries below others as well and also finds hidden ones. The prefix has to
    // be long enough: "Aggiungi funzione" alone would match the entry before the one for the
    // group.
    return menu.find([&](const MenuItem &item) { return item.caption.startsWith(caption); });
}

TEST(TrayMenu, IsBuiltFromTheHostsDocument)
{
    const struct
    {
        // Without Exec an entry is disabled. Leaf='No' with Exec gets the placeholder (?) for
        // children still to be fetched, while Leaf='NoSelect' disables the entry in spite of its
        // Exec. An element that yields no entry is still searched for entries inside it, as Other
        // is for C, and an Oggetto without a caption gives nothing.
        const char *entries;
        const char *menu;
    } cases[] = {
        {"<Oggetto Testo='A' Exec='F(X)'/><Oggetto Codice='*SEP'/><Oggetto Testo='B'/>", "A - (B)"},
        {"<Oggetto Testo='[NAME]' Exec='x'><Oggetto Testo='B' Exec='x'/></Oggetto><Other><Base Testo='C' "
         "Exec='x'/></Other>",
            "Rossi & C.{B} C"},
        {"<Oggetto Testo='A' Leaf='No'/><Oggetto Testo='B' Leaf='No' Exec='x'/><Oggetto Testo='C' Leaf='NoSelect' "
         "Exec='x'/>",
            "(A) B{(?)} (C)"},
        {"<Oggetto/>", ""},
    };
    Card card;
    for (const auto &c : cases)
        EXPECT_EQ(outline(*makeMenu(card, Customer, c.entries)), c.menu) << c.entries;
    // The lone "<" makes the document malformed, which results in an empty menu.
    EXPECT_EQ(outline(*makeMenu(card, Customer, "<")), "");
}

TEST(TrayMenu, OffersTheCartAndTheSectionsEntriesAtTheMark)
{
    Card card;
    card.addon = std::make_shared<TTrayPopUpMenu>();
    card.addon->add("Filter")->add("By value");
    const QString cart = "Carrello{Aggiungi funzione Aggiungi funzione al gruppo CN-COD_CLI Aggiungi oggetto Aggiungi "
                         "oggetto al gruppo CN-COD_CLI} -";
    const auto menu =
        makeMenu(card, Customer, "<Oggetto Testo='A' Exec='x'/><Marcatore/><Oggetto Testo='Z' Exec='x'/>");
    EXPECT_EQ(outline(*menu), "A Esegui Esegui in{Nuova finestra Con Ctrl} " + cart + " Filter{By value} - Z");
    // The menu takes the entries of the section and clears its pointer, so the menus built below
    // don't show "Filter" again.
    EXPECT_FALSE(card.addon);

    const QString objects = "Carrello{Aggiungi oggetto Aggiungi oggetto al gruppo ";
    // An object without a function gets only the two object entries in the cart, and missing parts
    // of the group name appear as "**". The three objects after it get nothing at the mark, not
    // even a separator.
    EXPECT_EQ(outline(*makeMenu(card, {}, "<Marcatore/>")), objects + "**-**} -");
    EXPECT_EQ(outline(*makeMenu(card, {"NR", "", "12"}, "<Marcatore/>")), "");
    EXPECT_EQ(outline(*makeMenu(card, {"J1", "POP", "SETUP"}, "<Marcatore/>")), "");
    EXPECT_EQ(outline(*makeMenu(card, {"VO", "COD_VER", "1"}, "<Marcatore/>")), "");

    // The authorisation lives in data shared by the process. It hides "Con Ctrl" rather than
    // leaving it out, and must be cleared again for the tests that follow.
    initDatas().Auth.push_back({"USRLVL", "", "0"});
    EXPECT_FALSE(entry(*makeMenu(card, Customer, "<Marcatore/>"), "Con Ctrl")->visible);
    initDatas().Auth.clear();
}

TEST(TrayMenu, SendsObjectsToTheCart)
{
    Card card;
    const auto menu = makeMenu(card, Customer, "<Marcatore/>");
    entry(*menu, "Aggiungi funzione al")->click();
    EXPECT_EQ(card.log.takeFirst(),
        "|ACTION|F(INT;JA_CART;ADDFUNG) 1(CN;COD_CLI;0001) P(Fun(F(EXD;*SCO;) 1(CN;COD_CLI;0001)) Dec(Rossi))"
        "| | | | | | | | | | |1-2|");
    // This object brings neither function nor description, so Fun is built from its three parts
    // behind M(EMU;ESE;AZI) and Dec stays empty.
    entry(*makeMenu(card, {"TA", "MEA01", "X"}, "<Marcatore/>"), "Aggiungi oggetto al")->click();
    EXPECT_TRUE(card.log.takeFirst().contains("ADDOBJG) 1(TA;MEA01;X) P(Fun(M(EMU;ESE;AZI) 1(TA;MEA01;X)) Dec())|"));
}

TEST(TrayMenu, RunsWhatAnEntryStandsFor)
{
    Card card;
    const auto menu = makeMenu(card, Customer,
        "<Oggetto Testo='function' Exec='F(X)'/>"
        "<Oggetto Testo='program' Tipo='TA' Parametro='MEA1' Codice='P' Exec=' K(1)'/>"
        "<Oggetto Testo='targets' Tipo='CN' Codice='7'><Targets><Target/></Targets></Oggetto>"
        "<Oggetto Testo='setup' Tipo='J1' Parametro='MNU' Codice='GES' Exec='x'/>");
    QString setup;
    menu->OnApplySetupClick = [&](TTrayMenuItem &item) { setup = item.caption; };
    // Clicking in document order fixes the order of the log. The F command runs as it stands; K(1)
    // is trimmed and put behind the entry's own object, but still runs for 0001, the subject.
    // Targets go out as variables, with P1 empty for the missing Parametro. The J1 entry reaches
    // OnApplySetupClick and leaves nothing in the log.
    for (const auto &item : menu->children())
        item->click();
    EXPECT_EQ(card.log.join('|'), "F(X) for 0001|M(EMU;ESE;AZI) 1(TA;MEA1;P) K(1) for 0001|T1=CN P1= K1=7");
    EXPECT_EQ(setup, "setup");
}

TEST(TrayMenu, AsksTheHostForEntriesWhenTheyOpen)
{
    Card card;
    card.answer = "<Base><Oggetto><Oggetto Testo='B' Exec='x'/><Oggetto Testo='C' Exec='x'/></Oggetto></Base>";
    const auto menu = makeMenu(card, Customer,
        "<Oggetto Testo='A' Leaf='No' Exec='F(M)'/><Oggetto Testo='D' Leaf='No' Exec='F(N)' Tipo='CN' Codice='7'/>");
    // Opened twice but asked for once: the fetched entries have replaced the placeholder. The
    // Oggetto without a caption in the answer adds no level, so B and C hang directly below A.
    menu->children().first()->open();
    menu->children().first()->open();
    EXPECT_EQ(outline(*menu), "A{B C} D{(?)}");
    // An empty answer leaves the placeholder in place. The request for D carries its own code 7,
    // whereas A has none and asks for the subject 0001.
    card.answer.clear();
    menu->children().last()->open();
    EXPECT_EQ(outline(*menu), "A{B C} D{(?)}");
    EXPECT_EQ(card.log.join('|'), "F(M) asks for 0001|F(N) asks for 7");
}

TEST(TrayMenu, ShortcutsBelongToObjectsOfOneKind)
{
    Card card;
    const auto menu = makeMenu(card, Customer, "<Oggetto Testo='A' Exec='F(S)' ShortCut='Ctrl+s'/>");
    EXPECT_FALSE(menu->ExecuteShortCut('S', Qt::NoModifier));
    EXPECT_FALSE(menu->ExecuteShortCut('S', Qt::AltModifier));
    EXPECT_FALSE(menu->ExecuteShortCut('s', Qt::ControlModifier)); // the code of F4
    EXPECT_TRUE(menu->ExecuteShortCut('S', Qt::ControlModifier));
    EXPECT_EQ(card.log.join('|'), "F(S) for 0001");
    // Shortcuts are tied to the kind of object the menu was compiled for; another parameter turns
    // them off although the entries are still there.
    menu->subject.parameter = "OTHER";
    EXPECT_FALSE(menu->ExecuteShortCut('S', Qt::ControlModifier));
    // Restores the subject, so that the next refusal can come only from the hidden entry.
    menu->subject = Customer;
    menu->children().first()->visible = false;
    EXPECT_FALSE(menu->ExecuteShortCut('S', Qt::ControlModifier));
    menu->CompilaTrayMenu(Customer, "<Base/>");
    EXPECT_FALSE(menu->ExecuteShortCut('S', Qt::ControlModifier));
}

TEST(TrayMenu, LooksCalm)
{
    Card card;
    card.answer =
        "<Base><Oggetto><Oggetto Testo='Ordini aperti' Exec='x'/><Oggetto Testo='Fatture' Exec='x'/></Oggetto></Base>";
    tDisplayAttributes styles;
    styles.AddDefaultStyles();
    const auto menu = std::make_shared<TTrayPopUpMenu>(card.callbacks, &styles);
    menu->CompilaTrayMenu(Customer,
        "<Base><Oggetto Codice='*SEP' Exec='Cliente 0001'/><Oggetto Testo='Apri scheda &amp; storico' Exec='x' "
        "ShortCut='CTRL+A'/><Oggetto Testo='Documenti' Leaf='No' Exec='x'/><Oggetto Testo='Bloccato'/><Oggetto "
        "Codice='*SEP'/>"
        "<Oggetto Testo='Con stile' Exec='x' Style='0120'/><Oggetto Testo='Scelto' Exec='x'/><Marcatore/></Base>");
    entry(*menu, "Scelto")->checked = true;
    // Popup doesn't return until the menu is closed, so the keys have to come from a timer set
    // beforehand, which fires once the menu's event loop runs.
    QTimer::singleShot(0, qApp, [] {
        QWidget *top = QApplication::activePopupWidget();
        ASSERT_TRUE(top);
        savePictureOf(*top, "tray_menu", 2);
        QTest::keyClick(top, Qt::Key_D); // opens "Documenti"
        savePictureOf(*QApplication::activePopupWidget(), "tray_menu_fetched", 2);
        QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Return);
    });
    menu->Popup({20, 20});
    // Opening "Documenti" logs "x asks for 0001"; only an entry chosen in the fetched submenu ends
    // the log with "x for 0001".
    EXPECT_EQ(card.log.last(), "x for 0001");
}

} // namespace
