#include "card_window.h"
#include "common/log/log_writer.h"
#include "common/xml/xml_attributes.h"
#include "communication_log.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/window_numbers.h"
#include "main_form.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"

#include <QScopedValueRollback>
#include <optional>
#include <utility>

using toolkit::isAlive;

namespace {

std::optional<TKorModulo> moduleKind(const QString &code)
{
    static const std::pair<const char *, TKorModulo> kinds[] = {{"EXB", kmGrid}, {"EXA", kmChart}, {"EXD", kmCard},
        {"INP", kmInput}, {"HTM", kmHtml}, {"WED", kmWed}, {"TRE", kmTree}};
    for (const auto &[name, kind] : kinds) {
        if (code == QLatin1String(name))
            return kind;
    }
    return {};
}

// Such a tree is a menu for the card that the user is in.
bool isPopupTree(const QString &module, const tSchedaDomDocument &document)
{
    const XmlNode service = document.root().selectFirst(QStringLiteral("//Service"));
    return module == QLatin1String("TRE")
        && GetAttributeString(service, QStringLiteral("Titolo1")).contains(QLatin1String("POPUP"), Qt::CaseInsensitive);
}

QString stackOf(const QString &stackCode)
{
    return stackCode.section(QLatin1Char('-'), 0, 0);
}

} // namespace

// Shows a document in a window of its own, or in the one that shows this place of the stack already.
TFrmScheda *TMainForm::ShowFormModulo(
    const QString &module, const QString &stackCode, const QString &text, const tSchedaDomDocument &document)
{
    if (isPopupTree(module, document)) {
        logTraffic(text, "POPUP");
        return nullptr;
    }
    GraphicSession &session = GraphicSession::current();
    const int waitsForRefresh = std::exchange(session.windowToRefresh, 0);
    TFrmScheda *open = stackCode.isEmpty() ? GetFormByHandle(waitsForRefresh) : GetFormByStackCode(stackCode);
    const auto kind = moduleKind(module);
    QPointer<TFrmScheda> card;
    if (open && kind && *kind != kmWed) {
        open->fModuleType = *kind;
        toolkit::WindowMessages::post(open->handle(), ReloadXml, 0, 0, text);
        open->show();
    } else if (kind) {
        card = new TFrmScheda;
        m_cards.push_back(card);
        try {
            card->CaricaXml(text, document, *kind);
        } catch (const std::exception &error) {
            // What could be built stays: the user may go back from it, or ask for it again.
            LogError(
                QStringLiteral("TMainForm.ShowFormModulo"), QStringLiteral("Caricamento Modulo"), stackCode, &error);
        }
        if (!isAlive(card))
            return nullptr;
    }
    hideStack(card ? card->gCodFinestra : stackCode, card ? card.data() : open);
    return card;
}

// A card takes the place of the others of its stack; a modal one stands in front of its caller.
void TMainForm::hideStack(const QString &stackCode, const TFrmScheda *shown)
{
    if (shown && shown->fIsModal)
        return;
    for (TFrmScheda *other : Cards()) {
        if (stackOf(other->gCodFinestra) == stackOf(stackCode) && other->gCodFinestra != stackCode)
            other->hide();
    }
}

// Cards that the host no longer wants end here.
void TMainForm::RimuoviFormNonAttivi(bool all)
{
    std::vector<QPointer<TFrmScheda>> leaving;
    std::erase_if(m_cards, [&](const QPointer<TFrmScheda> &card) {
        if (isAlive(card) && !all && card->vFormValido)
            return false;
        leaving.push_back(card);
        return true;
    });
    // Their sections lose the focus one after the other: none of them is to react to that.
    const QScopedValueRollback<bool> hold(HoldFocus, true);
    for (const QPointer<TFrmScheda> &card : leaving) {
        if (!isAlive(card))
            continue;
        card->hide();
        card->FormClear();
        if (all)
            delete card;
        else
            toolkit::retire(card);
    }
}
