#include "section_tab_painter.h"

#include "common/paint/gradients.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"

#include <QPainter>

namespace {

constexpr int TextMargin = 12;

QFont tabFont(QFont font, bool bold)
{
    font.setPointSize(10);
    font.setBold(bold);
    return font;
}

} // namespace

int sectionTabWidth(const tSchedaTabSheet &page, const QFont &font)
{
    // Measured bold, so that a tab keeps its width when its section gets the focus.
    return QFontMetrics(tabFont(font, true)).horizontalAdvance(page.Caption().trimmed()) + 2 * TextMargin;
}

void paintSectionTab(QPainter &painter, const toolkit::TabStrip::Look &look, tSchedaTabSheet &page, bool flat)
{
    const bool loaded = page.fXmlLoaded;
    const bool focused = loaded && look.current && page.card() && page.card()->GetLastFocusedSheet() == &page;
    if (!flat && (look.hovered || (look.current && loaded))) {
        HeaderState state;
        state.selected = focused;
        state.loaded = look.current && loaded;
        state.mouseOver = look.hovered && !look.current;
        UI_PaintSelectionGradient(painter, look.area, state);
    }
    painter.setFont(tabFont(painter.font(), focused));
    painter.setPen(loaded ? Qt::black : QColor(0x80, 0x80, 0x80));
    const QRect room = look.area.adjusted(4, 0, -4, 0);
    painter.drawText(room, Qt::AlignCenter,
        painter.fontMetrics().elidedText(page.Caption().trimmed(), Qt::ElideRight, room.width()));
}
