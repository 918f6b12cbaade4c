#include "korvo_main_service.h"

#include "toolkit/core/error.h"
#include "update/common/service_names.h"

using namespace Qt::StringLiterals;

TKorvoMainService::TKorvoMainService(platform::ServiceControl &services)
    : m_services(services)
{
}

void TKorvoMainService::run()
{
    platform::runService(
        [this] { m_engine = std::make_unique<TKorvoSvcMainEngine>(true); }, [this] { m_engine.reset(); });
}

void TKorvoMainService::install(const QString &program)
{
    const QString name = ServiceNames::service;
    if (m_services.state(name) != platform::ServiceState::None)
        return;
    m_services.install({.name = name,
        .displayName = u"Korvo Upgrade Service"_s,
        .description = u"Korvo Application - Main Control Service for Update."_s,
        .program = program,
        .clients = ServiceNames::clientGroup});
    if (m_services.start(name))
        return;
    m_services.stop(name);
    m_services.remove(name);
    throw toolkit::Error(u"Error activating "_s + name);
}

void TKorvoMainService::uninstall()
{
    const QString name = ServiceNames::service;
    m_services.stop(name);
    m_services.remove(name);
}
