#pragma once

#include "liveness.h"

#include <functional>
#include <type_traits>

namespace toolkit {

// A function that one object offers to another. Calling it is always safe: without a function, and once the object
// that offers it is gone, nothing happens and the answer is an empty value. Test it to learn whether it is there.
//   Callback<QString(const QString &)> solve(card, &Card::solve);
template<typename Signature>
class Callback;

template<typename Result, typename... Arguments>
class Callback<Result(Arguments...)>
{
public:
    Callback() = default;

    template<typename Function>
    requires std::is_invocable_r_v<Result, Function &, Arguments...> Callback(Function function)
        : m_function(std::move(function))
    {
    }

    // The function is a method of the owner, or anything that lives no longer than he does.
    template<typename Owner, typename Function>
    Callback(Owner *owner, Function function)
        : m_owner(owner)
        , m_hasOwner(true)
    {
        if constexpr (std::is_member_function_pointer_v<Function>)
            m_function = [owner, function](Arguments... arguments) -> Result {
                return (owner->*function)(std::forward<Arguments>(arguments)...);
            };
        else
            m_function = std::move(function);
    }

    explicit operator bool() const { return m_function && (!m_hasOwner || isAlive(m_owner)); }

    Result operator()(Arguments... arguments) const
    {
        if (!*this)
            return Result();
        const auto function = m_function; // the call may end whoever holds this
        return function(std::forward<Arguments>(arguments)...);
    }

private:
    std::function<Result(Arguments...)> m_function;
    QPointer<const QObject> m_owner;
    bool m_hasOwner = false;
};

} // namespace toolkit
