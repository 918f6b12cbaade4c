#pragma once

#include "toolkit/banded/banded_look.h"

#include <QWidget>

namespace toolkit {

// The strip above the headers that shows by which columns the grid is grouped, in their order. Headers are dropped
// on it, its own ones are moved within it or pulled out again.
class GroupByBox : public QWidget
{
    Q_OBJECT

public:
    explicit GroupByBox(QWidget *parent);

    struct Group
    {
        int column = -1;
        QString caption;
        SortOrder order = SortOrder::Ascending;
    };
    void setGroups(const QList<Group> &groups);
    // Shown while there is no group.
    void setHint(const QString &hint);
    void setMargin(int margin);
    QSize sizeHint() const override;

    // The place among the groups that something dropped here would take.
    int placeAt(const QPoint &point) const;
    // -1 takes the mark away.
    void showDropMark(int place);

signals:
    void clicked(int column);
    void moved(int column, int place);
    void pulledOut(int column);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    bool event(QEvent *event) override;

private:
    QRect chipRect(int place) const;
    QRect closeRect(int place) const;
    int chipAt(const QPoint &point) const;
    void paintChip(QPainter &painter, const BandedLook &look, int place);

    QList<Group> m_groups;
    QString m_hint;
    int m_margin = 3;
    int m_dropMark = -1;
    int m_hot = -1;
    int m_pressed = -1;
    bool m_dragging = false;
    QPoint m_pressPoint;
};

} // namespace toolkit
