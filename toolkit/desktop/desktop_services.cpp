/*
 * Passes requests for files, addresses, sound and screen pictures to Qt, through one object that
 * can be swapped for another. The busy cursor is kept apart from it in a plain flag.
 */
#include "desktop_services.h"

#include <QApplication>
#include <QDesktopServices>
#include <QPixmap>
#include <QScreen>

namespace toolkit {

namespace {

DesktopServices *replacement = nullptr;
bool busy = false;

} // namespace

bool DesktopServices::openFile(const QString &path)
{
    return QDesktopServices::openUrl(QUrl::fromLocalFile(path));
}

bool DesktopServices::openAddress(const QUrl &address)
{
    return QDesktopServices::openUrl(address);
}

void DesktopServices::beep()
{
    QApplication::beep();
}

QImage DesktopServices::pictureOfScreen(const QPoint &at)
{
    QScreen *screen = QGuiApplication::screenAt(at);
    // The point may lie on no screen, for instance beside a smaller monitor.
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return screen->grabWindow().toImage();
}

DesktopServices &DesktopServices::current()
{
    static DesktopServices ofDesktop;
    return replacement ? *replacement : ofDesktop;
}

void DesktopServices::setCurrent(DesktopServices *services)
{
    replacement = services;
}

void setBusy(bool on)
{
    // Qt stacks override cursors. Skipping repeated calls keeps at most one of ours there, so a
    // single restore takes it off.
    if (on == busy)
        return;
    busy = on;
    if (busy)
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    else
        QGuiApplication::restoreOverrideCursor();
}

bool isBusy()
{
    return busy;
}

} // namespace toolkit
