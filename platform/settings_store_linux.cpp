#include "settings_store.h"

namespace platform {

SettingsStore *SettingsStore::ofSystem()
{
    return nullptr;
}

} // namespace platform
