#pragma once

#include "toolkit/desktop/desktop_services.h"

#include <QStringList>

// Takes the place of the user's desktop while it lives: opens nothing, and keeps what it was to open.
class DesktopRecorder : public toolkit::DesktopServices
{
public:
    DesktopRecorder() { setCurrent(this); }
    ~DesktopRecorder() override { setCurrent(nullptr); }

    bool openFile(const QString &path) override
    {
        opened << path;
        return true;
    }
    void beep() override { }

    QStringList opened;
};
