/*
 * Builds a frameless tool window around a read-only text box, sets it next to a cell and ends it
 * on Escape or as soon as the focus goes to something other than the grid or the box. Both ways go
 * through leave(), which hides the window before it passes it to toolkit::retire.
 */
#include "text_viewer.h"

#include "toolkit/core/liveness.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QVBoxLayout>

tServiceInPlaceEdit::tServiceInPlaceEdit(QWidget &grid, const QString &text)
    : QFrame(&grid, Qt::Tool | Qt::FramelessWindowHint)
    , fMemo(new QPlainTextEdit(text))
{
    setAttribute(Qt::WA_ShowWithoutActivating);
    resize(185, 89);
    setFrameShape(QFrame::StyledPanel);
    setFont(grid.font());
    fMemo->setReadOnly(true);
    fMemo->setFrameShape(QFrame::NoFrame);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(fMemo);
    // The new widget is null when the application loses the focus; that ends the viewer too.
    connect(qApp, &QApplication::focusChanged, this, [this, &grid](QWidget *, const QWidget *now) {
        if (now != &grid && now != fMemo)
            leave();
    });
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
}

QString tServiceInPlaceEdit::text() const
{
    return fMemo->toPlainText();
}

void tServiceInPlaceEdit::leave()
{
    hide();
    toolkit::retire(this);
}

void tServiceInPlaceEdit::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        leave();
    else
        QFrame::keyPressEvent(event);
}
