#pragma once

#include "update/common/service_message.h"

#include <QProcess>

// The real program, as a process that can be killed.
class ServiceProcess
{
public:
    ~ServiceProcess() { kill(); }

    static QString program();

    // Answers once the service can be asked.
    void start();
    void kill();
    // As the system ends it; answers its exit code.
    int end();
    // Hands a request over without waiting for its answer.
    void order(const ServiceMessage &request) const;

private:
    QProcess m_process;
};
