#pragma once

#include <QString>

// Notes the begin and the end of a routine in the trace log while routines are traced; a setting of the program.
class RoutineTrace
{
public:
    explicit RoutineTrace(const char *routine);
    ~RoutineTrace();
    RoutineTrace(const RoutineTrace &) = delete;
    RoutineTrace &operator=(const RoutineTrace &) = delete;

    static void setEnabled(bool enabled);

private:
    const char *m_routine; // none: nothing is traced
};
