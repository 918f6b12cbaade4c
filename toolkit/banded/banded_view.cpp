/*
 * Keeps track of where headers, rows, cells and footers stand in the viewport, and scrolls them. A
 * change only marks the places as stale and starts a zero timer; the timer, or an earlier question
 * about a place, then runs arrange(), which prepares the rows and settles header, bars and
 * columns. The row scroller holds the vertical position and its bar follows, whereas the
 * horizontal bar's own value is the horizontal position. m_setsScrollBars marks the moves that
 * this code makes on the bars, so that they do not come back as scrolling by the user.
 */
#include "banded_view.h"

#include <QApplication>
#include <QResizeEvent>
#include <QScopedValueRollback>
#include <QScrollBar>

namespace toolkit {

BandedView::BandedView(const RowSource &rows, QWidget *parent)
    : QAbstractScrollArea(parent)
    , m_rows(rows)
    , m_columns([this] { arrangeLater(); }, [this](int column) { columnRemoved(column); })
    , m_look(palette(), false)
    , m_scroller([this](int row) { return heightOf(row); })
    , m_headerMouse(*this)
{
    setFocusPolicy(Qt::StrongFocus);
    setFrameShape(QFrame::NoFrame);
    viewport()->setMouseTracking(true);
    // Qt no longer erases the background, so painting has to cover the whole of what it is asked
    // for.
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    setAcceptDrops(true);
    // An editor inside the view takes the keyboard from it, but the view still looks focused.
    connect(qApp, &QApplication::focusChanged, this, &BandedView::refreshLook);
}

BandedView::~BandedView()
{
    // QWidget's own end still moves the focus.
    disconnect(qApp, nullptr, this, nullptr);
}

BandedOptions &BandedView::changeOptions()
{
    // The places become stale before the caller writes, which works because they are worked out
    // later. A reference that is kept and written to again after that goes unnoticed.
    arrangeLater();
    return m_options;
}

void BandedView::rowsChanged()
{
    arrangeLater();
}

// --- Places ---

void BandedView::arrangeLater()
{
    // The first of several changes finds the flag set and starts the timer; the next ones find it
    // cleared and the timer running, and stop here. Ten changes in a row cost one arrangement.
    if (!std::exchange(m_isArranged, false) && m_arrangeTimer.isActive())
        return;
    m_arrangeTimer.start(0, this);
    viewport()->update();
}

void BandedView::arrange() const
{
    auto *self = const_cast<BandedView *>(this);
    // A scroll bar that appears takes room, which may bring up the other one: at most two rounds more.
    bool isNew = false;
    // arrangeOnce() clears the flag again when the viewport's size has changed, which asks for
    // another round. While the bars are being set, nested questions skip the loop and are answered
    // from the places as they stand.
    for (int round = 0; !m_isArranged && !m_setsScrollBars && round < 3; ++round) {
        self->arrangeOnce();
        isNew = true;
    }
    if (isNew) {
        self->refreshHot();
        self->placesChanged();
    }
}

void BandedView::arrangeOnce()
{
    // Must come before the flag is set: rowsChanged() called from here would clear it again. The
    // flag in turn must be set before rowsRect(), which calls arrange() and would never come back.
    prepareRows();
    m_isArranged = true;
    m_arrangeTimer.stop();
    placeScrollBars();
    const QSize size = viewport()->size();
    m_headerHeight = m_options.header ? neededHeaderHeight() : 0;
    m_scroller.setExtent(m_rows.rowCount(), rowsRect().height());
    setScrollBars();
    placeScrollBars();
    arrangeColumns();
    if (viewport()->size() != size)
        m_isArranged = false;
}

// Qt does so later, and for a hidden widget only when it is shown.
void BandedView::placeScrollBars()
{
    // A resize event, even with equal sizes, makes the base class lay out its bars and viewport at
    // once. It goes straight to the base's event(), past this class's own.
    QResizeEvent resize(size(), size());
    QAbstractScrollArea::event(&resize);
}

void BandedView::arrangeColumns()
{
    m_columnLayout.arrange(m_columns, {m_options.indicatorWidth, viewport()->width()}, horizontalScrollBar()->value());
}

void BandedView::setScrollBars()
{
    QScopedValueRollback<bool> own(m_setsScrollBars, true);
    QScrollBar *vertical = verticalScrollBar();
    vertical->setRange(0, m_scroller.barMaximum());
    vertical->setPageStep(m_scroller.barPage());
    vertical->setSingleStep(m_scroller.barStep());
    vertical->setValue(m_scroller.barValue());

    QScrollBar *horizontal = horizontalScrollBar();
    // The width of the scrolling band is known only once the columns are placed. Columns 500 wide
    // in a room of 300 give a maximum of 200, and 250 in 300 give 0.
    arrangeColumns();
    const int room = m_columnLayout.bandSpan(Band::Scrolling).width();
    horizontal->setRange(0, qMax(0, m_columnLayout.scrollingWidth() - room));
    horizontal->setPageStep(qMax(1, room));
    horizontal->setSingleStep(defaultRowHeight());
}

const ColumnLayout &BandedView::columnLayout() const
{
    arrange();
    return m_columnLayout;
}

int BandedView::neededHeaderHeight() const
{
    if (m_options.headerHeight > 0)
        return m_options.headerHeight;
    // Counts the line breaks written in visible captions. With a font 16 high, a caption of two
    // lines needs 2 * 16 + 12 = 44.
    qsizetype lines = 1;
    for (int column = 0; column < m_columns.count(); ++column) {
        if (m_columns[column].visible)
            lines = qMax(lines, 1 + m_columns[column].caption.count(QLatin1Char('\n')));
    }
    return int(lines) * fontMetrics().height() + 12;
}

int BandedView::headerHeight() const
{
    arrange();
    return m_headerHeight;
}

int BandedView::footerHeight() const
{
    return m_options.footer ? fontMetrics().height() + 10 : 0;
}

int BandedView::defaultRowHeight() const
{
    return m_options.rowHeight > 0 ? m_options.rowHeight : fontMetrics().height() + 6;
}

int BandedView::heightOf(int row) const
{
    const int own = m_rows.rowHeight(row);
    return own < 0 ? defaultRowHeight() : own;
}

QRect BandedView::rowsRect() const
{
    arrange();
    const int height = viewport()->height() - m_headerHeight - footerHeight();
    return QRect(0, m_headerHeight, viewport()->width(), qMax(0, height));
}

QRect BandedView::rowRect(int row) const
{
    const QRect area = rowsRect();
    if (row < m_scroller.topRow() || row > m_scroller.lastSeenRow())
        return {};
    return QRect(area.left(), area.top() + m_scroller.yOf(row), area.width(), heightOf(row));
}

QRect BandedView::cellRect(int row, int column) const
{
    const QRect rect = rowRect(row);
    const ColumnLayout::Place *place = columnLayout().placeOf(column);
    if (rect.isEmpty() || !place || place->seen.width() <= 0)
        return {};
    // The whole cell, even where only a part of the column is seen; seen only decides whether
    // there is a rectangle at all.
    return QRect(place->span.left, rect.top(), place->span.width(), rect.height());
}

QRect BandedView::headerRect(int column) const
{
    const ColumnLayout::Place *place = columnLayout().placeOf(column);
    if (!m_options.header || !place || place->seen.width() <= 0)
        return {};
    return QRect(place->span.left, 0, place->span.width(), m_headerHeight);
}

QRect BandedView::footerRect(int column) const
{
    const ColumnLayout::Place *place = columnLayout().placeOf(column);
    if (!m_options.footer || !place || place->seen.width() <= 0)
        return {};
    return QRect(place->span.left, rowsRect().bottom() + 1, place->span.width(), footerHeight());
}

BandedHit BandedView::hitTest(const QPoint &point) const
{
    BandedHit hit;
    hit.point = point;
    const QRect area = rowsRect();
    const ColumnLayout::Place *place = m_columnLayout.placeAt(point.x());
    if (!viewport()->rect().contains(point))
        return hit;
    if (place)
        hit.column = place->column;
    const bool isLeftOfColumns = point.x() < m_options.indicatorWidth;
    if (point.y() < area.top()) {
        hit.part = isLeftOfColumns ? HitPart::Corner : place ? partOfHeader(hit) : HitPart::Nothing;
    } else if (point.y() > area.bottom()) {
        hit.part = place ? HitPart::Footer : HitPart::Nothing;
    } else if ((hit.row = m_scroller.rowAt(point.y() - area.top())) >= 0) {
        hit.part = isLeftOfColumns ? HitPart::Indicator : place ? HitPart::Cell : HitPart::Row;
        if (place)
            hit.part = partOfCell(hit);
    }
    return hit;
}

// --- Scrolling ---

int BandedView::topRow() const
{
    arrange();
    return m_scroller.topRow();
}

int BandedView::wholeRowsShown() const
{
    const QRect area = rowsRect();
    int rows = 0;
    int bottom = m_scroller.yOf(m_scroller.topRow());
    for (int row = m_scroller.topRow(); row < m_rows.rowCount(); ++row) {
        bottom += heightOf(row);
        if (bottom > area.height())
            break;
        ++rows;
    }
    return rows;
}

void BandedView::scrollRows(const std::function<void()> &move)
{
    arrange();
    move();
    scrolled();
}

void BandedView::setTopRow(int row)
{
    scrollRows([&] { m_scroller.scrollToTop(row); });
}

void BandedView::setBottomRow(int row)
{
    scrollRows([&] { m_scroller.scrollToBottom(row); });
}

void BandedView::showRow(int row)
{
    scrollRows([&] { m_scroller.show(row); });
}

void BandedView::showColumn(int column)
{
    const ColumnLayout::Place *place = columnLayout().placeOf(column);
    if (!place || place->band != Band::Scrolling)
        return;
    const Span room = m_columnLayout.bandSpan(Band::Scrolling);
    // The smaller of the two, so that a column wider than the room ends with its left edge in
    // view. In a room from 100 to 300, a column from 250 to 350 moves by 50, and one from 150 to
    // 450 also by 50, to start at 100.
    const int tooFarRight = qMin(place->span.right - room.right, place->span.left - room.left);
    const int tooFarLeft = room.left - place->span.left;
    if (tooFarLeft > 0 || tooFarRight > 0)
        horizontalScrollBar()->setValue(horizontalScrollBar()->value() + (tooFarLeft > 0 ? -tooFarLeft : tooFarRight));
}

void BandedView::scrollStep(Qt::Edge towards)
{
    QScrollBar *horizontal = horizontalScrollBar();
    switch (towards) {
    case Qt::TopEdge:
        return scrollRows([&] { m_scroller.scrollBy(-defaultRowHeight()); });
    case Qt::BottomEdge:
        return scrollRows([&] { m_scroller.scrollBy(defaultRowHeight()); });
    case Qt::LeftEdge:
        return horizontal->setValue(horizontal->value() - horizontal->singleStep());
    case Qt::RightEdge:
        return horizontal->setValue(horizontal->value() + horizontal->singleStep());
    }
}

void BandedView::scrollContentsBy(int, int dy)
{
    // Moves made by setScrollBars() and scrolled() end here; they would otherwise feed the bar's
    // value back into the scroller.
    if (m_setsScrollBars)
        return;
    // Rows may have gone since they were last arranged, so this comes first; it sets the bar back.
    const int wanted = verticalScrollBar()->value();
    arrange();
    if (dy != 0)
        m_scroller.setBarValue(wanted);
    arrangeColumns();
    scrolled();
}

// Whoever moved the rows: the bar and all that depends on their places follow.
void BandedView::scrolled()
{
    // Stays on to the end of the method, so refreshHot() and placesChanged() do not start an
    // arrangement either.
    QScopedValueRollback<bool> own(m_setsScrollBars, true);
    verticalScrollBar()->setValue(m_scroller.barValue());
    viewport()->update();
    refreshHot();
    placesChanged();
}

} // namespace toolkit
