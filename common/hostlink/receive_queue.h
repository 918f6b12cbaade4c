#pragma once

#include <QString>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

// Received texts in the order of their arrival. Connection threads append; the main thread takes what its rules admit
// and leaves the rest where it stands. The queue is never locked while a message is handled.
class ReceiveQueue
{
public:
    void append(const QString &text);

    // The first text from the given index on that the rule admits, taken out. The index then tells where it stood,
    // so that a caller can go on behind the ones that stay.
    using Rule = std::function<bool(const QString &text)>;
    std::optional<QString> take(const Rule &rule, size_t &from);
    std::optional<QString> take(const Rule &rule);

    // The wait without events: blocks the calling thread until something new has come since the last call of this
    // (true) or the time is over.
    bool waitForNew(int milliseconds);

    bool isEmpty() const;
    void clear();

private:
    mutable std::mutex m_lock;
    std::condition_variable m_arrived;
    std::vector<QString> m_texts;
    bool m_new = false;
};
