#pragma once

#include <QApplication>
#include <QPointer>
#include <functional>
#include <vector>

class QKeyEvent;

namespace toolkit {

// The application object of every program with windows. Exceptions that leave an event handler end in the
// program's exception handler (see callHandler), and messages to retired objects are dropped.
// The keypad's decimal key types a comma, whatever the keyboard's language.
class ProgramApplication : public QApplication
{
    Q_OBJECT

public:
    ProgramApplication(int &argc, char **argv);
    ~ProgramApplication() override;

    bool notify(QObject *receiver, QEvent *event) override;

    // Whose event this thread is handling: for exception handlers, which want to say where it happened. None when
    // the object has gone meanwhile.
    static QObject *eventReceiver();

    // Sees every key press and release before the widgets do; true keeps it from them. Filters run in the
    // order in which they came, and one belongs to its owner: it ends with it.
    using KeyFilter = std::function<bool(QObject *receiver, QKeyEvent &event)>;
    void addKeyFilter(QObject *owner, KeyFilter filter);

signals:
    // The program came to the front; the window is the one that now has the focus, if any.
    void activated(QWidget *window);

private:
    bool filterKey(QObject *receiver, QKeyEvent &event);

    struct Filter
    {
        QPointer<QObject> owner;
        KeyFilter run;
    };
    std::vector<Filter> m_keyFilters;
};

} // namespace toolkit
