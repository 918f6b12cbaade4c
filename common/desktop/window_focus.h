#pragma once

#include "platform/foreign_windows.h"

// Cards are opened from windows of the host client, and answers come while it stands in front: these bring a window
// of any program to the front, where the desktop allows it. Main thread.

using WindowHandle = platform::ForeignWindows::Handle;

// The first window with the text in its title; the desktop's number of a window, in decimals, finds it too.
WindowHandle UI_FindWindowByTitle(const QString &title);

// False when the window is gone, hidden, disabled or refused the foreground.
bool UI_BringWindowToFront(WindowHandle window);

// Brings the given window to the front, as long as it still has a title, or without one (0) the window with this
// title: it may be about to open in another program, so it is looked for three times within 600 ms. A window of the
// host client that belongs to another session ("[session-…") is minimised when it stands in the way.
bool UI_ActivateWindow(const QString &title, WindowHandle window);

// In place of the desktop's windows, until it is set back to none.
void setDesktopWindows(platform::ForeignWindows *windows);
