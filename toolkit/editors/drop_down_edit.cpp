/*
 * A line edit with buttons and a popup that keeps the keyboard focus in the edit unless asked
 * otherwise. Events by which the user may change the text run inside asUser, whose m_userInput
 * lets the validator tell typing from text set by code. Opening remembers the text, and closing
 * without acceptance puts it back. Signals may lead to the end of the edit, so code that goes on
 * after them first looks at a QPointer. While the popup closes, m_closing holds off a second
 * closing, and a button pressed meanwhile is kept for afterwards.
 */
#include "drop_down_edit.h"

#include "drop_down_list.h"
#include "drop_down_popup.h"
#include "toolkit/application/held_keys.h"

#include <QContextMenuEvent>
#include <QKeyEvent>
#include <QPainter>
#include <QScopeGuard>
#include <QToolButton>
#include <QValidator>
#include <algorithm>
#include <utility>

namespace toolkit {

namespace {

const QColor FocusBorder(142, 189, 255);
constexpr int BorderWidth = 2;

bool isPrintable(const QKeyEvent &event)
{
    // Keys such as Backspace can carry a control character as text, which is not typing.
    return !event.text().isEmpty() && event.text().at(0).isPrint();
}

} // namespace

// Brings the typing rules into QLineEdit, which asks its validator about every change.
class TypedTextCheck : public QValidator
{
public:
    explicit TypedTextCheck(DropDownEdit &edit)
        : QValidator(&edit)
        , m_edit(edit)
    {
    }

