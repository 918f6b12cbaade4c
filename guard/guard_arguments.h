#pragma once

#include <QString>
#include <QStringList>

// The guard's command line: "-JAVA:4711 -LOCKFILE:/tmp/lock -STARTCMD:korvogo -STARTPAR:--FILE x -MESSAGE:NO".
struct GuardArguments
{
    // Process numbers; 0 is not watched.
    qint64 java = 0;
    qint64 kortray = 0;
    qint64 koruiclt = 0;

    QString lockFile;
    QString startCommand;
    QString startParameters; // in one text, see platform::splitArguments
    bool showMessage = true;

    static GuardArguments read(const QStringList &arguments);
};
