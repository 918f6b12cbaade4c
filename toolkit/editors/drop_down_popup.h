#pragma once

#include <QFrame>
#include <QPointer>

namespace toolkit {

// The frame that a DropDownEdit opens below itself. Notices when the user turns to something else.
class DropDownPopup : public QFrame
{
    Q_OBJECT

public:
    // Without the keyboard the popup never becomes the active window: the anchor goes on typing.
    DropDownPopup(QWidget *anchor, bool takesKeyboard);
    ~DropDownPopup() override;

    void setContent(QWidget *content);
    // Below the anchor, or above where the screen ends; as wide as the anchor at least.
    void open();
    // Again after the content has changed its size.
    void place();

signals:
    void dismissed(bool accepted);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    bool isOutside(const QObject *watched) const;

    QPointer<QWidget> m_anchor;
    QPointer<QWidget> m_content;
    const bool m_takesKeyboard;
};

} // namespace toolkit