    State validate(QString &text, int &caret) const override
    {
        // Intermediate is not used: a refused change is undone by QLineEdit at once. The validator
        // is a child of the edit, so the reference lasts as long as it is needed.
        return m_edit.acceptTyped(text, caret) ? Acceptable : Invalid;
    }

private:
    DropDownEdit &m_edit;
};

DropDownEdit::DropDownEdit(QWidget *parent)
    : QLineEdit(parent)
{
    setFrame(false);
    setValidator(new TypedTextCheck(*this));
    for (int i = 0; i < Buttons; ++i) {
        auto *button = new QToolButton(this);
        button->setFocusPolicy(Qt::NoFocus);
        button->setCursor(Qt::ArrowCursor);
        button->setAutoRaise(true);
        button->setArrowType(Qt::DownArrow);
        button->hide();
        // Pressed, not clicked: a list opens under the finger.
        connect(button, &QToolButton::pressed, this, [this, i] {
            // The button itself takes no focus, so the edit has to, or the keys for the popup
            // would go elsewhere.
            setFocus(Qt::MouseFocusReason);
            if (isPopupOpen())
                closePopup(false);
            else
                pressButton(i);
        });
        m_buttons.at(size_t(i)).widget = button;
    }
    placeButtons();
}

DropDownEdit::~DropDownEdit() = default;

// Typing

bool DropDownEdit::acceptTyped(QString &text, int &caret) const
{
    // Text set by code is outside the typing rules.
    if (!m_userInput)
        return true;
    // What remains of the old text. With 4 characters, 2 of them selected, 2 are kept; if the new
    // text has 3, one was typed. A deletion gives zero or less.
    const int kept = m_userInput->lengthBefore - m_userInput->selected;
    return m_typing.apply(text, caret, int(text.size()) - kept, m_userInput->lengthBefore);
}

// Runs an event in which the user may change the text, and tells about it when Qt is done.
template<typename Body>
void DropDownEdit::asUser(Body body)
{
    const QPointer<DropDownEdit> self(this);
    const QString before = text();
    // Taken before the event, since acceptTyped is asked when the new text already replaces the
    // selection.
    m_userInput = {int(before.size()), int(selectedText().size())};
    // Also ends the user's input when the body throws or the text stays the same.
    const auto done = qScopeGuard([self] {
        if (self)
            self->m_userInput.reset();
    });
    body();
    if (!self || text() == before)
        return;
    // Ended before the signal, so that a handler may set any text without the typing rules.
    m_userInput.reset();
    // What is typed over an open popup survives its cancelling; only choices made after it are
    // taken back.
    m_textBeforePopup = text();
    // The marked row no longer stands for the text, and Enter would otherwise write it over what
    // was typed.
    if (m_list && m_popupWidget == m_list)
        m_list->setCurrentRow(-1);
    // Last, because a handler may destroy the edit.
    emit typed();
}

void DropDownEdit::keyPressEvent(QKeyEvent *event)
{
    // Before asUser, so that a choice written by these keys does not count as typing.
    if (isPopupOpen() && handlePopupKey(*event))
        return;
    const bool alt = event->modifiers() & Qt::AltModifier;
    // Down opens the popup with or without Alt, Up only with it. Alt+F4 is left to the window.
    // Without a visible button these keys go on to QLineEdit.
    const bool arrow = event->key() == Qt::Key_Down || (event->key() == Qt::Key_Up && alt);
    if ((arrow || (event->key() == Qt::Key_F4 && !alt)) && firstVisibleButton() >= 0) {
        pressButton(event->modifiers() & Qt::ShiftModifier && isButtonVisible(1) ? 1 : firstVisibleButton());
        return;
    }
    asUser([&] {
        overwriteNextCharacter(*event);
        QLineEdit::keyPressEvent(event);
    });
}

// With the Insert toggle on, typing replaces; in a mask it always does, so that the groups stay in their places.
void DropDownEdit::overwriteNextCharacter(const QKeyEvent &event)
{
    if (hasSelectedText() || isReadOnly() || !isPrintable(event) || !(HeldKeys::isOverwriting() || m_typing.hasMask()))
        return;
    int at = cursorPosition();
    // Steps over the separators of a mask: in 12.05 with the caret before the point, the 0 is
    // replaced and the point stays.
    while (m_typing.hasMask() && at < text().size() && !text().at(at).isDigit())
        ++at;
    if (at < text().size()) {
        setSelection(at, 1);
        // asUser counted before this selection was made. Replacing one of 5 characters leaves 5;
        // without the correction acceptTyped would reckon 5 - 5 = 0 typed characters instead of 1.
        // This relies on being called inside asUser.
        m_userInput->selected = 1;
    }
}

void DropDownEdit::inputMethodEvent(QInputMethodEvent *event)
{
    asUser([&] { QLineEdit::inputMethodEvent(event); });
}

void DropDownEdit::dropEvent(QDropEvent *event)
{
    asUser([&] { QLineEdit::dropEvent(event); });
}

void DropDownEdit::mouseReleaseEvent(QMouseEvent *event)
{
    // The middle button pastes on some systems.
    asUser([&] { QLineEdit::mouseReleaseEvent(event); });
}

void DropDownEdit::contextMenuEvent(QContextMenuEvent *event)
{
    // QLineEdit's own menu does not appear; the receiver decides what to show.
    emit menuRequested(event->globalPos());
}

// Look

void DropDownEdit::setReadOnly(bool readOnly)
{
    QLineEdit::setReadOnly(readOnly);
    // A read-only edit is left out by the Tab key but can still be clicked, for example to select
    // text.
    setFocusPolicy(readOnly ? Qt::ClickFocus : Qt::StrongFocus);
    placeButtons();
}

void DropDownEdit::setColours(const QColor &text, const QColor &background)
{
    // Starts from an empty palette, so an invalid colour gives up an earlier one and falls back to
    // the inherited.
    QPalette colours;
    if (text.isValid())
        colours.setColor(QPalette::Text, text);
    if (background.isValid())
        colours.setColor(QPalette::Base, background);
    setPalette(colours);
}

void DropDownEdit::setBorder(Border border)
{
    m_border = border;
    placeButtons();
    update();
}

void DropDownEdit::setIndent(int pixels)
{
    m_indent = pixels;
    placeButtons();
}

void DropDownEdit::paintEvent(QPaintEvent *event)
{
    QLineEdit::paintEvent(event);
    QPainter painter(this);
    if (m_border == SingleBorder) {
        const int width = hasFocus() ? BorderWidth : 1;
        painter.setPen(QPen(hasFocus() ? FocusBorder : palette().color(QPalette::Mid), width, Qt::SolidLine,
            Qt::SquareCap, Qt::MiterJoin));
        // A pen is centred on its path. Moving the path inwards by half its width keeps the whole
        // stroke inside the widget.
        const qreal half = width / 2.0;
        painter.drawRect(QRectF(rect()).adjusted(half, half, -half, -half));
    }
    if (paintOver)
        paintOver(painter);
}

void DropDownEdit::focusInEvent(QFocusEvent *event)
{
    QLineEdit::focusInEvent(event);
    update();
}

void DropDownEdit::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    update();
    // A popup that takes the focus itself must not be closed by that. Any other loss of focus
    // cancels it and brings back the earlier text.
    if (event->reason() != Qt::PopupFocusReason)
        closePopup(false);
}

