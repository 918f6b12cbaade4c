#pragma once

#include "toolkit/menu/menu_item.h"

// Keys that run entries of a menu. An entry that is gone takes its keys with it.
class MenuShortcuts
{
public:
    void add(const QString &key, const toolkit::MenuItem::Pointer &item);
    // The first visible entry of that key; null when there is none.
    toolkit::MenuItem::Pointer find(const QString &key) const;

private:
    struct Shortcut
    {
        QString key;
        std::weak_ptr<toolkit::MenuItem> item;
    };
    QList<Shortcut> m_shortcuts;
};
