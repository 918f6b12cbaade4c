#pragma once

#include <QList>
#include <QString>
#include <memory>

namespace platform {

// The top-level windows of all programs on the user's desktop: found by title, brought to the front, minimised.
class ForeignWindows
{
public:
    using Handle = quint64; // the desktop's own number of a window; 0 for none

    struct Window
    {
        Handle handle = 0;
        QString title;
    };

    virtual ~ForeignWindows() = default;

    virtual QList<Window> all() = 0; // the topmost first; hidden ones are left out, minimised ones not
    virtual Handle foreground() = 0;
    // Whether the window is in the foreground at the end: desktops may refuse.
    virtual bool activate(Handle window) = 0;
    virtual void minimise(Handle window) = 0;

    // None where the desktop does not tell of other programs.
    static std::unique_ptr<ForeignWindows> ofDesktop();
};

} // namespace platform
