/*
 * Holds the watched processes and asks the system's process table about them. An entry is
 * identified when it is added or, failing that, in a later findDead().
 */
#include "process_watch.h"

using platform::Process;
using platform::ProcessTable;

namespace {

void identify(ProcessWatch::Watched &watched)
{
    // Any other state leaves the process unset, so that findDead() asks again in its next round.
    const auto [state, process] = ProcessTable::current().find(watched.id);
    if (state == ProcessTable::State::Running)
        watched.process = process;
    else if (state == ProcessTable::State::Gone)
        watched.process = Process{watched.id, 0, {}}; // whoever has the number later is somebody else
}

} // namespace

void ProcessWatch::add(const QString &name, qint64 id)
{
    if (id == 0)
        return;
    m_watched.push_back({name, id});
    identify(m_watched.back());
}

std::vector<ProcessWatch::Watched> ProcessWatch::findDead()
{
    std::vector<Watched> dead;
    for (Watched &watched : m_watched) {
        if (!watched.process)
            identify(watched);
        if (watched.process && !ProcessTable::current().isRunning(*watched.process))
            dead.push_back(watched);
    }
    return dead;
}

std::vector<ProcessWatch::Watched> ProcessWatch::endAll()
{
    std::vector<Watched> refused;
    ProcessTable &table = ProcessTable::current();
    for (const Watched &watched : m_watched) {
        // The order protects strangers: end() is reached only for a process that was identified
        // and still runs as the same one.
        if (!watched.process || !table.isRunning(*watched.process) || !table.end(*watched.process))
            refused.push_back(watched);
    }
    return refused;
}
