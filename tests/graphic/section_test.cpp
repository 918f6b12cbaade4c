#include "card_test_host.h"
#include "common/card/component_roles.h"
#include "common/hostlink/host_message.h"
#include "common/widgets/label.h"
#include "graphic/card/section_lookup.h"
#include "graphic/card/section_page.h"
#include "graphic/card/section_page_control.h"
#include "graphic/card/window_numbers.h"
#include "graphic/shell/request_counters.h"
#include "tests/support/message_recorder.h"
#include "tests/support/pictures.h"
#include "toolkit/messages/window_messages.h"
#include "toolkit/tabs/tab_strip.h"

#include <QLabel>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

// Shows data that the user can change; remembers what it was given.
class EditableTable : public QWidget, public ReloadableComponent, public ChangingDataComponent
{
public:
    using QWidget::QWidget;
    void ReloadProcedure(const tSchedaDomDocument &xml, const XmlNode &setup) override
    {
        shown << xml.root().attribute("Data") + "/" + setup.attribute("Name");
    }
    void ClearKeepSetup() override { }
    bool IsDatasetChanged() const override { return changed; }
    void ForgetDatasetChange() override { changed = false; }

    QStringList shown;
    bool changed = true;
};

// A card whose sections are written as the test needs them: one panel each.
class Section : public testing::Test
{
protected:
    TFrmScheda &open(const QStringList &panels)
    {
        QString layout, sections;
        for (const QString &subs : panels) {
            const QString name = QString::number(layout.size());
            layout += QStringLiteral("<Sez Name=\"%1\" Top=\"%2%\"/>").arg(name).arg(100 / panels.size());
            sections += QStringLiteral("<Sez Name=\"%1\">%2</Sez>").arg(name, subs);
        }
        card = &host.open(QStringLiteral("<UiKorvo><Service CodiceFinestra=\"0-1\" Funzione=\"F(EXD;*SCO;)\"/>"
                                         "<Layout Scheda=\"MB;SCP_SCH;C\" Lib=\"D\">%1</Layout>%2</UiKorvo>")
                              .arg(layout, sections));
        return *card;
    }
    tSchedaTabSheet &page(const QString &title) { return *GetTabSheetByTitle(card, title); }
    tSchedaLabel *label(const QString &title) { return dynamic_cast<tSchedaLabel *>(page(title).Componente()); }
    void answer(const QString &title, const QString &xml)
    {
        card->XmlReceived(QLatin1Char('|') + page(title).fRequestId + QLatin1Char('|') + xml);
    }
    static QString text(const QString &value) { return "<UiKorvo><Oggetto Testo=\"" + value + "\"/></UiKorvo>"; }

    MessageRecorder messages;
    CardTestHost host;
    TFrmScheda *card = nullptr;
};

TEST_F(Section, PutsItsFunctionTogether)
{
    const struct
    {
        const char *item;
        const char *function; // as the host gets it, up to the section's own group
        const char *input;
        const char *carried; // in place of a question to the host
    } cases[] = {
        {"<LAB><Dati Funzione='F(EXB;A;B)'/><Dati Funzione=''/><Dati Funzione='F(EXB;C;D)'/></LAB>",
            "F(EXB;A;B)$_$F(EXB;C;D)", "", ""},
        {"<LAB><Dati Funzione='F(EXB;A;B) 1(CN;CLI;[K1]) INPUT(K1(7) X(8))'/></LAB>", "F(EXB;A;B) 1(CN;CLI;7)", " X(8)",
            ""},
        {"<LAB><Dati Funzione='F(EXB;A;B) 1(CN;CLI;5) INPUT(K1(7))'/></LAB>", "F(EXB;A;B) 1(CN;CLI;5)", "K1(7)", ""},
        {"<LAB><Dati Funzione='&lt;UiKorvo/&gt;'/></LAB>", "", "", "<UiKorvo/>"},
        {"<EMU><Dati Funzione='F(A;B;C) P(_$_STXT_$_)'/><Dati Funzione='F(D;E;F)'/><Dati/><Dati Funzione='G'/></EMU>",
            "", "",
            "<Base Testo=\"Xml sezione EMU normalizzato\"><Oggetto Exec=\"F(A;B;C) P(_$_STXT_$_)\"/>"
            "<Oggetto Exec=\"F(D;E;F)\"/></Base>"},
        {"<LAB><Note>ciao</Note></LAB>", "", "", "<Text>ciao</Text>"},
        {"<LAB><Dati/></LAB>", "", "", ""},
    };
    for (const auto &c : cases) {
        host.sent.clear();
        host.toSelf.clear();
        open({"<Sub Id='A' Tit='A'>" + QString(c.item) + "</Sub>"});
        const QString request = host.sent.value(0);
        EXPECT_EQ(hostField(request, 3).section(" SS(Context(", 0, 0).trimmed(), c.function) << c.item;
        EXPECT_EQ(hostField(request, 15), c.input) << c.item;
        const QString data = host.toSelf.value(0);
        EXPECT_EQ(data.isEmpty(), *c.carried == '\0') << c.item;
        EXPECT_TRUE(data.isEmpty() || data.endsWith(c.carried)) << data.toStdString();
    }
}

