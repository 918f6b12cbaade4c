#pragma once

#include <QByteArrayList>
#include <optional>
#include <sys/types.h>

namespace platform {

// The desktop of the user who sits at the computer.
struct ConsoleSession
{
    uid_t user;
    QByteArrayList environment; // "NAME=value" of the programs that run there
    // Only what leads to its screen, for programs of another account.
    QByteArrayList displayVariables() const;
};

// None when nobody sits there, or the system does not tell.
std::optional<ConsoleSession> activeConsoleSession();

} // namespace platform
