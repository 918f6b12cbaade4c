#pragma once

#include <algorithm>
#include <atomic>
#include <forward_list>
#include <mutex>

namespace toolkit {

// Settings that every thread reads all the time, without a lock, and that change now and then as a whole. Former values
// stay in memory, since somebody may still read them: for records that take few different values.
template<typename T>
class SharedRecord
{
public:
    explicit SharedRecord(const T &value) { set(value); }

    const T &get() const { return *m_current; }

    void set(const T &value)
    {
        std::lock_guard guard(m_lock);
        const auto known = std::find(m_values.begin(), m_values.end(), value);
        m_current = known == m_values.end() ? &m_values.emplace_front(value) : &*known;
    }

private:
    std::atomic<const T *> m_current = nullptr;
    std::mutex m_lock;
    std::forward_list<T> m_values;
};

} // namespace toolkit
