#pragma once

#include "common/card/host_requests.h"

#include <QList>
#include <QString>

class TFrmScheda;

// The program around the cards, as they see it. KorTray's main form is one; tests bring their own.
class CardHost
{
public:
    virtual ~CardHost() = default;

    // Through the gate, which refuses when the program has run out of room for cards; the way of all user actions.
    virtual void SendToHost(const QString &message) = 0;
    // At once and without the gate.
    virtual void SendSocketImmediate(const QString &message, bool trace) = 0;
    // To the program's own port: handled like a message of the host, after the return to the event loop.
    virtual void SendToSelf(const QString &message) = 0;
    // Blocks until the answer has come or the time is over.
    virtual QString SyncCall(const HostRequest &request) = 0;
    // Handles what the host has sent meanwhile, as far as it may be handled now.
    virtual void Dispatch() = 0;

    virtual QList<TFrmScheda *> Cards() const = 0; // in the order of the cache
    TFrmScheda *GetFormByStackCode(const QString &stackCode) const;
    TFrmScheda *GetFormByHandle(int handle) const;

    bool WaitForHide = false; // the user has left a card, and the host has not answered yet
    bool HoldFocus = false; // cards do not move their focused section
};