TEST_F(Section, SendsASearchAsTheHostHasUnderstoodIt)
{
    open({"<Sub Id='A' Tit='A'><LAB><Dati Funzione='F(EXB;T;A) SP([S])'/></LAB></Sub>"});
    answer("A", text("all"));
    for (const QString search : {"ros", "bia"}) {
        card->fVariables.set("S", search);
        const QString understood = "F(EXB;T;A) SP(" + search + ") Q(1)";
        for (const QString &expected : QStringList{"F(EXB;T;A) SP(" + search + ")", understood, understood}) {
            page("A").LoadTabSheet(0, lmLoad);
            EXPECT_EQ(hostField(host.sent.last(), 3).section(" SS(", 0, 0), expected);
            answer("A", "<UiKorvo><Service Funzione=\"" + understood + "\"/><Oggetto Testo=\"x\"/></UiKorvo>");
        }
    }
}

TEST_F(Section, BehindAnotherTabLoadsOnceTheUserGoesThere)
{
    open({"<Sub Id='A' Tit='Uno'><LAB><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>"
          "<Sub Id='B' Tit='Due'><LAB><Dati Funzione='F(EXB;T;B)'/></LAB></Sub>"
          "<Sub Id='C' Tit='Tre'><LAB><Dati Funzione='F(EXB;T;C)'/></LAB></Sub>"});
    ASSERT_EQ(host.sent.size(), 1);
    answer("A", text("a"));

    tSchedaPageControl &control = *page("A").PageControl();
    QTest::mouseClick(&control.strip(), Qt::LeftButton, {}, control.strip().tabRect(1).center());
    ASSERT_EQ(host.sent.size(), 2) << "one press, one question";
    EXPECT_TRUE(hostField(host.sent.last(), 3).startsWith("F(EXB;T;B)"));
    answer("B", text("b"));
    EXPECT_EQ(control.activePage(), &page("B"));

    QTest::keyClick(&control.strip(), Qt::Key_Right);
    EXPECT_TRUE(hostField(host.sent.last(), 3).startsWith("F(EXB;T;C)"));
    EXPECT_EQ(control.activePage(), &page("C"));
    savePictureOf(*card, "section_tabs");

    // What is loaded stays.
    QTest::mouseClick(&control.strip(), Qt::LeftButton, {}, control.strip().tabRect(0).center());
    EXPECT_EQ(host.sent.size(), 3);
    EXPECT_EQ(card->GetLastFocusedSheet(), &page("A"));
}

TEST_F(Section, KeepsDataUnderTheFunctionThatBroughtThem)
{
    const QTemporaryDir folder;
    const QByteArray before = qgetenv("KORVO_FOLDERS");
    qputenv("KORVO_FOLDERS", folder.path().toLocal8Bit());
    const QString list = "<Sub Id='A' Tit='A' Cache='Yes'><LAB><Dati Funzione='F(EXB;T;A) 1(CN;CLI;[K])'/></LAB></Sub>";
    open({list});
    card->fVariables.set("K", "1");
    page("A").LoadTabSheet(0, lmLoad);
    card->fVariables.set("K", "2"); // the user is faster than the host
    page("A").LoadTabSheet(0, lmLoad);
    const QStringList asked = host.sent.filter("F(EXB;T;A)");
    ASSERT_EQ(asked.size(), 3);
    for (int i : {2, 0, 1}) // the host answers as it likes
        card->XmlReceived(QLatin1Char('|') + hostField(asked[i], 2) + QLatin1Char('|') + text(QString::number(i)));
    EXPECT_EQ(label("A")->text(), "2");

    host.sent.clear();
    card->fVariables.set("K", "1");
    page("A").LoadTabSheet(0, lmLoad);
    ASSERT_EQ(host.sent.size(), 1) << "its answer was out of date when it came";
    answer("A", text("1"));
    for (const char *customer : {"2", "1"}) {
        card->fVariables.set("K", customer);
        page("A").LoadTabSheet(0, lmLoad);
        host.deliver();
        EXPECT_EQ(label("A")->text(), customer);
    }
    EXPECT_EQ(host.sent.size(), 1) << host.sent.join("\n").toStdString();
    qputenv("KORVO_FOLDERS", before);
}