// Buttons

void DropDownEdit::setButton(int index, bool visible, const QIcon &icon, int width)
{
    Button &button = m_buttons.at(size_t(index));
    button.visible = visible;
    button.width = width;
    button.widget->setIcon(icon);
    button.widget->setArrowType(icon.isNull() ? Qt::DownArrow : Qt::NoArrow);
    button.widget->setIconSize(QSize(width, width));
    placeButtons();
}

int DropDownEdit::firstVisibleButton() const
{
    for (int i = 0; i < Buttons; ++i) {
        if (isButtonVisible(i) && !isReadOnly())
            return i;
    }
    return -1;
}

void DropDownEdit::placeButtons()
{
    // Room for the wide focus border is kept even while the thin one is drawn, so nothing shifts
    // when the focus comes.
    const int border = m_border == SingleBorder ? BorderWidth : 0;
    int right = width() - border;
    // From the right edge inwards. At 200 pixels with a border, right starts at 198; a last button
    // of 20 stands at 178, one of 18 before it at 160.
    for (int i = Buttons - 1; i >= 0; --i) {
        const Button &button = m_buttons.at(size_t(i));
        const bool shown = button.visible && !isReadOnly();
        button.widget->setVisible(shown);
        if (!shown)
            continue;
        right -= button.width;
        button.widget->setGeometry(right, border, button.width, height() - 2 * border);
    }
    // The right margin covers the buttons and the border, 200 - 160 = 40 in that example, so the
    // text never runs beneath them.
    setTextMargins(border + m_indent, 0, width() - right + m_indent, 0);
}

void DropDownEdit::resizeEvent(QResizeEvent *event)
{
    QLineEdit::resizeEvent(event);
    placeButtons();
}

void DropDownEdit::pressButton(int index)
{
    if (m_closing) {
        // Opening now would meet a popup that is half closed; closePopup comes back to this index
        // at its end.
        m_reopenWith = index;
        return;
    }
    const QPointer<DropDownEdit> self(this);
    emit buttonPressed(index);
    if (self)
        openPopup();
}

// Popup

void DropDownEdit::setPopupWidget(QWidget *widget, Keyboard keyboard)
{
    // While the old popup and its widget are still in place, since closing takes the filter off
    // that widget and hides that popup.
    closePopup(false);
    delete m_popup;
    m_popupWidget = widget;
    m_popup = new DropDownPopup(this, keyboard == GoesToPopup);
    m_popup->setContent(widget);
    connect(m_popup, &DropDownPopup::dismissed, this, &DropDownEdit::closePopup);
}

DropDownList *DropDownEdit::list()
{
    if (!m_list) {
        m_list = new DropDownList;
        setPopupWidget(m_list);
        // Moving through the rows writes each text into the edit while the popup stays open;
        // choosing writes it and closes.
        connect(m_list, &DropDownList::moved, this, &DropDownEdit::takeChoice);
        connect(m_list, &DropDownList::chosen, this, [this] {
            const QPointer<DropDownEdit> self(this);
            takeChoice();
            if (self)
                closePopup(true);
        });
    }
    return m_list;
}

