#pragma once

#include "platform/process_table.h"

// The processes that live and die together. Each is known by its number and the moment it started, so that another
// program that was given the number later is neither taken for it nor ended in its place.
class ProcessWatch
{
public:
    struct Watched
    {
        QString name;
        qint64 id;
        std::optional<platform::Process> process = {}; // none until the system has told
    };

    void add(const QString &name, qint64 id); // 0 is left out
    bool isEmpty() const { return m_watched.empty(); }

    // What the system cannot tell counts as running.
    std::vector<Watched> findDead();
    // Answers those that could not be ended, the dead ones among them.
    std::vector<Watched> endAll();

private:
    std::vector<Watched> m_watched;
};
