#include "menu_shortcuts.h"

using toolkit::MenuItem;

void MenuShortcuts::add(const QString &key, const MenuItem::Pointer &item)
{
    m_shortcuts.removeIf([](const Shortcut &shortcut) { return shortcut.item.expired(); });
    m_shortcuts.append({key, item});
}

MenuItem::Pointer MenuShortcuts::find(const QString &key) const
{
    for (const Shortcut &shortcut : m_shortcuts) {
        const MenuItem::Pointer item = shortcut.item.lock();
        if (item && item->visible && shortcut.key == key)
            return item;
    }
    return nullptr;
}
