/*
 * Reports held modifier keys as text and sends key strokes to the focused widget. Both work with
 * Windows key codes; UI_SendKey translates them to Qt's, while the text of a stroke is still
 * derived from the Windows code.
 */
#include "keyboard.h"

#include "toolkit/application/held_keys.h"
#include "toolkit/core/virtual_keys.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

namespace HeldKeys = toolkit::HeldKeys;

namespace {

constexpr int Tab = 9, Shift = 16, Control = 17, Alt = 18;
constexpr int FirstKey = 8; // below are the mouse buttons

bool isModifier(int key)
{
    // The codes 160 to 165 are the left and right variants of Shift, Control and Alt.
    constexpr int LeftShift = 160, RightAlt = 165;
    return (key >= Shift && key <= Alt) || (key >= LeftShift && key <= RightAlt);
}

QString typedText(int key, Qt::KeyboardModifiers modifiers)
{
    const bool isCharacter = key == ' ' || (key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z');
    // With Control or Alt held, a key is a command and carries no text.
    if (!isCharacter || modifiers & (Qt::ControlModifier | Qt::AltModifier))
        return {};
    const QChar character(key);
    // Letter codes are those of capitals: 65 gives "a", and "A" with Shift.
    return modifiers & Qt::ShiftModifier ? character : character.toLower();
}

} // namespace

QString UI_GetShiftStateText()
{
    for (int key = FirstKey; key < 256; ++key) {
        // Tab is left out, so holding it does not lead to "000".
        if (key != Tab && !isModifier(key) && HeldKeys::isDown(key))
            return QStringLiteral("000");
    }
    QString result;
    // The order is fixed: Control alone gives "010", Alt with Shift "101".
    for (const int key : {Alt, Control, Shift})
        result += HeldKeys::isDown(key) ? u'1' : u'0';
    return result;
}

void UI_SendKey(int key, Qt::KeyboardModifiers modifiers)
{
    QWidget *target = QApplication::focusWidget();
    if (!target)
        return;
    // A code that implies Shift is reduced to its plain key, and Shift joins the modifiers.
    const toolkit::KeyWithShift pressed = toolkit::unshiftedKey(key);
    if (pressed.shift)
        modifiers |= Qt::ShiftModifier;
    const int qtKey = toolkit::qtKeyOf(pressed.virtualKey);
    const QString text = typedText(pressed.virtualKey, modifiers);
    // postEvent takes ownership, so each event needs its own object. The widget handles them after
    // this function has returned.
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
        QCoreApplication::postEvent(target, new QKeyEvent(type, qtKey, modifiers, text));
}
