#pragma once

#include <QString>
#include <optional>
#include <vector>

namespace platform {

// One running process. The system gives the numbers of ended processes away again, so a process is known by
// its number together with the moment it started.
struct Process
{
    qint64 id = 0;
    quint64 startTime = 0; // counted by the system's own clock: only to be compared
    QString path; // of the program file, as far as the system tells

    QString name() const;
    bool operator==(const Process &other) const { return id == other.id && startTime == other.startTime; }
};

// The running processes, and their end. Programs ask current(); tests put a stand-in there and so never reach
// a process that they did not start.
class ProcessTable
{
public:
    virtual ~ProcessTable() = default;

    static ProcessTable &current();
    // Null brings the system's table back.
    static void setCurrent(ProcessTable *table);
    static ProcessTable &system();

    enum class State { Running, Gone, Unknown };
    struct Found
    {
        State state = State::Unknown;
        Process process; // filled while it runs
    };
    virtual Found find(qint64 id) const = 0;
    virtual std::vector<Process> processes() const = 0;
    // Ends the process at once, without asking it, and waits until it is gone. False when that is refused.
    virtual bool end(const Process &process) = 0;

    // Whether this very process still runs. A system that does not answer counts as yes.
    bool isRunning(const Process &process) const;

    // All whose file name contains the text, ignoring case; a text with a separator is looked for in the whole
    // path. A program file without extension counts as ".exe", so that "koragg.exe" finds it everywhere.
    std::vector<Process> named(const QString &text) const;
    bool isRunning(const QString &text) const { return !named(text).empty(); }
    // True when there was at least one. The calling program spares itself.
    bool endAll(const QString &text);
};

} // namespace platform
