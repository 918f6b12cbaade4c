/*
 * Turns a text of lines into a small bar or pie picture. Both entry points put the text in
 * capitals, fill a picture with the background colour and then paint on it with antialiasing. A
 * bar chart is cut into items, each drawn by a fresh BarPainter, which takes out the shape, reads
 * the heights, lays the coloured parts from left to right and keeps the remaining lines as marks
 * for the end. A pie adds up its values and turns the running sum into angles.
 */
#include "chart_bitmaps.h"

#include "common/text/fields.h"
#include "common/text/numbers.h"
#include "toolkit/core/error.h"

#include <QPainter>
#include <cmath>
#include <numeric>
#include <optional>

namespace {

const QString LineEnd = QStringLiteral("\\\\");

// Mixes percent of one fixed colour into whatever it is given: 0 leaves the original, 100 leaves
// only the fixed colour.
struct Tint
{
    BgrColour colour;
    int percent;

    QColor operator()(BgrColour original) const { return UI_MixColors(original, colour, percent).toQColor(); }
};

double numberIn(const QString &text)
{
    return UI_StrToFloatDef(UI_ToLocalNumber(text), 0);
}

// Colours in "$" and "#" notation give nothing here, as they do not count as found, so neither a
// bar nor the background can use them. A broken list with ";" is treated the same way instead of
// ending the drawing.
std::optional<BgrColour> recognisedColour(const QString &text)
{
    try {
        bool found = false;
        const BgrColour colour = UI_StrToColorEx(text, found);
        return found ? std::optional(colour) : std::nullopt;
    } catch (const toolkit::Error &) {
        return std::nullopt;
    }
}

// Takes the line that begins with the word out of the text; answers what stood behind the word.
std::optional<QString> takeLine(QString &text, const QString &word)
{
    const qsizetype begin = text.indexOf(word);
    if (begin < 0)
        return std::nullopt;
    // The last line has no separator behind it and reaches to the end of the text. Otherwise the
    // separator goes too: taking "SHAPE;" out of "A\\SHAPE;TRIR\\B" leaves "A\\B" and answers
    // "TRIR".
    const qsizetype end = text.indexOf(LineEnd, begin);
    const qsizetype length = end < 0 ? text.size() - begin : end - begin;
    const QString rest = text.mid(begin + word.size(), length - word.size());
    text.remove(begin, length + LineEnd.size());
    return rest;
}

QImage emptyPicture(const std::optional<QString> &background, QSize size, const Tint &tint)
{
    QImage picture(size, QImage::Format_RGB32);
    const BgrColour white = BgrColour::fromRgb(255, 255, 255);
    // The pixels of a new QImage are undefined, so even a white background has to be filled in.
    picture.fill(tint(background ? recognisedColour(*background).value_or(white) : white));
    return picture;
}

// Draws one item of a bar chart. The order of the lines counts: each part begins where the one before it ended, and
// what stands on the bars comes last.
class BarPainter
{
public:
    BarPainter(QPainter &painter, QSize size, const Tint &tint)
        : m_painter(painter)
        , m_width(size.width())
        , m_height(size.height())
        , m_tint(tint)
    {
    }

    void draw(QString item)
    {
        // Has to come before the split: the shape line then takes no line number and does not
        // shift the heights.
        readShape(item);
        const QStringList lines = item.split(LineEnd);
        readHeights(lines);
        QStringList marks;
        // The number counts each line that is left, also HEIGHT, BCOLOR and gaps. With
        // HEIGHT;50;100 as the first line, a bar on the second line therefore gets 100.
        for (int i = 0; i < lines.size(); ++i) {
            if (!drawPart(lines[i], i))
                marks += lines[i];
        }
        // Marks are counted anew from 0. HEIGHT and BCOLOR lines are among them and take up a
        // number, though nothing is drawn for them.
        for (int i = 0; i < marks.size(); ++i)
            drawMark(marks[i].split(QLatin1Char(';')), i);
    }

private:
    void readShape(QString &item)
    {
        const QString shape = takeLine(item, QStringLiteral("SHAPE;")).value_or(QString());
        m_shape = UI_ExtractString(shape, 1, QLatin1Char(';'));
        const int percent = UI_ExtractString(shape, 2, QLatin1Char(';')).toInt();
        // A missing, unreadable or out-of-range length means the full one.
        m_shapePercent = percent >= 1 && percent <= 100 ? percent : 100;
    }

