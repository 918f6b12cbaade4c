#include "program_application.h"

#include "held_keys.h"
#include "toolkit/core/call_handler.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QWidget>

namespace toolkit {

namespace {

thread_local QPointer<QObject> receiverOfEvent;

} // namespace

ProgramApplication::ProgramApplication(int &argc, char **argv)
    : QApplication(argc, argv)
{
    connect(this, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive)
            emit activated(activeWindow());
        else
            HeldKeys::clear();
    });
}

ProgramApplication::~ProgramApplication() = default;

bool ProgramApplication::notify(QObject *receiver, QEvent *event)
{
    const QScopedValueRollback<QPointer<QObject>> current(receiverOfEvent, receiver);
    bool result = false;
    callHandler([&] {
        if (windowMessageIn(event) && !isAlive(receiver))
            return;
        HeldKeys::observe(*event);
        if ((event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) && receiver->isWidgetType()) {
            auto &key = static_cast<QKeyEvent &>(*event);
            if (filterKey(receiver, key)) {
                result = true;
                return;
            }
            if ((key.modifiers() & Qt::KeypadModifier) && key.key() == Qt::Key_Period) {
                QKeyEvent comma(key.type(), Qt::Key_Comma, key.modifiers() & ~Qt::KeypadModifier, QStringLiteral(","),
                    key.isAutoRepeat(), quint16(key.count()));
                result = QApplication::notify(receiver, &comma);
                event->setAccepted(comma.isAccepted());
                return;
            }
        }
        result = QApplication::notify(receiver, event);
    });
    return result;
}

QObject *ProgramApplication::eventReceiver()
{
    return receiverOfEvent;
}

void ProgramApplication::addKeyFilter(QObject *owner, KeyFilter filter)
{
    m_keyFilters.push_back({owner, std::move(filter)});
}

bool ProgramApplication::filterKey(QObject *receiver, QKeyEvent &event)
{
    std::erase_if(m_keyFilters, [](const Filter &filter) { return !filter.owner; });
    // A filter may add others or end owners: walk a copy.
    const std::vector<Filter> filters = m_keyFilters;
    for (const Filter &filter : filters) {
        if (isAlive(filter.owner) && filter.run(receiver, event))
            return true;
    }
    return false;
}

} // namespace toolkit
