#include "program_start.h"

#include "console_session_linux.h"

#include <QFile>
#include <QFileInfo>
#include <QStandardPaths>
#include <array>
#include <fcntl.h>
#include <grp.h>
#include <poll.h>
#include <pwd.h>
#include <signal.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

extern char **environ;

namespace platform {
namespace {

std::vector<char *> pointersTo(const QByteArrayList &texts)
{
    std::vector<char *> pointers;
    for (const QByteArray &text : texts)
        pointers.push_back(const_cast<char *>(text.constData()));
    pointers.push_back(nullptr);
    return pointers;
}

QByteArrayList ownEnvironment()
{
    QByteArrayList variables;
    for (char **variable = environ; *variable; ++variable)
        variables += *variable;
    return variables;
}

int niceness(ProgramPriority priority)
{
    switch (priority) {
    case ProgramPriority::Idle:
        return 19;
    case ProgramPriority::High:
        return -5;
    case ProgramPriority::RealTime:
        return -15;
    default:
        return 0;
    }
}

// What the new process does between its birth and the program, all made ready beforehand: a copy of a program
// with several threads may call nothing but the system.
class Launch
{
public:
    explicit Launch(const ProgramStart &start)
        : m_program(QFile::encodeName(pathOf(start.program)))
        , m_folder(QFile::encodeName(start.folder))
        , m_outputFile(QFile::encodeName(start.outputFile))
        , m_environment(ownEnvironment())
        , m_niceness(niceness(start.priority))
        , m_wait(start.wait)
    {
        m_arguments += m_program;
        for (const QString &argument : start.arguments)
            m_arguments += argument.toLocal8Bit();
        if (start.account != ProgramAccount::Own)
            goToConsole(start.account);
        m_argumentPointers = pointersTo(m_arguments);
        m_environmentPointers = pointersTo(m_environment);
    }

    // Answers the system's error code.
    int run(pid_t &process)
    {
        std::array<int, 2> news;
        if (pipe2(news.data(), O_CLOEXEC) != 0)
            return errno;
        const pid_t child = fork();
        if (child == 0)
            becomeProgram(news[1]);
        const int forkError = child < 0 ? errno : 0;
        close(news[1]);
        // The pipe closes by itself when the program begins.
        Report report{child, forkError}, next;
        while (read(news[0], &next, sizeof next) == sizeof next)
            report = next;
        close(news[0]);
        if (child > 0 && (!m_wait || report.error))
            waitpid(child, nullptr, 0);
        process = report.process;
        return report.error;
    }

private:
    struct Report
    {
        pid_t process;
        int error;
    };

    static QString pathOf(const QString &program)
    {
        if (program.contains(u'/'))
            return QFileInfo(program).absoluteFilePath();
        const QString found = QStandardPaths::findExecutable(program);
        return found.isEmpty() ? program : found;
    }

    void goToConsole(ProgramAccount account)
    {
        const std::optional<ConsoleSession> session = activeConsoleSession();
        if (!session)
            return;
        if (account == ProgramAccount::ConsoleUser && geteuid() == 0 && session->user != 0 && become(session->user)) {
            m_environment = session->environment;
            return;
        }
        for (const QByteArray &variable : session->displayVariables()) {
            const QByteArray name = variable.left(variable.indexOf('=') + 1);
            m_environment.removeIf([&](const QByteArray &own) { return own.startsWith(name); });
            m_environment += variable;
        }
    }

    // Learns the groups of the user whose account the program gets. Other threads may ask for users at the same time.
    bool become(uid_t user)
    {
        passwd entry;
        passwd *found = nullptr;
        std::array<char, 16384> texts;
        if (getpwuid_r(user, &entry, texts.data(), texts.size(), &found) != 0 || !found)
            return false;
        int count = 64;
        do {
            m_groups.resize(size_t(count));
        } while (getgrouplist(entry.pw_name, entry.pw_gid, m_groups.data(), &count) < 0);
        m_groups.resize(size_t(count));
        m_user = user;
        m_group = entry.pw_gid;
        return true;
    }

