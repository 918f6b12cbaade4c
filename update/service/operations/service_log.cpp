#include "service_log.h"

#include "common/log/log_writer.h"

void logStep(const QString &text)
{
    WriteLogLine({.recordType = QStringLiteral("INFO"), .description = QStringLiteral("KorvoSvc"), .data = text});
}
