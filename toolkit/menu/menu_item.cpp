/*
 * Keeps a tree of menu entries in which parents own their children through shared pointers and
 * children point back with a bare pointer. insert(), remove() and clear() keep both directions in
 * step, and adding and copying go through insert() too. click() and open() run the handlers stored
 * in an entry.
 */
#include "menu_item.h"

#include "toolkit/core/error.h"

namespace toolkit {

MenuItem::MenuItem(const QString &caption)
    : caption(caption)
{
}

MenuItem::MenuItem(const MenuItem &other)
    : enable_shared_from_this()
    , caption(other.caption)
    , hint(other.hint)
    , shortCut(other.shortCut)
    , image(other.image)
    , tag(other.tag)
    , enabled(other.enabled)
    , visible(other.visible)
    , checked(other.checked)
    , onClick(other.onClick)
    , onOpen(other.onOpen)
{
    // copy() is virtual, so children of derived classes can keep their type. m_parent is not
    // copied and stays null.
    for (const Pointer &child : other.m_children)
        append(child->copy());
}

MenuItem::~MenuItem()
{
    clear();
}

MenuItem::Pointer MenuItem::copy() const
{
    return std::make_shared<MenuItem>(*this);
}

void MenuItem::click()
{
    const Pointer self = weak_from_this().lock(); // the handler may end the menu
    // A copy, since the handler may assign a new onClick while it runs.
    const Handler handler = onClick;
    if (enabled && handler)
        handler(*this);
}

void MenuItem::open()
{
    const Pointer self = weak_from_this().lock();
    const Handler handler = onOpen;
    if (handler)
        handler(*this);
}

MenuItem &MenuItem::root()
{
    return m_parent ? m_parent->root() : *this;
}

void MenuItem::addSeparator(const QString &title)
{
    const Pointer item = add(QString::fromLatin1(Separator));
    item->hint = title;
    item->enabled = false;
}

void MenuItem::append(const Pointer &item)
{
    insert(int(m_children.size()), item);
}

void MenuItem::insert(int index, const Pointer &item)
{
    // The walk starts at this entry itself and throws before anything has changed.
    for (const MenuItem *ancestor = this; ancestor; ancestor = ancestor->m_parent) {
        if (ancestor == item.get())
            throw Error(QStringLiteral("A menu cannot be put into itself."));
    }
    const Pointer held = item; // the argument may be an element of the list that loses it
    held->remove();
    held->m_parent = this;
    // The index counts without the entry itself: with A, B, C, putting A at 2 gives B, C, A.
    m_children.insert(qBound(0, index, int(m_children.size())), held);
}

void MenuItem::remove()
{
    if (!m_parent)
        return;
    // The list may hold the last reference; without this one the entry could be gone before
    // m_parent is cleared.
    const Pointer self = weak_from_this().lock();
    m_parent->m_children.removeOne(self);
    m_parent = nullptr;
}

void MenuItem::clear()
{
    // Children held elsewhere live on and must not point to a parent that may be gone.
    for (const Pointer &child : std::as_const(m_children))
        child->m_parent = nullptr;
    m_children.clear();
}

MenuItem::Pointer MenuItem::find(const std::function<bool(const MenuItem &)> &matches) const
{
    for (const Pointer &child : m_children) {
        if (matches(*child))
            return child;
        if (const Pointer found = child->find(matches))
            return found;
    }
    return nullptr;
}

} // namespace toolkit
