#pragma once

class QEvent;

namespace toolkit {

// Which keys and mouse buttons are down at this moment, by Windows key code (1, 2, 4 are the mouse buttons).
// Qt has no such question, so ProgramApplication lets this watch every event. Main thread; tests set states.
namespace HeldKeys {

bool isDown(int virtualKey);
bool isArrowDown(); // up or down: rows are passed quickly
bool isMouseButtonDown();
// The toggle of the Insert key: true while typing replaces what stands behind the caret.
bool isOverwriting();
void setOverwriting(bool on);

void set(int virtualKey, bool down);
void clear();
void observe(const QEvent &event);

} // namespace HeldKeys

} // namespace toolkit
