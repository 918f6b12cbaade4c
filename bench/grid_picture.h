#pragma once

#include "toolkit/gridview/grid_view.h"

#include <QImage>
#include <QPainter>

// The window of the grids that are measured, and its picture.
constexpr QSize GridWindowSize(1010, 700);

inline QImage &gridPicture()
{
    static QImage image(GridWindowSize, QImage::Format_RGB32);
    return image;
}

// The grid without its scroll bars, whose look belongs to the style.
inline void paint(toolkit::GridView &grid)
{
    grid.viewport()->render(&gridPicture(), {}, {}, QWidget::DrawChildren);
}

// Background and text of each cell that the grid shows, read beforehand: what its picture has to cost at least.
class BareCells
{
public:
    explicit BareCells(const toolkit::GridView &grid)
    {
        const QRect area = grid.rowsRect();
        for (int row = grid.topRow(); !grid.rowRect(row).isEmpty() && grid.rowRect(row).top() < area.bottom(); ++row) {
            for (const int column : grid.columns().visible())
                m_cells.push_back({grid.cellRect(row, column), grid.data().displayText(row, column)});
        }
    }

    void paint() const
    {
        QPainter painter(&gridPicture());
        for (const auto &[rect, text] : m_cells) {
            painter.fillRect(rect, Qt::white);
            painter.drawText(rect.adjusted(6, 0, -6, 0), Qt::AlignVCenter | Qt::AlignLeft, text);
        }
    }

private:
    std::vector<std::pair<QRect, QString>> m_cells;
};
