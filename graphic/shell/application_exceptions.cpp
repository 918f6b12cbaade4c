/*
 * Turns an uncaught exception into a log entry and, when it belongs to a visible component of the
 * active card, into an error report for the user. reportApplicationException picks the path: off
 * the main thread, without a live active card or during another report it just logs; otherwise
 * reportInCard examines the widget that was receiving the event.
 */
#include "application_exceptions.h"

#include "card_error_report.h"
#include "card_window.h"
#include "common/log/log_writer.h"
#include "common/messages/message_service.h"
#include "graphic/card/section_page.h"
#include "graphic/card/section_page_control.h"
#include "toolkit/application/program_application.h"
#include "toolkit/core/liveness.h"

#include <QScopedValueRollback>
#include <QThread>

using toolkit::isAlive;

namespace {

void log(const QString &what, const std::exception &error)
{
    LogError(QStringLiteral("TStartForm.ApplicationException"), what, {}, &error);
}

// Sections are all of one class: their title tells more.
QString describe(const QWidget &sender)
{
    const QString name = QString::fromLatin1(sender.metaObject()->className());
    const auto *control = dynamic_cast<const tSchedaPageControl *>(&sender);
    const tSchedaTabSheet *page = control ? control->activeSheet() : nullptr;
    return page ? name + QLatin1Char(' ') + page->Caption() : name;
}

void reportInCard(const TFrmScheda &card, const std::exception &error)
{
    auto *sender = qobject_cast<QWidget *>(toolkit::ProgramApplication::eventReceiver());
    if (!isAlive(sender)) {
        log(QStringLiteral("Eccezione gestita (Sender non valido)"), error);
        return;
    }
    if (!sender->isVisible()) {
        log(QStringLiteral("Eccezione gestita per ") + describe(*sender), error);
        return;
    }
    log(QStringLiteral("Inviato da: ") + describe(*sender), error);
    // An event received by the card window itself is logged but not offered for a report, and
    // neither is anything in silent mode.
    if (!qobject_cast<TFrmScheda *>(sender) && !silentMode())
        SendErrorReport(card, &error);
}

} // namespace

void reportApplicationException(const std::exception &error)
{
    // A report may run an event loop of its own, in which a further exception would come back
    // here; the flag sends that one to the log instead of opening a second report.
    static bool reporting = false;
    const bool onMainThread = QThread::currentThread() == qApp->thread();
    const auto *card = onMainThread ? qobject_cast<TFrmScheda *>(QApplication::activeWindow()) : nullptr;
    if (reporting || !isAlive(card)) {
        log(QStringLiteral("Generico"), error);
    } else {
        const QScopedValueRollback<bool> once(reporting, true);
        try {
            reportInCard(*card, error);
        } catch (const std::exception &second) {
            log(QStringLiteral("Errore Generale Applicazione!! - Gestito"), second);
        }
    }
    setErrorCount(0);
}
