/*
 * Both look-ups go through Cards() in its order and return the first match or null; a card must be
 * alive before its fields are read.
 */
#include "card_host.h"

#include "graphic/shell/card_window.h"
#include "toolkit/core/liveness.h"

TFrmScheda *CardHost::GetFormByStackCode(const QString &stackCode) const
{
    for (TFrmScheda *card : Cards()) {
        if (toolkit::isAlive(card) && card->gCodFinestra == stackCode)
            return card;
    }
    return nullptr;
}

TFrmScheda *CardHost::GetFormByHandle(int handle) const
{
    for (TFrmScheda *card : Cards()) {
        if (toolkit::isAlive(card) && card->handle() == handle)
            return card;
    }
    return nullptr;
}
