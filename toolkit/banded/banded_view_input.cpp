/*
 * Turns mouse, wheel, tooltip and key events into calls of the program's handlers and of the
 * virtual functions that a derived view refines. A left press goes to the header mouse or into
 * m_pressed; moves and the release then follow whichever holds the button, while a timer scrolls
 * on near the edges. Handlers run through tell(): they may end the view, so a false answer ends
 * the method, and a press works out its hit anew after them. Keys pass the keyDown handler first
 * and then useKey(), which moves the focus or extends the search.
 */
#include "banded_view.h"

#include "toolkit/core/call_handler.h"
#include "toolkit/core/virtual_keys.h"
#include "typed_text.h"

#include <QApplication>
#include <QHelpEvent>
#include <QScrollBar>
#include <QToolTip>

namespace toolkit {
namespace {

constexpr int ScrollInterval = 50;
constexpr int ScrollZone = 12;

bool isFar(const QPoint &from, const QPoint &to)
{
    return (to - from).manhattanLength() >= QApplication::startDragDistance();
}

bool isSameCell(const BandedHit &one, const BandedHit &other)
{
    return one.row == other.row && one.column == other.column;
}

} // namespace

// The last stops of exceptions: Qt calls both for everything that happens to the widget.
bool BandedView::event(QEvent *event)
{
    // Alt with a letter or digit is for the keyUp handler, not for a menu.
    if (event->type() == QEvent::ShortcutOverride && handlers.keyUp) {
        const auto *key = static_cast<QKeyEvent *>(event);
        if (key->modifiers() == Qt::AltModifier && key->key() >= Qt::Key_0 && key->key() <= Qt::Key_Z) {
            event->accept();
            return true;
        }
    }
    // Stays true when an exception cuts the call short: the event then counts as handled.
    bool result = true;
    callHandler([&] { result = QAbstractScrollArea::event(event); });
    return result;
}

bool BandedView::viewportEvent(QEvent *event)
{
    bool result = true;
    callHandler([&] {
        if (event->type() == QEvent::Leave)
            setHot({});
        if (event->type() == QEvent::ToolTip) {
            const auto *help = static_cast<QHelpEvent *>(event);
            showHint(help->pos(), help->globalPos());
        } else {
            result = QAbstractScrollArea::viewportEvent(event);
        }
    });
    return result;
}

void BandedView::resizeEvent(QResizeEvent *)
{
    arrangeLater();
}

void BandedView::changeEvent(QEvent *event)
{
    QAbstractScrollArea::changeEvent(event);
    refreshLook();
    arrangeLater();
}

void BandedView::timerEvent(QTimerEvent *event)
{
    if (event->timerId() == m_arrangeTimer.timerId()) {
        arrange();
    } else if (event->timerId() == m_scrollTimer.timerId()) {
        // Steps begin within 12 pixels of an edge: with rows from y = 28 on, the view scrolls up
        // while the point is above 40. In between the timer ticks without effect.
        const QRect area = rowsRect().adjusted(ScrollZone, ScrollZone, -ScrollZone, -ScrollZone);
        const bool vertical = m_scrollDirections & Qt::Vertical;
        const bool horizontal = m_scrollDirections & Qt::Horizontal;
        if (vertical && m_scrollPoint.y() < area.top())
            scrollStep(Qt::TopEdge);
        if (vertical && m_scrollPoint.y() > area.bottom())
            scrollStep(Qt::BottomEdge);
        if (horizontal && m_scrollPoint.x() < area.left())
            scrollStep(Qt::LeftEdge);
        if (horizontal && m_scrollPoint.x() > area.right())
            scrollStep(Qt::RightEdge);
        // The same point may now lie on another cell, so whatever holds the button hears of it
        // again as if the mouse had moved.
        if (m_headerMouse.isHeld())
            m_headerMouse.move(m_scrollPoint);
        else if (m_pressed)
            dragAcrossRows(hitTest(m_scrollPoint));
    } else {
        QAbstractScrollArea::timerEvent(event);
    }
}

void BandedView::keepScrolling(const QPoint &point, Qt::Orientations directions)
{
    m_scrollPoint = point;
    m_scrollDirections = directions;
    // A running timer is left alone; starting it anew with each move would put off the next step
    // while the mouse moves.
    if (!m_scrollTimer.isActive())
        m_scrollTimer.start(ScrollInterval, this);
}

void BandedView::stopScrolling()
{
    m_scrollTimer.stop();
}

// --- Mouse ---

void BandedView::mousePressEvent(QMouseEvent *event)
{
    pressWith(*event);
}

void BandedView::pressWith(QMouseEvent &event)
{
    const QPoint point = event.position().toPoint();
    const bool isLeft = event.button() == Qt::LeftButton;
    forgetButton();
    m_lastHit = hitTest(point);
    if (!tell(handlers.mouseDown, m_lastHit, event.button(), event.modifiers()))
        return;
    // The handler may have changed the rows.
    const BandedHit hit = m_lastHit = hitTest(point);
    const bool isOnHeader = m_options.header && point.y() < m_headerHeight;
    if (isOnHeader && isLeft && hit.part == HitPart::FilterButton) {
        pressFilterButton(hit.column);
    } else if (isOnHeader && isLeft) {
        m_headerMouse.press(hit.column, point);
    } else if (!isOnHeader && hit.part != HitPart::Footer) {
        if (isLeft)
            m_pressed = hit;
        pressRows(hit, event);
    }
}

void BandedView::pressRows(const BandedHit &hit, QMouseEvent &)
{
    if (hit.row >= 0)
        goTo(hit.row, hit.column);
}

void BandedView::mouseMoveEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    const BandedHit hit = m_lastHit = hitTest(point);
    // The release goes elsewhere when a window opens in between.
    if (!(event->buttons() & Qt::LeftButton))
        forgetButton();
    if (m_headerMouse.isHeld()) {
        m_headerMouse.move(point);
        if (m_headerMouse.movingColumn() >= 0)
            keepScrolling(point, Qt::Horizontal);
    } else if (m_pressed) {
        if (m_options.dragsRows && handlers.startDrag) {
            // The distance counts from the press, across and down added up. m_pressed is emptied
            // first, because the drag takes over the button and its release.
            if (m_pressed->row >= 0 && isFar(m_pressed->point, point))
                startDrag(*std::exchange(m_pressed, {}));
        } else {
            keepScrolling(point, Qt::Horizontal | Qt::Vertical);
            dragAcrossRows(hit);
        }
    } else {
        showCursor(hit);
        setHot(hit);
    }
}

