#pragma once

#include <functional>

namespace toolkit {

// The wait with events: lets the program live on until the condition holds (true), or the time is over or the
// program ends (false). Anything may have vanished meanwhile: ask isAlive before the next touch. 0 ms waits
// without limit. Main thread.
bool pumpUntil(const std::function<bool()> &condition, int milliseconds);

} // namespace toolkit
