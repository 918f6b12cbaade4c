/*
 * Translates Qt's key numbers into Windows key codes and back, by arithmetic where codes run in
 * sequence and by two small tables for the rest. Both tables are searched from the front, so their
 * order decides which Qt key a shared code gives. Function keys with Shift are folded into one
 * code by shiftedFunctionKey and taken apart again by unshiftedKey; nothing here keeps state.
 */
#include "virtual_keys.h"

#include <algorithm>
#include <array>

namespace toolkit {
namespace {

struct Pair
{
    int virtualKey;
    int qtKey;
};

// Letters, digits and function keys follow by rule below.
constexpr std::array pairs {
    Pair {8, Qt::Key_Backspace},   Pair {9, Qt::Key_Tab},        Pair {9, Qt::Key_Backtab},
    Pair {12, Qt::Key_Clear},      Pair {13, Qt::Key_Return},    Pair {13, Qt::Key_Enter},
    Pair {16, Qt::Key_Shift},      Pair {17, Qt::Key_Control},   Pair {18, Qt::Key_Alt},
    Pair {19, Qt::Key_Pause},      Pair {20, Qt::Key_CapsLock},  Pair {27, Qt::Key_Escape},
    Pair {32, Qt::Key_Space},      Pair {33, Qt::Key_PageUp},    Pair {34, Qt::Key_PageDown},
    Pair {35, Qt::Key_End},        Pair {36, Qt::Key_Home},      Pair {37, Qt::Key_Left},
    Pair {38, Qt::Key_Up},         Pair {39, Qt::Key_Right},     Pair {40, Qt::Key_Down},
    Pair {44, Qt::Key_Print},      Pair {45, Qt::Key_Insert},    Pair {46, Qt::Key_Delete},
    Pair {47, Qt::Key_Help},       Pair {91, Qt::Key_Super_L},   Pair {92, Qt::Key_Super_R},
    Pair {93, Qt::Key_Menu},       Pair {144, Qt::Key_NumLock},  Pair {145, Qt::Key_ScrollLock},
    Pair {165, Qt::Key_AltGr},     Pair {186, Qt::Key_Semicolon}, Pair {186, Qt::Key_Colon},
    Pair {187, Qt::Key_Plus},      Pair {187, Qt::Key_Equal},    Pair {188, Qt::Key_Comma},
    Pair {189, Qt::Key_Minus},     Pair {189, Qt::Key_Underscore}, Pair {190, Qt::Key_Period},
    Pair {191, Qt::Key_Slash},     Pair {191, Qt::Key_Question}, Pair {192, Qt::Key_QuoteLeft},
    Pair {219, Qt::Key_BracketLeft}, Pair {220, Qt::Key_Backslash}, Pair {221, Qt::Key_BracketRight},
    Pair {222, Qt::Key_Apostrophe},
};

// Consulted by virtualKeyOf only with the keypad modifier: a minus there gives 109, elsewhere 189.
constexpr std::array keypad {
    Pair {106, Qt::Key_Asterisk}, Pair {107, Qt::Key_Plus},   Pair {109, Qt::Key_Minus},
    Pair {110, Qt::Key_Period},   Pair {110, Qt::Key_Comma},  Pair {111, Qt::Key_Slash},
};

constexpr int FirstFunctionKey = 112; // F1
constexpr int ShiftedMenuKey = 138;
constexpr int MenuKey = 93;

} // namespace

int virtualKeyOf(int qtKey, Qt::KeyboardModifiers modifiers)
{
    if (modifiers & Qt::KeypadModifier) {
        // The keypad's 5 becomes 96 + 5 = 101, while the 5 above the letters stays 53.
        if (qtKey >= Qt::Key_0 && qtKey <= Qt::Key_9)
            return 96 + qtKey - Qt::Key_0;
        for (const Pair &pair : keypad) {
            if (pair.qtKey == qtKey)
                return pair.virtualKey;
        }
    }
    // Qt numbers these keys by their ASCII characters, which are the Windows codes too. Keypad
    // keys missing from the keypad table, such as Enter, also come through here and on to the
    // general table.
    if ((qtKey >= Qt::Key_A && qtKey <= Qt::Key_Z) || (qtKey >= Qt::Key_0 && qtKey <= Qt::Key_9))
        return qtKey;
    // F5 gives 112 + 4 = 116.
    if (qtKey >= Qt::Key_F1 && qtKey <= Qt::Key_F24)
        return FirstFunctionKey + qtKey - Qt::Key_F1;
    const auto found = std::find_if(pairs.begin(), pairs.end(), [&](const Pair &pair) { return pair.qtKey == qtKey; });
    return found == pairs.end() ? 0 : found->virtualKey;
}

int qtKeyOf(int virtualKey)
{
    if ((virtualKey >= 'A' && virtualKey <= 'Z') || (virtualKey >= '0' && virtualKey <= '9'))
        return virtualKey;
    if (virtualKey >= FirstFunctionKey && virtualKey < FirstFunctionKey + 24)
        return Qt::Key_F1 + virtualKey - FirstFunctionKey;
    // The result no longer tells that the key was on the keypad: 101 and 53 both give Key_5.
    if (virtualKey >= 96 && virtualKey <= 105)
        return Qt::Key_0 + virtualKey - 96;
    // The first entry wins: 9 gives Tab and not Backtab, 13 Return and not Enter, 187 Plus and not
    // Equal.
    for (const Pair &pair : pairs) {
        if (pair.virtualKey == virtualKey)
            return pair.qtKey;
    }
    for (const Pair &pair : keypad) {
        if (pair.virtualKey == virtualKey)
            return pair.qtKey;
    }
    return Qt::Key_unknown;
}

int shiftedFunctionKey(int virtualKey)
{
    // F1 goes from 112 to 124. Codes from 124 on stay as they are, so folding twice does no harm.
    if (virtualKey >= FirstFunctionKey && virtualKey < FirstFunctionKey + 12)
        return virtualKey + 12;
    return virtualKey == MenuKey ? ShiftedMenuKey : virtualKey;
}

KeyWithShift unshiftedKey(int virtualKey)
{
    // 124 gives 112 with Shift. A real F13 has the same code and is read as Shift+F1 as well.
    if (virtualKey >= FirstFunctionKey + 12 && virtualKey < FirstFunctionKey + 24)
        return {virtualKey - 12, true};
    // qtKeyOf knows no key for 138, so this code has to be taken apart first.
    if (virtualKey == ShiftedMenuKey)
        return {MenuKey, true};
    return {virtualKey, false};
}

} // namespace toolkit