    void readHeights(const QStringList &lines)
    {
        for (const QString &line : lines) {
            if (line.startsWith(QLatin1String("HEIGHT;")))
                m_heights = line.split(QLatin1Char(';')).mid(1);
        }
    }

    // Of the bar that belongs to a line, counted from 0.
    int top(int line) const
    {
        if (m_heights.isEmpty())
            return 0;
        // Lines beyond the list use its last height. In a picture 20 high, 50 gives a top of 10,
        // and 5 gives 18, as a bar is at least 2 pixels high. 0 or less means full height, like
        // 100.
        const int percent = m_heights[qMin(line, int(m_heights.size()) - 1)].toInt();
        return percent <= 0 || percent >= 100 ? 0 : m_height - qMax(2, m_height * percent / 100);
    }

    int column(const QString &percent) const
    {
        // 30 in a picture 200 wide gives 60. The bounds keep absurd numbers within what an int can
        // hold.
        return int(std::lrint(qBound(-1000.0, numberIn(percent), 1000.0) / 100 * m_width));
    }

    // False when the line is no part of the bar.
    bool drawPart(const QString &line, int number)
    {
        const QString name = UI_ExtractString(line, 1, QLatin1Char(';'));
        const QString end = UI_ExtractString(line, 2, QLatin1Char(';'));
        if (name == QLatin1String("*NONE")) {
            // A gap paints nothing; it only moves the edge from which the next part starts.
            m_x = column(end);
            return true;
        }
        const std::optional<BgrColour> colour = recognisedColour(name);
        if (!colour)
            return false;
        if (!end.isEmpty()) {
            // A part is at least 3 pixels wide, so small shares stay visible: from 40, an end at
            // 41 becomes 43, and the next part starts there.
            const int right = qMax(column(end), m_x + 3);
            // This QRect constructor includes both corners, hence the 1 taken off.
            fillPart(QRect(QPoint(m_x, top(number)), QPoint(right - 1, m_height - 1)), m_tint(*colour));
            m_x = right;
        }
        // A colour without an end also counts as a part, so it is not tried again as a mark.
        return true;
    }

    void fillPart(const QRect &part, const QColor &colour)
    {
        const QRectF area = part;
        // The length is cut off at the right side: a part from 0 to 50 with 80 percent has its tip
        // at 40. The QRectF is needed because right() of a QRect is one pixel short of the edge.
        const double tip = area.right() - (100 - m_shapePercent) * part.width() / 100;
        const double middle = area.center().y();
        m_painter.setPen(Qt::NoPen);
        m_painter.setBrush(colour);
        if (m_shape == QLatin1String("TRIR")) {
            m_painter.drawPolygon(QPolygonF({area.topLeft(), {tip, middle}, area.bottomLeft()}));
        } else if (m_shape == QLatin1String("TRIL")) {
            m_painter.drawPolygon(QPolygonF({{tip, area.top()}, {area.left(), middle}, {tip, area.bottom()}}));
        } else if (m_shape == QLatin1String("CIRCLE")) {
            const double radius = qMin(area.width(), area.height()) / 2;
            m_painter.drawEllipse(area.center(), radius, radius);
        } else {
            m_painter.fillRect(part, colour);
        }
    }

    // Fields: kind, position, colour, width, height.
    void drawMark(const QStringList &fields, int number)
    {
        const QString kind = fields.value(0);
        const int x = column(fields.value(1));
        const QString colourName = fields.value(2);
        // UI_StrToColor also takes "$" and "#" here, unlike the bars. Black by default stays
        // untinted.
        const QColor colour = colourName.isEmpty() ? QColor(Qt::black) : m_tint(UI_StrToColor(colourName));
        // One pixel is added to the given width: 2 paints 3 pixels, and no width paints 1.
        const int width = qBound(0, fields.value(3).toInt(), m_width) + 1;
        if (kind == QLatin1String("DIV"))
            m_painter.fillRect(x, 0, width, m_height, colour);
        else if (kind == QLatin1String("SEP"))
            m_painter.fillRect(QRect(x, separatorTop(fields.value(4), number), width, m_height), colour);
        else if (kind == QLatin1String("ARW"))
            drawArrow(x, top(number), colour);
        else if (kind == QLatin1String("GRID"))
            drawScale(int(qBound(0.0, numberIn(fields.value(1)), double(m_width))));
    }

