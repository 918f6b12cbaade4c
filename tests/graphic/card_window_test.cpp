/*
 * Tests the card as a window: the overlay while it waits, the function it uses to refresh itself,
 * the answer it gives to the card that called it, pictures of itself, and the report after an
 * uncaught error. Small documents from cardWith are opened through the test host, and the checks
 * read the host's sent, toSelf and calls lists. The last test also switches state that lies
 * outside the session, namely the exception handler, silent mode and the log, and has to switch it
 * back itself.
 */
#include "card_test_host.h"
#include "common/card/init_datas.h"
#include "common/dialogs/error_report_dialog.h"
#include "common/hostlink/host_message.h"
#include "common/log/log_files.h"
#include "common/log/log_writer.h"
#include "common/messages/message_service.h"
#include "common/text/text_files.h"
#include "common/widgets/loading_panel.h"
#include "graphic/card/section_page.h"
#include "graphic/shell/application_exceptions.h"
#include "platform/standard_folders.h"
#include "tests/support/desktop_recorder.h"
#include "toolkit/core/call_handler.h"
#include "toolkit/core/error.h"

#include <QFileInfo>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

QString cardWith(const QString &function, const QString &sections)
{
    return QStringLiteral("<UiKorvo><Service CodiceFinestra=\"0-2\" Titolo1=\"T\" Funzione=\"%1\"/><Layout><Sez "
                          "Name=\"A\"/></Layout><Sez Name=\"A\">%2</Sez></UiKorvo>")
        .arg(function, sections);
}

const QString inlineLabel = QStringLiteral(
    "<Sub Id=\"L\" Tit=\"L\"><LAB><Dati Mode=\"IntFun\"><UiKorvo><Oggetto Testo=\"x\"/></UiKorvo></Dati></LAB></Sub>");
// Unlike inlineLabel, this one makes the card send a request, so the card waits until the test
// answers.
const QString askedLabel = QStringLiteral("<Sub Id=\"L\" Tit=\"L\"><LAB><Dati Funzione=\"F(EXB;A;B)\"/></LAB></Sub>");

class CardWindow : public testing::Test
{
protected:
    CardTestHost host;
};

TEST_F(CardWindow, TakesItsOverlayDownWithTheLastAnswer)
{
    TFrmScheda &card = host.open(cardWith("F(EXD;A;B)", askedLabel));
    const auto isCovered = [&card] {
        // Lets pending events run once before looking, so an overlay may not need more than that
        // to disappear.
        QCoreApplication::processEvents();
        for (const auto *panel : card.findChildren<tSchedaLoadingPanel *>()) {
            if (panel->Showing())
                return true;
        }
        return false;
    };
    EXPECT_TRUE(isCovered());
    card.XmlReceived("|" + hostField(host.sent.first(), 2) + "|<UiKorvo><Oggetto Testo=\"x\"/></UiKorvo>");
    EXPECT_FALSE(isCovered()) << "a user who waits sees every moment";

    // An answer that never comes does not hide the others for ever.
    host.open(cardWith("F(EXD;A;B)", askedLabel));
    TFrmScheda &slow = *host.cards.back();
    // Direct children only: this picks the overlay of the card itself and not a panel deeper
    // inside.
    const auto *overlay = slow.findChild<tSchedaLoadingPanel *>(QString(), Qt::FindDirectChildrenOnly);
    ASSERT_TRUE(overlay && overlay->Showing());
    // Nobody answers here, so the overlay has to go by its own timing within five seconds.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !overlay->Showing(); }, 5000));
}

TEST_F(CardWindow, AsksForItselfByItsFunctionOrByItsParts)
{
    TFrmScheda &card = host.open(cardWith("F(EXD;SVC;MTH) 1(CN;CLI;[K1]) P(A(1)) INPUT(K1(000007))", inlineLabel));
    EXPECT_EQ(card.fVariables.value("PA.A"), "1");
    // The code was written as [K1] and is solved from INPUT(K1(000007)).
    EXPECT_EQ(card.RecF.object(1).code, "000007");
    host.calls.clear();
    host.toSelf.clear();
    // Three refreshes: the first repeats the card's function as it was written, with [K1]
    // unsolved; the second uses the function passed in and adds K(000); the third finds no stored
    // function and builds one from the parts the card holds, which by then name OTHER and P(X).
    card.RefreshForm({});
    card.RefreshForm("F(EXD;OTHER;MTH) P(X)");
    card.XmlHeader.rFunzione.clear();
    card.RefreshForm({});
    ASSERT_EQ(host.calls.size(), 3);
    EXPECT_EQ(host.calls[0], "F(EXD;SVC;MTH) 1(CN;CLI;[K1]) P(A(1)) INPUT(K1(000007))");
    EXPECT_EQ(host.calls[1], "F(EXD;OTHER;MTH) P(X) K(000)");
    EXPECT_TRUE(host.calls[2].startsWith("F(EXD;OTHER;MTH) 1([01:01:02];[01:03:10];[02:01:15]) 2("));
    EXPECT_TRUE(host.calls[2].endsWith(") P(X) K(000)"));
    // The host has no onCall here, so each call comes back empty and the card sends itself its
    // base document again.
    EXPECT_EQ(host.toSelf.last(), card.vXMLBase) << "without an answer the card shows what it has";
}

