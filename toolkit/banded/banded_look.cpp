#include "banded_look.h"

#include "shaped_text.h"

#include <QPainter>
#include <QPainterPath>
#include <QPalette>
#include <QStyle>
#include <cmath>

namespace toolkit {
namespace {

// Rectangles whose edges fall on whole pixels of the screen. A plain line of width 1 is blurred or doubled
// at scales like 150 %.
class PixelGrid
{
public:
    explicit PixelGrid(const QPainter &painter)
        : m_transform(painter.deviceTransform())
        , m_scale(std::abs(m_transform.m11()))
        , m_line(std::max(1.0, std::floor(m_scale)) / m_scale)
    {
    }

    qreal lineWidth() const { return m_line; }
    qreal x(int logical) const
    {
        return (std::round(logical * m_scale + m_transform.dx()) - m_transform.dx()) / m_scale;
    }
    qreal y(int logical) const
    {
        return (std::round(logical * m_scale + m_transform.dy()) - m_transform.dy()) / m_scale;
    }

private:
    QTransform m_transform;
    qreal m_scale;
    qreal m_line;
};

class SmoothPainting
{
public:
    explicit SmoothPainting(QPainter &painter)
        : m_painter(painter)
    {
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
    }
    ~SmoothPainting() { m_painter.restore(); }

private:
    QPainter &m_painter;
};

void drawStroke(QPainter &painter, const QPolygonF &points, const QColor &colour, qreal width)
{
    SmoothPainting smooth(painter);
    painter.setPen(QPen(colour, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPolyline(points);
}

} // namespace

BandedLook::BandedLook(const QPalette &palette, bool isFocused)
    : isFocused(isFocused)
    , background(palette.color(QPalette::Base))
    , text(palette.color(QPalette::Text))
    , mutedText(mixedColour(text, background, 35))
    , line(mixedColour(background, text, 10))
    , edge(mixedColour(background, text, 22))
    , header(mixedColour(background, text, 3))
    , hotHeader(mixedColour(background, text, 8))
    , pressedHeader(mixedColour(background, text, 14))
    , accent(palette.color(QPalette::Active, QPalette::Highlight))
    , hotRow(mixedColour(background, accent, 6))
    , selectedRow(mixedColour(background, isFocused ? accent : text, isFocused ? 16 : 8))
    , focusedCell(mixedColour(background, isFocused ? accent : text, isFocused ? 28 : 13))
{
}

void BandedLook::drawText(const CellPaint &cell) const
{
    if (cell.text.isEmpty())
        return;
    QPainter &painter = *cell.painter;
    painter.setFont(cell.font);
    painter.setPen(cell.textColour);
    const QRect rect = cell.rect.adjusted(TextMargin, 0, -TextMargin, 0);
    if (cell.wraps || cell.text.contains(QLatin1Char('\n'))) {
        painter.drawText(rect, int(cell.alignment) | (cell.wraps ? Qt::TextWordWrap : 0), cell.text);
        return;
    }
    const QStaticText line = shapedText(cell.text, cell.font, rect.width());
    const QSize size(qCeil(line.size().width()), qCeil(line.size().height()));
    const QPoint corner = QStyle::alignedRect(Qt::LeftToRight, cell.alignment, size, rect).topLeft();
    if (cell.marked > 0) {
        const int width = qMin(painter.fontMetrics().horizontalAdvance(cell.text, cell.marked), rect.width());
        painter.fillRect(QRect(corner, QSize(width, size.height())), mixedColour(background, accent, 55));
    }
    painter.drawStaticText(corner, line);
}

void BandedLook::drawHeaderBorder(QPainter &painter, const QRect &rect) const
{
    drawRightLine(painter, rect, line);
    drawBottomLine(painter, rect, edge);
}

void BandedLook::drawSortMark(QPainter &painter, const QRect &rect, SortOrder order) const
{
    if (order == SortOrder::None)
        return;
    const QPointF middle = QRectF(rect).center();
    const qreal up = order == SortOrder::Ascending ? 1 : -1;
    drawStroke(painter,
        {middle + QPointF(-3.5, 1.75 * up), middle + QPointF(0, -1.75 * up), middle + QPointF(3.5, 1.75 * up)}, accent,
        1.6);
}

void BandedLook::drawFilterButton(QPainter &painter, const QRect &rect, bool filtered, bool hot) const
{
    SmoothPainting smooth(painter);
    const QPointF middle = QRectF(rect).center();
    if (hot) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(pressedHeader);
        painter.drawRoundedRect(QRectF(middle - QPointF(8, 8), QSizeF(16, 16)), 3, 3);
    }
    const QPolygonF funnel({{-4.5, -4}, {4.5, -4}, {1, 0.5}, {1, 4.5}, {-1, 3}, {-1, 0.5}});
    painter.translate(middle);
    painter.setPen(QPen(filtered ? accent : mutedText, 1.2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(filtered ? QBrush(accent) : QBrush(Qt::NoBrush));
    painter.drawPolygon(funnel);
}

void BandedLook::drawExpandButton(QPainter &painter, const QRect &rect, bool expanded, bool hot) const
{
    const QPointF middle = QRectF(rect).center();
    const QPolygonF arrow = expanded ? QPolygonF({{-3.5, -1.75}, {0, 1.75}, {3.5, -1.75}})
                                     : QPolygonF({{-1.75, -3.5}, {1.75, 0}, {-1.75, 3.5}});
    drawStroke(painter, arrow.translated(middle), hot ? accent : mutedText, 1.6);
}

void BandedLook::drawRightLine(QPainter &painter, const QRect &rect, const QColor &colour)
{
    const PixelGrid grid(painter);
    const qreal right = grid.x(rect.right() + 1);
    const qreal top = grid.y(rect.top());
    painter.fillRect(QRectF(right - grid.lineWidth(), top, grid.lineWidth(), grid.y(rect.bottom() + 1) - top), colour);
}

void BandedLook::drawBottomLine(QPainter &painter, const QRect &rect, const QColor &colour)
{
    const PixelGrid grid(painter);
    const qreal bottom = grid.y(rect.bottom() + 1);
    const qreal left = grid.x(rect.left());
    painter.fillRect(
        QRectF(left, bottom - grid.lineWidth(), grid.x(rect.right() + 1) - left, grid.lineWidth()), colour);
}

void BandedLook::drawFrame(QPainter &painter, const QRect &rect, const QColor &colour)
{
    const PixelGrid grid(painter);
    const qreal left = grid.x(rect.left());
    const qreal top = grid.y(rect.top());
    const QSizeF size(grid.x(rect.right() + 1) - left, grid.y(rect.bottom() + 1) - top);
    painter.fillRect(QRectF(left, top, size.width(), grid.lineWidth()), colour);
    painter.fillRect(QRectF(left, top, grid.lineWidth(), size.height()), colour);
    drawRightLine(painter, rect, colour);
    drawBottomLine(painter, rect, colour);
}

QColor mixedColour(const QColor &first, const QColor &second, int percent)
{
    const auto mixed = [percent](
                           int one, int other) { return qRound((one * (100 - percent) + other * percent) / 100.0); };
    return QColor(
        mixed(first.red(), second.red()), mixed(first.green(), second.green()), mixed(first.blue(), second.blue()));
}

} // namespace toolkit
