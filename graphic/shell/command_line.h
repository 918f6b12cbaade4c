#pragma once

#include <QString>
#include <QStringList>

// What the host client says when it starts KorTray. Options are recognised by their beginning, in any case of letters;
// of two alike the last one counts. Raises an error for a port that is no number.
struct CommandLine
{
    quint16 ownPort = 6161;
    quint16 hostPort = 6162;
    QString host = QStringLiteral("127.0.0.1");
    QString language;
    QString startFunction; // to run once the session has begun
    QString text; // all arguments, for the log

    static CommandLine fromArguments(const QStringList &arguments);
};
