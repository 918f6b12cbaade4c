/*
 * Turns errors, traces and other records into tab-separated lines and hands them to the appender.
 * LogError and LogTrace fill a LogLine; WriteLogLine finds the file and its lock by the kind, and
 * the text is composed only once the lock is held. The switch silences LogError alone:
 * WriteLogLine and LogTrace write whatever its state. Switch and error count are atomic, since any
 * thread may log.
 */
#include "log_writer.h"

#include "common/system/program_identity.h"
#include "log_appender.h"
#include "log_files.h"
#include "toolkit/core/error.h"
#include "toolkit/core/format_settings.h"

#include <QDateTime>
#include <QStringList>
#include <atomic>

namespace {

std::atomic_bool enabled = false;
std::atomic_int errors = 0;

// Eleven columns, in the same order as the fields in compose; a change to one needs the same
// change in the other.
const QString header =
    QStringLiteral("TR\tLIVELLO\tDATA\tORA\tUTENTE\tAMBIENTE\tDESCRIZIONE\tDATI\tPMTXML\tSTACK\tVERSIONE");

QString textOr(const QString &text, const char *substitute)
{
    return text.isEmpty() ? QString::fromLatin1(substitute) : text;
}

// The system reads a file whenever it is asked for the local time. Zones change their distance from UTC at full
// quarters of an hour only, so it is asked once for each.
QDateTime localNow()
{
    struct Offset
    {
        qint64 quarter = -1;
        int seconds = 0;
    };
    // One for each thread, so no lock is needed. The quarter -1 matches no present time, so the
    // first call asks the system.
    thread_local Offset offset;
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    const qint64 quarter = now / (15 * 60 * 1000);
    // 900000 milliseconds make a quarter: 10:00:00 and 10:14:59 share one answer, 10:15:00 asks
    // again.
    if (offset.quarter != quarter)
        offset = {quarter, QDateTime::fromMSecsSinceEpoch(now).offsetFromUtc()};
    return QDateTime::fromMSecsSinceEpoch(now, Qt::OffsetFromUTC, offset.seconds);
}

QString compose(const LogLine &line)
{
    const QDateTime now = localNow();
    const toolkit::FormatSettings &format = toolkit::FormatSettings::current();
    const SessionIdentity session = sessionIdentity();
    // KorTray reports the versions of its graphic part, other programs their own.
    const ProgramVersions versions =
        programFileName() == QLatin1String("KorTray.exe") ? graphicVersions() : programVersions();
    const QStringList fields = {
        line.recordType,
        textOr(line.level, "0"),
        formatDate(QStringLiteral("dd/mm/yyyy"), now, format),
        formatDate(QStringLiteral("hh:nn:ss:zzz"), now, format),
        session.user,
        session.environment,
        line.description,
        line.data,
        QStringLiteral("-1"),
        textOr(line.stack, "0-0"),
        versions.version + QLatin1Char(' ') + versions.buildDate,
    };
    return fields.join(QLatin1Char('\t'));
}

} // namespace

void WriteLogLine(const LogLine &line)
{
    LogTarget target;
    target.path = logFilePath(line.fileKind);
    target.pathWithoutSession = logFilePathWithoutSession(line.fileKind);
    target.lockNames = {logLockName(line.fileKind)};
    target.rolledEnding = QStringLiteral(".BAK");
    target.header = header;
    // Capturing by reference is enough: appendLogLine calls this before it returns or not at all.
    appendLogLine(target, [&line] { return compose(line); });
}

bool logEnabled()
{
    return enabled;
}

void setLogEnabled(bool on)
{
    enabled = on;
}

int errorCount()
{
    return errors;
}

void setErrorCount(int count)
{
    errors = count;
}

void LogError(const QString &routine, const QString &category, const QString &windowCode, const std::exception *error)
{
    // The error count stands still as well while the log is off.
    if (!enabled)
        return;
    LogLine line;
    line.recordType = QStringLiteral("RGERR");
    line.description = routine;
    line.data = error ? category + QLatin1Char('|') + toolkit::errorText(*error) : category;
    line.stack = windowCode;
    // Counted up first, in one atomic step: after setErrorCount(4) the next line has level 5, and
    // two threads never get the same number from it. A line that is lost later has used its
    // number.
    line.level = QString::number(++errors);
    line.fileKind = QStringLiteral("err");
    WriteLogLine(line);
}

void LogTrace(const QString &phase, const QString &routine)
{
    WriteLogLine({.recordType = QStringLiteral("RGPR"),
        .description = routine,
        .data = phase,
        .fileKind = QStringLiteral("pr")});
}
