#include "common/hostlink/host_message.h"
#include "graphic/card/graphic_session.h"
#include "main_form.h"

#include <QCoreApplication>

// The desktop's resources are used up: a new KorTray takes over, with the same start. It needs this one's port, so it
// waits for its end.
void TMainForm::RestartModule()
{
    // Only what the host has sent counts here, also where it keeps the variables itself.
    const QString home = GraphicSession::current().clientVariables.value(QStringLiteral("*SFunction"));
    m_successorArguments = QCoreApplication::arguments().mid(1)
        << QStringLiteral("/SFUNCTION=") + ResolveClientVariables(home);
    end();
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
