#include "local_channel.h"

#include "standard_folders.h"

#include <QDir>
#include <QFile>
#include <QtEndian>
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <grp.h>
#include <list>
#include <mutex>
#include <poll.h>
#include <stdexcept>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <system_error>
#include <thread>
#include <unistd.h>

namespace platform {
namespace {

constexpr int withoutLimit = -1;
// Between two parts of one message: whoever stops in the middle must not hold a thread.
constexpr int partMilliseconds = 30000;

// --- where channels stand ---

QString machineFolder()
{
    return StandardFolders::commonApplicationData() + QStringLiteral("/KorvoChannels");
}

QString channelFolder(ChannelUsers users)
{
    if (users == ChannelUsers::OwnUser || geteuid() != 0)
        return StandardFolders::temporary();
    const QString folder = machineFolder();
    QDir().mkpath(folder);
    chmod(QFile::encodeName(folder).constData(), 0755);
    return folder;
}

bool setAddress(sockaddr_un &address, const QString &path)
{
    const QByteArray name = QFile::encodeName(path);
    address = {};
    address.sun_family = AF_UNIX;
    if (size_t(name.size()) >= sizeof address.sun_path)
        return false;
    std::copy(name.begin(), name.end(), address.sun_path);
    return true;
}

// --- messages ---

enum class Part { Whole, Ended, Broken };

bool waitFor(int socket, short event, int milliseconds)
{
    pollfd entry = {socket, event, 0};
    int ready;
    do {
        ready = poll(&entry, 1, milliseconds);
    } while (ready < 0 && errno == EINTR);
    if (ready == 0)
        errno = ETIMEDOUT;
    return ready > 0;
}

Part readPart(int socket, char *bytes, qsizetype size, int firstWait)
{
    qsizetype done = 0;
    while (done < size) {
        if (!waitFor(socket, POLLIN, done == 0 ? firstWait : partMilliseconds))
            return Part::Broken;
        const ssize_t count = recv(socket, bytes + done, size_t(size - done), 0);
        if (count == 0) {
            errno = EPIPE;
            return done == 0 ? Part::Ended : Part::Broken;
        }
        if (count < 0 && errno != EINTR)
            return Part::Broken;
        done += std::max<ssize_t>(count, 0);
    }
    return Part::Whole;
}

Part readMessage(int socket, QByteArray &message)
{
    char header[4];
    if (const Part part = readPart(socket, header, sizeof header, withoutLimit); part != Part::Whole)
        return part;
    const quint32 size = qFromLittleEndian<quint32>(header);
    if (size > largestChannelMessage) {
        errno = EMSGSIZE;
        return Part::Broken;
    }
    message.resize(size);
    return readPart(socket, message.data(), size, partMilliseconds) == Part::Whole ? Part::Whole : Part::Broken;
}

bool writeMessage(int socket, const QByteArray &message)
{
    if (message.size() > largestChannelMessage) {
        errno = EMSGSIZE;
        return false;
    }
    QByteArray frame(4, Qt::Uninitialized);
    qToLittleEndian<quint32>(quint32(message.size()), frame.data());
    frame += message;
    for (qsizetype done = 0; done < frame.size();) {
        if (!waitFor(socket, POLLOUT, partMilliseconds))
            return false;
        const ssize_t count =
            ::send(socket, frame.constData() + done, size_t(frame.size() - done), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count < 0 && errno != EINTR && errno != EAGAIN)
            return false;
        done += std::max<ssize_t>(count, 0);
    }
    return true;
}

std::runtime_error cannotOpen(const QString &path, int code)
{
    return std::runtime_error(
        "The channel " + path.toStdString() + " cannot be opened: " + std::generic_category().message(code));
}

} // namespace

// --- server ---

struct ChannelServer::Running
{
    struct Client
    {
        int socket = -1;
        bool ended = false;
        std::thread thread;
    };

    ChannelHandlers handlers;
    QString path;
    int nameLock = -1; // belongs to the channel, not to a thread as a NamedLock does
    int listener = -1;
    std::thread acceptor;
    std::mutex lock;
    std::list<Client> clients;

    ~Running() { stop(); }

