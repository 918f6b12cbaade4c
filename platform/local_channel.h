#pragma once

#include <QByteArray>
#include <QString>
#include <functional>
#include <memory>
#include <optional>

namespace platform {

// Programs of one computer talk over a channel that has a name. Each message travels as its length and its bytes.
// Nothing ever comes in from the network.

enum class ChannelUsers {
    OwnUser, // programs of the user who opened it
    Machine // a service with full rights: also the users whom the machine's owner has let in (see ChannelServer)
};

constexpr qsizetype largestChannelMessage = 1 << 20;

// What a server does; all of it runs on the client's own thread. Only `message` has to be there.
struct ChannelHandlers
{
    // The answer; none ends this connection. Runs to its end even when the client has gone meanwhile.
    std::function<std::optional<QByteArray>(const QByteArray &message)> message;
    // What was not a message, or not a whole one, ended its connection: system error code and text.
    std::function<void(int code, const QString &text)> failed;
};

// Serves each client on a thread of its own.
class ChannelServer
{
public:
    // Opens the channel. Raises std::runtime_error when it cannot, also when another program serves that name.
    // On Linux a Machine channel opened by root lets in the members of `group`.
    ChannelServer(const QString &name, ChannelUsers users, ChannelHandlers handlers, const QString &group = {});
    // Takes no more messages and waits for the handlers that still run; their answers go out.
    ~ChannelServer();

    struct Running; // for the implementation only

private:
    std::unique_ptr<Running> m_running;
};

class ChannelClient
{
public:
    ChannelClient() = default;
    ~ChannelClient() { close(); }
    ChannelClient(const ChannelClient &) = delete;
    ChannelClient &operator=(const ChannelClient &) = delete;

    // False at once when nobody serves the name, after the given time when the server is too busy to accept.
    bool open(const QString &name, int milliseconds);
    void close();

    // Answers when the whole message has been handed over: it arrives even when this program ends now.
    bool send(const QByteArray &message);
    // Waits without limit for the answer; none when the connection ended first.
    std::optional<QByteArray> receive();

    int lastError() const { return m_lastError; } // code of the system

private:
    qintptr m_socket = -1;
    int m_lastError = 0;
};

} // namespace platform
