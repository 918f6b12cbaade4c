#pragma once

#include "align_layout.h"

#include <QPointer>
#include <QWidget>

namespace toolkit {

// A bar beside a docked widget that gives it another size by dragging. Shown and hidden together with it.
class EdgeSplitter : public QWidget
{
    Q_OBJECT

public:
    static constexpr int Thickness = 3;
    static constexpr int SmallestSize = 10; // of the widget beside it, and of what is left for the others

    // Docks itself behind the widget, which is docked to an edge already.
    explicit EdgeSplitter(QWidget *beside);

signals:
    void moved();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool isUpright() const { return m_edge == AlignLayout::Left || m_edge == AlignLayout::Right; }

    QPointer<QWidget> m_beside;
    AlignLayout::Edge m_edge;
    QPoint m_grip;
    int m_sizeAtPress = 0;
};

} // namespace toolkit
