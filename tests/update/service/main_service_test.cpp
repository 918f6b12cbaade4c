#include "update/service/engine/korvo_main_service.h"

#include "toolkit/core/error.h"

#include <gmock/gmock.h>

using platform::ServiceState;

namespace {

// The services of a computer that has one at most.
class OneService : public platform::ServiceControl
{
public:
    ServiceState state(const QString &) override { return m_state; }
    QString programPath(const QString &) override { return installed.program; }
    bool start(const QString &) override
    {
        m_state = starts ? ServiceState::Running : ServiceState::Stopped;
        return starts;
    }
    bool stop(const QString &) override
    {
        m_state = ServiceState::Stopped;
        return true;
    }
    void install(const platform::ServiceDescription &service) override
    {
        installed = service;
        m_state = ServiceState::Stopped;
    }
    void remove(const QString &) override { m_state = ServiceState::None; }

    bool starts = true;
    platform::ServiceDescription installed;

private:
    ServiceState m_state = ServiceState::None;
};

} // namespace

TEST(MainService, InstallsItselfOnceAndStarts)
{
    OneService services;
    TKorvoMainService service(services);
    service.install("/opt/korvo/KorvoSvc");
    EXPECT_EQ(services.state({}), ServiceState::Running);
    EXPECT_EQ(services.installed.name, "KorvoMainService");
    service.install("/opt/second/KorvoSvc");
    EXPECT_EQ(services.installed.program, "/opt/korvo/KorvoSvc");
    service.uninstall();
    EXPECT_EQ(services.state({}), ServiceState::None);
}

TEST(MainService, LeavesNothingBehindWhenItDoesNotStart)
{
    OneService services;
    services.starts = false;
    try {
        TKorvoMainService(services).install("/opt/korvo/KorvoSvc");
        FAIL();
    } catch (const toolkit::Error &error) {
        EXPECT_STREQ(error.what(), "Error activating KorvoMainService");
    }
    EXPECT_EQ(services.state({}), ServiceState::None);
}
