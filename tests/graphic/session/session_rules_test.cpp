#include "common/card/init_datas.h"
#include "common/system/session_folder.h"
#include "graphic/card/window_numbers.h"
#include "platform/standard_folders.h"
#include "session_fixture.h"
#include "tests/support/desktop_recorder.h"
#include "toolkit/messages/window_messages.h"

#include <QDir>

namespace {

const QString init = QStringLiteral(
    "<InitDatas><Connection><SessionID>%1</SessionID><System>S1</System><Environment>E1</Environment><User>U1</User>"
    "</Connection><Variables>%2</Variables></InitDatas>");

void write(const QString &path, const QByteArray &text)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(text);
}

TEST_F(Session, HoldsMessagesBackUntilTheHostHasSaidWhatFollows)
{
    start();
    peer.send(labelCard("0-1", "A"));
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "A") == "A 1"; }));
    peer.run([this] { peer.host().intercept = [](const QString &) { return true; }; });
    QTest::keyClick(card("0-1"), Qt::Key_F12);
    ASSERT_TRUE(waitFor([this] { return peer.count("|UNDO|0-1|") == 1; }));
    QTest::keyClick(card("0-1"), Qt::Key_F12); // no second time
    answerAsUsual();
    peer.send(labelCard("1-1", "B"));
    peer.send("|HIDE|"); // of nothing
    ASSERT_TRUE(waitFor([this] {
        bool idle = false;
        peer.run([&] { idle = peer.host().isIdle(); });
        return idle;
    }));
    QTest::qWait(50);
    EXPECT_FALSE(card("1-1"));
    peer.send("|HIDE|0-1|ON|1-1|");
    EXPECT_TRUE(waitFor([this] { return textOf("1-1", "B") == "B 1"; }));
    EXPECT_FALSE(card("0-1"));
    EXPECT_EQ(peer.count("|UNDO|"), 1);
}

// The user goes from row to row faster than the host answers.
TEST_F(Session, ShowsTheDataThatASectionAskedForLast)
{
    start();
    peer.send(labelCard("0-1", "A B"));
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "B") == "B 1"; }));
    QStringList open; // on the host's thread
    peer.run([&] {
        peer.host().intercept = [&](const QString &message) {
            open << message;
            return true;
        };
    });
    const auto asked = [&](int count) {
        qsizetype size = 0;
        peer.run([&] { size = open.size(); });
        return size == count;
    };
    for (int i = 1; i <= 3; ++i) {
        peer.send("|UNDO|0-1|A|");
        ASSERT_TRUE(waitFor([&] { return asked(i); }));
    }
    peer.run([&] {
        for (int i : {2, 0, 1})
            peer.host().send(QStringLiteral("|%1|<UiKorvo><Service/><Oggetto Testo=\"answer %2 \u20ac\"/></UiKorvo>")
                                 .arg(hostField(open[i], 2))
                                 .arg(i + 1));
    });
    answerAsUsual();
    peer.send("|UNDO|0-1|B|");
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "B") == "B 2"; }));
    EXPECT_EQ(textOf("0-1", "A"), "answer 3 \u20ac");
}

TEST_F(Session, KeepsAModalCardInFrontOfItsCaller)
{
    start();
    peer.send(labelCard("0-1", "A"));
    peer.send(labelCard("0-2", "B", "CodiceFinestraRichiedente=\"0-1\"", "Modal=\"Yes\" Width=\"900\" Height=\"650\""));
    peer.send("|HIDE|0-1|ON|0-2|");
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "A") == "A 1" && textOf("0-2", "B") == "B 1"; }));
    ASSERT_TRUE(waitFor([this] { return !form->WaitForHide && card("0-2")->isActiveWindow(); }));
    EXPECT_TRUE(isShown("0-1"));
    card("0-1")->activateWindow();
    ASSERT_TRUE(waitFor([this] { return card("0-1")->isActiveWindow(); }));
    EXPECT_TRUE(waitFor([this] { return card("0-2")->isActiveWindow(); }));
    QTest::keyClick(card("0-2"), Qt::Key_F12);
    EXPECT_TRUE(waitFor([this] { return !card("0-2") && card("0-1")->isActiveWindow(); }));
}

