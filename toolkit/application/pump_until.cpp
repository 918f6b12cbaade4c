#include "pump_until.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QTimer>

namespace toolkit {

bool pumpUntil(const std::function<bool()> &condition, int milliseconds)
{
    QElapsedTimer elapsed;
    elapsed.start();
    bool ending = false;
    const auto watch = QObject::connect(QCoreApplication::instance(), &QCoreApplication::aboutToQuit,
                                        [&ending] { ending = true; });
    // Conditions are often set by other threads, which wake nobody here: look again at least this often.
    QTimer heartbeat;
    heartbeat.start(10);
    bool holds = condition();
    while (!holds && !ending && !QCoreApplication::closingDown()
           && (milliseconds <= 0 || elapsed.elapsed() < milliseconds)) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        holds = condition();
    }
    QObject::disconnect(watch);
    return holds;
}

} // namespace toolkit
