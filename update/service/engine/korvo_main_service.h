#pragma once

#include "platform/service_control.h"
#include "service_engine.h"

#include <memory>

// The service itself: has an engine while it runs, and enters itself among the services of the computer.
class TKorvoMainService
{
public:
    explicit TKorvoMainService(platform::ServiceControl &services = platform::ServiceControl::ofSystem());

    // Serves until the system or the terminal ends the program.
    void run();

    // Installs the service and starts it; a service of that name stays as it is. Raises toolkit::Error when it cannot
    // be installed or does not start, and then leaves nothing behind.
    void install(const QString &program);
    void uninstall();

private:
    platform::ServiceControl &m_services;
    std::unique_ptr<TKorvoSvcMainEngine> m_engine;
};
