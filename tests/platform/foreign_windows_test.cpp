#include "platform/foreign_windows.h"

#include <QDeadlineTimer>
#include <QProcess>
#include <QThread>
#include <gtest/gtest.h>
#include <xcb/xcb.h>

using platform::ForeignWindows;

namespace {

// A desktop of its own with a window manager, on which another program has windows.
class Desktop : public testing::Test
{
protected:
    void SetUp() override
    {
        server.start("Xvfb", {"-displayfd", "1", "-screen", "0", "640x480x24", "-nolisten", "tcp"});
        ASSERT_TRUE(server.waitForReadyRead(20000)) << server.readAllStandardError().toStdString();
        qputenv("DISPLAY", ':' + server.readLine().trimmed());
        manager.start("cwm", {});
        ASSERT_TRUE(manager.waitForStarted());
        connection = xcb_connect(nullptr, nullptr);
        ASSERT_EQ(xcb_connection_has_error(connection), 0);
    }

    void TearDown() override
    {
        xcb_disconnect(connection);
        for (QProcess *process : {&manager, &server}) {
            process->terminate();
            process->waitForFinished();
        }
        qunsetenv("DISPLAY");
    }

    xcb_window_t openWindow(const QByteArray &title)
    {
        const xcb_window_t window = xcb_generate_id(connection);
        const xcb_screen_t *screen = xcb_setup_roots_iterator(xcb_get_setup(connection)).data;
        xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, screen->root, 0, 0, 100, 50, 0,
            XCB_WINDOW_CLASS_INPUT_OUTPUT, screen->root_visual, 0, nullptr);
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, window, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, 8,
            quint32(title.size()), title.constData());
        xcb_map_window(connection, window);
        xcb_flush(connection);
        return window;
    }

    bool isShown(xcb_window_t window)
    {
        xcb_get_window_attributes_reply_t *reply =
            xcb_get_window_attributes_reply(connection, xcb_get_window_attributes(connection, window), nullptr);
        const bool shown = reply && reply->map_state == XCB_MAP_STATE_VIEWABLE;
        free(reply);
        return shown;
    }

    static bool soon(const std::function<bool()> &condition)
    {
        QDeadlineTimer deadline(10000);
        while (!condition() && !deadline.hasExpired())
            QThread::msleep(10);
        return condition();
    }

    QProcess server;
    QProcess manager;
    xcb_connection_t *connection = nullptr;
};

TEST_F(Desktop, ListsActivatesAndMinimisesWindowsOfOthers)
{
    const std::unique_ptr<ForeignWindows> windows = ForeignWindows::ofDesktop();
    ASSERT_TRUE(windows);
    const xcb_window_t orders = openWindow("123-Orders");
    ASSERT_TRUE(soon([&] { return windows->all().size() == 1; }));
    const xcb_window_t client = openWindow("Client \xe8");
    ASSERT_TRUE(soon([&] { return windows->all().size() == 2; }));
    for (const ForeignWindows::Window &window : windows->all())
        EXPECT_EQ(window.title, window.handle == orders ? "123-Orders" : "Client \u00e8");

    EXPECT_TRUE(windows->activate(orders));
    EXPECT_EQ(windows->foreground(), orders);
    EXPECT_TRUE(windows->activate(client));

    windows->minimise(client);
    EXPECT_TRUE(soon([&] { return !isShown(client); }));
    EXPECT_TRUE(windows->activate(client)) << "a minimised window comes back";
    EXPECT_TRUE(isShown(client));
    EXPECT_FALSE(windows->activate(12345)) << "no window";
}

TEST(ForeignWindows, AreNoneWithoutADesktop)
{
    qunsetenv("DISPLAY");
    EXPECT_FALSE(ForeignWindows::ofDesktop());
}

} // namespace
