/*
 * Walks an object tree depth first by recursion; the owner's own name is not compared, and an
 * empty name finds the first unnamed object.
 */
#include "component_search.h"

QObject *UI_FindComponentByName(const QObject *owner, const QString &name)
{
    if (!owner)
        return nullptr;
    const QString wanted = name.trimmed();
    for (QObject *child : owner->children()) {
        if (child->objectName().trimmed().compare(wanted, Qt::CaseInsensitive) == 0)
            return child;
        if (QObject *found = UI_FindComponentByName(child, wanted))
            return found;
    }
    return nullptr;
}
