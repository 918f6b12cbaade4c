#pragma once

#include "typing_rules.h"

#include <QLineEdit>
#include <QPointer>
#include <array>
#include <functional>
#include <optional>

class QToolButton;

namespace toolkit {

class DropDownList;
class DropDownPopup;

// A line edit with up to two buttons and a popup for any widget: a list, a calendar, a memo. Serves grid cells
// and the fields of forms. The popup takes no focus, so that typing goes on while it is open.
//
// One opening runs in this order: buttonPressed, popupOpening, popupOpened, choiceMoved (for each step of the
// user), popupClosed, valueChosen. A handler may press a button again while the popup closes: it reopens.
class DropDownEdit : public QLineEdit
{
    Q_OBJECT

public:
    explicit DropDownEdit(QWidget *parent = nullptr);
    ~DropDownEdit() override;

    TypingRules &typing() { return m_typing; }
    // Also hides the buttons and takes the edit out of the Tab order.
    void setReadOnly(bool readOnly);

    // Look. An invalid colour gives back the one of the palette.
    void setColours(const QColor &text, const QColor &background);
    enum Border { NoBorder, SingleBorder };
    void setBorder(Border border);
    // Free room at both sides of the text.
    void setIndent(int pixels);
    // Draws over the finished edit, for example a marker of changed fields.
    std::function<void(QPainter &painter)> paintOver;

    // Buttons, counted from the left. Both start hidden.
    static constexpr int Buttons = 2;
    void setButton(int index, bool visible, const QIcon &icon = QIcon(), int width = 14);
    bool isButtonVisible(int index) const { return m_buttons.at(size_t(index)).visible; }
    int firstVisibleButton() const;
    void pressButton(int index);

    // The popup: a list unless another widget is set. One that needs the keyboard (a memo) takes it over while
    // it is open; others see the keys of the edit as its event filter.
    enum Keyboard { StaysInEdit, GoesToPopup };
    void setPopupWidget(QWidget *widget, Keyboard keyboard = StaysInEdit);
    DropDownList *list();
    void openPopup();
    // Accepted or cancelled; a cancelled one gives back the text from before the opening.
    void closePopup(bool accepted);
    bool isPopupOpen() const;

signals:
    // The user has changed the text by typing, pasting or dropping. Unlike textEdited it comes after the edit is
    // done with the event, so that a handler may do anything, even delete the edit.
    void typed();
    void buttonPressed(int index);
    void popupOpening();
    void popupOpened();
    void choiceMoved();
    void popupClosed(bool accepted);
    void valueChosen();
    // A right press; the edit has no menu of its own.
    void menuRequested(const QPoint &globalPosition);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    friend class TypedTextCheck;

    struct Button
    {
        QToolButton *widget = nullptr;
        bool visible = false;
        int width = 14;
    };
    struct UserInput
    {
        int lengthBefore = 0;
        int selected = 0;
    };

    template<typename Body>
    void asUser(Body body);
    bool acceptTyped(QString &text, int &caret) const;
    bool handlePopupKey(QKeyEvent &event);
    void overwriteNextCharacter(const QKeyEvent &event);
    void placeButtons();
    void takeChoice();

    TypingRules m_typing;
    std::optional<UserInput> m_userInput;
    Border m_border = SingleBorder;
    int m_indent = 0;
    std::array<Button, Buttons> m_buttons;

    QPointer<DropDownPopup> m_popup;
    QPointer<QWidget> m_popupWidget;
    QPointer<DropDownList> m_list;
    QString m_textBeforePopup;
    bool m_closing = false;
    int m_reopenWith = -1;
};

} // namespace toolkit