TEST_F(Section, GoesOnAfterAnAnswerThatNobodyCanRead)
{
    open({"<Sub Id='A' Tit='A'><LAB><Setup Refresh='0,5'/><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>"});
    answer("A", "<UiKorvo><Oggetto");
    EXPECT_FALSE(messages.asked.isEmpty()) << "the user is told";
    EXPECT_FALSE(page("A").Componente());
    ASSERT_TRUE(page("A").fTimer && page("A").fTimer->isActive()) << "the next refresh may do better";
    EXPECT_EQ(page("A").fTimer->interval(), 500);
    answer("A", text("late")); // nobody waits for this
    EXPECT_FALSE(page("A").Componente());

    page("A").LoadTabSheet(0, lmReload);
    answer("A",
        "<multiplo nr=\"2\"><?xml version=\"1.0\"?>" + text("first") + "<?xml version='1.0'?><R><X/></R></multiplo>");
    ASSERT_TRUE(label("A"));
    EXPECT_EQ(label("A")->text(), "first");
    EXPECT_EQ(page("A").XmlCos.root().childCount(), 2);
}

TEST_F(Section, IsRefreshedByTheClockWithoutDisturbingTheUser)
{
    open({"<Sub Id='A' Tit='Uno'><LAB><Setup Refresh='0,05'/><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>"
          "<Sub Id='B' Tit='Due'><LAB><Dati Funzione='F(EXB;T;B)'/></LAB></Sub>"});
    answer("A", text("a"));
    tSchedaPageControl &control = *page("A").PageControl();
    control.choose(&page("B"));
    answer("B", text("b"));
    const QPointer<QWidget> before = page("A").Componente();
    for (int round = 0; round < 2; ++round) {
        host.sent.clear();
        ASSERT_TRUE(QTest::qWaitFor([this] { return !host.sent.isEmpty(); }));
        EXPECT_TRUE(page("A").fXmlLoaded);
        answer("A", text("new"));
        EXPECT_EQ(control.activePage(), &page("B"));
        EXPECT_EQ(page("A").Componente(), before);
        EXPECT_EQ(label("A")->text(), "new");
    }
    card->hide();
    host.sent.clear();
    QTest::qWait(150);
    EXPECT_TRUE(host.sent.isEmpty()) << "nobody sees it";
}

TEST_F(Section, ThatWaitsForAnotherOneIsUsableAgainInEveryCase)
{
    open({"<Sub Id='A' Tit='A'><LAB><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>",
        "<Sub Id='B' Tit='B'><LAB><Dati Funzione='F(EXB;T;B)'/></LAB></Sub>"});
    answer("A", text("a"));
    answer("B", text("b"));
    for (const bool answered : {true, false}) {
        page("B").LoadTabSheet(page("A").handle(), lmLoad);
        EXPECT_FALSE(label("A")->isEnabled());
        if (answered)
            answer("B", text("b"));
        else
            delete &page("B");
        EXPECT_TRUE(label("A")->isEnabled()) << answered;
    }
}

TEST_F(Section, AsksForChangedDataBeforeItShowsThemUnderAnotherSetup)
{
    open({"<Sub Id='A' Tit='A'><LAB><Setup Name='S'/><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>"});
    answer("A", "<UiKorvo Data=\"old\"/>");
    tSchedaTabSheet &section = page("A");
    auto *table = new EditableTable(&section);
    section.SetComponente(table);

    section.ApplySetup(section.SetupNode, false); // the host does not answer
    EXPECT_TRUE(table->changed);
    host.onCall = [](const HostRequest &) { return QString("<UiKorvo Data=\"new\"/>"); };
    section.ApplySetup(section.SetupNode, false);
    section.ApplySetup(section.SetupNode, false);
    EXPECT_EQ(table->shown.join(" "), "old/S new/S new/S");
    EXPECT_EQ(host.calls.size(), 2) << "fresh data are not asked for again";
    EXPECT_TRUE(card->counters().isComplete());
}

