#include "common/hostlink/host_message.h"
#include "main_form.h"

#include <QCoreApplication>
#include <QProcess>

// The desktop's resources are used up: a new KorTray takes over, with the same start.
void TMainForm::RestartModule()
{
    QStringList arguments = QCoreApplication::arguments().mid(1);
    const QString home = ResolveClientVariables(clientVariable(QStringLiteral("*SFunction")));
    arguments << QStringLiteral("/SFUNCTION=") + home;
    QProcess::startDetached(QCoreApplication::applicationFilePath(), arguments);
    m_finished = true;
    emit finished();
}

// Where the host allows it, it restarts all of its modules together.
void TMainForm::RequestHostRestart()
{
    for (const char *step : {"SER.STS", "SER.EXN"}) {
        const QString method = QString::fromLatin1(step);
        SendSocketImmediate(HostMessage{.kind = QStringLiteral("ACTION"),
                                .function = QStringLiteral("F(INT;JA_00_10;%1) 1(J1;MNU;%1)").arg(method)}
                                .toText(),
            true);
    }
}
