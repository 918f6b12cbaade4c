#pragma once

#include <QString>

// The one place that knows how logs are named: writers, viewers and reports ask here.

// Folder with a separator at its end; empty means the working folder.
QString logFolder();
void setLogFolder(const QString &folder);

// "MIVEXD" for KorTray, "MIVEMU" for the terminal client, else the program's name in capitals.
QString logProgramCode();

// The log of a kind ("err", "log", "cmn", "pr"). Once a session is known its id and user stand in front.
QString logFilePath(const QString &kind);

// Before the session was known, lines went into a file without its name.
QString logFilePathWithoutSession(const QString &kind);

// All programs of one name that write logs of this kind take this lock.
QString logLockName(const QString &kind);
