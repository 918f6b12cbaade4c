#include "section_tab_painter.h"

#include "common/paint/gradients.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"

#include <QPainter>

namespace {

constexpr int TextMargin = 12;
constexpr int IconSize = 16;
constexpr int IconGap = 4;
const QColor Border(0xc0, 0xc0, 0xc0);
const QColor NotLoaded(0x80, 0x80, 0x80);

QFont tabFont(QFont font, bool bold)
{
    font.setPointSize(10);
    font.setBold(bold);
    return font;
}

void paintCoverIcon(QPainter &painter, const QRect &area)
{
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0x2f, 0x6f, 0xae));
    painter.drawEllipse(area.adjusted(1, 1, -1, -1));
    painter.setPen(QPen(Qt::white, 2));
    painter.drawPoint(area.center().x(), area.top() + 5);
    painter.drawLine(area.center().x(), area.top() + 8, area.center().x(), area.top() + 11);
    painter.restore();
}

void paintBackground(QPainter &painter, const toolkit::TabStrip::Look &look, bool loaded, bool focused)
{
    if (look.hovered || (look.current && loaded)) {
        UI_PaintSelectionGradient(painter, look.area,
            {.loaded = look.current && loaded, .mouseOver = look.hovered && !look.current, .selected = focused});
    }
    painter.setPen(Border);
    painter.drawLine(look.area.topLeft(), look.area.topRight());
    painter.drawLine(look.area.topRight(), look.area.bottomRight());
    if (look.area.left() == 0)
        painter.drawLine(look.area.topLeft(), look.area.bottomLeft());
}

} // namespace

QRect sectionIconArea(const QRect &tab)
{
    return {tab.left() + TextMargin / 2, tab.center().y() - IconSize / 2 + 1, IconSize, IconSize};
}

int sectionTabWidth(const tSchedaTabSheet &page, const QFont &font)
{
    // Measured bold, so that a tab keeps its width when its section gets the focus.
    const int text = QFontMetrics(tabFont(font, true)).horizontalAdvance(page.Caption().trimmed());
    const bool hasIcon = page.fHasCover || !page.fIcon.isNull();
    return text + 2 * TextMargin + (hasIcon ? IconSize + IconGap - TextMargin / 2 : 0);
}

void paintSectionTab(QPainter &painter, const toolkit::TabStrip::Look &look, tSchedaTabSheet &page)
{
    const bool loaded = page.fXmlLoaded;
    const bool focused = loaded && look.current && page.card() && page.card()->GetLastFocusedSheet() == &page;
    paintBackground(painter, look, loaded, focused);
    if (look.current && page.PageControl()->strip().hasFocus()) { // keys go to the tabs
        painter.setPen(QPen(Qt::black, 1, Qt::DotLine));
        painter.drawRect(look.area.adjusted(3, 3, -4, -4));
    }

    QRect room = look.area.adjusted(4, 0, -4, 0);
    const QRect icon = sectionIconArea(look.area);
    if (page.fHasCover)
        paintCoverIcon(painter, icon);
    else if (!page.fIcon.isNull())
        painter.drawImage(icon, page.fIcon);
    if (page.fHasCover || !page.fIcon.isNull())
        room.setLeft(icon.right() + 1);
    painter.setFont(tabFont(painter.font(), focused));
    painter.setPen(loaded ? Qt::black : NotLoaded);
    painter.drawText(room, Qt::AlignCenter,
        painter.fontMetrics().elidedText(page.Caption().trimmed(), Qt::ElideRight, room.width()));
}
