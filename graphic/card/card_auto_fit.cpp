/*
 * Resizes a card to the size its component asks for plus the room around it, kept within limits
 * taken from the screen.
 */
#include "card_auto_fit.h"

#include "common/card/component_roles.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"

#include <QScreen>
#include <algorithm>

namespace {

// What stands around a component, in fixed numbers, so that a card has the same size on every desktop.
constexpr int WidthAround = 44;
constexpr int TitleHeight = 40;
constexpr int MenuHeight = 40;
constexpr int StatusHeight = 22;
constexpr int FrameHeight = 108;
constexpr int FreeMargin = 50; // of the screen

// A titled page with a menu bar needs 40 + 40 + 22 + 108 = 210; without both it is 130.
int heightAround(const TFrmScheda &card, const tSchedaTabSheet &page)
{
    return (page.Title == QLatin1String("*NONE") ? 0 : TitleHeight) + (card.ShowMenuBar ? MenuHeight : 0) + StatusHeight
        + FrameHeight;
}

} // namespace

void fitCardTo(TFrmScheda &card, const tSchedaTabSheet &page)
{
    // Leaving here keeps both the size and fAutoFit as they were.
    const auto *sized = dynamic_cast<SizedComponent *>(page.Componente());
    if (!sized || !card.screen())
        return;
    const QSize wish = sized->CalcAutoFit();
    const QSize screen = card.screen()->size();
    QSize size = card.size();
    // The upper limit is applied last and wins. On a screen 1920 wide with the card at x = 100, a
    // wish of 300 gives 640, and one of 2000 gives 1770. A wish of 0 or less keeps the present
    // width.
    if (wish.width() > 0)
        size.setWidth(
            std::min(std::max(wish.width() + WidthAround, screen.width() / 3), screen.width() - card.x() - FreeMargin));
    if (wish.height() > 0)
        size.setHeight(std::min(std::max(wish.height() + heightAround(card, page), screen.height() / 2),
            screen.height() - card.y() - FreeMargin));
    card.resize(size);
    card.fAutoFit = false;
}
