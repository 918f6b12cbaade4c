#pragma once

#include "service_control.h"

namespace platform {

// Services as units of systemd, through its program "systemctl".
class SystemdServices : public ServiceControl
{
public:
    explicit SystemdServices(const QString &unitFolder = QStringLiteral("/etc/systemd/system"));

    ServiceState state(const QString &name) override;
    QString programPath(const QString &name) override;
    bool start(const QString &name) override;
    bool stop(const QString &name) override;
    void install(const ServiceDescription &service) override;
    void remove(const QString &name) override;

private:
    QString unitPath(const QString &name) const;

    QString m_unitFolder;
};

} // namespace platform
