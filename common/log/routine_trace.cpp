/*
 * Writes one trace line when an object is made and another when its scope ends, also when an
 * exception leaves it.
 */
#include "routine_trace.h"

#include "log_writer.h"

#include <atomic>

namespace {

std::atomic_bool tracing = false;

}

void RoutineTrace::setEnabled(bool enabled)
{
    tracing = enabled;
}

// The switch is read once, so changing it midway leaves no half pair. The name is not copied and
// must outlive the object.
RoutineTrace::RoutineTrace(const char *routine)
    : m_routine(tracing ? routine : nullptr)
{
    if (m_routine)
        LogTrace(QStringLiteral("INIZIO"), QString::fromLatin1(m_routine));
}

RoutineTrace::~RoutineTrace()
{
    if (m_routine)
        LogTrace(QStringLiteral("FINE"), QString::fromLatin1(m_routine));
}
