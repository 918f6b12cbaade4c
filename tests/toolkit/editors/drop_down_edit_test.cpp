/*
 * Drives one drop-down edit through its popup by keys and clicks and checks the text, the focus
 * and the order in which its signals arrive. The fixture connects handlers that write a word for
 * each signal into a shared log, and its opening handler refills the list from the entries, so a
 * test changes what the next popup offers by changing them first. Other tests put typing rules or
 * a calendar on the same edit, or delete edits of their own from inside their signals.
 */
#include "toolkit/editors/drop_down_edit.h"

#include "tests/support/pictures.h"
#include "toolkit/application/held_keys.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/editors/calendar_popup.h"
#include "toolkit/editors/drop_down_list.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QTest>
#include <QVBoxLayout>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

// An edit with a list that the opening fills, as a program would, and a record of all that happens.
class DropDownEditTest : public testing::Test
{
protected:
    DropDownEditTest()
    {
        auto *layout = new QVBoxLayout(&window);
        // The layout hands both edits to the window as children, so the window deletes them and
        // the plain pointers need no clean-up.
        layout->addWidget(edit);
        layout->addWidget(other);
        layout->addStretch();
        edit->setButton(0, true);
        window.resize(220, 400);
        window.show();
        window.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
        edit->setFocus();

        QObject::connect(
            edit, &DropDownEdit::buttonPressed, [this](int i) { log << QStringLiteral("button%1").arg(i); });
        // The list is cleared first, or a second opening would show the entries twice.
        QObject::connect(edit, &DropDownEdit::popupOpening, [this] {
            log << QStringLiteral("opening");
            edit->list()->clear();
            edit->list()->addItems(entries);
        });
        QObject::connect(edit, &DropDownEdit::popupOpened, [this] { log << QStringLiteral("opened"); });
        QObject::connect(edit, &DropDownEdit::choiceMoved, [this] { log << QStringLiteral("moved"); });
        QObject::connect(edit, &DropDownEdit::popupClosed,
            [this](bool accepted) { log << (accepted ? QStringLiteral("closed") : QStringLiteral("cancelled")); });
        QObject::connect(edit, &DropDownEdit::valueChosen, [this] { log << QStringLiteral("chosen"); });
    }

    void press(Qt::Key key, Qt::KeyboardModifiers modifiers = Qt::NoModifier) { QTest::keyClick(edit, key, modifiers); }

    QStringList entries{QStringLiteral("Alpha"), QStringLiteral("Beta"), QStringLiteral("Gamma")};
    QStringList log; // outlives the window, which closes an open popup at its end
    QWidget window;
    DropDownEdit *edit = new DropDownEdit;
    QLineEdit *other = new QLineEdit;
};

} // namespace

TEST_F(DropDownEditTest, OneOpeningRunsInOrderAndKeepsTheFocus)
{
    press(Qt::Key_F4);
    EXPECT_TRUE(edit->isPopupOpen());
    EXPECT_TRUE(edit->hasFocus());
    // The first Down goes from no choice to Alpha, the second to Beta. The text follows while the
    // popup is still open, before anything is accepted.
    press(Qt::Key_Down);
    press(Qt::Key_Down);
    EXPECT_EQ(edit->text(), QStringLiteral("Beta"));
    press(Qt::Key_Return);
    EXPECT_FALSE(edit->isPopupOpen());
    EXPECT_EQ(edit->text(), QStringLiteral("Beta"));
    EXPECT_TRUE(edit->isModified());
    // Two Down keys give three reports of a moved choice, so a handler must not count key presses
    // by them. The popup is closed before the choice is reported, which lets a handler of the
    // closing step in between.
    EXPECT_EQ(log.join(QLatin1Char(' ')), QStringLiteral("button0 opening opened moved moved moved closed chosen"));
}

