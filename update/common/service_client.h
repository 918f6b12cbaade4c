#pragma once

#include "platform/local_channel.h"
#include "service_message.h"

// How the upgrade service answered a request, or why it did not.
struct ServiceAnswer
{
    enum class Kind { NotConnected, NotValid, Done, Refused };
    Kind kind = Kind::NotConnected;
    QString text; // the service's own; empty when there was no answer

    explicit operator bool() const { return kind == Kind::Done; }
};

// Asks the upgrade service of this computer, one request after the other. Steps are logged under the name of the
// routine that asks.
class ServiceClient
{
public:
    explicit ServiceClient(const QString &routine);

    // False when nobody serves, or when the service is too busy to accept for that long.
    bool connect(int milliseconds);
    int lastError() const { return m_channel.lastError(); } // for GetSystemErrorText

    // Waits without limit: the service answers when the step is done.
    ServiceAnswer ask(const ServiceMessage &request);

    // For steps whose end the program does not live to see: once this is true the service will carry them out.
    bool send(const ServiceMessage &request);

private:
    std::optional<ServiceMessage> receive();
    void log(const QString &text) const;

    QString m_routine;
    platform::ChannelClient m_channel;
};
