/*
 * Remembers on a page what was started and when, and later hands that mark to the performance log.
 * A page holds a single mark: a new one replaces the old, and a note for another item or phase
 * writes nothing.
 */
#include "performance_marks.h"

#include "common/log/performance_log.h"
#include "graphic_session.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"

namespace {

bool isWanted(tSchedaTabSheet *page)
{
    return GraphicSession::current().display.performanceLog && toolkit::isAlive(page);
}

} // namespace

void markPerformance(tSchedaTabSheet *page, const QString &itemName, const char *phase, const QString &function)
{
    if (!isWanted(page))
        return;
    // Line breaks are taken out so that the function stays on one line.
    const QString line = QString(function).remove(QLatin1Char('\r')).remove(QLatin1Char('\n'));
    page->PerfInstant = {page->IdScheda(), page->IdComponente(), itemName, QString::fromLatin1(phase), line,
        QDateTime::currentDateTime()};
}

void notePerformance(tSchedaTabSheet *page, const QString &itemName, const char *phase, const char *otherPhase)
{
    if (!isWanted(page))
        return;
    const tSheetInstant &mark = page->PerfInstant;
    const bool isPhase = mark.Msg == QLatin1String(phase) || mark.Msg == QLatin1String(otherPhase);
    // The time handed over is that of the mark, not of this call.
    if (isPhase && mark.ItemName == itemName)
        UI_PerformanceLog({mark.IdScheda, mark.IdComp, itemName, page->Title, mark.Msg, mark.Fnz, mark.Instant});
}
