#pragma once

#include "toolkit/menu/menu_popup.h"

class tDisplayAttributes;

// The look of all menus of cards and screens: icons in a gray column, titled separators, a soft gradient under the
// mouse. Entries may have a display style of the card.
class TrayMenuLook : public toolkit::MenuLook
{
public:
    explicit TrayMenuLook(const tDisplayAttributes *styles = nullptr);

    QSize sizeOf(const toolkit::MenuItem &item) const override;
    void paint(QPainter &painter, const QRect &area, const toolkit::MenuItem &item, bool selected) const override;
    QColor frame() const override;

private:
    const tDisplayAttributes *m_styles;
    QPixmap m_tick;
};
