/*
 * Shows one month as six weeks of seven days and lets keys, clicks and the wheel move a single
 * date, from which the month on view follows. Keys come from the edit through the event filter,
 * which the edit installs while the popup is open. Moving changes only the calendar; the text of
 * the edit is written when a day is chosen by Enter or by a click. Painting and hit testing share
 * dayBounds and firstShown, so a click meets the day that is drawn there.
 */
#include "calendar_popup.h"

#include "drop_down_edit.h"
#include "toolkit/core/format_settings.h"

#include <QKeyEvent>
#include <QLocale>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace toolkit {
namespace {

constexpr QSize Size(155, 135);
// Title, names and six weeks take 20 + 15 + 6 * 16 = 131 of the 135 pixels in height.
constexpr int TitleHeight = 20, NamesHeight = 15, DayHeight = 16;
constexpr int Days = 7, Weeks = 6;

const QRect PreviousMonth(0, 0, 24, TitleHeight);
const QRect NextMonth(Size.width() - 24, 0, 24, TitleHeight);

QRect columnBounds(int column, int top, int height)
{
    // Each edge is rounded from the full width, so the columns meet without gaps and end exactly
    // at 155. Column 3 runs from 66 to 88 and is 22 wide; the last runs from 132 to 155 and is 23
    // wide.
    const int left = column * Size.width() / Days;
    return {left, top, (column + 1) * Size.width() / Days - left, height};
}

void paintArrow(QPainter &painter, const QRect &bounds, int direction)
{
    // The tip lies 2 pixels from the middle on the side of the direction: 1 points right, -1 left.
    const QPointF middle = QRectF(bounds).center();
    QPainterPath arrow;
    arrow.moveTo(middle + QPointF(-2 * direction, -4));
    arrow.lineTo(middle + QPointF(2 * direction, 0));
    arrow.lineTo(middle + QPointF(-2 * direction, 4));
    painter.drawPath(arrow);
}

} // namespace

CalendarPopup::CalendarPopup(QWidget *parent)
    : QWidget(parent)
    , m_date(QDate::currentDate())
{
    setFixedSize(Size);
    // Brings moves without a pressed button, which the hover mark needs.
    setMouseTracking(true);
    setAutoFillBackground(true);
    setBackgroundRole(QPalette::Base);
    QFont small = font();
    small.setPixelSize(11);
    setFont(small);
}

CalendarPopup *CalendarPopup::attachTo(DropDownEdit &edit)
{
    auto *calendar = new CalendarPopup;
    edit.setPopupWidget(calendar);
    connect(&edit, &DropDownEdit::popupOpening, calendar, [calendar, &edit] {
        // Read anew at each opening, since the text may have been typed over meanwhile. An empty
        // or unreadable text opens the calendar on today.
        const QDate present = parseShortDate(edit.text());
        calendar->setDate(present.isValid() ? present : QDate::currentDate());
    });
    connect(calendar, &CalendarPopup::dateChosen, &edit, [&edit](QDate date) {
        edit.setText(formatDate(FormatSettings::current().shortDateFormat, date));
        // After setText, which clears the modified flag of a QLineEdit. The text has to stand
        // before closePopup, whose signals tell others that the value is chosen.
        edit.setModified(true);
        edit.selectAll();
        edit.closePopup(true);
    });
    connect(calendar, &CalendarPopup::cancelled, &edit, [&edit] { edit.closePopup(false); });
    return calendar;
}

void CalendarPopup::setDate(QDate date)
{
    // Also stops movement at the ends of QDate's range, where adding yields an invalid date.
    if (!date.isValid())
        return;
    m_date = date;
    update();
}

// Keys

bool CalendarPopup::eventFilter(QObject *edit, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return QWidget::eventFilter(edit, event);
    const auto *key = static_cast<QKeyEvent *>(event);
    // The keypad flag is dropped, so that arrows which carry it still count as plain keys. A true
    // result keeps the key from the edit; Escape, F4 and typed characters pass on to it.
    return handleKey(key->key(), key->modifiers() & ~Qt::KeypadModifier);
}

bool CalendarPopup::handleKey(int key, Qt::KeyboardModifiers modifiers)
{
    const bool control = modifiers == Qt::ControlModifier;
    if (modifiers == Qt::ShiftModifier && (key == Qt::Key_Up || key == Qt::Key_Down)) {
        emit cancelled();
        return true;
    }
    // Ctrl matters for the page keys and is ignored by the others. Alt with an arrow is left to
    // the edit, which closes the popup.
    if (modifiers != Qt::NoModifier && !control)
        return false;
    switch (key) {
    case Qt::Key_Left:
        setDate(m_date.addDays(-1));
        return true;
    case Qt::Key_Right:
        setDate(m_date.addDays(1));
        return true;
    case Qt::Key_Up:
        setDate(m_date.addDays(-Days));
        return true;
    case Qt::Key_Down:
        setDate(m_date.addDays(Days));
        return true;
    case Qt::Key_PageUp:
        // QDate shortens the day where the month has fewer: from 31 March back one month leads to
        // the last day of February. The way forward then does not return to the 31st.
        setDate(control ? m_date.addYears(-1) : m_date.addMonths(-1));
        return true;
    case Qt::Key_PageDown:
        setDate(control ? m_date.addYears(1) : m_date.addMonths(1));
        return true;
    case Qt::Key_Home:
        setDate(QDate(m_date.year(), m_date.month(), 1));
        return true;
    case Qt::Key_End:
        setDate(QDate(m_date.year(), m_date.month(), m_date.daysInMonth()));
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        emit dateChosen(m_date);
        return true;
    default:
        return false;
    }
}

