#pragma once

#include <QString>

// The log of what KorTray and its host say to each other. From any thread.

void WriteComLog(const QString &text, const QString &routine);

// A message on its way ("Socket IN  ->", "Socket OUT <-"), indented by how deep the dispatcher runs at this moment.
void logTraffic(const QString &message, const char *direction);

// Stands for one run of the dispatcher: they nest while a call waits for its answer.
class DispatcherRun
{
public:
    DispatcherRun();
    ~DispatcherRun();
    DispatcherRun(const DispatcherRun &) = delete;
    DispatcherRun &operator=(const DispatcherRun &) = delete;
};
