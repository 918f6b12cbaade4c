#pragma once

#include <QString>
#include <memory>

namespace platform {

// A lock by name that holds across threads and programs of one user. Waits at most the given time: ask isHeld.
// Released by the destructor, and by the system when the program dies.
class NamedLock
{
public:
    NamedLock(const QString &name, int milliseconds);
    ~NamedLock();
    NamedLock(const NamedLock &) = delete;
    NamedLock &operator=(const NamedLock &) = delete;

    bool isHeld() const { return m_held; }

private:
    struct Shared;
    std::shared_ptr<Shared> m_shared;
    bool m_held = false;
};

} // namespace platform
