/*
 * Shows a MenuItem tree as a QMenu and clicks the chosen entry after the menu has closed. An
 * ItemMenu is one level, filled when it is about to show, after the open handler had its chance to
 * change the entries. Actions hold their entries, which is how the choice finds its way back. With
 * a MenuLook, LookStyle takes over sizes and drawing; it learns the entry in question from the
 * ItemMenu, which notes it when Qt prepares a style option.
 */
#include "menu_popup.h"

#include "toolkit/core/call_handler.h"

#include <QAction>
#include <QMenu>
#include <QPainter>
#include <QProxyStyle>
#include <QStyleOptionMenuItem>

namespace toolkit {
namespace {

class ItemAction : public QAction
{
public:
    ItemAction(const MenuItem::Pointer &item, QObject *parent)
        : QAction(parent)
        , item(item)
    {
        // "Cut & Paste" becomes "&Cut && Paste": a doubled & is shown as one, a single one marks
        // the key.
        const QString literal = QString(item->caption).replace(u'&', QLatin1String("&&"));
        setText(item->isSeparator() ? item->hint : QString(u'&' + literal)); // the first letter chooses the entry
        setSeparator(item->isSeparator());
        setEnabled(item->enabled);
        // Only checked entries are checkable. Qt toggles the action when it is chosen, but the
        // entry's own field stays as it is.
        setCheckable(item->checked);
        setChecked(item->checked);
        setIcon(item->image);
    }

    const MenuItem::Pointer item;
};

// One level of the menu. Takes its entries from the data each time it opens.
class ItemMenu : public QMenu
{
public:
    ItemMenu(const MenuItem::Pointer &menu, QWidget *parent = nullptr)
        : QMenu(parent)
        , m_menu(menu)
    {
        connect(this, &QMenu::aboutToShow, this, [this] {
            callHandler([this] { m_menu->open(); });
            fill();
        });
    }

    // The entry whose option the style was given last: Qt passes no more than texts and icons.
    const MenuItem *styledItem() const { return m_styledItem.get(); }

protected:
    void initStyleOption(QStyleOptionMenuItem *option, const QAction *action) const override
    {
        QMenu::initStyleOption(option, action);
        const auto entry = dynamic_cast<const ItemAction *>(action);
        // Holds for the action being measured or drawn, until the next option is prepared. Null
        // makes LookStyle fall back to the base style.
        m_styledItem = entry ? entry->item : nullptr;
    }

private:
    void fill()
    {
        clear();
        for (const MenuItem::Pointer &item : m_menu->children()) {
            if (!item->visible)
                continue;
            auto action = new ItemAction(item, this);
            // A level is made only where there are children already, so the onOpen of an entry
            // that is empty at this point is not run from here.
            if (!item->children().isEmpty()) {
                auto level = new ItemMenu(item, this);
                // Qt does not pass a widget's own style on to its children.
                if (testAttribute(Qt::WA_SetStyle))
                    level->setStyle(style());
                action->setMenu(level);
            }
            addAction(action);
        }
    }

    const MenuItem::Pointer m_menu;
    mutable MenuItem::Pointer m_styledItem;
};

// Measures and draws entries by a MenuLook and leaves other elements to the base style. It holds
// the look by reference, so the look must outlive it.
class LookStyle : public QProxyStyle
{
public:
    explicit LookStyle(const MenuLook &look)
        : m_look(look)
    {
    }

    QSize sizeFromContents(
        ContentsType type, const QStyleOption *option, const QSize &size, const QWidget *widget) const override
    {
        const MenuItem *item = type == CT_MenuItem ? itemOf(widget) : nullptr;
        if (!item)
            return QProxyStyle::sizeFromContents(type, option, size, widget);
        return m_look.sizeOf(*item) + QSize(item->isSeparator() ? 0 : ArrowWidth, 0);
    }

    void drawControl(
        ControlElement element, const QStyleOption *option, QPainter *painter, const QWidget *widget) const override
    {
        const MenuItem *item = element == CE_MenuItem ? itemOf(widget) : nullptr;
        if (!item) {
            QProxyStyle::drawControl(element, option, painter, widget);
            return;
        }
        painter->save();
        m_look.paint(*painter, option->rect, *item, option->state & State_Selected);
        painter->restore();
        if (!item->children().isEmpty()) {
            QStyleOption arrow = *option;
            arrow.rect = QRect(option->rect.right() - ArrowWidth, option->rect.top(), ArrowWidth, option->rect.height())
                             .adjusted(4, 6, -4, -6);
            drawPrimitive(PE_IndicatorArrowRight, &arrow, painter, widget);
        }
    }

    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override
    {
        // One pixel leaves room for the line that drawPrimitive() draws as the frame.
        return metric == PM_MenuPanelWidth ? 1 : QProxyStyle::pixelMetric(metric, option, widget);
    }

    void drawPrimitive(
        PrimitiveElement element, const QStyleOption *option, QPainter *painter, const QWidget *widget) const override
    {
        if (element != PE_FrameMenu) {
            QProxyStyle::drawPrimitive(element, option, painter, widget);
            return;
        }
        painter->setPen(m_look.frame());
        painter->drawRect(option->rect.adjusted(0, 0, -1, -1));
    }

private:
    static constexpr int ArrowWidth = 16;

    static const MenuItem *itemOf(const QWidget *widget)
    {
        const auto menu = dynamic_cast<const ItemMenu *>(widget);
        return menu ? menu->styledItem() : nullptr;
    }

    const MenuLook &m_look;
};

MenuItem::Pointer choose(const MenuItem::Pointer &menu, const QPoint &screenPoint, const MenuLook *look)
{
    // Declared before the popup so that it is destroyed after it: setStyle() does not take
    // ownership.
    std::unique_ptr<QStyle> style;
    ItemMenu popup(menu);
    if (look) {
        style = std::make_unique<LookStyle>(*look);
        popup.setStyle(style.get());
    }
    // exec() also returns actions of the lower levels. All of them come from fill(), so the cast
    // holds; null means closed without a choice.
    const auto chosen = static_cast<ItemAction *>(popup.exec(screenPoint));
    return chosen ? chosen->item : nullptr;
}

} // namespace

void MenuPopup::exec(const MenuItem::Pointer &menu, const QPoint &screenPoint, const MenuLook *look)
{
    // By now choose() has destroyed the popup and its style, so the handler is free to replace the
    // menu or show another.
    if (const MenuItem::Pointer chosen = choose(menu, screenPoint, look))
        chosen->click();
}

} // namespace toolkit