TEST_F(Section, KeepsTheFocusWhileItsComponentIsBuiltAnew)
{
    open({"<Sub Id='A' Tit='A'><LAB><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>",
        "<Sub Id='B' Tit='B'><LAB><Dati Funzione='F(EXB;T;B)'/></LAB></Sub>"});
    answer("A", text("a"));
    answer("B", text("b"));
    label("A")->setFocusPolicy(Qt::StrongFocus);
    label("B")->setFocusPolicy(Qt::StrongFocus);
    ASSERT_TRUE(QTest::qWaitForWindowActive(card));
    label("A")->setFocus();
    EXPECT_EQ(card->GetLastFocusedSheet(), &page("A"));
    page("A").LoadTabSheet(true, 0, lmLoad);
    answer("A", text("again"));
    EXPECT_EQ(card->focusWidget(), label("A"));
    EXPECT_EQ(card->GetLastFocusedSheet(), &page("A"));
}

TEST_F(Section, AloneInItsPanelHasATitleThatLoadsAndExpandsIt)
{
    open({"<Sub Id='A' Tit='Uno' Load='D'><LAB><Setup Load='D'/><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>",
        "<Sub Id='B' Tit='*NONE'><LAB><Dati Funzione='F(EXB;T;B)'/></LAB></Sub>"});
    answer("B", text("b"));
    EXPECT_EQ(page("B").findChildren<tSchedaLabel *>().size(), 1) << "no title";
    host.sent.clear();
    auto *title = page("A").findChild<tSchedaLabel *>();
    ASSERT_TRUE(title);
    EXPECT_EQ(title->text(), "Uno");
    EXPECT_EQ(title->height(), 21);
    QTest::mouseClick(title, Qt::LeftButton);
    ASSERT_EQ(host.sent.size(), 1);
    answer("A", "<UiKorvo><Setup><Program Title=\"Due\"/></Setup><Oggetto Testo=\"a\"/></UiKorvo>");

    title = page("A").findChildren<tSchedaLabel *>().value(0);
    for (tSchedaLabel *candidate : page("A").findChildren<tSchedaLabel *>()) {
        if (!candidate->isHidden() && candidate != label("A"))
            title = candidate;
    }
    EXPECT_EQ(title->text(), "Due");
    QTest::mouseDClick(title, Qt::LeftButton);
    EXPECT_TRUE(page("A").fMaximized);
    savePictureOf(*card, "section_expanded");
    QTest::mouseDClick(title, Qt::LeftButton);
    EXPECT_FALSE(page("A").fMaximized);
}

TEST_F(Section, OpensItsCoverFromTheIconOnItsTab)
{
    open({"<Sub Id='A' Tit='Uno'><LAB><Dati Funzione='F(EXB;T;A)'/></LAB></Sub><Sub Id='B' Tit='Due'/>"});
    answer("A",
        "<UiKorvo><Cover T01=\"Totali\" T04=\"2026\"><Righe><Riga Fld=\"Ordini|12|pezzi||x\"/></Righe></Cover>"
        "<Oggetto Testo=\"a\"/></UiKorvo>");
    toolkit::TabStrip &strip = page("A").PageControl()->strip();
    EXPECT_EQ(strip.tab(0).hint, "Totali\r\n2026\r\n\r\nOrdini:  12  pezzi  \r\n");
    host.sent.clear();
    QTest::mouseClick(&strip, Qt::LeftButton, {}, strip.tabRect(0).center());
    EXPECT_TRUE(host.sent.isEmpty());
    QTest::mouseClick(&strip, Qt::LeftButton, {}, QPoint(strip.tabRect(0).left() + 10, strip.tabRect(0).center().y()));
    ASSERT_EQ(host.sent.size(), 1);
    EXPECT_TRUE(hostField(host.sent.last(), 3).startsWith("F(EXB;MISER_25;COS.COV) G(DLGR)"));
    EXPECT_TRUE(hostField(host.sent.last(), 15).contains("<Cover T01="));
    savePictureOf(*card, "section_cover");
}

