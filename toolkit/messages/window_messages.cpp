/*
 * Gives QObjects integer handles and delivers messages to them by handle. handleOf() enters an
 * object in a shared registry on first request, and its destroyed signal takes it out again.
 * post() queues a message, while send() delivers it at once and returns the answer. One mutex
 * guards both tables; it is not recursive, so code that holds it must not call a function that
 * takes it.
 */
#include "window_messages.h"

#include "toolkit/core/liveness.h"

#include <QCoreApplication>
#include <QHash>
#include <mutex>

namespace toolkit {
namespace {

struct Registry
{
    std::mutex lock;
    QHash<int, QObject *> objects;
    QHash<QObject *, int> handles;
    // Only counts up: the first handle is 1001, and 0 stays free for "no object".
    int last = 1000;
};

Registry &registry()
{
    static Registry instance;
    return instance;
}

void forget(QObject *object)
{
    std::lock_guard lock(registry().lock);
    registry().objects.remove(registry().handles.take(object));
}

} // namespace

QEvent::Type WindowMessage::eventType()
{
    static const auto type = QEvent::Type(QEvent::registerEventType());
    return type;
}

WindowMessage::WindowMessage(int number, qint64 first, qint64 second, QString text)
    : QEvent(eventType())
    , number(number)
    , first(first)
    , second(second)
    , text(std::move(text))
{
}

WindowMessage *windowMessageIn(QEvent *event)
{
    return event->type() == WindowMessage::eventType() ? static_cast<WindowMessage *>(event) : nullptr;
}

namespace WindowMessages {

int handleOf(QObject *object)
{
    if (!object)
        return 0;
    std::lock_guard lock(registry().lock);
    int &handle = registry().handles[object];
    // A new entry in the hash starts as 0. Connecting only here gives one connection per object.
    if (!handle) {
        handle = ++registry().last;
        registry().objects.insert(handle, object);
        QObject::connect(object, &QObject::destroyed, [object] { forget(object); });
    }
    return handle;
}

QObject *objectOf(int handle)
{
    // The lock ends on return and does not keep the object alive for the caller.
    std::lock_guard lock(registry().lock);
    return registry().objects.value(handle);
}

bool post(int handle, int number, qint64 first, qint64 second, const QString &text)
{
    // The lock keeps the object from vanishing before the event is in its queue.
    std::lock_guard lock(registry().lock);
    QObject *object = registry().objects.value(handle);
    if (!object)
        return false;
    // The queue owns the event from here on.
    QCoreApplication::postEvent(object, new WindowMessage(number, first, second, text));
    return true;
}

qint64 send(int handle, int number, qint64 first, qint64 second, const QString &text)
{
    QObject *object = objectOf(handle);
    if (!isAlive(object))
        return 0;
    // The lock is free again while the receiver runs, so it may ask for handles or post messages
    // itself. sendEvent() leaves ownership with the caller, hence a message on the stack.
    WindowMessage message(number, first, second, text);
    QCoreApplication::sendEvent(object, &message);
    return message.answer;
}

} // namespace WindowMessages

} // namespace toolkit
