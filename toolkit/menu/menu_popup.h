#pragma once

#include "menu_item.h"

#include <QColor>
#include <QPoint>
#include <QSize>

class QPainter;
class QRect;

namespace toolkit {

// How the entries of a menu are drawn, in place of the system's way.
class MenuLook
{
public:
    virtual ~MenuLook() = default;
    virtual QSize sizeOf(const MenuItem &item) const = 0;
    virtual void paint(QPainter &painter, const QRect &area, const MenuItem &item, bool selected) const = 0;
    virtual QColor frame() const = 0;
};

namespace MenuPopup {

// Shows the children of the menu at a point of the screen and returns after it closed. What was chosen has been clicked
// by then.
void exec(const MenuItem::Pointer &menu, const QPoint &screenPoint, const MenuLook *look = nullptr);

} // namespace MenuPopup
} // namespace toolkit