// Mouse

QDate CalendarPopup::dateAt(const QPoint &point) const
{
    for (int cell = 0; cell < Weeks * Days; ++cell) {
        if (dayBounds(cell).contains(point))
            return firstShown().addDays(cell);
    }
    // The title, the row of names and the strip below the last week hold no day.
    return {};
}

void CalendarPopup::mousePressEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    if (PreviousMonth.contains(point))
        setDate(m_date.addMonths(-1));
    else if (NextMonth.contains(point))
        setDate(m_date.addMonths(1));
    else if (const QDate date = dateAt(point); date.isValid()) {
        // Set before the signal, so that a handler that asks date() gets the clicked day.
        m_date = date;
        emit dateChosen(date);
    }
}

void CalendarPopup::mouseMoveEvent(QMouseEvent *event)
{
    m_hovered = dateAt(event->position().toPoint());
    update();
}

void CalendarPopup::leaveEvent(QEvent *)
{
    m_hovered = {};
    update();
}

void CalendarPopup::wheelEvent(QWheelEvent *event)
{
    // Turning the wheel away from the user goes back a month; a purely sideways turn does nothing.
    if (event->angleDelta().y() != 0)
        setDate(m_date.addMonths(event->angleDelta().y() > 0 ? -1 : 1));
}

// Painting

QDate CalendarPopup::firstShown() const
{
    const QDate first(m_date.year(), m_date.month(), 1);
    // Days of the previous month before the first, 0 to 6. If the first is a Wednesday (3) and
    // weeks start on Monday (1), it is (3 - 1 + 7) % 7 = 2; with Sunday (7) it is 3. At most 6 +
    // 31 = 37 cells are needed, so 42 hold any month.
    const int before = (first.dayOfWeek() - QLocale().firstDayOfWeek() + Days) % Days;
    return first.addDays(-before);
}

QRect CalendarPopup::dayBounds(int cell) const
{
    // Cell 10 is column 3 of the second week: left 66, top 20 + 15 + 16 = 51.
    return columnBounds(cell % Days, TitleHeight + NamesHeight + cell / Days * DayHeight, DayHeight);
}

void CalendarPopup::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    paintTitle(painter);
    for (int cell = 0; cell < Weeks * Days; ++cell)
        paintDay(painter, cell);
}

void CalendarPopup::paintTitle(QPainter &painter)
{
    const QLocale locale;
    painter.setPen(QPen(palette().color(QPalette::Text), 1.4));
    paintArrow(painter, PreviousMonth, -1);
    paintArrow(painter, NextMonth, 1);

    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.drawText(QRect(0, 0, Size.width(), TitleHeight), Qt::AlignCenter,
        locale.standaloneMonthName(m_date.month()) + QLatin1Char(' ') + QString::number(m_date.year()));
    painter.setFont(font());

    painter.setPen(palette().color(QPalette::Disabled, QPalette::Text));
    for (int column = 0; column < Days; ++column) {
        // Qt counts days from 1 for Monday to 7 for Sunday. With weeks from Sunday, column 0 gives
        // 6 % 7 + 1 = 7 and column 1 gives 7 % 7 + 1 = 1.
        const int day = (locale.firstDayOfWeek() - 1 + column) % Days + 1;
        painter.drawText(columnBounds(column, TitleHeight, NamesHeight - 1), Qt::AlignCenter,
            locale.standaloneDayName(day, QLocale::NarrowFormat).toUpper());
    }
    // The half pixel puts the line on the centre of a pixel row; with antialiasing it would
    // otherwise smear over two.
    painter.drawLine(
        QPointF(4, TitleHeight + NamesHeight - 0.5), QPointF(Size.width() - 4, TitleHeight + NamesHeight - 0.5));
}

void CalendarPopup::paintDay(QPainter &painter, int cell)
{
    const QDate date = firstShown().addDays(cell);
    const QRect bounds = dayBounds(cell);
    const bool chosen = date == m_date;
    const bool otherMonth = date.month() != m_date.month();

    // Fill, outline and number are painted in this order, so the number stays on top. The chosen
    // day shows no hover, and its text colour replaces the grey of a neighbouring month.
    QColor text = palette().color(otherMonth ? QPalette::Disabled : QPalette::Active, QPalette::Text);
    if (chosen) {
        painter.fillRect(bounds, palette().highlight());
        text = palette().color(QPalette::HighlightedText);
    } else if (date == m_hovered) {
        QColor hover = palette().color(QPalette::Highlight);
        hover.setAlpha(50);
        painter.fillRect(bounds, hover);
    }
    if (date == QDate::currentDate()) {
        painter.setPen(palette().color(QPalette::Highlight));
        painter.drawRect(QRectF(bounds).adjusted(0.5, 0.5, -0.5, -0.5));
    }
    painter.setPen(text);
    painter.drawText(bounds, Qt::AlignCenter, QString::number(date.day()));
}

} // namespace toolkit
