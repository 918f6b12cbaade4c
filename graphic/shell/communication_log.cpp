/*
 * Writes traffic with the host to the log; living DispatcherRun objects raise a shared depth that
 * logTraffic turns into an indent.
 */
#include "communication_log.h"

#include "common/log/log_writer.h"

#include <atomic>

namespace {

constexpr int LongestLogged = 512;

std::atomic_int depth = 0;

} // namespace

void WriteComLog(const QString &text, const QString &routine)
{
    WriteLogLine({.recordType = QStringLiteral("RGCMN"),
        .description = routine,
        .data = text,
        .level = QStringLiteral("1"),
        .fileKind = QStringLiteral("cmn")});
}

void logTraffic(const QString &message, const char *direction)
{
    // Read once, so number and indent agree if another thread changes the depth: 2 gives "2" and
    // four spaces.
    const int runs = depth;
    WriteComLog(message.left(LongestLogged),
        QString::number(runs) + QString(runs + 2, QLatin1Char(' ')) + QLatin1String(direction));
}

DispatcherRun::DispatcherRun()
{
    ++depth;
}

DispatcherRun::~DispatcherRun()
{
    --depth;
}
