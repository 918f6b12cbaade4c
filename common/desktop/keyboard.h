#pragma once

#include <QString>

// Beside toolkit/application/held_keys.h, which tells what is down at this moment.

// "1" or "0" for Alt, Ctrl and Shift, as functions of the host take it; "000" while any other key is held too.
QString UI_GetShiftStateText();

// Types a key (by its Windows code) into the widget that has the focus.
void UI_SendKey(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier);
