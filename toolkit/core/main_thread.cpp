/*
 * Hands a function from a worker to the application's thread as a queued call and blocks the
 * worker until it has run. Both sides share a Call, whose state changes under its lock and settles
 * whether the body runs or the worker has given up. An exception travels back in the same record.
 */
#include "main_thread.h"

#include <QCoreApplication>
#include <QThread>
#include <atomic>
#include <condition_variable>
#include <exception>
#include <memory>
#include <mutex>

namespace toolkit {
namespace {

struct Call
{
    enum State { Waiting, Running, Done, Abandoned };

    std::mutex lock;
    std::condition_variable changed;
    State state = Waiting;
    std::function<void()> body;
    std::exception_ptr failure;

    void run()
    {
        {
            std::lock_guard guard(lock);
            if (state == Abandoned)
                return;
            // From here the worker can no longer give up, so the body may use what the caller
            // holds by reference.
            state = Running;
        }
        try {
            body();
        } catch (...) {
            // Written without the lock; the worker reads it only after seeing Done, which is set
            // under the lock.
            failure = std::current_exception();
        }
        std::lock_guard guard(lock);
        state = Done;
        changed.notify_all();
    }
};

std::atomic_bool ending = false;

void watchForTheEnd()
{
    ending = false;
    QObject::connect(
        QCoreApplication::instance(), &QCoreApplication::aboutToQuit, QCoreApplication::instance(),
        [] { ending = true; }, Qt::DirectConnection);
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(watchForTheEnd)

bool isMainThread()
{
    const auto *application = QCoreApplication::instance();
    return !application || QThread::currentThread() == application->thread();
}

bool onMainThread(const std::function<void()> &body)
{
    if (isMainThread()) {
        body();
        return true;
    }
    // Shared, because the queued call may outlive a caller that has given up.
    auto call = std::make_shared<Call>();
    call->body = body;
    QMetaObject::invokeMethod(
        QCoreApplication::instance(), [call] { call->run(); }, Qt::QueuedConnection);

    std::unique_lock guard(call->lock);
    // The end of the program is announced without a wake-up, hence the short steps.
    while (call->state == Call::Waiting && !ending)
        call->changed.wait_for(guard, std::chrono::milliseconds(20));
    if (call->state == Call::Waiting) {
        // A late run() sees this and leaves the body alone, whose references may be dead by then.
        call->state = Call::Abandoned;
        return false;
    }
    call->changed.wait(guard, [&] { return call->state == Call::Done; });
    if (call->failure)
        std::rethrow_exception(call->failure);
    return true;
}

} // namespace toolkit
