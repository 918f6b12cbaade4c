#include "common/hostlink/host_message.h"
#include "common/widgets/label.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/section_lookup.h"
#include "graphic/card/section_page.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/main_form.h"
#include "graphic/shell/start_form.h"
#include "samples/host/host_on_thread.h"
#include "tests/support/message_recorder.h"

#include <QFile>
#include <QProcess>
#include <QTcpSocket>
#include <QTest>
#include <gtest/gtest.h>

namespace {

quint16 freePort()
{
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    return server.serverPort();
}

template<typename Condition>
bool waitFor(Condition condition, int seconds = 20)
{
    return QTest::qWaitFor(condition, seconds * 1000);
}

QString labelCard(const QString &stackCode, const QString &sections)
{
    QString layout, body;
    for (const QString &name : sections.split(QLatin1Char(' '))) {
        layout += QStringLiteral("<Sez Name=\"%1\" Top=\"20%\"/>").arg(name);
        body +=
            QStringLiteral("<Sez Name=\"%1\"><Sub Id=\"%1\" Tit=\"%1\"><LAB><Dati Funzione=\"F(EXB;TEST;%1)\"/></LAB>"
                           "</Sub></Sez>")
                .arg(name);
    }
    return QStringLiteral("<?xml version=\"1.0\"?><UiKorvo><Service CodiceFinestra=\"%1\" Titolo1=\"T\" "
                          "Funzione=\"F(EXD;*SCO;) 2(MB;SCP_SCH;%1)\"/><Layout Scheda=\"MB;SCP_SCH;%1\" Lib=\"D\">%2"
                          "</Layout>%3</UiKorvo>")
        .arg(stackCode, layout, body);
}

// KorTray's own parts in this process, talking over real connections to the sample host.
class Session : public testing::Test
{
protected:
    Session()
    {
        GraphicSession::reset();
        peer.run(
            [this] { peer.host().intercept = [this](const QString &message) { return answerTestSection(message); }; });
        CommandLine line;
        line.ownPort = freePort();
        line.hostPort = peer.port();
        peer.run([&] { peer.host().setGraphicPort(line.ownPort); });
        form = std::make_unique<TMainForm>(line);
        QObject::connect(form.get(), &TMainForm::finished, form.get(), [this] { finished = true; });
        form->start();
    }
    ~Session() override
    {
        form.reset();
        GraphicSession::reset();
    }

    // Sections of test cards show how often they were asked for.
    bool answerTestSection(const QString &message)
    {
        if (!hostField(message, 3).startsWith(QLatin1String("F(EXB;TEST;")))
            return false;
        const QString name = hostField(message, 3).mid(11).section(QLatin1Char(')'), 0, 0);
        peer.host().send(
            QStringLiteral("|%1|<?xml version=\"1.0\"?><UiKorvo><Service/><Oggetto Testo=\"%2 %3\"/></UiKorvo>")
                .arg(hostField(message, 2), name)
                .arg(++asked[name]));
        return true;
    }

    QString textOf(const QString &stackCode, const QString &section) const
    {
        TFrmScheda *card = form->GetFormByStackCode(stackCode);
        tSchedaTabSheet *page = card ? GetTabSheetByTitle(card, section) : nullptr;
        const auto *label = page ? dynamic_cast<tSchedaLabel *>(page->Componente()) : nullptr;
        return label ? label->text() : QString();
    }

    MessageRecorder messages;
    HostOnThread peer{{.ownPort = 0, .firstCard = {}, .tell = {}}};
    std::unique_ptr<TMainForm> form;
    QHash<QString, int> asked; // on the host's thread
    bool finished = false;
};

TEST_F(Session, GoesThroughThreeCardsAndBack)
{
    ASSERT_TRUE(waitFor([this] { return peer.count("GETCONFIG2") == 1; }));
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
                return answerTestSection(message);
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

TEST_F(Session, TellsInTheTrayWhoseItIs)
{
    bool closed = false;
    TStartForm tray([&] { closed = true; });
    EXPECT_EQ(tray.icon().tip(), "Mirval Graphic Module (Initialization in Progress)");
    ASSERT_TRUE(waitFor([this] { return peer.count("GETCONFIG2") == 1; }));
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
