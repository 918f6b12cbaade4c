#include "common/functions/function_groups.h"
#include "common/hostlink/host_message.h"
#include "common/messages/message_service.h"
#include "common/text/translated_texts.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/request_counters.h"
#include "graphic_session.h"
#include "section_page.h"
#include "toolkit/application/pump_until.h"
#include "toolkit/core/liveness.h"
#include "window_numbers.h"

#include <memory>

namespace {

constexpr int CallSeconds = 180;
const QString EmptyAnswer = QStringLiteral("*");

// Ten fields: type and parameter together, then the code, of up to five objects.
QStringList objectFields(const QList<ObjectKey> &objects)
{
    QStringList fields;
    for (int i = 0; i < HostMessage::ObjectFields / 2; ++i) {
        const ObjectKey object = objects.value(i);
        fields << object.type + object.parameter << object.code;
    }
    return fields;
}

} // namespace

QString TFrmScheda::GetSynchronousXml(const CardRequest &asked)
{
    if (asked.function.isEmpty())
        return {};
    CardRequest request = asked;
    const QString input = GetFunctionKeyValue(request.function, QStringLiteral("INPUT"));
    request.function.remove(QStringLiteral("INPUT(") + input + QLatin1Char(')'));
    request.function = SolveFormula(request.function, GetLastFocusedSheet(), ttText);
    request.xml.prepend(input);
    const bool blocks = request.lock && request.type != strIndirect;
    return blocks ? callHost(request) : waitForAnswer(request);
}

// Nothing else of the card runs until the answer is there.
QString TFrmScheda::callHost(const CardRequest &request)
{
    CardHost &host = *GraphicSession::current().host;
    if (host.WaitForHide)
        return {};
    m_counters->sent();
    const QString answer = host.SyncCall({.id = QStringLiteral("H%1;M%2").arg(handle()).arg(int(AnswerForSection)),
        .function = request.function,
        .xml = request.xml,
        .seconds = request.seconds > 0 ? request.seconds : CallSeconds,
        .trace = true,
        .objects = objectFields(request.objects).join(QLatin1Char('|'))});
    m_counters->answered();
    return answer;
}

// The answer comes the way of a section's answer, to a page that nobody sees; the card lives on meanwhile.
QString TFrmScheda::waitForAnswer(CardRequest request)
{
    GraphicSession &session = GraphicSession::current();
    const QPointer<TFrmScheda> self(this);
    const auto page = std::make_unique<tSchedaTabSheet>(nullptr, this);
    const QPointer<tSchedaTabSheet> receiver(page.get());
    page->fRequestId = RequestId{handle(), AnswerForSection, page->IdentString}.toText();
    request.function.replace(
        QLatin1String("*CallerId()"), QStringLiteral("*CallerId(%1)").arg(page->fRequestId), Qt::CaseInsensitive);
    m_requests.add({.fID = page->fRequestId,
        .fSheet = receiver,
        .fForSheet = true,
        .fProce = &TFrmScheda::GetSynchronousXmlResponse});
    m_counters->sent();
    session.host->SendSocketImmediate(
        HostMessage{.kind = request.type == strDirect ? page->fRequestId : QStringLiteral("ACTION"),
            .function = request.function,
            .objects = objectFields(request.objects),
            .stackCode = gCodFinestra,
            .payload = request.xml}
            .toText(),
        true);

    const bool answered = toolkit::pumpUntil(
        [&] {
            session.host->Dispatch();
            return !toolkit::isAlive(self) || !receiver->Xml.isEmpty();
        },
        request.seconds * session.modes.timeOutFactor * 1000);
    if (!answered && request.seconds > 0) // otherwise the program is ending
        UI_ShowMessage(translatedTexts()
                           .GetStringByNameDef(QStringLiteral("DLP.0312"),
                               QStringLiteral("Tempo di attesa superato per la funzione %s"))
                           .replace(QLatin1String("%s"), request.function));
    if (!toolkit::isAlive(self))
        return {};
    if (request.toForeground) {
        raise();
        activateWindow();
    }
    return page->Xml == EmptyAnswer ? QString() : page->Xml;
}

void TFrmScheda::GetSynchronousXmlResponse(tSchedaTabSheet *page, const QString &xml, const QString &, const QString &)
{
    page->Xml = xml.isEmpty() ? EmptyAnswer : xml; // an empty answer ends the wait too
    SetBusy(false);
}
