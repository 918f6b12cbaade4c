/*
 * Frames a content widget in a window of its own next to an anchor and reports through dismissed
 * when it should close; it leaves the closing to the receiver. There are two modes. With the
 * keyboard it is a Qt::Popup, which learns of its end from its own key, focus and close events.
 * Without it, it is a tool tip window that watches the whole application through an event filter,
 * installed in open and removed in hideEvent. The content must be set before open.
 */
#include "drop_down_popup.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QScreen>
#include <QVBoxLayout>
#include <algorithm>

namespace toolkit {

DropDownPopup::DropDownPopup(QWidget *anchor, bool takesKeyboard)
    : QFrame(anchor,
        takesKeyboard ? Qt::Popup | Qt::FramelessWindowHint
                      : Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus)
    , m_anchor(anchor)
    , m_takesKeyboard(takesKeyboard)
{
    setFrameStyle(QFrame::Box | QFrame::Plain);
    setAttribute(Qt::WA_ShowWithoutActivating, !takesKeyboard);
    // Tool tips come in a colour and a font of their own.
    setPalette(QApplication::palette());
    setFont(anchor->font());
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
}

DropDownPopup::~DropDownPopup() = default;

void DropDownPopup::setContent(QWidget *content)
{
    // The earlier content only leaves the layout: it is neither deleted nor hidden here and stays
    // a child of the popup. The new one becomes a child through the layout.
    if (m_content)
        layout()->removeWidget(m_content);
    m_content = content;
    layout()->addWidget(content);
    if (m_takesKeyboard)
        setFocusProxy(content);
    else
        content->setFocusPolicy(Qt::NoFocus);
}

void DropDownPopup::open()
{
    // Placed before it is shown, so that it does not appear elsewhere first.
    place();
    show();
    if (m_takesKeyboard)
        m_content->setFocus(Qt::PopupFocusReason);
    else
        qApp->installEventFilter(this);
}

void DropDownPopup::place()
{
    if (!m_anchor || !m_content)
        return;
    const QRect screen = m_anchor->screen()->availableGeometry();
    const QRect anchor(m_anchor->mapToGlobal(QPoint(0, 0)), m_anchor->size());
    const int border = 2 * frameWidth();
    QSize size = m_content->sizeHint().expandedTo(m_content->minimumSize()) + QSize(border, border);
    // At least as wide as the anchor, but no wider than the screen. The inner minimum keeps the
    // lower bound of clamp from passing the upper one when the anchor is wider than the screen.
    size.setWidth(std::clamp(size.width(), std::min(anchor.width(), screen.width()), screen.width()));

    const int below = screen.bottom() - anchor.bottom();
    const int above = anchor.top() - screen.top();
    // Opens upwards only if it does not fit below and there is more room above. With a screen from
    // 0 to 1079, an anchor from 1000 to 1019 and a height of 200, 60 pixels are left below and
    // 1000 above, so the top becomes 800. If neither side is enough, the larger one cuts the
    // height.
    const bool opensUp = size.height() > below && above > below;
    size.setHeight(std::min(size.height(), std::max(opensUp ? above : below, border + 1)));
    const int top = opensUp ? anchor.top() - size.height() : anchor.bottom() + 1;
    const int left = std::clamp(anchor.left(), screen.left(), screen.right() + 1 - size.width());
    setGeometry(QRect(QPoint(left, top), size));
}

bool DropDownPopup::isOutside(const QObject *watched) const
{
    // The filter also sees objects that are no widgets, such as the native window that gets a
    // click before its widget does. They do not count as outside, and neither do children of the
    // anchor, such as its buttons.
    const auto *widget = qobject_cast<const QWidget *>(watched);
    return widget && widget != this && widget != m_anchor && !isAncestorOf(widget)
        && !(m_anchor && m_anchor->isAncestorOf(widget));
}

bool DropDownPopup::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
        if (isOutside(watched))
            emit dismissed(false);
        break;
    case QEvent::Move:
    // The popup stands at a fixed place on the screen and would be left behind by a window that
    // moves.
    case QEvent::Resize:
    case QEvent::WindowDeactivate:
        if (m_anchor && watched == m_anchor->window())
            emit dismissed(false);
        break;
    case QEvent::Hide:
        if (watched == m_anchor)
            emit dismissed(false);
        break;
    default:
        break;
    }
    // The event is never consumed, so a click that dismisses the popup also reaches its target.
    return false;
}

void DropDownPopup::paintEvent(QPaintEvent *)
{
    // Style and palette would frame it in the colour of the text.
    QPainter painter(this);
    // Fills the whole area; the content covers all but the frame.
    painter.fillRect(rect(), palette().mid());
}

void DropDownPopup::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        emit dismissed(false);
    else if (event->key() == Qt::Key_F4 || (event->key() == Qt::Key_Up && event->modifiers() == Qt::AltModifier))
        emit dismissed(true);
    else
        QFrame::keyPressEvent(event);
}

void DropDownPopup::closeEvent(QCloseEvent *event)
{
    // Qt closes a popup that has the keyboard when the user clicks beside it.
    QFrame::closeEvent(event);
    // Accepted, whereas the event filter reports a click outside as cancelled.
    emit dismissed(true);
}

void DropDownPopup::hideEvent(QHideEvent *event)
{
    qApp->removeEventFilter(this);
    QFrame::hideEvent(event);
}

bool DropDownPopup::focusNextPrevChild(bool)
{
    // Tab in the content climbs up to here. Returning true tells Qt that the move is done, so the
    // focus does not wander inside the popup.
    emit dismissed(true);
    return true;
}

} // namespace toolkit
