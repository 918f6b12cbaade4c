#pragma once

#include <QFrame>

class QPlainTextEdit;

// Shows the whole text of a cell that is too narrow for it, beside the cell, until the user goes on elsewhere. The keys
// stay with the grid; a click into the text allows to mark and copy it.
class tServiceInPlaceEdit : public QFrame
{
public:
    tServiceInPlaceEdit(QWidget &grid, const QString &text);

    // On the screen: below the cell, or above it and further to the left where the area ends before that.
    void showBeside(const QRect &cell, const QRect &area);
    QString text() const;

    void leave();

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    QPlainTextEdit *fMemo;
};