TEST_F(DropDownEditTest, CancellingGivesBackTheTypedText)
{
    edit->setText(QStringLiteral("first"));
    press(Qt::Key_F4);
    // Down puts a list entry into the edit for the time being; Escape has to bring back the text
    // from before the opening.
    press(Qt::Key_Down);
    press(Qt::Key_Escape);
    EXPECT_EQ(edit->text(), QStringLiteral("first"));

    press(Qt::Key_F4);
    // Keys typed while the list is open go into the edit and leave the popup open. A click
    // elsewhere closes it and keeps what was typed.
    edit->selectAll();
    QTest::keyClicks(edit, QStringLiteral("xy"));
    EXPECT_TRUE(edit->isPopupOpen());
    QTest::mouseClick(other, Qt::LeftButton);
    EXPECT_FALSE(edit->isPopupOpen());
    EXPECT_EQ(edit->text(), QStringLiteral("xy"));
}

TEST_F(DropDownEditTest, AClickInTheListChooses)
{
    // Down opens a closed popup as F4 does. The assertion stops the test early, because the item's
    // rectangle is of use only in a list that is shown.
    press(Qt::Key_Down);
    ASSERT_TRUE(edit->isPopupOpen());
    const QRect third = edit->list()->visualItemRect(edit->list()->item(2));
    // visualItemRect() gives viewport coordinates, so the click must go to the viewport and not to
    // the list itself.
    QTest::mouseClick(edit->list()->viewport(), Qt::LeftButton, {}, third.center());
    EXPECT_FALSE(edit->isPopupOpen());
    EXPECT_EQ(edit->text(), QStringLiteral("Gamma"));
}

TEST_F(DropDownEditTest, ReopensFromItsOwnCloseUp)
{
    int pages = 0;
    QObject::connect(edit, &DropDownEdit::popupClosed, [&] {
        // The second closing ends the chain; without this check every closing would open the popup
        // again.
        if (++pages > 1)
            return;
        // The entries change before the button is pressed, because the opening handler reads them
        // during that call.
        entries = {QStringLiteral("Delta")};
        edit->pressButton(0);
    });
    press(Qt::Key_F4);
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    ASSERT_TRUE(edit->isPopupOpen());
    EXPECT_EQ(edit->list()->count(), 1);
    // The first Return accepted Alpha, but the popup is open again when its closing has been
    // handled, so no choice is reported until the second page is accepted.
    EXPECT_FALSE(log.contains(QStringLiteral("chosen")));
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    EXPECT_EQ(edit->text(), QStringLiteral("Delta"));
    EXPECT_TRUE(log.contains(QStringLiteral("chosen")));
}

TEST_F(DropDownEditTest, MayBeDeletedByAnyOfItsHandlers)
{
    // Each run gets its own edit, since the fixture's handlers belong to the shared one; its list
    // is therefore filled here directly. The guarded pointer turns null with the deletion, which
    // proves that the signal came at all.
    const auto tryWith = [&](auto connectTo, auto act) {
        auto *doomed = new DropDownEdit(&window);
        const QPointer<DropDownEdit> alive(doomed);
        doomed->setButton(0, true);
        doomed->show();
        doomed->setFocus();
        doomed->list()->addItems(entries);
        connectTo(doomed);
        act(doomed);
        EXPECT_FALSE(alive);
    };
    const auto deleteAt = [](auto signal) {
        // The edit is destroyed while it is still emitting, so its code behind the signal may not
        // touch a member any more.
        return [signal](DropDownEdit *doomed) { QObject::connect(doomed, signal, [doomed] { delete doomed; }); };
    };
    const auto choose = [](DropDownEdit *doomed) {
        const QPointer<DropDownEdit> alive(doomed);
        // F4, Down and Return together pass through all the popup's signals. An early one deletes
        // the edit at F4, so the pointer is asked before each further key.
        for (Qt::Key key : {Qt::Key_F4, Qt::Key_Down, Qt::Key_Return}) {
            if (alive)
                QTest::keyClick(doomed, key);
        }
    };
    tryWith(deleteAt(&DropDownEdit::buttonPressed), choose);
    tryWith(deleteAt(&DropDownEdit::popupOpening), choose);
    tryWith(deleteAt(&DropDownEdit::popupOpened), choose);
    tryWith(deleteAt(&DropDownEdit::choiceMoved), choose);
    tryWith(deleteAt(&DropDownEdit::popupClosed), choose);
    tryWith(deleteAt(&DropDownEdit::valueChosen), choose);
    tryWith(deleteAt(&DropDownEdit::typed), [](DropDownEdit *doomed) { QTest::keyClick(doomed, 'x'); });
}

