#pragma once

#include "silent_abort.h"

#include <exception>
#include <functional>
#include <utility>

namespace toolkit {

// What becomes of an exception that nobody caught. A program sets its own at start (it logs and tells the
// user); until then the text goes to the standard error output.
using ExceptionHandler = std::function<void(const std::exception &)>;
void setExceptionHandler(ExceptionHandler handler);

// Hands the exception now being caught to the program's handler; SilentAbort ends here unseen.
void handleCurrentException() noexcept;

// Runs what an event, a timer or a slot calls. No exception may cross Qt's event loop: this is the last stop.
// Answers whether the body came to its end.
template <typename Body>
bool callHandler(Body &&body) noexcept
{
    try {
        std::forward<Body>(body)();
        return true;
    } catch (...) {
        handleCurrentException();
        return false;
    }
}

} // namespace toolkit
