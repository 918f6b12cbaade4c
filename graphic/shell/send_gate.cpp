/*
 * Judges an outgoing message by its fields, the desktop objects held and the caller's state, and
 * changes nothing itself. The tests run in a fixed order and the first that applies decides.
 */
#include "send_gate.h"

#include "common/hostlink/host_message.h"

#include <QStringList>

namespace {

constexpr int MostUserObjects = 9000;
constexpr int ManyDrawingObjects = 9000; // time for a restart, where that is allowed
constexpr int MostDrawingObjects = 9500;

// "EXD" of "F(EXD;…": what the action opens.
QString componentOf(const QString &message)
{
    return hostField(message, 3).trimmed().mid(2, 3);
}

bool isAction(const QString &message)
{
    return hostField(message, 2) == QLatin1String("ACTION");
}

} // namespace

bool isBusyAction(const QString &message)
{
    return isAction(message) && componentOf(message) != QLatin1String("FBK");
}

SendGate::Decision SendGate::decide(const QString &message, const State &state) const
{
    static const QStringList opensCard = {QStringLiteral("EXD"), QStringLiteral("EXA"), QStringLiteral("EXB"),
        QStringLiteral("INP"), QStringLiteral("EXF")};
    const ObjectCounts held = counts();
    const bool isUndo = hostField(message, 2) == QLatin1String("UNDO");
    // At 9200 drawing objects this asks for a restart only with autoRestart; otherwise messages
    // still pass up to 9500.
    if (held.user > MostUserObjects || (held.drawing > ManyDrawingObjects && state.autoRestart))
        return Restart;
    if (held.drawing > MostDrawingObjects && !isUndo)
        return TooManyObjects;
    // Messages that open a card are settled here, so waitForHide does not drop them. At 30 cards
    // of 30 the next is refused.
    if (isAction(message) && opensCard.contains(componentOf(message)))
        return state.cards < state.mostCards ? Send : TooManyCards;
    return state.waitForHide && (isUndo || isAction(message)) ? Drop : Send;
}
