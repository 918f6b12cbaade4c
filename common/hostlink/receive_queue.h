#pragma once

#include <QString>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>

// Received texts in the order of their arrival. Connection threads append; the main thread takes what its rules admit
// and leaves the rest where it stands. The queue is never locked while a message is handled.
class ReceiveQueue
{
public:
    void append(const QString &text);

    // The first text that the rule admits, taken out.
    using Rule = std::function<bool(const QString &text)>;
    std::optional<QString> take(const Rule &rule);

    // The wait without events: blocks the calling thread until something new has come since the last call of this
    // (true) or the time is over.
    bool waitForNew(int milliseconds);

    bool isEmpty() const;
    void clear();

private:
    mutable std::mutex m_lock;
    std::condition_variable m_arrived;
    std::deque<QString> m_texts;
    bool m_new = false;
};
