#include "receive_queue.h"

#include <chrono>

void ReceiveQueue::append(const QString &text)
{
    std::lock_guard guard(m_lock);
    m_texts.push_back(text);
    m_new = true;
    m_arrived.notify_all();
}

std::optional<QString> ReceiveQueue::take(const Rule &rule, size_t &from)
{
    std::lock_guard guard(m_lock);
    for (; from < m_texts.size(); ++from) {
        if (rule(m_texts[from])) {
            const QString text = std::move(m_texts[from]);
            m_texts.erase(m_texts.begin() + qsizetype(from));
            return text;
        }
    }
    return {};
}

std::optional<QString> ReceiveQueue::take(const Rule &rule)
{
    size_t from = 0;
    return take(rule, from);
}

bool ReceiveQueue::waitForNew(int milliseconds)
{
    std::unique_lock guard(m_lock);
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
