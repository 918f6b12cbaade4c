#pragma once

#include <QString>
#include <functional>

// Decides whether a message of a card may go out. A program that has used up the desktop's resources, or shows as many
// cards as it may, does not ask for more.
class SendGate
{
public:
    enum Decision {
        Send,
        Drop, // nothing to say: the host will answer something else first
        TooManyCards,
        TooManyObjects,
        Restart
    };

    struct State
    {
        int cards = 0;
        int mostCards = 30;
        bool waitForHide = false;
        bool autoRestart = false;
    };

    // Objects of the desktop that the program holds; both 0 where no system counts them.
    struct ObjectCounts
    {
        int user = 0;
        int drawing = 0;
    };
    std::function<ObjectCounts()> counts = [] { return ObjectCounts(); };

    Decision decide(const QString &message, const State &state) const;
};

// Messages that make the user wait for a card.
bool isBusyAction(const QString &message);
