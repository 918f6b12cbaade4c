#pragma once

#include "toolkit/menu/menu_item.h"

#include <QIcon>
#include <QSystemTrayIcon>

namespace toolkit {

// The program's icon in the tray, with a menu that both mouse buttons open. On a desktop without a tray it only keeps
// what it was told.
class TrayIcon
{
public:
    TrayIcon(const QIcon &icon, const QString &tip, const MenuItem::Pointer &menu);

    void setIcon(const QIcon &icon) { m_icon.setIcon(icon); }
    QIcon icon() const { return m_icon.icon(); }
    void setTip(const QString &tip); // at most 64 characters are shown
    QString tip() const { return m_icon.toolTip(); }
    const MenuItem::Pointer &menu() const { return m_menu; }

private:
    QSystemTrayIcon m_icon;
    MenuItem::Pointer m_menu;
};

} // namespace toolkit
