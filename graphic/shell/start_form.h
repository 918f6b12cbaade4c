#pragma once

#include "toolkit/tray/tray_icon.h"

#include <functional>

// What the user sees of KorTray besides its cards: the icon in the tray. It is grey until the host client has answered;
// its menu tells which session this is, and lets those close the program who may.
class TStartForm
{
public:
    explicit TStartForm(std::function<void()> closeApplication);

    void showReady(); // the host is there
    void showSession(); // and the initial data are known

    const toolkit::TrayIcon &icon() const { return m_icon; }

private:
    toolkit::MenuItem::Pointer m_menu;
    toolkit::MenuItem::Pointer m_close;
    toolkit::TrayIcon m_icon;
};
