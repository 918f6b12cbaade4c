/*
 * Writes how long a step of a card took as a line of nine columns, described by the first line of
 * the file. It shares the "pr" file with the routine traces but has its own header and rolled
 * ending. The caller only supplies the start; the end is taken when the line is composed.
 */
#include "performance_log.h"

#include "common/card/sheet_types.h"
#include "log_appender.h"
#include "log_files.h"
#include "toolkit/core/format_settings.h"

#include <QStringList>

namespace {

// Title, code, object type and width of each column.
const char header[] =
    "IdScheda(IDSCH|**|100)\tIdComponente(IDCOMP|**|100)\tComponente(COMP|J1GRA|15)\tTitolo(TIT||100)\t"
    "Descrizione(DESC||100)\tFunzione(FUNZ|J1FUN|256)\tDurata in millisecondi(TIME|NR|15)\t"
    "Data(DATA|D8*YYMD|10)\tOra(ORA|**|15)";

QString compose(const PerformanceLine &line)
{
    // Must follow the order of the columns in the header.
    const QStringList fields = {
        line.cardId,
        line.componentId,
        UI_SheetTypeToLogStr(UI_StrToSheetType(line.componentTag)),
        line.title,
        line.description,
        line.function,
        QString::number(line.start.msecsTo(QDateTime::currentDateTime())),
        toolkit::formatDate(QStringLiteral("yyyymmdd"), line.start),
        toolkit::formatDate(QStringLiteral("hh:nn:ss:zzz"), line.start),
    };
    return fields.join(u'\t');
}

} // namespace

void UI_PerformanceLog(const PerformanceLine &line)
{
    const QString kind = QStringLiteral("pr");
    LogTarget target;
    target.path = logFilePath(kind);
    target.pathWithoutSession = logFilePathWithoutSession(kind);
    // Traces go into the same file, so their lock is needed too; always in this order.
    target.lockNames = {logLockName(QStringLiteral("PrFun")), logLockName(kind)};
    // "MIVEXD.PR" rolls to "MIVEXD.PR.PRBAK" here, but to "MIVEXD.PR.BAK" when a trace finds it
    // too large.
    target.rolledEnding = QStringLiteral(".PRBAK");
    target.header = QString::fromLatin1(header);
    appendLogLine(target, [&line] { return compose(line); });
}
