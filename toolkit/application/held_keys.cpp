#include "held_keys.h"

#include "toolkit/core/virtual_keys.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <bitset>

namespace toolkit::HeldKeys {
namespace {

constexpr int Shift = 16, Control = 17, Alt = 18, Insert = 45;

std::bitset<256> down;
bool overwriting = false;

void setModifiers(Qt::KeyboardModifiers modifiers)
{
    down[Shift] = modifiers.testFlag(Qt::ShiftModifier);
    down[Control] = modifiers.testFlag(Qt::ControlModifier);
    down[Alt] = modifiers.testFlag(Qt::AltModifier);
}

void setButtons(Qt::MouseButtons buttons)
{
    down[1] = buttons.testFlag(Qt::LeftButton);
    down[2] = buttons.testFlag(Qt::RightButton);
    down[4] = buttons.testFlag(Qt::MiddleButton);
}

} // namespace

bool isDown(int virtualKey)
{
    return virtualKey > 0 && virtualKey < 256 && down[size_t(virtualKey)];
}

bool isArrowDown()
{
    return isDown(38) || isDown(40);
}

bool isMouseButtonDown()
{
    return isDown(1) || isDown(2) || isDown(4);
}

bool isOverwriting()
{
    return overwriting;
}

void setOverwriting(bool on)
{
    overwriting = on;
}

void set(int virtualKey, bool isDown)
{
    if (virtualKey > 0 && virtualKey < 256)
        down[size_t(virtualKey)] = isDown;
}

void clear()
{
    down.reset();
}

void observe(const QEvent &event)
{
    switch (event.type()) {
    // One press passes several widgets and may come as ShortcutOverride only: count what the system sent.
    case QEvent::KeyPress:
    case QEvent::KeyRelease: {
        if (!event.spontaneous())
            return;
        const auto &key = static_cast<const QKeyEvent &>(event);
        const int code = virtualKeyOf(key.key(), key.modifiers());
        const bool pressed = event.type() == QEvent::KeyPress;
        setModifiers(key.modifiers());
        if (pressed && code == Insert && !isDown(Insert) && key.modifiers() == Qt::NoModifier)
            overwriting = !overwriting;
        set(code, pressed);
        break;
    }
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove: {
        const auto &mouse = static_cast<const QMouseEvent &>(event);
        setButtons(mouse.buttons());
        break;
    }
    default:
        break;
    }
}

} // namespace toolkit::HeldKeys
