#include "engine_state.h"

#include "update/service/operations/service_log.h"

QString EngineState::lastMessage() const
{
    std::lock_guard guard(m_lock);
    return m_lastMessage;
}

void EngineState::setLastMessage(const QString &text)
{
    {
        std::lock_guard guard(m_lock);
        m_lastMessage = text;
    }
    logStep(text);
}

StepResult EngineState::keep(const StepResult &result)
{
    setLastMessage(result.text);
    return result;
}
