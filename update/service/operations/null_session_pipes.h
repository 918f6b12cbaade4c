#pragma once

#include "platform/settings_store.h"

// Windows lets clients without credentials open only the pipes that one list of its registry names. Puts the name on
// that list or takes it off; answers whether the list is as wanted, which it always is where there is no registry.
bool RegisterNullSessionPipe(
    const QString &pipeName, bool add, platform::SettingsStore *registry = platform::SettingsStore::ofSystem());
