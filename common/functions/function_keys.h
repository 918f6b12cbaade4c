#pragma once

#include <QString>

// Hosts name function keys "*F5", "CF05" or by what they do ("*ENTER"); here they are Windows key codes. F13 to F24
// are 124 to 135, "*F27" is 138: see toolkit/core/virtual_keys.h.

int UI_FunctionKeyToVK(const QString &name); // 0 for other names
QString UI_VKToFunctionKey(int key); // empty for other keys

inline bool UI_IsFunctionKey(int key)
{
    return key >= 112 && key <= 135;
}
