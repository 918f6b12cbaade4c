/*
 * Shows an icon in the tray and opens its menu at the mouse pointer on a trigger or context click.
 */
#include "tray_icon.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/menu/menu_popup.h"

#include <QCursor>

namespace toolkit {

TrayIcon::TrayIcon(const QIcon &icon, const QString &tip, const MenuItem::Pointer &menu)
    : m_icon(icon)
    , m_menu(menu)
{
    setTip(tip);
    // m_icon is also the context of the connection, so the lambda with its this ends with the
    // icon.
    QObject::connect(&m_icon, &QSystemTrayIcon::activated, &m_icon, [this](QSystemTrayIcon::ActivationReason reason) {
        if (reason == QSystemTrayIcon::Trigger || reason == QSystemTrayIcon::Context)
            callHandler([this] { MenuPopup::exec(m_menu, QCursor::pos()); });
    });
    m_icon.show();
}

void TrayIcon::setTip(const QString &tip)
{
    m_icon.setToolTip(tip.left(64));
}

} // namespace toolkit
