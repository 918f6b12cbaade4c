#pragma once

#include <functional>

namespace toolkit {

// Runs the body on the main thread and waits for its end; at once when already there. What the body throws
// arrives at the caller. False when the program is ending and the body was not run: a worker never waits for
// an event loop that has stopped.
bool onMainThread(const std::function<void()> &body);

bool isMainThread();

} // namespace toolkit
