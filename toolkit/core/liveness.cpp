/*
 * Remembers objects given to deleteLater, so that isAlive counts them as gone before the event
 * loop deletes them.
 */
#include "liveness.h"

#include <QSet>

namespace toolkit {
namespace {

QSet<const QObject *> &retired()
{
    static QSet<const QObject *> objects;
    return objects;
}

} // namespace

void retire(QObject *object)
{
    if (!object || retired().contains(object))
        return;
    retired().insert(object);
    // Without this, a new object at the same address would count as retired.
    QObject::connect(object, &QObject::destroyed, [object] { retired().remove(object); });
    object->deleteLater();
}

bool isAlive(const QObject *object)
{
    if (!object)
        return false;
    if (retired().isEmpty())
        return true;
    // Children go with their parent, so a retired ancestor is enough.
    for (; object; object = object->parent()) {
        if (retired().contains(object))
            return false;
    }
    return true;
}

} // namespace toolkit
