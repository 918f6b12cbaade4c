#include "systemd_services_linux.h"

#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QSaveFile>
#include <stdexcept>

namespace platform {
namespace {

std::runtime_error failure(const QString &what, const QString &why)
{
    const QString text = what + QStringLiteral(": ") + why;
    return std::runtime_error(text.toStdString());
}

struct Result
{
    bool done = false;
    QString output;
    QString error;
};

Result run(const QString &program, const QStringList &arguments)
{
    QProcess process;
    process.start(program, arguments);
    process.waitForFinished(-1);
    if (process.error() == QProcess::FailedToStart)
        return {false, {}, process.errorString()};
    return {process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0,
        QString::fromLocal8Bit(process.readAllStandardOutput()),
        QString::fromLocal8Bit(process.readAllStandardError()).trimmed()};
}

Result systemctl(const QStringList &arguments)
{
    return run(QStringLiteral("systemctl"), arguments);
}

void demand(const QString &program, const QStringList &arguments)
{
    const Result result = run(program, arguments);
    if (!result.done)
        throw failure((QStringList(program) + arguments).join(QLatin1Char(' ')), result.error);
}

QString property(const QString &service, const QString &name)
{
    const Result result =
        systemctl({QStringLiteral("show"), QStringLiteral("--property=") + name, service + QStringLiteral(".service")});
    return result.output.section(QLatin1Char('='), 1).trimmed();
}

QString quotedForUnit(QString text)
{
    text.replace(QLatin1Char('\\'), QStringLiteral("\\\\"));
    text.replace(QLatin1Char('"'), QStringLiteral("\\\""));
    text.replace(QLatin1Char('%'), QStringLiteral("%%"));
    text.replace(QLatin1Char('$'), QStringLiteral("$$"));
    return QLatin1Char('"') + text + QLatin1Char('"');
}

// The programs that the service starts (an installer that replaces the service, say) live on when it stops.
const QString unitText = QStringLiteral(R"([Unit]
Description=%1: %2
After=network.target

[Service]
Type=notify
ExecStart=%3
KillMode=process
Restart=on-failure

[Install]
WantedBy=multi-user.target
)");

} // namespace

SystemdServices::SystemdServices(const QString &unitFolder)
    : m_unitFolder(unitFolder)
{
}

QString SystemdServices::unitPath(const QString &name) const
{
    return m_unitFolder + QLatin1Char('/') + name + QStringLiteral(".service");
}

ServiceState SystemdServices::state(const QString &name)
{
    if (property(name, QStringLiteral("LoadState")) != QStringLiteral("loaded"))
        return ServiceState::None;
    const QString state = property(name, QStringLiteral("ActiveState"));
    if (state == QStringLiteral("active"))
        return ServiceState::Running;
    if (state == QStringLiteral("activating") || state == QStringLiteral("reloading"))
        return ServiceState::StartPending;
    return state == QStringLiteral("deactivating") ? ServiceState::StopPending : ServiceState::Stopped;
}

QString SystemdServices::programPath(const QString &name)
{
    // { path=/opt/korvo/KorvoSvc ; argv[]=… }
    static const QRegularExpression path(QStringLiteral("path=(.*?) ;"));
    return path.match(property(name, QStringLiteral("ExecStart"))).captured(1);
}

bool SystemdServices::start(const QString &name)
{
    systemctl({QStringLiteral("start"), name + QStringLiteral(".service")});
    return state(name) == ServiceState::Running;
}

bool SystemdServices::stop(const QString &name)
{
    systemctl({QStringLiteral("stop"), name + QStringLiteral(".service")});
    return state(name) == ServiceState::Stopped;
}

void SystemdServices::install(const ServiceDescription &service)
{
    const QString running = systemctl({QStringLiteral("is-system-running")}).output.trimmed();
    if (running.isEmpty() || running == QStringLiteral("offline"))
        throw std::runtime_error("This computer does not run systemd, so no service can be installed. "
                                 "Start the program from a terminal instead.");
    if (!service.clients.isEmpty())
        demand(QStringLiteral("groupadd"), {QStringLiteral("--force"), QStringLiteral("--system"), service.clients});

    QSaveFile unit(unitPath(service.name));
    const QString text = unitText.arg(service.displayName, service.description, quotedForUnit(service.program));
    if (!unit.open(QFile::WriteOnly) || unit.write(text.toUtf8()) < 0 || !unit.commit())
        throw failure(unit.fileName(), unit.errorString());
    demand(QStringLiteral("systemctl"), {QStringLiteral("daemon-reload")});
    demand(QStringLiteral("systemctl"), {QStringLiteral("enable"), service.name + QStringLiteral(".service")});
}

void SystemdServices::remove(const QString &name)
{
    systemctl({QStringLiteral("disable"), name + QStringLiteral(".service")});
    QFile unit(unitPath(name));
    if (unit.exists() && !unit.remove())
        throw failure(unit.fileName(), unit.errorString());
    demand(QStringLiteral("systemctl"), {QStringLiteral("daemon-reload")});
}

ServiceControl &ServiceControl::ofSystem()
{
    static SystemdServices services;
    return services;
}

} // namespace platform
