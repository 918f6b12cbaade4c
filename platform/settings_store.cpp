#include "settings_store.h"

#include <stdexcept>

namespace platform {

bool MemorySettings::createKey(const QString &key)
{
    m_keys[key];
    return true;
}

void MemorySettings::setValue(const QString &key, const QString &name, const QVariant &value)
{
    if (!hasKey(key))
        throw std::runtime_error("There is no key " + key.toStdString());
    m_keys[key][name] = value;
}

} // namespace platform