void BandedView::forgetButton()
{
    m_pressed.reset();
    stopScrolling();
    if (m_headerMouse.isHeld())
        m_headerMouse.cancel();
}

void BandedView::mouseReleaseEvent(QMouseEvent *event)
{
    stopScrolling();
    if (event->button() != Qt::LeftButton)
        return;
    const QPoint point = event->position().toPoint();
    if (m_headerMouse.isHeld()) {
        m_headerMouse.release(point);
        return;
    }
    const std::optional<BandedHit> pressed = std::exchange(m_pressed, {});
    const BandedHit hit = m_lastHit = hitTest(point);
    if (pressed && isSameCell(*pressed, hit))
        tell(handlers.click, hit, event->modifiers());
}

void BandedView::mouseDoubleClickEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    if (event->button() == Qt::LeftButton && m_options.header && point.y() < headerHeight()) {
        const ColumnLayout::Place *edge = m_columnLayout.edgeAt(point.x());
        if (edge && m_options.sizesColumns && m_columns[edge->column].sizable) {
            // Copied, because bestFit() changes the widths and edge points into the layout.
            const int column = edge->column;
            bestFit(column);
            tell(handlers.columnSized, column);
            return;
        }
    }
    // Qt sends the second press as a double click only, so the usual press is done here first.
    if (!outlives([&] { pressWith(*event); }) || m_headerMouse.isHeld() || event->button() != Qt::LeftButton)
        return;
    // Otherwise the release would count as one more click.
    m_pressed.reset();
    const BandedHit hit = m_lastHit = hitTest(point);
    if (tell(handlers.doubleClick, hit, event->modifiers()))
        doubleClickRows(hit);
}

