#include "mail_program.h"

#include <QProcess>
#include <QStandardPaths>

namespace platform {

bool openMailDraft(const MailDraft &draft)
{
    const QString program = QStandardPaths::findExecutable(QStringLiteral("xdg-email"));
    if (program.isEmpty())
        return false;
    QStringList arguments{
        QStringLiteral("--utf8"), QStringLiteral("--subject"), draft.subject, QStringLiteral("--body"), draft.body};
    for (const QString &file : draft.attachments)
        arguments << QStringLiteral("--attach") << file;

    // It ends at once when it finds no mail program, and with some programs only when the user closes them: then it
    // goes on without us.
    auto *process = new QProcess;
    QObject::connect(process, &QProcess::finished, process, &QObject::deleteLater);
    QObject::connect(process, &QProcess::errorOccurred, process, &QObject::deleteLater);
    process->start(program, arguments + draft.recipients);
    constexpr int Milliseconds = 3000;
    return process->waitForStarted() && (!process->waitForFinished(Milliseconds) || process->exitCode() == 0);
}

} // namespace platform
