/*
 * Keeps groups in the order they were added and addresses them by index; an index out of range
 * gives an empty result or does nothing.
 */
#include "list_of_lists.h"

#include "toolkit/core/liveness.h"

int tListofLists::AddObjects(const QString &key, const Objects &objects)
{
    m_groups.push_back({key, objects});
    return GetCount() - 1;
}

QString tListofLists::GetKey(int index) const
{
    return has(index) ? m_groups[size_t(index)].key : QString();
}

tListofLists::Objects tListofLists::GetObjects(int index) const
{
    return has(index) ? m_groups[size_t(index)].objects : Objects();
}

QObject *tListofLists::GetMainObject(int index) const
{
    const Objects objects = GetObjects(index);
    // The QPointer becomes null when the leader is destroyed, while the group itself stays in the
    // list until it is deleted.
    return !objects.empty() && toolkit::isAlive(objects.front()) ? objects.front().data() : nullptr;
}

void tListofLists::DeleteObjects(int index)
{
    // Later groups move down by one, so indexes that AddObjects gave out for them no longer fit.
    if (has(index))
        m_groups.erase(m_groups.begin() + index);
}

void tListofLists::RemoveObjects(const QObject *mainObject)
{
    for (int index = 0; mainObject && index < GetCount(); ++index) {
        const Objects &objects = m_groups[size_t(index)].objects;
        // Return at once: erasing the group leaves the reference to its objects dangling.
        if (!objects.empty() && objects.front() == mainObject)
            return DeleteObjects(index);
    }
}
