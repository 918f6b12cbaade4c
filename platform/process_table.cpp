#include "process_table.h"

#include <QCoreApplication>
#include <atomic>

namespace platform {
namespace {

QString comparable(QString path)
{
    return path.replace(u'\\', u'/').toLower();
}

std::atomic<ProcessTable *> standIn = nullptr;

} // namespace

ProcessTable &ProcessTable::current()
{
    ProcessTable *const table = standIn;
    return table ? *table : system();
}

void ProcessTable::setCurrent(ProcessTable *table)
{
    standIn = table;
}

QString Process::name() const
{
    return path.section(u'/', -1).section(u'\\', -1);
}

bool ProcessTable::isRunning(const Process &process) const
{
    const Found found = find(process.id);
    return found.state == State::Unknown || (found.state == State::Running && found.process == process);
}

std::vector<Process> ProcessTable::named(const QString &text) const
{
    const QString wanted = comparable(text.trimmed());
    if (wanted.isEmpty())
        return {};
    const bool inWholePath = wanted.contains(u'/');
    std::vector<Process> matches = processes();
    std::erase_if(matches, [&](const Process &process) {
        QString text = comparable(inWholePath ? process.path : process.name());
        if (!process.name().contains(u'.'))
            text += QStringLiteral(".exe");
        return !text.contains(wanted);
    });
    return matches;
}

bool ProcessTable::endAll(const QString &text)
{
    const std::vector<Process> matches = named(text);
    for (const Process &process : matches) {
        if (process.id != QCoreApplication::applicationPid())
            end(process);
    }
    return !matches.empty();
}

} // namespace platform
