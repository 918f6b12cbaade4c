#pragma once

#include "update/service/operations/step_result.h"

#include <atomic>
#include <mutex>
#include <stop_token>

// What the requests of different clients share; each runs on a thread of its own.
class EngineState
{
public:
    // The last state or result, for whoever watches the service; each client gets the text of its own request.
    QString lastMessage() const;
    void setLastMessage(const QString &text); // logs it too

    // Notes how a step ended, and hands it on.
    StepResult keep(const StepResult &result);

    std::atomic<int> backups = 0; // being made now
    std::stop_source stop; // of the service: ends all endless waiting

private:
    mutable std::mutex m_lock;
    QString m_lastMessage;
};
