#include "graphic/components/grid/db_grid.h"
#include "graphic/shell/start_form.h"
#include "session_fixture.h"

#include <QProcess>
#include <QTcpSocket>

namespace {

TEST_F(Session, GoesThroughThreeCardsAndBack)
{
    start();
    peer.send(labelCard("0-1", "A B"));
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "A") == "A 1" && textOf("0-1", "B") == "B 1"; }));
    peer.send(labelCard("0-2", "C"));
    peer.send(labelCard("1-1", "D"));
    ASSERT_TRUE(waitFor([this] { return textOf("0-2", "C") == "C 1" && textOf("1-1", "D") == "D 1"; }));
    EXPECT_FALSE(form->GetFormByStackCode("0-1")->isVisible()) << "its place was taken by the next level";

    // The user leaves the detail; the host names a section that has changed meanwhile.
    const QPointer<TFrmScheda> left = form->GetFormByStackCode("0-2");
    peer.run([this] {
        peer.host().intercept = [this](const QString &message) {
            if (!message.startsWith(QLatin1String("|UNDO|")))
                return answer(message);
            peer.host().send(QStringLiteral("|UNDO|0-1|RELOAD(B)|"));
            peer.host().send(QStringLiteral("|HIDE|0-2|ON|0-1|"));
            return true;
        };
    });
    QTest::keyClick(left, Qt::Key_F12);
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "B") == "B 2"; }));
    EXPECT_TRUE(form->GetFormByStackCode("0-1")->isVisible());
    EXPECT_EQ(textOf("0-1", "A"), "A 1");
    EXPECT_EQ(peer.count("|UNDO|0-2|"), 1);
    EXPECT_TRUE(waitFor([&] { return !left || !left->isVisible(); }));

    // The same card again is a reload in place.
    const TFrmScheda *first = form->GetFormByStackCode("0-1");
    peer.send(labelCard("0-1", "A B"));
    ASSERT_TRUE(waitFor([this] { return textOf("0-1", "A") == "A 2" && textOf("0-1", "B") == "B 3"; }));
    EXPECT_EQ(form->GetFormByStackCode("0-1"), first);

    QTest::keyClick(form->GetFormByStackCode("0-1"), Qt::Key_F11, Qt::ShiftModifier);
    EXPECT_TRUE(waitFor([this] { return finished; }));
    EXPECT_EQ(messages.shown.join("\n"), "");
}

TEST_F(Session, OpensTheCardOfARowAndKeepsItsPlaceInTheList)
{
    start();
    peer.run([this] { peer.host().openCard("CLIENTI", {}, "0-0"); });
    const auto matrix = [this](const char *stackCode, const char *section) -> tSchedaDbGrid * {
        TFrmScheda *card = form->GetFormByStackCode(stackCode);
        tSchedaTabSheet *page = card ? GetTabSheetByTitle(card, section) : nullptr;
        return page ? dynamic_cast<tSchedaDbGrid *>(page->Componente()) : nullptr;
    };
    // The orders below follow the focused customer.
    ASSERT_TRUE(waitFor([&] { return matrix("0-1", "ORDINI") && matrix("0-1", "ORDINI")->data().rowCount() > 0; }));
    tSchedaDbGrid &customers = *matrix("0-1", "CLIENTI");
    const QPoint second = customers.cellRect(1, customers.columnOf("DES")).center();
    QTest::mouseClick(customers.viewport(), Qt::LeftButton, {}, second);
    ASSERT_TRUE(waitFor([&] { return peer.count("1(CN;CLI;000002)") == 1; }));
    QTest::mouseDClick(customers.viewport(), Qt::LeftButton, {}, second);
    ASSERT_TRUE(waitFor([&] { return matrix("0-2", "ORDINI") != nullptr; }));
    EXPECT_TRUE(form->GetFormByStackCode("0-2")->windowTitle().contains("0-2"));

    QTest::keyClick(form->GetFormByStackCode("0-2"), Qt::Key_F12);
    ASSERT_TRUE(waitFor([&] { return form->GetFormByStackCode("0-1")->isVisible(); }));
    EXPECT_EQ(customers.data().focusedRow(), 1);
    EXPECT_EQ(messages.shown.join("\n"), "");
}

TEST_F(Session, TellsInTheTrayWhoseItIs)
{
    bool closed = false;
    TStartForm tray([&] { closed = true; });
    EXPECT_EQ(tray.icon().tip(), "Mirval Graphic Module (Initialization in Progress)");
    start();
    tray.showReady();
    tray.showSession();
    EXPECT_EQ(tray.icon().tip(), "Mirval Graphic Module");
    const auto &entries = tray.icon().menu()->children();
    ASSERT_EQ(entries.size(), 6);
    EXPECT_EQ(entries[0]->caption, "Cod. Connessione: 000123");
    EXPECT_FALSE(entries[0]->enabled);
    entries.last()->click();
    EXPECT_TRUE(closed);
}

// The program itself, as a host client starts it.
TEST(KorTray, EndsAtOnceWithoutItsHost)
{
    QProcess program;
    program.start(qEnvironmentVariable("KORVO_BIN") + QStringLiteral("/KorTray"),
        {QStringLiteral("/MYPORT=%1").arg(freePort()), QStringLiteral("/SERVERPORT=%1").arg(freePort())});
    ASSERT_TRUE(program.waitForFinished(20000));
    EXPECT_EQ(program.exitStatus(), QProcess::NormalExit);
    EXPECT_EQ(program.exitCode(), 0);
}

TEST(KorTray, ServesItsHostWhileOthersSendGarbageAndEndsWithIt)
{
    HostOnThread peer({.ownPort = 0, .tell = {}});
    const quint16 port = freePort();
    peer.run([&] { peer.host().setGraphicPort(port); });
    QProcess program;
    program.setProcessChannelMode(QProcess::ForwardedChannels);
    program.start(qEnvironmentVariable("KORVO_BIN") + QStringLiteral("/KorTray"),
        {QStringLiteral("/MYPORT=%1").arg(port), QStringLiteral("/serverport=%1").arg(peer.port())});
    ASSERT_TRUE(program.waitForStarted());
    ASSERT_TRUE(waitFor([&] { return peer.count("F(EXB;DEMO_01;CLI)") > 0; }));

    std::vector<std::unique_ptr<QTcpSocket>> others;
    const QByteArray garbage[] = {QByteArray(100000, '\xfe'), "|SCO[H=x;M=]|<a>", "|UNDO|", "|HIDE",
        "<UiKorvo><unfinished", "|", "|SXM[]|", "|SCO[H=1;M=2174]-{}|x"};
    for (int i = 0; i < 200; ++i) {
        others.push_back(std::make_unique<QTcpSocket>());
        others.back()->connectToHost(QHostAddress::LocalHost, port);
        ASSERT_TRUE(others.back()->waitForConnected());
        others.back()->write(garbage[i % std::size(garbage)]);
        others.back()->flush();
        if (i % 2)
            others.back()->disconnectFromHost(); // the rest stays open, half said
    }
    peer.run([&] { peer.host().openCard("DEMO_02.CLI", {"CN", "CLI", "000001"}, "0-1"); });
    EXPECT_TRUE(waitFor([&] { return peer.count("1(CN;CLI;000001)") > 0; }));

    peer.send("|EXIT|");
    ASSERT_TRUE(program.waitForFinished(20000));
    EXPECT_EQ(program.exitStatus(), QProcess::NormalExit);
    EXPECT_EQ(program.exitCode(), 0);
}

} // namespace
