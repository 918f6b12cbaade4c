#pragma once

#include <QObject>
#include <QTimer>
#include <functional>

class CardControls;

// Section requests sent and answered. They move the progress bar, and tell when a card is complete.
class RequestCounters : public QObject
{
public:
    RequestCounters(CardControls &controls, const bool &quiet);

    int requests() const { return m_requests; }
    int answers() const { return m_answers; }
    bool isComplete() const { return m_answers >= m_requests; }

    void sent();
    void answered(); // never more than were sent
    void reset();

    std::function<void()> onComplete; // the last answer has come, and is about to be built

private:
    void showStatus();
    void moveBar();

    CardControls &m_controls;
    const bool &m_quiet; // a refresh by timer shows no progress
    int m_requests = 0;
    int m_answers = 0;
    int m_start = 0; // requests that an earlier run of the bar has dealt with
    QTimer m_finish;
};
