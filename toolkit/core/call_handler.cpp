/*
 * Passes uncaught exceptions to the one handler set for the program, by rethrowing the current one
 * to learn its type; this works only inside a catch block, as a bare throw elsewhere ends the
 * program.
 */
#include "call_handler.h"

#include <cstdio>
#include <mutex>
#include <stdexcept>

namespace toolkit {
namespace {

std::mutex handlerLock;
ExceptionHandler programHandler;

void report(const std::exception &error)
{
    ExceptionHandler handler;
    {
        // Only the copy is made under the lock, so a handler may itself call setExceptionHandler.
        std::lock_guard lock(handlerLock);
        handler = programHandler;
    }
    if (handler)
        handler(error);
    else
        std::fprintf(stderr, "Unhandled exception: %s\n", error.what());
}

} // namespace

void setExceptionHandler(ExceptionHandler handler)
{
    std::lock_guard lock(handlerLock);
    programHandler = std::move(handler);
}

void handleCurrentException() noexcept
{
    try {
        try {
            throw;
        } catch (const SilentAbort &) {
        } catch (const std::exception &error) {
            report(error);
        } catch (...) {
            report(std::runtime_error("unknown exception"));
        }
    } catch (...) {
        // A handler that fails itself has nobody left to tell.
    }
}

} // namespace toolkit
