/*
 * Lets a caller send a request to the host and wait for the reply as if it were a plain function
 * call. SyncCall() registers an id in m_waitingCalls, sends the message, then works through the
 * queue until m_replies holds that id or the time is up. CommandFun() sends an action and returns
 * without waiting.
 */
#include "common/hostlink/host_message.h"
#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/text/translated_texts.h"
#include "graphic/card/graphic_session.h"
#include "main_form.h"

#include <QElapsedTimer>
#include <QScopeGuard>
#include <QUuid>
#include <algorithm>

namespace {

constexpr double WithoutLimit = 999; // seconds
constexpr int ShortWait = 4000; // milliseconds, where no time is given
constexpr int ToldSeconds = 180; // longer waits that end without an answer are told to the user

QString callMessage(const QString &id, const HostRequest &request)
{
    // Blank fields stand in for missing objects, so that the fields after them keep their places.
    const QString objects = request.objects.isEmpty()
        ? QStringList(HostMessage::ObjectFields, QStringLiteral(" ")).join(QLatin1Char('|'))
        : request.objects;
    return QStringLiteral("|SXM[") + id + QStringLiteral("]|") + request.function + QLatin1Char('|') + objects
        + QStringLiteral("|0-0|") + request.xml;
}

} // namespace

// Blocks the calling thread without events, so nothing else of the program runs meanwhile. Only the queue is looked at,
// for answers to waiting calls.
QString TMainForm::SyncCall(const HostRequest &request)
{
    if (request.function.isEmpty() || m_finished)
        return {};
    return guarded("tMainForm.SyncCall", [&]() -> QString {
        const bool adaptive = request.id.startsWith(QLatin1String("I_"));
        double seconds = request.seconds;
        // Each adaptive call that ends without an answer raises the divisor, so later ones wait
        // less: 10 seconds become 5 at a divisor of 2.
        if (seconds > 0 && adaptive)
            seconds = std::max(0.1, seconds / m_adaptiveDivisor);
        seconds *= GraphicSession::current().modes.timeOutFactor;

        // The added UUID keeps two calls with the same request id apart.
        const QString id = request.id.toUpper() + QUuid::createUuid().toString().toUpper();
        m_waitingCalls << id;
        // Runs on every way out, also when an exception passes. The id goes first, so Dispatch()
        // no longer finds this call waiting.
        const auto done = qScopeGuard([&] {
            m_waitingCalls.removeOne(id);
            m_replies.remove(id);
            Dispatch(); // what was held back meanwhile
        });
        SendSocketImmediate(callMessage(id, request), request.trace);

        QElapsedTimer elapsed;
        elapsed.start();
        const qint64 limit = seconds <= 0 ? ShortWait : qint64(seconds * 1000);
        while (!m_replies.contains(id) && !m_finished) {
            // The factor is already included: 500 seconds with a factor of 2 make 1000, which
            // waits without limit.
            if (seconds < WithoutLimit && elapsed.elapsed() >= limit)
                break;
            m_queue.waitForNew(10);
            ProcessaXml();
        }
        const bool answered = m_replies.contains(id);
        if (!answered && seconds > 0 && adaptive)
            ++m_adaptiveDivisor;
        if (!answered && request.seconds > ToldSeconds && !m_finished)
            UI_ShowMessage(translatedTexts()
                               .GetStringByNameDef(
                                   QStringLiteral("DLP.0312"), QStringLiteral("Nessuna risposta dal server per: %s"))
                               .replace(QLatin1String("%s"), request.function));
        const QString reply = m_replies.value(id);
        // A lone "*" is given back as an empty text, which is also what a call without an answer
        // returns.
        return reply == QLatin1String("*") ? QString() : reply;
    });
}

QString TMainForm::CommandFun(const HostRequest &request)
{
    SendSocketImmediate(
        HostMessage{.kind = QStringLiteral("ACTION"), .function = request.function, .payload = request.xml}.toText(),
        request.trace);
    return request.function;
}
