/*
 * Turns requests sent and answers received into a position of the progress bar and a line of
 * status text. Both events move the bar and rewrite the text. The bar measures only what came
 * after m_start, while the text keeps the totals until reset(). A timer ends a run of the bar when
 * answers have stopped coming and none is outstanding.
 */
#include "request_counters.h"

#include "card_controls.h"
#include "common/text/translated_texts.h"

namespace {

constexpr int FinishMilliseconds = 1500;

} // namespace

RequestCounters::RequestCounters(CardControls &controls, const bool &quiet)
    : m_controls(controls)
    , m_quiet(quiet)
{
    m_finish.setInterval(FinishMilliseconds);
    connect(&m_finish, &QTimer::timeout, this, [this] {
        if (!isComplete())
            return;
        m_finish.stop();
        // After 5 of 5 answers the next run starts from 5, so a sixth request counts as 0 of 1 and
        // not as 5 of 6.
        m_start = m_requests;
        m_controls.showProgress(0);
    });
}

void RequestCounters::sent()
{
    ++m_requests;
    m_finish.stop();
    moveBar();
    showStatus();
}

void RequestCounters::answered()
{
    // A late answer that arrives after reset() finds 0 of 0 and is ignored.
    if (m_answers >= m_requests)
        return;
    ++m_answers;
    moveBar();
    m_finish.start();
    showStatus();
    if (isComplete() && onComplete)
        onComplete();
}

void RequestCounters::reset()
{
    m_requests = m_answers = m_start = 0;
    m_controls.showProgress(0);
}

void RequestCounters::moveBar()
{
    if (m_quiet)
        return;
    const int all = m_requests - m_start;
    const int done = m_answers - m_start;
    // The last of several answers is often the slow one: half way says that something happens.
    const int position = all <= 0 ? 0 : CardControls::ProgressMaximum * done / all;
    // With four requests and no answer the bar stands at an eighth of its maximum, with one answer
    // at a quarter.
    m_controls.showProgress(position == 0 && all > 0 ? CardControls::ProgressMaximum / 2 / all : position);
}

void RequestCounters::showStatus()
{
    const auto text = [](const char *key, const char *standard) {
        return translatedTexts().GetStringByNameDef(QString::fromLatin1(key), QString::fromLatin1(standard));
    };
    m_controls.setStatus(0,
        QStringLiteral("%1 %2 / %3 %4")
            .arg(text("DLP.0035", "Ricevute"))
            .arg(m_answers)
            .arg(m_requests)
            .arg(text("DLP.0036", "richieste")));
}
