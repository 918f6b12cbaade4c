#pragma once

#include <QString>
#include <exception>

// One line of the tab-separated logs that the programs of this system share.
struct LogLine
{
    QString recordType; // "RGERR" errors, "RGPR" traces, "RGCMN" host traffic, "RGLOG" events, "INFO" steps
    QString description;
    QString data;
    QString stack = {}; // a card's stack code; "0-0" when empty
    QString level = {}; // "0" when empty
    QString fileKind = QStringLiteral("log"); // ending of the file: "err", "log", "cmn", "pr"
};

// Appends one line from any thread or program; never raises. A line that cannot be written is lost.
void WriteLogLine(const LogLine &line);

// LogError stays silent until the program has switched the log on.
bool logEnabled();
void setLogEnabled(bool enabled);

// Errors logged by this process so far; also the level of the next error line.
int errorCount();
void setErrorCount(int count);

// How every routine reports an exception, under its own name ("TFrmScheda.CaricaXml"), a category or step, and the
// window code of its card. Shows nothing and raises nothing.
void LogError(
    const QString &routine, const QString &category, const QString &windowCode, const std::exception *error = nullptr);

// Notes that a routine begins or ends.
void LogTrace(const QString &phase, const QString &routine);
