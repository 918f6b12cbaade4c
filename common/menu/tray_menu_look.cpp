#include "tray_menu_look.h"

#include "common/images/image_provider.h"
#include "common/menu/tray_menu_item.h"
#include "common/paint/display_styles.h"
#include "common/paint/gradients.h"

#include <QFontMetrics>
#include <QPainter>
#include <QPainterPath>

using toolkit::MenuItem;

namespace {

constexpr BgrColour Background(0xfafafa);
constexpr BgrColour IconColumn(0xeeeee9);
constexpr BgrColour SeparatorBackground(0xeee7dd);
constexpr BgrColour Line(0xc5c5c5);
constexpr BgrColour Text(0x6e1500);
constexpr BgrColour DisabledText(0xdec5d8);
constexpr BgrColour SelectedTop(0xdec5b8);
constexpr BgrColour SelectedBottom(0xefe8e4);

constexpr int IconColumnWidth = 26;
constexpr int Margin = 4;
constexpr int TextLeft = IconColumnWidth + 2 * Margin;
constexpr int IconSize = 16;

struct EntryLook
{
    BgrColour background = Background;
    DisplayFont font = {.colour = Text};
};

// Either a style's name, or a digit each for text colour, style, background and font.
void applyStyle(EntryLook &look, const QString &style, const tDisplayAttributes &styles)
{
    if (styles.GetAttributeByName(style)) {
        styles.ApplyStyle(style, look.background, look.font);
        return;
    }
    const char *families[] = {"*COLORE", "*STILE", "*SFONDO", "*FONT"};
    for (int i = 0; i < 4 && i < style.size() && style.at(i).isDigit(); ++i) {
        if (style.at(i) != u'0')
            styles.ApplyStyle(QString::fromLatin1(families[i]) + style.at(i), look.background, look.font);
    }
}

EntryLook lookOf(const MenuItem &item, const tDisplayAttributes *styles)
{
    EntryLook look;
    const auto entry = dynamic_cast<const TTrayMenuItem *>(&item);
    const QString letters = entry ? entry->fFontStyle : QString();
    if (!item.enabled && letters.isEmpty())
        look.font.colour = DisabledText;
    if (entry && styles)
        applyStyle(look, entry->fStyle, *styles);
    look.font.italic |= letters.contains(u'I');
    look.font.bold |= letters.contains(u'B');
    look.font.underline |= letters.contains(u'U') || item.checked;
    return look;
}

QFont titleFont()
{
    return DisplayFont{.bold = true}.toQFont();
}

void paintIconColumn(QPainter &painter, const QRect &area)
{
    painter.fillRect(area.left(), area.top(), IconColumnWidth, area.height(), IconColumn.toQColor());
    painter.fillRect(area.left() + IconColumnWidth, area.top(), 1, area.height(), Line.toQColor());
}

void paintSeparator(QPainter &painter, const QRect &area, const QString &title)
{
    if (title.isEmpty()) {
        painter.fillRect(area, Background.toQColor());
        paintIconColumn(painter, area);
        painter.fillRect(area.adjusted(TextLeft, 1, 0, -2), Line.toQColor());
        return;
    }
    painter.fillRect(area, SeparatorBackground.toQColor());
    painter.fillRect(area.left(), area.bottom() - 1, area.width(), 1, Line.toQColor());
    painter.fillRect(area.left(), area.bottom(), area.width(), 1, Background.toQColor());
    painter.setFont(titleFont());
    painter.setPen(Text.toQColor());
    painter.drawText(area.adjusted(Margin + 10, 0, -Margin, 0), Qt::AlignVCenter | Qt::TextSingleLine, title);
}

void paintSelection(QPainter &painter, const QRect &area)
{
    painter.setRenderHint(QPainter::Antialiasing);
    QPainterPath frame;
    frame.addRoundedRect(QRectF(area).adjusted(0.5, 0.5, -0.5, -0.5), 3, 3);
    painter.save();
    painter.setClipPath(frame);
    UI_GradientFill(painter, area, SelectedTop, SelectedBottom);
    painter.restore();
    painter.setPen(Line.toQColor());
    painter.drawPath(frame);
}

void paintTick(QPainter &painter, const QRect &area)
{
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Text.toQColor(), 2));
    painter.drawPolyline(
        QPolygon{area.center() + QPoint(-5, 0), area.center() + QPoint(-1, 4), area.center() + QPoint(5, -4)});
}

} // namespace

TrayMenuLook::TrayMenuLook(const tDisplayAttributes *styles)
    : m_styles(styles)
    , m_tick(QPixmap::fromImage(TUIGetImage::shared().GetImage(
          QStringLiteral("J1"), QStringLiteral("SYSTEM"), QStringLiteral("CHECKED"), ImgIcon)))
{
}

QSize TrayMenuLook::sizeOf(const MenuItem &item) const
{
    if (item.isSeparator()) {
        const QFontMetrics title(titleFont());
        return item.hint.isEmpty() ? QSize(10, 4) : QSize(title.horizontalAdvance(item.hint) + 14, title.height() + 8);
    }
    const QFontMetrics metrics(lookOf(item, m_styles).font.toQFont());
    int width = metrics.horizontalAdvance(item.caption) + TextLeft + Margin;
    if (!item.shortCut.isEmpty())
        width += metrics.horizontalAdvance(item.shortCut) + 2 * Margin;
    return {width, std::max(metrics.height(), IconSize - Margin) + 2 * Margin};
}

void TrayMenuLook::paint(QPainter &painter, const QRect &area, const MenuItem &item, bool selected) const
{
    if (item.isSeparator()) {
        paintSeparator(painter, area, item.hint);
        return;
    }
    const EntryLook look = lookOf(item, m_styles);
    painter.fillRect(area, look.background.toQColor());
    paintIconColumn(painter, area);
    if (selected && item.enabled)
        paintSelection(painter, area);

    const QRect icon(area.left() + 5, area.center().y() - IconSize / 2 + 1, IconSize, IconSize);
    const QPixmap &image = item.checked ? m_tick : item.image;
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    if (!image.isNull())
        painter.drawPixmap(icon, image);
    else if (item.checked)
        paintTick(painter, icon);

    painter.setFont(look.font.toQFont());
    painter.setPen(look.font.colour.toQColor());
    const QRect text = area.adjusted(TextLeft, 0, -Margin, 0);
    painter.drawText(text, Qt::AlignVCenter | Qt::TextSingleLine, item.caption);
    painter.drawText(text, Qt::AlignVCenter | Qt::AlignRight | Qt::TextSingleLine, item.shortCut);
}

QColor TrayMenuLook::frame() const
{
    return Line.toQColor();
}