    void open(const QString &group);
    void accept();
    void welcome(int socket);
    void serve(Client &client);
    void answerMessages(int socket);
    void tellFailure(int code, const std::string &text);
    void joinEnded();
    void stop();
};

void ChannelServer::Running::open(const QString &group)
{
    sockaddr_un address;
    if (!setAddress(address, path))
        throw cannotOpen(path, ENAMETOOLONG);

    // A killed server leaves its socket file behind. Whoever holds the lock may remove it.
    const QByteArray lockPath = QFile::encodeName(path + QStringLiteral(".lock"));
    nameLock = ::open(lockPath.constData(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (nameLock < 0)
        throw cannotOpen(path, errno);
    if (flock(nameLock, LOCK_EX | LOCK_NB) != 0)
        throw cannotOpen(path, EADDRINUSE);
    unlink(address.sun_path);

    listener = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (listener < 0 || bind(listener, reinterpret_cast<sockaddr *>(&address), sizeof address) != 0)
        throw cannotOpen(path, errno);
    // Nobody can connect before listen(), so the rights are set in time.
    const ::group *entry = group.isEmpty() ? nullptr : getgrnam(group.toUtf8().constData());
    const bool shared = entry && chown(address.sun_path, uid_t(-1), entry->gr_gid) == 0;
    if (chmod(address.sun_path, shared ? 0660 : 0600) != 0 || listen(listener, SOMAXCONN) != 0)
        throw cannotOpen(path, errno);
    acceptor = std::thread([this] { accept(); });
}

void ChannelServer::Running::accept()
{
    for (;;) {
        const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket < 0) {
            if (errno == EINVAL || errno == EBADF)
                return; // stopped
            // Out of files or memory: clients wait in the queue until others have gone.
            if (errno != EINTR && errno != ECONNABORTED)
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
            joinEnded();
            continue;
        }
        joinEnded();
        welcome(socket);
    }
}

void ChannelServer::Running::welcome(int socket)
{
    std::lock_guard guard(lock);
    Client &client = clients.emplace_back();
    client.socket = socket;
    try {
        client.thread = std::thread([this, &client] { serve(client); });
    } catch (const std::system_error &) { // no more threads
        ::close(socket);
        clients.pop_back();
    }
}

void ChannelServer::Running::serve(Client &client)
{
    try {
        answerMessages(client.socket);
    } catch (const std::exception &error) {
        tellFailure(0, error.what());
    }
    std::lock_guard guard(lock);
    ::close(client.socket);
    client.socket = -1;
    client.ended = true;
}

void ChannelServer::Running::answerMessages(int socket)
{
    QByteArray message;
    Part part;
    while ((part = readMessage(socket, message)) == Part::Whole) {
        const std::optional<QByteArray> answer = handlers.message(message);
        if (!answer)
            return;
        writeMessage(socket, *answer); // a client that has gone shows at the next read
    }
    if (part == Part::Broken) {
        const int code = errno;
        tellFailure(code, std::generic_category().message(code));
    }
}

void ChannelServer::Running::tellFailure(int code, const std::string &text)
{
    if (handlers.failed)
        handlers.failed(code, QString::fromStdString(text));
}

void ChannelServer::Running::joinEnded()
{
    std::list<Client> ended;
    {
        std::lock_guard guard(lock);
        for (auto client = clients.begin(); client != clients.end();) {
            const auto next = std::next(client);
            if (client->ended)
                ended.splice(ended.end(), clients, client);
            client = next;
        }
    }
    for (Client &client : ended)
        client.thread.join();
}

void ChannelServer::Running::stop()
{
    if (acceptor.joinable()) {
        shutdown(listener, SHUT_RDWR);
        acceptor.join();
    }
    {
        std::lock_guard guard(lock);
        for (const Client &client : clients) {
            if (client.socket >= 0)
                shutdown(client.socket, SHUT_RD);
        }
    }
    for (Client &client : clients)
        client.thread.join();
    clients.clear();
    if (listener >= 0) {
        unlink(QFile::encodeName(path).constData());
        ::close(listener);
    }
    if (nameLock >= 0)
        ::close(nameLock);
}

ChannelServer::ChannelServer(const QString &name, ChannelUsers users, ChannelHandlers handlers, const QString &group)
    : m_running(std::make_unique<Running>())
{
    m_running->handlers = std::move(handlers);
    m_running->path = channelFolder(users) + QLatin1Char('/') + name;
    m_running->open(users == ChannelUsers::Machine && geteuid() == 0 ? group : QString());
}

ChannelServer::~ChannelServer() = default;

// --- client ---

namespace {

// 0 when connected, else the system's error code.
int connectTo(int socket, const QString &path, int milliseconds)
{
    sockaddr_un address;
    if (!setAddress(address, path))
        return ENAMETOOLONG;
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    while (connect(socket, reinterpret_cast<sockaddr *>(&address), sizeof address) != 0) {
        // A full queue of the server refuses without waiting.
        if (errno != EAGAIN && errno != EINTR)
            return errno;
        if (std::chrono::steady_clock::now() >= end)
            return ETIMEDOUT;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return 0;
}

} // namespace

bool ChannelClient::open(const QString &name, int milliseconds)
{
    close();
    // Only root can put a channel into the machine's folder, and only the user himself into his own.
    for (const QString &folder : {machineFolder(), StandardFolders::temporary()}) {
        const int socket = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
        m_lastError = socket < 0 ? errno : connectTo(socket, folder + QLatin1Char('/') + name, milliseconds);
        if (m_lastError == 0) {
            fcntl(socket, F_SETFL, 0); // reads block from here on
            m_socket = socket;
            return true;
        }
        if (socket >= 0)
            ::close(socket);
        if (m_lastError != ENOENT && m_lastError != ECONNREFUSED)
            return false;
    }
    return false;
}

void ChannelClient::close()
{
    if (m_socket >= 0)
        ::close(int(m_socket));
    m_socket = -1;
}

bool ChannelClient::send(const QByteArray &message)
{
    const bool sent = writeMessage(int(m_socket), message);
    m_lastError = sent ? 0 : errno;
    return sent;
}

std::optional<QByteArray> ChannelClient::receive()
{
    QByteArray message;
    if (readMessage(int(m_socket), message) != Part::Whole) {
        m_lastError = errno;
        return std::nullopt;
    }
    m_lastError = 0;
    return message;
}

} // namespace platform
