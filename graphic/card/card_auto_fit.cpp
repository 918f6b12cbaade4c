#include "card_auto_fit.h"

#include "common/card/component_roles.h"
#include "graphic/shell/card_window.h"

#include <QScreen>
#include <algorithm>

namespace {

// What frame, title and status bar add to a component; and the margin that stays free on the screen.
constexpr int WidthAround = 44;
constexpr int HeightAround = 170;
constexpr int FreeMargin = 50;

} // namespace

void fitCardTo(TFrmScheda &card, QWidget *component)
{
    const auto *sized = dynamic_cast<SizedComponent *>(component);
    if (!sized || !card.screen())
        return;
    const QSize wish = sized->CalcAutoFit();
    const QSize screen = card.screen()->size();
    QSize size = card.size();
    if (wish.width() > 0)
        size.setWidth(
            std::min(std::max(wish.width() + WidthAround, screen.width() / 3), screen.width() - card.x() - FreeMargin));
    if (wish.height() > 0)
        size.setHeight(std::min(
            std::max(wish.height() + HeightAround, screen.height() / 2), screen.height() - card.y() - FreeMargin));
    card.resize(size);
    card.fAutoFit = false;
}
