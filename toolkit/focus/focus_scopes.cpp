/*
 * Turns Qt's focusChanged signal into entered and left calls for the watched containers. By
 * window, the Tracker remembers the chain of watched containers around the last focus; a move
 * compares it with the chain around the new focus and tells only the containers in which the two
 * differ. The first call of watch creates the Tracker, so the QApplication has to exist by then.
 */
#include "focus_scopes.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/liveness.h"

#include <QApplication>
#include <QHash>
#include <QWidget>
#include <algorithm>
#include <vector>

namespace toolkit::FocusScopes {
namespace {

using Chain = std::vector<QPointer<QWidget>>; // from the inner to the outer container

class Tracker : public QObject
{
public:
    static Tracker &instance()
    {
        static auto *tracker = new Tracker; // ends with the application
        return *tracker;
    }

    void watch(QWidget *container, Handlers handlers)
    {
        // Connected once per container, however often its handlers are replaced.
        if (!m_handlers.contains(container))
            connect(container, &QObject::destroyed, this, [this, container] { m_handlers.remove(container); });
        m_handlers[container] = std::move(handlers);
    }

private:
    Tracker()
        : QObject(qApp)
    {
        connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *now) {
            // Without a new focus widget, as when the application loses the focus, the chains stay
            // as they are.
            if (now)
                moveTo(now);
        });
    }

    Chain scopesAround(QWidget *widget) const
    {
        Chain chain;
        for (; widget; widget = widget->isWindow() ? nullptr : widget->parentWidget()) {
            if (m_handlers.contains(widget))
                chain.push_back(widget);
        }
        return chain;
    }

    void moveTo(QWidget *focus)
    {
        QWidget *window = focus->window();
        if (!m_inside.contains(window))
            connect(window, &QObject::destroyed, this, [this, window] { m_inside.remove(window); });
        const Chain before = m_inside.value(window);
        const Chain now = scopesAround(focus);
        // Stored before any handler runs: a handler that moves the focus comes back into moveTo,
        // which has to find this chain as its "before".
        m_inside[window] = now;
        const auto isIn = [](const Chain &chain, const QPointer<QWidget> &scope) {
            return std::find(chain.begin(), chain.end(), scope) != chain.end();
        };
        // A handler may move the focus again or end containers: the newer move then has told the rest.
        for (const QPointer<QWidget> &scope : before) {
            if (!isIn(now, scope))
                tell(scope, &Handlers::left);
        }
        for (auto scope = now.rbegin(); scope != now.rend(); ++scope) {
            if (!isIn(before, *scope) && isIn(m_inside.value(window), *scope))
                tell(*scope, &Handlers::entered);
        }
    }

    void tell(const QPointer<QWidget> &scope, std::function<void()> Handlers::*which)
    {
        // An earlier handler may have deleted this container.
        if (!isAlive(scope))
            return;
        // A copy, as the handler may call watch and replace itself while it runs.
        const std::function<void()> handler = m_handlers.value(scope).*which;
        if (handler)
            callHandler(handler);
    }

    QHash<QWidget *, Handlers> m_handlers;
    QHash<QWidget *, Chain> m_inside; // by window
};

} // namespace

void watch(QWidget *container, Handlers handlers)
{
    Tracker::instance().watch(container, std::move(handlers));
}

} // namespace toolkit::FocusScopes
