/*
 * Shows and hides a panel that covers a widget while work is going on. Calls to ShowPanel and
 * HidePanel are counted against each other, and a lock, a timer, the room available or another
 * panel can override the count. The windows are really shown, since visibility and focus are
 * checked.
 */
#include "common/widgets/loading_panel.h"
#include "tests/support/pictures.h"

#include <QLineEdit>
#include <QTest>
#include <gtest/gtest.h>

namespace {

struct Window : QWidget
{
    Window()
    {
        resize(400, 300);
        content.setGeometry(0, 0, 400, 300);
        show();
    }
    // A member although it has a parent: it is destroyed before its QWidget base and leaves the
    // parent's children, so it is not deleted twice.
    QWidget content{this};
};

TEST(LoadingPanel, MasterComesDownWithTheLastPieceOfWork)
{
    Window window;
    tSchedaLoadingPanel panel(&window, &window.content);
    for (int i = 0; i < 3; ++i)
        panel.ShowPanel();
    savePictureOf(window, "loading_panel");
    panel.HidePanel();
    panel.HidePanel();
    // Three calls showed the panel, so two are not enough to hide it.
    EXPECT_TRUE(panel.isVisible());
    panel.HidePanel();
    EXPECT_FALSE(panel.isVisible());

    panel.Locked = true;
    // The backslash and the n are two characters here, and together they become a blank.
    panel.ShowPanel("a\\nb");
    EXPECT_EQ(panel.ActualTesto(), "a b");
    panel.HidePanel();
    EXPECT_TRUE(panel.isVisible()) << "locked";
    panel.Locked = false;
    // The call made under the lock did not hide the panel, so another is needed after unlocking.
    panel.HidePanel();
    EXPECT_FALSE(panel.isVisible());
}

TEST(LoadingPanel, FollowsWhatItCoversAndLeavesTheFocusThere)
{
    Window window;
    QLineEdit edit(&window.content);
    edit.show();
    edit.setFocus();
    tSchedaLoadingPanel panel(&window);
    panel.ShowPanel();
    window.content.resize(300, 250);
    EXPECT_EQ(panel.size(), QSize(300, 250));
    EXPECT_EQ(window.focusWidget(), &edit);
    // The interval is set before the panel is shown again. No HidePanel follows, so the panel has
    // to give up by itself while the wait runs the event loop.
    panel.timerInterval = 1;
    panel.HidePanel();
    panel.ShowPanel();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !panel.Showing(); })) << "no answer ever came";
}

TEST(LoadingPanel, StaysAwayWhereItDoesNotFitOrAnotherOneShows)
{
    Window window;
    // At 229 pixels the widget is too narrow, even with the picture switched off.
    window.content.resize(229, 300);
    tSchedaLoadingPanel panel(&window);
    panel.ImageVisible = false;
    panel.ShowPanel();
    EXPECT_FALSE(panel.Showing());
    window.content.resize(400, 300);

    QWidget section(&window.content), component(&section);
    section.resize(400, 300);
    component.resize(400, 300);
    tSchedaLoadingPanel outerPanel(&window.content), innerPanel(&section);
    outerPanel.ShowPanel();
    // The outer panel already covers the section, so the inner one stays hidden.
    innerPanel.ShowPanel();
    EXPECT_TRUE(outerPanel.Showing());
    EXPECT_FALSE(innerPanel.Showing());
}

} // namespace