void BandedView::wheelEvent(QWheelEvent *event)
{
    constexpr int NotchAngle = 120;
    const int line = defaultRowHeight() * QApplication::wheelScrollLines();
    // Multiplied first so that small turns are not lost: one notch of 120 with 3 lines of 22
    // pixels gives 120 * 66 / 120 = 66, and a turn of 15 gives 8.
    QPoint pixels = event->pixelDelta().isNull() ? event->angleDelta() * line / NotchAngle : event->pixelDelta();
    if (event->modifiers() & Qt::ShiftModifier)
        pixels = pixels.transposed();
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() - pixels.x());
    if (pixels.y() != 0)
        scrollRows([&] { m_scroller.scrollBy(-pixels.y()); });
    setHot(hitTest(event->position().toPoint()));
    event->accept();
}

void BandedView::setHot(const BandedHit &hit)
{
    const BandedHit before = std::exchange(m_hot, hit);
    if (!isSameCell(before, hit) || before.part != hit.part) {
        updateRow(before.row);
        updateRow(hit.row);
        updateHeader();
    }
    // Compared with what the handler last heard, not with m_hot, which refreshHot() changes
    // silently. When scrolling brings row 5 under a mouse resting on row 3, the next move finds
    // m_hot at 5 already, yet the handler still has to hear of it.
    if (!isSameCell(std::exchange(m_toldHot, hit), hit))
        tell(handlers.hotCellChanged, hit);
}

// Other rows have come under the resting mouse. The handler hears of it with the next event of the mouse: whoever
// scrolls does not expect it.
void BandedView::refreshHot()
{
    if (m_hot.part != HitPart::Nothing)
        m_hot = hitTest(m_hot.point);
}

void BandedView::showCursor(const BandedHit &hit)
{
    const bool isOnHeader =
        m_options.header && viewport()->rect().contains(hit.point) && hit.point.y() < m_headerHeight;
    const ColumnLayout::Place *edge =
        isOnHeader && m_options.sizesColumns ? m_columnLayout.edgeAt(hit.point.x()) : nullptr;
    if (edge && m_columns[edge->column].sizable)
        viewport()->setCursor(Qt::SplitHCursor);
    else
        viewport()->unsetCursor();
}

HitPart BandedView::partOfHeader(const BandedHit &hit) const
{
    return filterButtonRect(hit.column).contains(hit.point) ? HitPart::FilterButton : HitPart::Header;
}

void BandedView::clickHeader(int column, Qt::KeyboardModifiers)
{
    tell(handlers.headerClick, column);
}

void BandedView::showHint(const QPoint &point, const QPoint &globalPoint)
{
    const BandedHit hit = hitTest(point);
    QString text;
    const bool isOnHeader = hit.part == HitPart::Header;
    const QRect cell = isOnHeader ? headerRect(hit.column) : cellRect(hit.row, hit.column);
    if (hit.isOnCell() && contentWidth(hit.row, hit.column) > cell.width())
        text = m_rows.text(hit.row, hit.column);
    else if (isOnHeader && headerContentWidth(hit.column) > cell.width())
        text = m_columns[hit.column].caption;
    if (!tell(handlers.hint, hit, text))
        return;
    if (text.isEmpty())
        QToolTip::hideText();
    else
        QToolTip::showText(globalPoint, text, viewport(), cell);
}

// --- Keys ---

void BandedView::keyPressEvent(QKeyEvent *event)
{
    runKey(virtualKeyOf(event->key(), event->modifiers()), *event);
}

bool BandedView::pressKey(int key, Qt::KeyboardModifiers modifiers, const QString &text)
{
    const bool isDigit = key >= '0' && key <= '9' && modifiers == Qt::NoModifier;
    // A digit's code is its character, so it brings its own text and can search; other keys need
    // the text passed in.
    QKeyEvent event(QEvent::KeyPress, qtKeyOf(key), modifiers, text.isEmpty() && isDigit ? QString(QChar(key)) : text);
    runKey(key, event);
    // A new event counts as accepted, so a key that the handler swallowed or replaced is reported
    // as used; only useKey() can say no.
    return event.isAccepted();
}

void BandedView::runKey(int key, QKeyEvent &event)
{
    if (event.key() == Qt::Key_Escape && m_headerMouse.isHeld()) {
        m_headerMouse.cancel();
        return;
    }
    // The handler may put another key in place of this one, and 0 swallows it. A key that was 0
    // from the start goes on, since its text can still search.
    const int pressed = key;
    // Letters with accents have no code at all.
    if (!tell(handlers.keyDown, key, event.modifiers()) || (key == 0 && pressed != 0))
        return;
    if (key == pressed) {
        event.setAccepted(useKey(event));
    } else {
        // Made without text, so a replaced key cannot add to the search. Return turned into Down,
        // for example, moves one row down.
        QKeyEvent other(QEvent::KeyPress, qtKeyOf(key), event.modifiers());
        useKey(other);
    }
}

