#include "service_client.h"

#include "common/log/log_writer.h"
#include "service_names.h"

using namespace Qt::StringLiterals;

ServiceClient::ServiceClient(const QString &routine)
    : m_routine(routine)
{
}

bool ServiceClient::connect(int milliseconds)
{
    return m_channel.open(ServiceNames::channel, milliseconds);
}

bool ServiceClient::send(const ServiceMessage &request)
{
    return m_channel.send(request.toBytes());
}

ServiceAnswer ServiceClient::ask(const ServiceMessage &request)
{
    const std::optional<ServiceMessage> answer = send(request) ? receive() : std::nullopt;
    if (!answer)
        return {ServiceAnswer::Kind::NotValid, {}};
    const QString response = answer->values.value(ServiceNames::response);
    const QString text = answer->values.value(ServiceNames::responseText);
    log(u"Synchronous Response with ID: "_s + answer->id);
    log(u"Response: String "_s + response);
    log(u"MSG : "_s + text + u' ');
    const bool done = response.trimmed().compare(ServiceNames::ok, Qt::CaseInsensitive) == 0;
    return {done ? ServiceAnswer::Kind::Done : ServiceAnswer::Kind::Refused, text};
}

std::optional<ServiceMessage> ServiceClient::receive()
{
    const std::optional<QByteArray> bytes = m_channel.receive();
    return bytes ? ServiceMessage::fromBytes(*bytes) : std::nullopt;
}

void ServiceClient::log(const QString &text) const
{
    WriteLogLine({.recordType = u"INFO"_s, .description = m_routine, .data = text});
}
