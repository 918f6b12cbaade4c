#pragma once

#include <QObject>
#include <QPointer>

namespace toolkit {

// Cards, sections and components can vanish during any wait for the host, dialog or event. Keep references
// that outlive a call in a QPointer and ask isAlive before the next touch. Main thread only.

// Marks the object, and with it everything inside it, as gone at once; the event loop deletes it once no
// handler of it can be running. Hide widgets first.
void retire(QObject *object);

// False for null and for an object that is retired or stands inside a retired one.
bool isAlive(const QObject *object);

template <typename T>
bool isAlive(const QPointer<T> &pointer)
{
    return isAlive(static_cast<const QObject *>(pointer.data()));
}

} // namespace toolkit