TEST_F(CardWindow, AnswersTheCardThatCalledIt)
{
    // Without fields the caller gets the object's code. With fields it gets one entry for each
    // pair between semicolons, with variables solved: [X] becomes 7, and of "DES=a=b" the value is
    // "a".
    const struct
    {
        const char *fields;
        const char *expected;
    } cases[] = {
        {"", "<Base><Oggetto><Oggetto Codice=\"000001\"/></Oggetto></Base>"},
        {"COD=[X];DES=a=b",
            "<Base><Fields><Field Cod=\"COD\" Val=\"7\"/><Field Cod=\"DES\" Val=\"a\"/></Fields></Base>"},
    };
    TFrmScheda &card = host.open(cardWith("F(EXD;A;B)", inlineLabel));
    card.fVariables.set("X", "7");
    for (const auto &c : cases) {
        // Drops the card's own inline content on the first pass and the previous answer on the
        // next, so that exactly one message is left to check.
        host.toSelf.clear();
        card.fVariables.set("PA.*CallerId", "SCO[H=5;M=2157]-{A}");
        card.fVariables.set("PA.*CallerFlds", c.fields);
        // Set again for each case, because UndoForm sends it to the host and then puts back *NONE.
        card.fResString = "r";
        EXPECT_FALSE(card.UndoForm("000001", card.sheets().first()));
        ASSERT_EQ(host.toSelf.size(), 1);
        EXPECT_TRUE(host.toSelf[0].startsWith("|SCO[H=5;M=2157]-{A}|<?xml "));
        EXPECT_TRUE(host.toSelf[0].endsWith(c.expected)) << host.toSelf[0].toStdString();
        EXPECT_EQ(host.sent.last(), "|UNDO|0-2|r|");
        EXPECT_EQ(card.fResString, "*NONE");
    }
}

TEST_F(CardWindow, TakesPicturesOfItself)
{
    const DesktopRecorder desktop;
    TFrmScheda &card = host.open(cardWith("F(EXD;A;B)", inlineLabel));
    card.setWindowTitle("Or-der 12");
    QTest::keyClick(&card, Qt::Key_Print, Qt::ControlModifier);
    // From here on the picture goes to the host as an action and is not opened, so the list of
    // opened files still has one entry after the second key press.
    GraphicSession::current().modes.screenshotsToServer = true;
    QTest::keyClick(&card, Qt::Key_Print, Qt::ControlModifier);

    ASSERT_EQ(desktop.opened.size(), 1);
    const QFileInfo file(desktop.opened.first());
    // The name takes four characters of the title without its hyphen: "Or-der 12" gives Orde.
    EXPECT_TRUE(file.fileName().startsWith("I_Orde_20") && file.size() > 0) << file.fileName().toStdString();
    EXPECT_TRUE(host.sent.last().startsWith("|ACTION|F(EXD;*SCO;) 1(J7;PNG;" + file.path()));
    EXPECT_TRUE(host.sent.last().endsWith(".png) G(NFI)| | | | | | | | | | |0-2|"));
}

// Errors that nobody caught: where they came from decides whether the user hears of them.
TEST_F(CardWindow, LetsTheUserReportWhatFailedInFrontOfHim)
{
    struct Failing : QWidget
    {
        using QWidget::QWidget;
        // Qt calls this for events from QEvent::User upwards, so sending one makes the chosen
        // widget throw at a known moment.
        void customEvent(QEvent *) override { throw toolkit::Error("broken"); }
    };
    TFrmScheda &card = host.open(cardWith("F(EXD;A;B)", inlineLabel));
    // Only one of them is shown. They differ in nothing else, so a difference in reports comes
    // from visibility alone.
    auto *shown = new Failing(&card), *hidden = new Failing(&card);
    shown->show();
    toolkit::setExceptionHandler(reportApplicationException);
    setLogFolder(platform::StandardFolders::temporary() + '/');
    setLogEnabled(true);
    int reports = 0;
    const auto fail = [&](QWidget *widget) {
        card.activateWindow();
        // A failed assertion only leaves this lambda; the test itself goes on.
        ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
        // Has to be set up before the event is sent: the dialog runs its own event loop inside
        // that call, and nothing after it would run until somebody closed the dialog.
        QTimer::singleShot(0, [&reports] {
            if (auto *dialog = dynamic_cast<ErrorReportDialog *>(QApplication::activeModalWidget())) {
                ++reports;
                dialog->reject();
            }
        });
        QEvent event(QEvent::User);
        QCoreApplication::sendEvent(widget, &event);
        // If no dialog came up, the timer fires here and finds none, so it cannot close the one of
        // a later call.
        QCoreApplication::processEvents();
    };
    fail(hidden);
    EXPECT_EQ(reports, 0);
    fail(shown);
    EXPECT_EQ(reports, 1);
    setSilentMode(true);
    fail(shown);
    EXPECT_EQ(reports, 1);
    // These settings outlive the test, and the test host resets only the session; left on, they
    // would change how later tests report errors.
    setSilentMode(false);
    setLogEnabled(false);
    toolkit::setExceptionHandler(nullptr);
    const QString log = UI_LoadTextFromFile(logFilePath("err"));
    // The counts cover all three failures together, the silent one included, so another call of
    // fail can change them.
    EXPECT_EQ(log.count("Eccezione gestita per "), 1);
    EXPECT_EQ(log.count("Inviato da: "), 2);
}

} // namespace
