#pragma once

#include "platform/process_table.h"

// Processes that exist only in the test. While it lives, everything that asks for processes or ends them by
// name meets these and never a real one.
class ProcessStandIn : public platform::ProcessTable
{
public:
    ProcessStandIn() { setCurrent(this); }
    ~ProcessStandIn() override { setCurrent(nullptr); }

    // Answers the process, so that a test can look for it in `ended`.
    platform::Process add(const QString &path)
    {
        running.push_back({nextId++, 1, path});
        return running.back();
    }

    Found find(qint64 id) const override
    {
        for (const platform::Process &process : running) {
            if (process.id == id)
                return {State::Running, process};
        }
        return {State::Gone, {}};
    }
    std::vector<platform::Process> processes() const override { return running; }
    bool end(const platform::Process &process) override
    {
        if (!std::erase(running, process))
            return false;
        ended.push_back(process);
        return true;
    }

    std::vector<platform::Process> running;
    std::vector<platform::Process> ended;

private:
    qint64 nextId = 1'000'000'000; // above what a system gives
};