TEST_F(DropDownEditTest, LimitsTypingButNotTheProgram)
{
    edit->typing().setLimit(3);
    edit->setText(QStringLiteral("from the host"));
    EXPECT_EQ(edit->text(), QStringLiteral("from the host"));
    // Thirteen characters are far above the limit of 3, yet deleting has to work: the rule stops
    // additions and does not cut what the program has set.
    press(Qt::Key_Backspace);
    EXPECT_EQ(edit->text(), QStringLiteral("from the hos"));
    edit->selectAll();
    QTest::keyClicks(edit, QStringLiteral("abcd"));
    EXPECT_EQ(edit->text(), QStringLiteral("abc"));
    QGuiApplication::clipboard()->setText(QStringLiteral("12345"));
    // With all selected the old text makes room, so three of the five pasted characters fit.
    edit->selectAll();
    press(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(edit->text(), QStringLiteral("123"));
}

TEST_F(DropDownEditTest, TypesOverWhileTheInsertToggleIsOn)
{
    // The toggle belongs to the whole application, so it is switched off again before the checks
    // go on.
    HeldKeys::setOverwriting(true);
    edit->setText(QStringLiteral("abc"));
    edit->setCursorPosition(1);
    // X and Y replace b and c; Z finds nothing to replace and is appended.
    QTest::keyClicks(edit, QStringLiteral("XYZ"));
    HeldKeys::setOverwriting(false);
    EXPECT_EQ(edit->text(), QStringLiteral("aXYZ"));

    edit->typing().setMask(QStringLiteral("##/##/####"));
    edit->setText(QStringLiteral("31/12/2015"));
    // The caret stands before the first slash. The 0 steps over it and replaces the 1 of the
    // month, the 1 replaces the 2, although the toggle is off by now.
    edit->setCursorPosition(2);
    QTest::keyClicks(edit, QStringLiteral("01"));
    EXPECT_EQ(edit->text(), QStringLiteral("31/01/2015"));
}

TEST_F(DropDownEditTest, ChoosesADateInTheCalendar)
{
    FormatSettings::setCurrent({});
    // This has to come before attachTo(), as it cuts every connection of the edit's signals and
    // would take the calendar's along.
    edit->disconnect();
    CalendarPopup *calendar = CalendarPopup::attachTo(*edit);
    EXPECT_EQ(calendar->size(), QSize(155, 135));
    edit->setText(QStringLiteral("27/02/2024"));
    press(Qt::Key_F4);
    EXPECT_EQ(calendar->date(), QDate(2024, 2, 27));
    // Right leads to 28/02, Down a week on to 06/03, Up back to 28/02 and PageDown to the same day
    // of the next month, 28/03.
    press(Qt::Key_Right);
    press(Qt::Key_Down);
    press(Qt::Key_Up);
    press(Qt::Key_PageDown);
    savePictureOf(*calendar, QStringLiteral("calendar"), 2);
    press(Qt::Key_Return);
    EXPECT_FALSE(edit->isPopupOpen());
    EXPECT_EQ(edit->text(), QStringLiteral("28/03/2024"));
    EXPECT_EQ(edit->selectedText(), edit->text());

    press(Qt::Key_F4);
    // With Shift, Up closes the calendar and does not go a week back to 21/03.
    press(Qt::Key_Up, Qt::ShiftModifier);
    EXPECT_FALSE(edit->isPopupOpen());
    EXPECT_EQ(edit->text(), QStringLiteral("28/03/2024"));
}

TEST_F(DropDownEditTest, LooksCalm)
{
    edit->setText(QStringLiteral("Alpha"));
    // A second button and an open list give the pictures more to show; the test itself states no
    // expectation.
    edit->setButton(1, true);
    press(Qt::Key_F4);
    savePictureOf(window, QStringLiteral("drop_down_edit"), 2);
    savePictureOf(*edit->list(), QStringLiteral("drop_down_list"), 2);
}
