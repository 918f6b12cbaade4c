#pragma once

#include <QImage>
#include <QString>
#include <QUrl>

namespace toolkit {

// What a program asks of the user's desktop. Replaceable, so that tests open nothing and hear what was asked.
class DesktopServices
{
public:
    virtual ~DesktopServices() = default;

    // A document in its program, a folder in the file browser. False when there is nobody to open it.
    virtual bool openFile(const QString &path);
    virtual bool openAddress(const QUrl &address);
    virtual void beep();
    // What the user sees on the screen that holds the point.
    virtual QImage pictureOfScreen(const QPoint &at);

    static DesktopServices &current();
    // Stays with the caller, who sets it back to nullptr before it ends.
    static void setCurrent(DesktopServices *services);
};

// The one busy cursor of the program: on or off, however often it was switched.
void setBusy(bool busy);
bool isBusy();

} // namespace toolkit
