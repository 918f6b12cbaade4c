/*
 * Every method works under the one lock, which guards both the texts and the flag m_new that links
 * append() to waitForNew().
 */
#include "receive_queue.h"

#include <algorithm>
#include <chrono>

void ReceiveQueue::append(const QString &text)
{
    std::lock_guard guard(m_lock);
    m_texts.push_back(text);
    m_new = true;
    m_arrived.notify_all();
}

std::optional<QString> ReceiveQueue::take(const Rule &rule)
{
    std::lock_guard guard(m_lock);
    // The rule runs under the lock, which is not recursive, so it must not call back into this
    // queue.
    const auto found = std::find_if(m_texts.begin(), m_texts.end(), rule);
    if (found == m_texts.end())
        return {};
    const QString text = std::move(*found);
    m_texts.erase(found);
    return text;
}

bool ReceiveQueue::waitForNew(int milliseconds)
{
    std::unique_lock guard(m_lock);
    // The flag catches an append() made before the wait began, and a spurious wake-up does not end
    // the wait.
    const bool arrived = m_arrived.wait_for(guard, std::chrono::milliseconds(milliseconds), [this] { return m_new; });
    m_new = false;
    return arrived;
}

bool ReceiveQueue::isEmpty() const
{
    std::lock_guard guard(m_lock);
    return m_texts.empty();
}

void ReceiveQueue::clear()
{
    std::lock_guard guard(m_lock);
    m_texts.clear();
}
