#pragma once

#include <Qt>

namespace toolkit {

// Hosts and documents name keys by the key codes of Windows. This is the one table between them and Qt's.

// 0 for a key that has no code. The keypad's digits and signs have codes of their own.
int virtualKeyOf(int qtKey, Qt::KeyboardModifiers modifiers = Qt::NoModifier);

// Qt::Key_unknown for a code that stands for no key. F13 to F24 are Shift with F1 to F12: see unshiftedKey.
int qtKeyOf(int virtualKey);

// Shift+F1 … Shift+F12 count as F13 … F24 (124 to 135), Shift with the menu key as 138.
int shiftedFunctionKey(int virtualKey);

struct KeyWithShift
{
    int virtualKey = 0;
    bool shift = false;
};
// The way back: the key that is pressed for a code, and whether Shift is held with it.
KeyWithShift unshiftedKey(int virtualKey);

} // namespace toolkit
