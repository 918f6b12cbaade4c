/*
 * Lays tabs out in rows and turns mouse and keys into signals. Changes to the tabs, the width or
 * the font pass through arrange, which stores one rectangle per tab in m_places; hit tests and
 * painting read only these, so both lists must keep the same length. A user's choice goes through
 * choose, which emits chosen before the current tab changes, whereas setCurrent emits nothing.
 */
#include "tab_strip.h"

#include <QHelpEvent>
#include <QKeyEvent>
#include <QPainter>
#include <QPointer>
#include <QToolTip>
#include <algorithm>

namespace toolkit {
namespace {

constexpr int TextMargin = 12;
constexpr int RowMargin = 6;

} // namespace

TabStrip::TabStrip(QWidget *parent)
    : QWidget(parent)
{
    // Without tracking, moves arrive only while a button is held, and hovering would go unnoticed.
    setMouseTracking(true);
    // Focus comes by the Tab key only, so a click leaves it where it was.
    setFocusPolicy(Qt::TabFocus);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

int TabStrip::insertTab(int index, const QString &text)
{
    // Anything out of range appends: with three tabs, -1 and 7 both become 3.
    index = index < 0 || index > count() ? count() : index;
    m_tabs.insert(m_tabs.begin() + index, {.text = text, .hint = {}});
    // The same tab stays current: inserting at 1 turns current 2 into 3. With none current, -1 is
    // below any index and stays.
    if (m_current >= index)
        ++m_current;
    arrange();
    return index;
}

void TabStrip::removeTab(int index)
{
    // The index has to be valid; it is not checked.
    m_tabs.erase(m_tabs.begin() + index);
    if (m_current == index)
        m_current = -1;
    else if (m_current > index)
        --m_current;
    // Reset without hoverChanged; the next mouse move finds the tab under the pointer again.
    m_hovered = -1;
    arrange();
}

void TabStrip::moveTab(int from, int to)
{
    const auto first = m_tabs.begin();
    // Rotating shifts the tabs in between by one: moving 0 to 2 makes A B C D into B C A D, and a
    // current tab 1 becomes 0.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    if (m_current == from)
        m_current = to;
    else if (from < m_current && m_current <= to)
        --m_current;
    else if (to <= m_current && m_current < from)
        ++m_current;
    arrange();
}

void TabStrip::setText(int index, const QString &text)
{
    m_tabs[size_t(index)].text = text;
    arrange();
}

void TabStrip::setHint(int index, const QString &hint)
{
    m_tabs[size_t(index)].hint = hint;
}

void TabStrip::setTabVisible(int index, bool visible)
{
    m_tabs[size_t(index)].visible = visible;
    arrange();
}

void TabStrip::setCurrent(int index)
{
    m_current = index >= 0 && index < count() ? index : -1;
    update();
}

int TabStrip::tabAt(const QPoint &point) const
{
    // A hidden tab keeps an empty rectangle here, which contains no point, so positions still
    // match tab indexes.
    for (size_t i = 0; i < m_places.size(); ++i) {
        if (m_places[i].contains(point))
            return int(i);
    }
    return -1;
}

QRect TabStrip::tabRect(int index) const
{
    return index >= 0 && index < count() ? m_places[size_t(index)] : QRect();
}

void TabStrip::setPaintHook(PaintHook hook)
{
    // An empty hook brings the strip's own painting back.
    m_paint = std::move(hook);
    update();
}

void TabStrip::setWidthHook(WidthHook hook)
{
    m_width = std::move(hook);
    arrange();
}

int TabStrip::widthOf(int index) const
{
    // A text of 40 pixels gives 40 + 2 * 12 = 64. A hook's width is taken as it is, without
    // margins.
    return m_width ? m_width(index) : fontMetrics().horizontalAdvance(tab(index).text) + 2 * TextMargin;
}

int TabStrip::rowHeight() const
{
    return fontMetrics().height() + 2 * RowMargin;
}

// In a width of 100, tabs of 40, 50 and 30 give two rows: the third would end at 120, so it starts
// the next row at x 0.
std::vector<QRect> TabStrip::arranged(int width) const
{
    std::vector<QRect> places(m_tabs.size());
    QPoint at;
    for (int i = 0; i < count(); ++i) {
        if (!tab(i).visible)
            continue;
        // A tab wider than the strip is cut to a full row; the lower bound of 1 keeps the limit
        // positive before the strip has a width.
        const int wanted = std::min(widthOf(i), std::max(width, 1));
        if (at.x() > 0 && at.x() + wanted > width)
            at = QPoint(0, at.y() + rowHeight());
        places[size_t(i)] = QRect(at, QSize(wanted, rowHeight()));
        at.rx() += wanted;
    }
    return places;
}

int TabStrip::heightFor(int width) const
{
    int height = 0;
    // QRect's bottom is the last row inside, hence the 1: a second row of 28 pixels ends at 55,
    // for a height of 56.
    for (const QRect &place : arranged(width))
        height = std::max(height, place.isNull() ? 0 : place.bottom() + 1);
    return height;
}

void TabStrip::arrange()
{
    m_places = arranged(width());
    // Another number of rows means another height, which the parent has to hear about.
    updateGeometry();
    update();
}

QSize TabStrip::sizeHint() const
{
    return {width(), heightFor(width())};
}

void TabStrip::resizeEvent(QResizeEvent *)
{
    arrange();
}

void TabStrip::choose(int index)
{
    if (index < 0 || index == m_current)
        return;
    const int before = m_current;
    // The handler may delete the strip. If it has set a current tab itself, as TabPages does,
    // m_current differs from before and is left alone.
    const QPointer<TabStrip> self(this);
    emit chosen(index);
    if (self && m_current == before)
        setCurrent(index);
}

void TabStrip::mousePressEvent(QMouseEvent *event)
{
    const int index = tabAt(event->position().toPoint());
    const QPointer<TabStrip> self(this);
    // Emitted for any button, and with -1 beside the tabs, before the choice is made.
    emit pressed(index, event);
    if (self && event->button() == Qt::LeftButton)
        choose(index);
}

void TabStrip::mouseReleaseEvent(QMouseEvent *event)
{
    emit released(tabAt(event->position().toPoint()), event);
}

void TabStrip::mouseDoubleClickEvent(QMouseEvent *event)
{
    const int index = tabAt(event->position().toPoint());
    if (index >= 0 && event->button() == Qt::LeftButton)
        emit doubleClicked(index);
}

void TabStrip::setHovered(int index)
{
    if (index == m_hovered)
        return;
    m_hovered = index;
    update();
    emit hoverChanged(index);
}

void TabStrip::mouseMoveEvent(QMouseEvent *event)
{
    setHovered(tabAt(event->position().toPoint()));
}

void TabStrip::leaveEvent(QEvent *)
{
    setHovered(-1);
}

void TabStrip::keyPressEvent(QKeyEvent *event)
{
    const int step = event->key() == Qt::Key_Right ? 1 : event->key() == Qt::Key_Left ? -1 : 0;
    int index = m_current + step;
    while (index >= 0 && index < count() && !tab(index).visible)
        index += step;
    // There is no wrapping around: at either end the key goes to the base class.
    if (step && index >= 0 && index < count())
        choose(index);
    else
        QWidget::keyPressEvent(event);
}

bool TabStrip::event(QEvent *event)
{
    if (event->type() == QEvent::ToolTip) {
        const auto *help = static_cast<QHelpEvent *>(event);
        const int index = tabAt(help->pos());
        // An empty text hides a tip that is showing, and the rectangle makes a tip vanish once the
        // pointer leaves its tab.
        QToolTip::showText(help->globalPos(), index < 0 ? QString() : tab(index).hint, this, tabRect(index));
        return true;
    }
    // A font changes both the text widths and the row height.
    if (event->type() == QEvent::FontChange)
        arrange();
    return QWidget::event(event);
}

void TabStrip::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    for (int i = 0; i < count(); ++i) {
        const Look look{i, tabRect(i), i == m_current, i == m_hovered};
        if (look.area.isEmpty())
            continue;
        // Keeps a pen or clip that a hook sets from reaching the next tab.
        painter.save();
        m_paint ? m_paint(painter, look) : paintTab(painter, look);
        painter.restore();
    }
}

void TabStrip::paintTab(QPainter &painter, const Look &look) const
{
    const QColor accent = palette().color(QPalette::Highlight);
    if (look.current || look.hovered)
        painter.fillRect(
            look.area, look.current ? palette().color(QPalette::Base) : palette().color(QPalette::Midlight));
    // Covers the two lowest pixel rows: 26 and 27 of a tab 28 high.
    if (look.current)
        painter.fillRect(look.area.left(), look.area.bottom() - 1, look.area.width(), 2, accent);
    if (look.current && hasFocus()) {
        painter.setPen(QPen(accent, 1, Qt::DotLine));
        // A one pixel pen draws one pixel beyond the rectangle's right and bottom, so this leaves
        // 3 pixels free at the sides and 2 above the accent line.
        painter.drawRect(look.area.adjusted(3, 3, -4, -5));
    }
    painter.setPen(palette().color(isEnabled() ? QPalette::Active : QPalette::Disabled, QPalette::WindowText));
    const QRect room = look.area.adjusted(4, 0, -4, 0);
    // Shortening matters for tabs cut to the strip's width, or made narrow by a width hook.
    painter.drawText(
        room, Qt::AlignCenter, fontMetrics().elidedText(tab(look.index).text, Qt::ElideRight, room.width()));
}

} // namespace toolkit