bool DropDownEdit::isPopupOpen() const
{
    return m_popup && m_popup->isVisible();
}

void DropDownEdit::openPopup()
{
    if (isPopupOpen() || isReadOnly())
        return;
    if (!m_popupWidget)
        list();
    // Before the signal, so that a text set by a handler of popupOpening is also undone by
    // cancelling.
    m_textBeforePopup = text();
    const QPointer<DropDownEdit> self(this);
    emit popupOpening();
    // Looked at after the signal, in which a handler can fill the list. An empty list stays
    // closed.
    const bool nothingToShow = self && m_popupWidget == m_list && m_list->count() == 0;
    if (!self || nothingToShow || !isVisible())
        return;
    if (m_popupWidget == m_list) {
        // Compares whole texts without regard to case.
        const auto same = m_list->findItems(text(), Qt::MatchFixedString);
        m_list->setCurrentItem(same.isEmpty() ? nullptr : same.first());
    }
    // The popup's widget now sees the edit's events first; closePopup takes this back.
    installEventFilter(m_popupWidget);
    m_popup->open();
    emit popupOpened();
}

void DropDownEdit::takeChoice()
{
    if (!m_list || !m_list->currentItem())
        return;
    setText(m_list->currentItem()->text());
    // After setText, which clears the flag.
    setModified(true);
    emit choiceMoved();
}

void DropDownEdit::closePopup(bool accepted)
{
    // Hiding the popup and the handlers below may lead back here; the second call then does
    // nothing.
    if (!isPopupOpen() || m_closing)
        return;
    const QPointer<DropDownEdit> self(this);
    m_closing = true;
    // Covers the early returns and exceptions, after which the edit could otherwise never close a
    // popup again.
    const auto closed = qScopeGuard([self] {
        if (self)
            self->m_closing = false;
    });
    removeEventFilter(m_popupWidget);
    m_popup->hide();
    if (!accepted && text() != m_textBeforePopup)
        setText(m_textBeforePopup);
    emit popupClosed(accepted);
    if (!self)
        return;
    // Held back when a button was pressed during the closing, as the popup opens again right away.
    if (accepted && m_reopenWith < 0)
        emit valueChosen();
    if (!self)
        return;
    // Cleared by hand before the guard does it: pressButton would otherwise only store the index
    // again. The exchange empties the stored index first, so the press happens once.
    m_closing = false;
    if (m_reopenWith >= 0)
        pressButton(std::exchange(m_reopenWith, -1));
}

bool DropDownEdit::handlePopupKey(QKeyEvent &event)
{
    const bool alt = event.modifiers() & Qt::AltModifier;
    switch (event.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter: {
        // The handlers of takeChoice may destroy the edit. The key still counts as used.
        const QPointer<DropDownEdit> self(this);
        if (m_popupWidget == m_list)
            takeChoice();
        if (self)
            closePopup(true);
        return true;
    }
    case Qt::Key_Escape:
        closePopup(false);
        return true;
    case Qt::Key_F4:
        // Accepts the text as it stands, without taking the marked row as Enter does.
        closePopup(true);
        return true;
    case Qt::Key_Up:
    case Qt::Key_Down:
        if (alt)
            closePopup(true);
        // Used up even without Alt, so that an arrow the popup's widget let through does not press
        // the button again.
        return true;
    default:
        return false;
    }
}

bool DropDownEdit::event(QEvent *event)
{
    // An open popup comes before the shortcuts of its window: Escape closes the list, not the dialog.
    if (event->type() == QEvent::ShortcutOverride && isPopupOpen()) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_F4) {
            // Accepting makes Qt send the key as an ordinary press, which then arrives in
            // handlePopupKey.
            event->accept();
            return true;
        }
    }
    return QLineEdit::event(event);
}

} // namespace toolkit
