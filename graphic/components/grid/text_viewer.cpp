#include "text_viewer.h"

#include "toolkit/core/liveness.h"

#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QVBoxLayout>

tServiceInPlaceEdit::tServiceInPlaceEdit(QWidget &grid, const QString &text)
    : QFrame(&grid, Qt::Tool | Qt::FramelessWindowHint)
    , fMemo(new QPlainTextEdit(text))
{
    resize(185, 89);
    setFrameShape(QFrame::StyledPanel);
    setFont(grid.font());
    fMemo->setReadOnly(true);
    fMemo->setFrameShape(QFrame::NoFrame);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(fMemo);
}

void tServiceInPlaceEdit::showBeside(const QRect &cell, const QRect &area)
{
    QRect place(QPoint(cell.left(), cell.bottom() + 2), size());
    if (place.right() > area.right())
        place.moveRight(cell.right());
    if (place.bottom() > area.bottom())
        place.moveBottom(cell.top() - 1);
    setGeometry(place);
    show();
    activateWindow(); // its text can be marked and copied, and it sees when the user leaves
}

QString tServiceInPlaceEdit::text() const
{
    return fMemo->toPlainText();
}

bool tServiceInPlaceEdit::event(QEvent *event)
{
    const bool isEscape = event->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape;
    if (event->type() == QEvent::WindowDeactivate || isEscape) {
        hide();
        toolkit::retire(this);
        return true;
    }
    return QFrame::event(event);
}
