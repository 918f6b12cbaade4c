#include "user_account.h"

#include <pwd.h>
#include <unistd.h>

namespace platform {

QString userName()
{
    // Not from the environment, which services do not have.
    const passwd *entry = getpwuid(geteuid());
    return entry ? QString::fromLocal8Bit(entry->pw_name) : QString::number(geteuid());
}

bool isInServiceSession()
{
    return false; // there is no such session: whether there is a screen shows when a window is opened
}

} // namespace platform