// What the module cannot show hides the others of its stack all the same; a menu touches nothing.
TEST_F(Session, TellsCardsFromMenusAndUnknownModules)
{
    start();
    const QString document =
        QStringLiteral("<UiKorvo><Service CodiceFinestra=\"%1\" Titolo1=\"%2\" Funzione=\"F(%3;X;Y)\"/></UiKorvo>");
    peer.send(labelCard("3-0", "A"));
    peer.send(labelCard("4-0", "B"));
    ASSERT_TRUE(waitFor([this] { return isShown("3-0") && isShown("4-0"); }));
    peer.send(document.arg("3-1", "Popup menu", "TRE"));
    peer.send(document.arg("4-1", "", "SEM"));
    ASSERT_TRUE(waitFor([this] { return !isShown("4-0"); }));
    EXPECT_TRUE(isShown("3-0"));
    EXPECT_EQ(form->Cards().size(), 2);
}

TEST_F(Session, AppliesTheDataOfItsHost)
{
    const QString settings = platform::StandardFolders::program() + "/MIRVAL_SET/CFG/EXD/DEFAULT/U1/KorTray.xml";
    write(settings,
        "<Application Name=\"MIRVAL\"><Module Name=\"Kortray\"><Visualizzazione "
        "NrMaxForm=\"1\"/></Module></Application>");
    initDocument = init.arg("77",
        "<Variable Cod=\"TITFIN\" Value=\"[*ENV] [A][A] [*TITLE1] [NONE\"/><Variable Cod=\"A\" Value=\"1\"/>"
        "<Variable Cod=\"KORVO.VER\" Value=\"V4R1M150315\"/><Variable Cod=\"FAVORITES\" Value=\"DSK\"/>");
    line.startFunction = "F(EXD;*SCO;) 2(MB;SCP_SCH;[A][B])";
    start();
    QFile::remove(settings);
    EXPECT_EQ(initDatas().KorvoVersion + initDatas().KorvoRelease, "41");
    EXPECT_EQ(peer.count("ACT.SAV) 1(RE;L-;GRA_EXD) 2(**;;**) 3(OJ;*USRPRF;U1)"), 1)
        << "the closer file goes to the host";
    EXPECT_TRUE(
        waitFor([this] { return peer.count("|ACTION|F(EXD;*SCO;) 2(MB;SCP_SCH;1[B])||| | | | | | | | |0-0|") == 1; }));
    peer.send(labelCard("0-1", "X"));
    ASSERT_TRUE(waitFor([this] { return isShown("0-1"); }));
    EXPECT_EQ(card("0-1")->windowTitle(), "E1 11 T [NONE- [77-0-1]");
    form->SendToHost("|ACTION|F(EXD;A;B)| | | | | | | | | | |0-1|");
    EXPECT_EQ(messages.shown.size(), 1) << "one card more than the settings allow";

    // Sent again, the data replace the old ones; what cannot be read does not.
    peer.send("|INITRES|<InitDatas><broken");
    peer.send("|INITRES|" + init.arg("78", ""));
    EXPECT_TRUE(waitFor([this] { return card("0-1")->windowTitle() == "S1 E1 U1 - [78-0-1]"; }));
    EXPECT_TRUE(GraphicSession::current().modes.favouritesHidden) << "stays for the life of the program";
    EXPECT_FALSE(finished);
}

TEST_F(Session, EndsWithoutItsDataOrItsHost)
{
    initDocument = "<InitDatas><broken";
    start();
    EXPECT_TRUE(finished);
    form->SendSocketImmediate("|HALT|", true);
    EXPECT_EQ(peer.count("|HALT|"), 0) << "nothing is sent after the end";
}

TEST_F(Session, LeavesItsPlaceToANewProgramWhenTheDesktopIsUsedUp)
{
    initDocument =
        init.arg("..", "<Variable Cod=\"*SFunction\" Value=\"F(EXD;[U])\"/><Variable Cod=\"U\" Value=\"\\&quot;\"/>");
    start();
    EXPECT_TRUE(sessionFolder().endsWith("/MIRVAL/--")) << sessionFolder().toStdString();
    toolkit::WindowMessages::post(toolkit::WindowMessages::handleOf(form.get()), RestartModule);
    ASSERT_TRUE(waitFor([this] { return finished; }));
    EXPECT_EQ(form->successorArguments().last(), "/SFUNCTION=F(EXD;\\\")");
}

TEST_F(Session, ShowsACardThatCannotBeReadOnlyOnceInAWhile)
{
    const DesktopRecorder desktop;
    start();
    for (int i = 0; i < 20; ++i)
        peer.send("<UiKorvo><Service Funzione=\"F(EXD;A;B)\"");
    peer.send(labelCard("0-1", "A"));
    EXPECT_TRUE(waitFor([this] { return textOf("0-1", "A") == "A 1"; }));
    EXPECT_EQ(desktop.opened.filter("MIVEXD").size(), 1);
}

} // namespace
