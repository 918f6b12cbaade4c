#pragma once

#include "toolkit/core/liveness.h"
#include "toolkit/core/silent_abort.h"

#include <functional>

namespace toolkit {

// Calls the handler that somebody has set for an event of the sender. It may do anything: replace the handler,
// throw, even destroy the sender. Then the operation that raised the event is left by SilentAbort before it
// touches what is gone; so code around this call keeps no guard that writes into the sender without a look.
template<typename... Parameters, typename... Arguments>
void raiseEvent(const QObject *sender, std::function<void(Parameters...)> handler, Arguments &&...arguments)
{
    if (!handler)
        return;
    const QPointer<const QObject> guard(sender);
    handler(std::forward<Arguments>(arguments)...);
    if (!isAlive(guard.data()))
        throw SilentAbort();
}

} // namespace toolkit
