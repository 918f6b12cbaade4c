/*
 * Drives real modal boxes and windows from within their own event loops. A box blocks its caller
 * until it closes, so a test first queues a callback with onNextBox and then makes the blocking
 * call; the callback checks the box and ends it, mostly with a key, and that decides the answer
 * the call returns.
 */
#include "common/dialogs/message_boxes.h"
#include "common/dialogs/wait_window.h"
#include "tests/support/pictures.h"
#include "toolkit/desktop/desktop_services.h"

#include <QApplication>
#include <QMessageBox>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

// Acts in the user's place on the next box that opens.
void onNextBox(const std::function<void(QMessageBox &)> &act)
{
    // The zero timer fires in the next event loop to run, which is the one of the box. Until a
    // message box is the active modal widget, the function queues itself again.
    QTimer::singleShot(0, qApp, [act] {
        auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
        if (box)
            act(*box);
        else
            onNextBox(act);
    });
}

class Boxes : public testing::Test
{
protected:
    void SetUp() override { MessageService::setCurrent(&boxes); }
    void TearDown() override
    {
        // Both settings are shared by the process: the pointer would outlive the fixture's boxes,
        // and silent mode would keep later boxes from opening.
        MessageService::setCurrent(nullptr);
        setSilentMode(false);
    }
    MessageBoxes boxes;
};

TEST_F(Boxes, AskWithTheGivenDefault)
{
    for (const bool defaultYes : {true, false}) {
        onNextBox([&](QMessageBox &box) {
            savePictureOf(box, defaultYes ? "question_yes" : "question_no");
            EXPECT_EQ(box.text(), "Delete <b>all</b> rows?");
            QTest::keyClick(&box, Qt::Key_Return);
        });
        EXPECT_EQ(
            UI_AskYesNo("Delete <b>all</b> rows?", defaultYes), defaultYes ? MessageService::Yes : MessageService::No);
    }
    onNextBox([](QMessageBox &box) { QTest::keyClick(&box, Qt::Key_Escape); });
    EXPECT_EQ(UI_AskYesNo("?", true), MessageService::No);

    // No callback is queued from here on, so a box that did open would block the test for good.
    setSilentMode(true);
    EXPECT_EQ(UI_AskYesNo("?", true), MessageService::NotAsked);
    UI_ShowMessage("nobody is there to close this");
}

TEST_F(Boxes, ShowAMessageWithoutTheBusyCursor)
{
    toolkit::setBusy(true);
    onNextBox([](QMessageBox &box) {
        EXPECT_FALSE(toolkit::isBusy());
        savePictureOf(box, "message");
        QTest::keyClick(&box, Qt::Key_Return);
    });
    UI_ShowMessage("Il file \u00e8 stato salvato.\nC:\\Dati\\Ordini\\2015\\Ordini clienti marzo.xlsx");
    EXPECT_TRUE(toolkit::isBusy());
    toolkit::setBusy(false);
}

TEST_F(Boxes, SurviveTheEndOfTheirWindow)
{
    auto *card = new QWidget;
    card->show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(card));
    // Deleting the window while the question is open must still let the call return, with No
    // although Yes is the default.
    onNextBox([card](QMessageBox &) { delete card; });
    EXPECT_EQ(UI_AskYesNo("?", true), MessageService::No);
}

TEST_F(Boxes, ShowProgress)
{
    const auto progress = boxes.progress("Copia valori in corso..");
    progress->setPosition(60);
    auto &window = dynamic_cast<QWidget &>(*progress);
    savePictureOf(window, "progress");
    EXPECT_TRUE(window.isVisible());
    EXPECT_TRUE(window.testAttribute(Qt::WA_ShowWithoutActivating));
}

TEST(WaitWindow, StaysWhileTheBodyRuns)
{
    int painted = 0;
    QTimer ticks;
    ticks.callOnTimeout([&] {
        // Ticks arrive only if waitDuring lets events run while the body sleeps; the picture is
        // taken on the first one that sees the window.
        if (QWidget *window = QApplication::activeModalWidget(); window && ++painted == 1)
            savePictureOf(*window, "wait");
    });
    ticks.start(1);
    EXPECT_THROW(waitDuring("Invio in corso ...",
                     [] {
                         QThread::msleep(100);
                         throw std::runtime_error("x");
                     }),
        std::runtime_error);
    EXPECT_GT(painted, 1);
    EXPECT_FALSE(QApplication::activeModalWidget());
}

} // namespace
