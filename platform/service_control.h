#pragma once

#include <QString>
#include <functional>

namespace platform {

// The numbers are those of Windows: programs of this system write them into logs and compare them.
enum class ServiceState {
    None = 0, // not installed, or the system has no services
    Stopped = 1,
    StartPending = 2,
    StopPending = 3,
    Running = 4,
    ContinuePending = 5,
    PausePending = 6,
    Paused = 7
};

struct ServiceDescription
{
    QString name;
    QString displayName;
    QString description;
    QString program; // full path; runs with full rights
    QString clients; // Linux: group whose members may talk to it, made when missing
};

// The services of this computer.
class ServiceControl
{
public:
    virtual ~ServiceControl() = default;

    virtual ServiceState state(const QString &name) = 0;
    virtual QString programPath(const QString &name) = 0; // empty when there is no such service

    // Both wait until the state is reached or will not be; answer whether it was.
    virtual bool start(const QString &name) = 0;
    virtual bool stop(const QString &name) = 0;

    // Both raise std::runtime_error with a text for the user.
    virtual void install(const ServiceDescription &service) = 0; // and has it start with the system
    virtual void remove(const QString &name) = 0;

    static ServiceControl &ofSystem();
};

// The life of a service program, also when started from a terminal: runs `start`, tells the system that the service
// runs, waits until system or terminal ends it, and runs `stop`. What `start` raises arrives at the caller.
void runService(const std::function<void()> &start, const std::function<void()> &stop);

} // namespace platform
