/*
 * Looks for windows by title and brings them to the front, first among invented windows of other
 * programs, then among real widgets of this process. DesktopOfOthers stands in for the platform:
 * the tests fill its list, and activating or minimising merely leaves a record in front and
 * minimised. The last test installs no such desktop, so it sees own windows alone.
 */
#include "common/desktop/window_focus.h"

#include <QElapsedTimer>
#include <QTest>
#include <QWidget>
#include <gtest/gtest.h>

namespace {

class DesktopOfOthers : public platform::ForeignWindows
{
public:
    QList<Window> all() override { return windows; }
    Handle foreground() override { return front; }
    bool activate(Handle window) override
    {
        front = window;
        return true;
    }
    void minimise(Handle window) override { minimised.append(window); }

    QList<Window> windows;
    Handle front = 0;
    QList<Handle> minimised;
};

class WindowFocus : public testing::Test
{
protected:
    void SetUp() override { setDesktopWindows(&desktop); }
    // The desktop ends with the fixture, so the pointer to it must not stay behind.
    void TearDown() override { setDesktopWindows(nullptr); }
    DesktopOfOthers desktop;
};

TEST_F(WindowFocus, FindsTheFirstWindowByAPartOfItsTitle)
{
    desktop.windows = {{11, "Mail"}, {12, "Orders [77-0-1]"}, {13, "Customers [77-0-1]"}};
    EXPECT_EQ(UI_FindWindowByTitle("77-0-1"), 12u);
    // No title contains "13: ", so the text searched has the handle in front of the title.
    EXPECT_EQ(UI_FindWindowByTitle("13: "), 13u);
    EXPECT_EQ(UI_FindWindowByTitle("orders"), 0u);
    // An empty text would be part of any title and must find nothing.
    EXPECT_EQ(UI_FindWindowByTitle(""), 0u);

    EXPECT_TRUE(UI_ActivateWindow("77-0-1", 0));
    EXPECT_EQ(desktop.front, 12u);
    QElapsedTimer time;
    time.start();
    EXPECT_FALSE(UI_ActivateWindow("78-0-1", 0));
    // A title not found is waited for, since another program may still open the window.
    EXPECT_GE(time.elapsed(), 600);
}

TEST_F(WindowFocus, MinimisesOnlyTheHostClientOfAnotherSession)
{
    // The window in front is minimised if it is java.exe and its session differs from that of the
    // target. Mail in front is left alone; java.exe with session 55 gives way to the card with 77.
    desktop.windows = {{1, "java.exe [55-0-1]"}, {2, "Card [77-0-1]"}, {3, "Mail"}, {4, ""}};
    desktop.front = 3;
    EXPECT_TRUE(UI_ActivateWindow("", 2));
    EXPECT_TRUE(desktop.minimised.isEmpty());
    desktop.front = 1;
    EXPECT_TRUE(UI_ActivateWindow("", 2));
    EXPECT_EQ(desktop.minimised, QList<WindowHandle>{1});

    // Now both belong to session 77 and differ only in the last number, so nothing more is
    // minimised.
    desktop.windows[0].title = "Java.exe [77-0-2]";
    // The earlier call moved front to window 2, so it is set back.
    desktop.front = 1;
    EXPECT_TRUE(UI_ActivateWindow("", 2));
    EXPECT_EQ(desktop.minimised.size(), 1);
    EXPECT_FALSE(UI_ActivateWindow("", 4)) << "a window without title";
    EXPECT_FALSE(UI_BringWindowToFront(5)) << "a window that is gone";
}

TEST(OwnWindows, AreKnownWithoutHelpOfTheDesktop)
{
    QWidget card;
    card.setWindowTitle("Card 0-1");
    EXPECT_EQ(UI_FindWindowByTitle("Card 0-1"), 0u) << "hidden";
    QElapsedTimer time;
    time.start();
    EXPECT_FALSE(UI_ActivateWindow("Card 0-1", 0));
    EXPECT_LT(time.elapsed(), 400) << "waits for a window that only this thread could open";
    card.show();
    QWidget other;
    other.show();
    // Another window has to be active first, or the activation of the card would prove nothing.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));

    const WindowHandle window = UI_FindWindowByTitle("Card 0-1");
    EXPECT_EQ(window, card.winId());
    EXPECT_TRUE(UI_BringWindowToFront(window));
    EXPECT_TRUE(QTest::qWaitForWindowActive(&card));

    card.setEnabled(false);
    // A disabled window cannot take the focus, so the call reports failure.
    EXPECT_FALSE(UI_BringWindowToFront(window));
    card.setEnabled(true);
    QWidget dialog;
    dialog.setWindowModality(Qt::ApplicationModal);
    dialog.show();
    EXPECT_FALSE(UI_BringWindowToFront(window)) << "waits for a dialog";
}

} // namespace
