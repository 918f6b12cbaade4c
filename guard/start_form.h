#pragma once

#include "guard_arguments.h"
#include "process_watch.h"
#include "toolkit/tray/tray_icon.h"

#include <QTimer>

// The guard itself: looks every half second whether the watched programs still run, and acts when one does not. The
// user sees only its icon in the tray.
class TStartForm
{
public:
    explicit TStartForm(const QStringList &commandLine);

    // False when there is nothing to watch, or no longer.
    bool isWatching() const { return m_watching; }

private:
    void check();
    bool lockFileIsGone() const;
    void warnUser() const;
    void endAndRestart(const std::vector<ProcessWatch::Watched> &dead);
    void restart() const;
    void finish();

    GuardArguments m_arguments;
    ProcessWatch m_processes;
    toolkit::TrayIcon m_icon;
    QTimer m_timer; // off during a check, which may show a message
    bool m_watching = true;
};