TEST_F(Section, ShowsWhereTheFocusIs)
{
    open({"<Sub Id='A' Tit='Uno' ShowFocusRect='Yes'><LAB><Dati Funzione='F(EXB;T;A)'/><Targets>"
          "<Target When='DROP' Where='B' Sync='Yes'/><Target When='DROP' Enabled='No'/></Targets></LAB></Sub>",
        "<Sub Id='B' Tit='Due'><LAB><Dati Funzione='F(EXB;T;B)'/></LAB></Sub>", ""});
    answer("A", text("a"));
    answer("B", text("b"));
    QTest::mouseClick(label("A"), Qt::LeftButton);
    EXPECT_EQ(page("A").contentsMargins(), QMargins(2, 2, 2, 2));
    EXPECT_EQ(label("A")->x(), 2);
    const auto statusTexts = [this] {
        QStringList texts;
        for (const QLabel *panel : card->findChildren<QLabel *>())
            texts << panel->text();
        return texts;
    };
    EXPECT_TRUE(statusTexts().contains("sDROP *CLICK")) << statusTexts().join("|").toStdString();
    QTest::qWait(400); // until the overlay is gone
    savePictureOf(*card, "section_focus");
    QTest::mouseClick(label("B"), Qt::LeftButton);
    EXPECT_TRUE(page("A").contentsMargins().isNull());
}

// The function of a label names what the user is on when he clicks, not when the label was built.
TEST_F(Section, ResolvesTheFunctionOfALabelAtTheClick)
{
    open({"<Sub Id='A' Tit='A'><LAB><Dati Mode='IntFun'><UiKorvo><Oggetto Testo='Cliente [K]' "
          "Exec='F(EXD;DEMO_02;DET) 1(CN;CLI;[K])'/></UiKorvo></Dati></LAB></Sub>"});
    card->fVariables.set("K", "1");
    page("A").LoadTabSheet(0, lmLoad);
    host.deliver();
    EXPECT_EQ(label("A")->text(), "Cliente 1");
    card->fVariables.set("K", "2");
    host.sent.clear();
    QTest::mouseClick(label("A"), Qt::LeftButton);
    ASSERT_EQ(host.sent.size(), 1);
    EXPECT_TRUE(hostField(host.sent.first(), 3).startsWith("F(EXD;DEMO_02;DET) 1(CN;CLI;2) K("));
    QTest::mouseDClick(label("A"), Qt::LeftButton);
    QTest::mouseRelease(label("A"), Qt::LeftButton);
    EXPECT_EQ(host.sent.size(), 1) << "the second press is no second click";
}

TEST_F(Section, MovesTheFocusByArrowsWhereTheSettingsSaySo)
{
    GraphicSession::current().display.arrowsMoveFocus = true;
    open({"<Sub Id='A' Tit='Uno'><LAB><Dati Funzione='F(EXB;T;A)'/></LAB></Sub><Sub Id='B' Tit='Due'/>",
        "<Sub Id='C' Tit='Tre'><LAB><Dati Funzione='F(EXB;T;C)'/></LAB></Sub><Sub Id='D' Tit='Quattro'/>"});
    answer("A", text("a"));
    answer("C", text("c"));
    ASSERT_TRUE(QTest::qWaitForWindowActive(card));
    toolkit::TabStrip &first = page("A").PageControl()->strip();
    toolkit::TabStrip &second = page("C").PageControl()->strip();
    first.setFocus();
    QTest::keyClick(&first, Qt::Key_Down);
    EXPECT_EQ(card->focusWidget(), &second);
    EXPECT_EQ(card->GetLastFocusedSheet(), &page("C"));
    QTest::keyClick(&second, Qt::Key_Up);
    EXPECT_EQ(card->focusWidget(), &first);
}

TEST_F(Section, HandsOverItsPicture)
{
    open({"<Sub Id='A' Tit='A'><LAB><Dati Funzione='F(EXB;T;A)'/></LAB></Sub>"});
    answer("A", text("a"));
    GraphicSession::current().modes.screenshotsToServer = true;
    host.sent.clear();
    toolkit::WindowMessages::send(page("A").handle(), TakeScreenshot);
    ASSERT_EQ(host.sent.size(), 1);
    const QString function = hostField(host.sent.first(), 3);
    EXPECT_TRUE(function.startsWith("F(EXD;*SCO;) 1(J7;PNG;")) << function.toStdString();
    EXPECT_TRUE(function.endsWith(".png) G(NFI)"));
}

} // namespace
