#pragma once

#include <QDate>
#include <QWidget>

namespace toolkit {

class DropDownEdit;

// The small calendar below a date edit. Painted by hand, since Qt's needs more room than its 155 x 135 pixels and
// a keyboard focus of its own; this one takes the keys that move in it from the edit.
class CalendarPopup : public QWidget
{
    Q_OBJECT

public:
    explicit CalendarPopup(QWidget *parent = nullptr);
    // Makes a calendar the popup of an edit: it opens on the date that stands there and writes the chosen one in
    // the short format.
    static CalendarPopup *attachTo(DropDownEdit &edit);

    QDate date() const { return m_date; }
    void setDate(QDate date);

signals:
    void dateChosen(QDate date);
    void cancelled();

protected:
    bool eventFilter(QObject *edit, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    bool handleKey(int key, Qt::KeyboardModifiers modifiers);
    QDate firstShown() const;
    QRect dayBounds(int cell) const;
    QDate dateAt(const QPoint &point) const;
    void paintTitle(QPainter &painter);
    void paintDay(QPainter &painter, int cell);

    QDate m_date;
    QDate m_hovered;
};

} // namespace toolkit