void BandedView::keyReleaseEvent(QKeyEvent *event)
{
    tell(handlers.keyUp, virtualKeyOf(event->key(), event->modifiers()), event->modifiers());
}

bool BandedView::useKey(QKeyEvent &event)
{
    const int last = m_rows.rowCount() - 1;
    switch (event.key()) {
    case Qt::Key_Up:
        goTo(rowBeside(-1), -1);
        return true;
    case Qt::Key_Down:
        goTo(rowBeside(1), -1);
        return true;
    case Qt::Key_PageUp:
        // One row less than is seen, so that a row of the old page stays in sight: with 10 whole
        // rows it moves by 9, and by at least 1 in a low view.
        goTo(rowBeside(-qMax(1, wholeRowsShown() - 1)), -1);
        return true;
    case Qt::Key_PageDown:
        goTo(rowBeside(qMax(1, wholeRowsShown() - 1)), -1);
        return true;
    case Qt::Key_Home:
        // Without rows last is -1, and Home and End both go to -1.
        goTo(qMin(0, last), -1);
        return true;
    case Qt::Key_End:
        goTo(last, -1);
        return true;
    case Qt::Key_Left:
        goTo(focusedRow(), columnBeside(-1));
        return true;
    case Qt::Key_Right:
        goTo(focusedRow(), columnBeside(1));
        return true;
    case Qt::Key_Backspace:
        // Taking away the last letter searches for nothing, which fits the focused row at once and
        // so ends the search.
        return !m_searchText.isEmpty() && search(m_searchText.chopped(1));
    case Qt::Key_Escape:
        if (m_searchText.isEmpty())
            return false; // whoever stands around the view may want it
        clearSearch();
        return true;
    default:
        break;
    }
    return writesText(event) && m_options.searches && search(m_searchText + event.text());
}

void BandedView::goTo(int row, int column)
{
    // Any other move ends the search; search() itself calls moveFocus() directly to keep its text.
    clearSearch();
    moveFocus(row, column);
}

int BandedView::rowBeside(int rows) const
{
    const int last = m_rows.rowCount() - 1;
    const int start = startOfKeys();
    // Stops at the ends instead of wrapping: with 10 rows, nine down from row 8 gives 9. With no
    // start it is the first row in either direction, and with no rows -1.
    return qBound(qMin(0, last), start < 0 ? 0 : start + rows, last);
}

int BandedView::columnBeside(int step) const
{
    const QList<int> columns = m_columns.visible();
    const qsizetype place = columns.indexOf(focusedColumn());
    // Steps through visible columns only: with 0, 2 and 5 shown, right of 2 is 5, and right of 5
    // is 5 again. A focused column that is hidden gives the first one.
    return columns.isEmpty() ? -1 : columns[qBound<qsizetype>(0, place < 0 ? 0 : place + step, columns.size() - 1)];
}

// --- Search ---

void BandedView::clearSearch()
{
    m_searchText.clear();
    updateRow(focusedRow());
}

// Goes to the next row, from the focused one on and around the end, whose text begins so. Stays where it is, with
// the text found before, when there is none.
bool BandedView::search(const QString &text)
{
    const QList<int> columns = m_columns.visible();
    if (columns.isEmpty())
        return false;
    const int column = columns.contains(searchColumn()) ? searchColumn() : columns.first();
    const int count = m_rows.rowCount();
    // The focused row itself comes first, so one more letter may leave the focus where it is.
    const int start = qMax(0, focusedRow());
    for (int step = 0; step < count; ++step) {
        // With 5 rows and a start at 3, the order is 3, 4, 0, 1, 2.
        const int row = (start + step) % count;
        if (m_rows.text(row, column).startsWith(text, Qt::CaseInsensitive)) {
            m_searchText = text;
            moveFocus(row, column);
            return true;
        }
    }
    // Also true when nothing fits: the key still counts as used.
    return true;
}

} // namespace toolkit
