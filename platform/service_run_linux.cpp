#include "service_control.h"

#include <cerrno>
#include <csignal>
#include <cstddef>
#include <cstdlib>
#include <cstring>
#include <semaphore.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace platform {
namespace {

sem_t endAsked;

// systemd waits for this message before it calls the service started.
void tellRunning()
{
    const char *path = std::getenv("NOTIFY_SOCKET");
    sockaddr_un address = {};
    if (!path || std::strlen(path) >= sizeof address.sun_path)
        return;
    address.sun_family = AF_UNIX;
    std::strcpy(address.sun_path, path);
    if (path[0] == '@') // a name without a file
        address.sun_path[0] = '\0';
    const int notify = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const std::string message = "READY=1";
    const auto size = socklen_t(offsetof(sockaddr_un, sun_path) + std::strlen(path));
    sendto(notify, message.data(), message.size(), MSG_NOSIGNAL, reinterpret_cast<sockaddr *>(&address), size);
    close(notify);
}

} // namespace

void runService(const std::function<void()> &start, const std::function<void()> &stop)
{
    sem_init(&endAsked, 0, 0);
    // A handler, not a blocked signal: started programs would inherit the blocking and could not be ended.
    struct sigaction action = {};
    action.sa_handler = [](int) { sem_post(&endAsked); };
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        sigaction(signal, &action, nullptr);

    start();
    tellRunning();
    while (sem_wait(&endAsked) != 0 && errno == EINTR) { }
    stop();
}

} // namespace platform
