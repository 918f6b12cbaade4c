#include "card_window.h"
#include "common/log/log_writer.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/window_numbers.h"
#include "main_form.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"

#include <algorithm>
#include <optional>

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

QString stackOf(const QString &stackCode)
{
    return stackCode.section(QLatin1Char('-'), 0, 0);
}

} // namespace

// Shows a document in a window of its own, or in the one that shows this place of the stack already.
TFrmScheda *TMainForm::ShowFormModulo(
    const QString &module, const QString &stackCode, const QString &text, const tSchedaDomDocument &document)
{
    const auto kind = moduleKind(module);
    if (!kind) {
        LogError(QStringLiteral("TMainForm.ShowFormModulo"), QStringLiteral("Creazione Form modulo"), stackCode);
        return nullptr;
    }
    GraphicSession &session = GraphicSession::current();
    TFrmScheda *open = stackCode.isEmpty() ? nullptr : GetFormByStackCode(stackCode);
    if (!open && session.windowToRefresh)
        open = GetFormByHandle(session.windowToRefresh);
    session.windowToRefresh = 0;
    if (open && *kind != kmWed) {
        open->fModuleType = *kind;
        toolkit::WindowMessages::post(open->handle(), ReloadXml, 0, 0, text);
        open->show();
        return nullptr;
    }

    const QPointer<TFrmScheda> card = new TFrmScheda;
    m_cards.push_back(card);
    card->CaricaXml(text, document, *kind);
    if (!isAlive(card))
        return nullptr;
    if (!card->fIsModal) { // a modal card stands in front of its caller
        for (TFrmScheda *other : Cards()) {
            if (other != card && stackOf(other->gCodFinestra) == stackOf(card->gCodFinestra))
                other->hide();
        }
    }
    return card;
}

// Cards that the host no longer wants end here.
void TMainForm::RimuoviFormNonAttivi(bool all)
{
    std::erase_if(m_cards, [all](const QPointer<TFrmScheda> &card) {
        if (!isAlive(card))
            return true;
        if (!all && card->vFormValido)
            return false;
        card->hide();
        card->FormClear();
        if (all)
            delete card;
        else
            toolkit::retire(card);
        return true;
    });
}