    [[noreturn]] void becomeProgram(int news) const
    {
        // Nobody asks for the end of a program that is not waited for: it becomes the child of the system.
        if (!m_wait) {
            setsid();
            const pid_t child = fork();
            if (child < 0)
                tell(news, {0, errno});
            if (child != 0)
                _exit(0);
        }
        tell(news, {getpid(), 0});
        if (prepare())
            execve(m_program.constData(), m_argumentPointers.data(), m_environmentPointers.data());
        tell(news, {0, errno});
        _exit(127);
    }

    static void tell(int news, const Report &report)
    {
        if (write(news, &report, sizeof report) != sizeof report)
            _exit(127);
    }

    bool prepare() const
    {
        sigset_t none;
        sigemptyset(&none);
        sigprocmask(SIG_SETMASK, &none, nullptr);
        signal(SIGPIPE, SIG_DFL);
        if (m_niceness) // higher than normal is for the system's account only: others stay where they are
            setpriority(PRIO_PROCESS, 0, m_niceness);
        if (!m_outputFile.isEmpty()) {
            const int output = open(m_outputFile.constData(), O_WRONLY | O_CREAT | O_TRUNC, 0666);
            if (output < 0 || dup2(output, STDOUT_FILENO) < 0 || dup2(output, STDERR_FILENO) < 0)
                return false;
        }
        if (m_user && (setgroups(m_groups.size(), m_groups.data()) != 0 || setgid(m_group) != 0 || setuid(m_user) != 0))
            return false;
        if (!m_folder.isEmpty() && chdir(m_folder.constData()) != 0)
            return false;
        constexpr unsigned First = STDERR_FILENO + 1;
        return close_range(First, ~0U, CLOSE_RANGE_CLOEXEC) == 0;
    }

    QByteArray m_program;
    QByteArray m_folder;
    QByteArray m_outputFile;
    QByteArrayList m_arguments;
    QByteArrayList m_environment;
    std::vector<char *> m_argumentPointers;
    std::vector<char *> m_environmentPointers;
    int m_niceness;
    bool m_wait;
    uid_t m_user = 0; // 0: this program's
    gid_t m_group = 0;
    std::vector<gid_t> m_groups;
};

// Answers the exit code; 0 when the waiting was stopped.
qint64 waitForEnd(pid_t process, const std::stop_token &stop)
{
    const int ended = int(syscall(SYS_pidfd_open, process, 0));
    const int stopped = eventfd(0, EFD_CLOEXEC);
    std::array<pollfd, 2> news{{{ended, POLLIN, 0}, {stopped, POLLIN, 0}}};
    {
        // Gone before its handle closes: by then the number may belong to another file.
        const std::stop_callback wake(stop, [stopped] { eventfd_write(stopped, 1); });
        while (poll(news.data(), news.size(), -1) < 0 && errno == EINTR) { }
    }
    close(ended);
    close(stopped);
    int status = 0;
    if (!news[0].revents || waitpid(process, &status, 0) < 0)
        return 0;
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

} // namespace

ProgramResult startProgram(const ProgramStart &start)
{
    ProgramResult result;
    pid_t process = 0;
    result.systemError = Launch(start).run(process);
    if (result.systemError == 0) {
        result.processId = process;
        if (start.wait)
            result.exitCode = waitForEnd(process, start.stop);
        return result;
    }
    if (start.openDocuments && QFileInfo::exists(start.program)) {
        const ProgramResult opened = startProgram({.program = QStringLiteral("xdg-open"),
            .arguments = {start.program},
            .folder = start.folder,
            .account = start.account,
            .wait = true,
            .stop = start.stop});
        if (opened && opened.exitCode == 0)
            return opened;
    }
    return result;
}

} // namespace platform