    int separatorTop(const QString &height, int number) const
    {
        bool isGiven = false;
        const int percent = height.toInt(&isGiven);
        // Without a usable height the separator is as high as the bar with the same number.
        if (!isGiven || percent < 0)
            return top(number);
        // In a picture 20 high, 70 gives a top of 6. Unlike in top(), 0 here means a line of one
        // pixel.
        return percent >= 100 ? 0 : m_height - qMax(1, m_height * percent / 100);
    }

    void drawArrow(int x, int top, const QColor &colour)
    {
        // The arrow points up and stands on a stem in the last rows. The half pixels put the
        // outline on pixel centres, where antialiasing leaves it sharp.
        const int neck = m_height - 4;
        m_painter.setPen(Qt::black);
        m_painter.setBrush(colour);
        m_painter.drawRect(QRectF(x - 0.5, neck + 0.5, 2, 3));
        m_painter.drawPolygon(QPolygonF({{x + 0.5, top + 0.5}, {x - 2.5, neck + 0.5}, {x + 3.5, neck + 0.5}}));
    }

    void drawScale(int divisions)
    {
        if (divisions <= 0)
            return;
        m_painter.fillRect(0, m_height - 1, m_width, 1, Qt::black);
        // Five divisions of a width of 100 give ticks at 20, 40, 60 and 80; the two ends get none.
        const int step = qMax(1, int(std::lrint(double(m_width) / divisions)));
        for (int tick = 1; tick < divisions; ++tick)
            m_painter.fillRect(tick * step, m_height - 6, 1, 6, Qt::black);
    }

    QPainter &m_painter;
    const int m_width;
    const int m_height;
    const Tint m_tint;
    QString m_shape;
    int m_shapePercent = 100;
    QStringList m_heights;
    // Left edge of the next part in pixels; only drawPart() moves it, and each item starts again
    // at 0.
    int m_x = 0;
};

} // namespace

QImage UI_CreateChartBitmap(const QString &spec, QSize size, BgrColour mixColour, int percent)
{
    if (size.isEmpty())
        return {};
    const Tint tint{mixColour, percent};
    const QString upper = spec.toUpper();
    QString copy = upper; // the line with the background keeps its place among the others
    QImage picture = emptyPicture(takeLine(copy, QStringLiteral("BCOLOR;")), size, tint);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    // Later items are painted over earlier ones, all on the one background that was read from the
    // whole text.
    for (const QString &group : upper.split(LineEnd + QStringLiteral("AND") + LineEnd)) {
        for (const QString &item : group.split(QLatin1Char('|')))
            BarPainter(painter, size, tint).draw(item);
    }
    return picture;
}

QImage UI_CreatePieBitmap(const QString &spec, QSize size, BgrColour mixColour, int percent)
{
    if (size.isEmpty())
        return {};
    const Tint tint{mixColour, percent};
    QString text = spec.toUpper();
    // The background line is really taken out here, so that the first line left is the size.
    QImage picture = emptyPicture(takeLine(text, QStringLiteral("BCOLOR;")), size, tint);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);

    const QStringList lines = text.split(LineEnd);
    // 80 in a picture of 40 by 20 gives a radius of 8, as the shorter side counts.
    const double radius = qBound(0.0, numberIn(lines.first()), 100.0) / 100 * qMin(size.width(), size.height()) / 2;
    const QPointF centre(size.width() / 2.0, size.height() / 2.0);
    const QRectF circle(centre - QPointF(radius, radius), centre + QPointF(radius, radius));
    QList<double> values;
    // Negative values become 0 but keep their place, so the slices after them keep their colours.
    for (const QString &line : lines.mid(1))
        values += qMax(0.0, numberIn(line));
    const double total = std::accumulate(values.begin(), values.end(), 0.0);
    // Also prevents a division by zero below.
    if (total <= 0) {
        painter.setBrush(tint(UI_PaletteColor(1)));
        painter.drawEllipse(circle);
        return picture;
    }
    constexpr int FullCircle = 360 * 16; // as QPainter counts, anticlockwise from three o'clock
    double drawn = 0;
    for (int i = 0; i < values.size(); ++i) {
        // Both edges of a slice come from the running sum, so neighbours share the same rounded
        // edge and leave no gap.
        const int begin = qRound(drawn / total * FullCircle);
        drawn += values[i];
        painter.setBrush(tint(UI_PaletteColor(i + 1)));
        // Starts at twelve o'clock, and the negative span runs clockwise. Values 1, 1, 2 give
        // spans of -1440, -1440 and -2880.
        painter.drawPie(circle, FullCircle / 4 - begin, begin - qRound(drawn / total * FullCircle));
    }
    return picture;
}
