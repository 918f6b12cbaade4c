#pragma once

#include <QEvent>
#include <QObject>
#include <QString>

namespace toolkit {

// A message to an object: a number, two integers and a text of its own, so that nothing that belongs to it
// ever travels in a global. Receivers override customEvent() (or event()) and set the answer.
class WindowMessage : public QEvent
{
public:
    static QEvent::Type eventType();

    WindowMessage(int number, qint64 first, qint64 second, QString text);

    const int number;
    const qint64 first;
    const qint64 second;
    const QString text;
    qint64 answer = 0;
};

// The message in an event, or none when it is another event.
WindowMessage *windowMessageIn(QEvent *event);

// Gives objects numbers that can be written into a host message and come back in its answer: positive 31-bit
// numbers that count up and are never used again, so that a late answer cannot reach a newer object.
namespace WindowMessages {

// The object's handle, given at the first call. Main thread.
int handleOf(QObject *object);

// None when the object is gone. Main thread.
QObject *objectOf(int handle);

// Queues a message from any thread. False when the handle is unknown.
bool post(int handle, int number, qint64 first = 0, qint64 second = 0, const QString &text = QString());

// Delivers at once and brings the answer; 0 for an unknown handle. Main thread.
qint64 send(int handle, int number, qint64 first = 0, qint64 second = 0, const QString &text = QString());

} // namespace WindowMessages

} // namespace toolkit
