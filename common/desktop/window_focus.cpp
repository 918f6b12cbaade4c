/*
 * Finds windows by title and brings them to the front: those of this program and, where the
 * desktop tells of them, those of others. Calls go through desktop(), which gives the replacement
 * if one is set, and otherwise an implementation chosen once. UI_ActivateWindow waits for a title
 * or takes a given handle, minimises a client window that is in the way, and leaves the rest to
 * UI_BringWindowToFront, which refuses windows that take no input.
 */
#include "window_focus.h"

#include <QGuiApplication>
#include <QThread>
#include <QWidget>
#include <QWindow>
#include <algorithm>

using platform::ForeignWindows;

namespace {

// What there is on desktops that do not tell of other programs: the windows of this one.
class OwnWindows : public ForeignWindows
{
public:
    QList<Window> all() override
    {
        QList<Window> windows;
        for (QWindow *window : QGuiApplication::topLevelWindows()) {
            if (window->isVisible())
                windows.append({window->winId(), window->title()});
        }
        return windows;
    }

    Handle foreground() override
    {
        const QWindow *window = QGuiApplication::focusWindow();
        return window ? window->winId() : 0;
    }

    bool activate(Handle handle) override
    {
        QWindow *window = find(handle);
        if (!window)
            return false;
        // Raising alone would leave a minimised window minimised.
        if (window->windowStates() & Qt::WindowMinimized)
            window->showNormal();
        window->raise();
        window->requestActivate();
        return true; // takes effect with the next events; nobody refuses a program its own windows
    }

    void minimise(Handle handle) override
    {
        if (QWindow *window = find(handle))
            window->showMinimized();
    }

    // Hidden windows are not found, in line with all(), so activate answers false for them and
    // minimise does nothing.
    static QWindow *find(Handle handle)
    {
        const QWindowList windows = QGuiApplication::topLevelWindows();
        const auto found = std::find_if(windows.begin(), windows.end(),
            [handle](QWindow *window) { return window->isVisible() && window->winId() == handle; });
        return found == windows.end() ? nullptr : *found;
    }
};

// Not owned; it has to live as long as it is set.
ForeignWindows *replacement = nullptr;

ForeignWindows &desktop()
{
    if (replacement)
        return *replacement;
    // Chosen at the first call that finds no replacement, and kept from then on. The platform name
    // is known only once the application object exists. OwnWindows steps in on other platforms and
    // when ofDesktop gives nothing.
    static const std::unique_ptr<ForeignWindows> windows = [] {
        const QString platform = QGuiApplication::platformName();
        const bool tellsOfOthers = platform == QLatin1String("xcb") || platform == QLatin1String("windows");
        std::unique_ptr<ForeignWindows> ofDesktop = tellsOfOthers ? ForeignWindows::ofDesktop() : nullptr;
        return ofDesktop ? std::move(ofDesktop) : std::make_unique<OwnWindows>();
    }();
    return *windows;
}

bool holds(const QString &text, const QString &part)
{
    // QString finds an empty part in any text, so without this test an empty title would match the
    // first window.
    return !part.isEmpty() && text.contains(part);
}

// Empty for a window that is not listed as well as for one without a title.
QString titleOf(WindowHandle handle)
{
    for (const ForeignWindows::Window &window : desktop().all()) {
        if (window.handle == handle)
            return window.title;
    }
    return {};
}

// Titles read "… [session-window] …".
QString sessionIn(const QString &title)
{
    // In "Card [S1-main]" the bracket is at 5 and the dash at 8, so the two characters from 6 on
    // give "S1". Without a bracket or a dash behind it the session is empty.
    const qsizetype open = title.indexOf(QLatin1Char('['));
    const qsizetype close = open < 0 ? -1 : title.indexOf(QLatin1Char('-'), open);
    return close < 0 ? QString() : title.mid(open + 1, close - open - 1);
}

void minimiseClientInTheWay(const QString &wantedTitle)
{
    const WindowHandle front = desktop().foreground();
    const QString title = titleOf(front);
    const QString session = sessionIn(wantedTitle);
    // A front window that belongs to the wanted session stays, even if its title is otherwise
    // different. Without a session the whole wanted title has to occur in it.
    if (holds(title, session.isEmpty() ? wantedTitle : session))
        return;
    const QString upper = title.toUpper();
    // Other windows in front are left alone; only titles with one of these marks lead to
    // minimising. The marks are in capitals because they are sought in the upper-case title.
    for (const char *client : {"JAVA.EXE", "MIRVAL.", "MIRVAL_W."}) {
        if (upper.contains(QLatin1String(client))) {
            desktop().minimise(front);
            return;
        }
    }
}

WindowHandle waitForWindow(const QString &title)
{
    if (dynamic_cast<OwnWindows *>(&desktop())) // none of them opens while this program sleeps
        return UI_FindWindowByTitle(title);
    // Three attempts with a pause after each one block the calling thread for about 600 ms when
    // the window does not appear. The client is checked anew each time, as another one may have
    // come to the front.
    for (int attempt = 0; attempt < 3; ++attempt) {
        minimiseClientInTheWay(title);
        if (const WindowHandle window = UI_FindWindowByTitle(title))
            return window;
        QThread::msleep(200);
    }
    return 0;
}

// A window of this program that waits for the end of a dialog, or is disabled itself.
bool takesNoInput(WindowHandle handle)
{
    // Windows of other programs have no widget here, so they pass. The modal dialog itself passes
    // too, unless it is disabled.
    const QWidget *widget = QWidget::find(WId(handle));
    const QWindow *dialog = QGuiApplication::modalWindow();
    return widget && (!widget->isEnabled() || (dialog && dialog->winId() != handle));
}

} // namespace

WindowHandle UI_FindWindowByTitle(const QString &title)
{
    for (const ForeignWindows::Window &window : desktop().all()) {
        // The handle is part of the searched text: window 4711 titled "Editor" reads "4711:
        // Editor", so a number can match as well. The first hit in the order of all() wins, and
        // the case of letters counts.
        if (holds(QString::number(window.handle) + QStringLiteral(": ") + window.title, title))
            return window.handle;
    }
    return 0;
}

bool UI_BringWindowToFront(WindowHandle handle)
{
    const QList<ForeignWindows::Window> windows = desktop().all();
    const bool isVisible = std::any_of(windows.begin(), windows.end(),
        [handle](const ForeignWindows::Window &window) { return window.handle == handle; });
    // Tested in this order so that nothing is activated for a handle that is not listed, or for a
    // window blocked by a dialog.
    return isVisible && !takesNoInput(handle) && desktop().activate(handle);
}

bool UI_ActivateWindow(const QString &title, WindowHandle window)
{
    // Without a handle the window may still be opening, so its title is waited for. With a handle
    // the title argument is ignored and there is no wait.
    if (!window)
        return UI_BringWindowToFront(waitForWindow(title));
    const QString ownTitle = titleOf(window);
    // Refuses a window that has gone, and also one without a title, before anything is minimised.
    if (ownTitle.isEmpty())
        return false;
    minimiseClientInTheWay(ownTitle);
    return UI_BringWindowToFront(window);
}

// Ownership stays with the caller; null brings back the desktop's own implementation.
void setDesktopWindows(ForeignWindows *windows)
{
    replacement = windows;
}
