/*
 * Paints two kinds of cells straight from their value, without an edit widget: a tick box and a
 * picture. The box also answers which value a toggle gives and whether a click is near enough to
 * count. Pictures are decoded and scaled once for each combination of content, room and pixel
 * ratio, then taken from the pixmap cache.
 */
#include "shown_cell_editors.h"

#include <QCryptographicHash>
#include <QPainter>
#include <QPixmapCache>

namespace toolkit {
namespace {

constexpr qreal Side = 13;
constexpr qreal ClickMargin = 4;

// Decoding and scaling takes longer than all else in a cell, and scrolling paints the same pictures again.
QPixmap scaledPicture(const QByteArray &bytes, const QSize &room, qreal scale)
{
    // The key holds all that affects the result, so a changed picture, a resized cell or another
    // screen scale gets an entry of its own. The hash stands in for the bytes only to keep the key
    // short.
    const QString key = QStringLiteral("cell/%1/%2x%3@%4")
                            .arg(QString::fromLatin1(QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex()))
                            .arg(room.width())
                            .arg(room.height())
                            .arg(scale);
    QPixmap picture;
    if (QPixmapCache::find(key, &picture))
        return picture;
    const QImage decoded = QImage::fromData(bytes);
    if (!decoded.isNull()) {
        // Scaled in device pixels: a room of 100 x 50 at scale 2 gives 200 x 100, into which a
        // square picture fits as 100 x 100. The ratio set next makes it count as 50 x 50 when
        // drawn.
        picture = QPixmap::fromImage(decoded.scaled(room * scale, Qt::KeepAspectRatio, Qt::SmoothTransformation));
        picture.setDevicePixelRatio(scale);
    }
    // Bytes that cannot be decoded are stored as a null picture, which saves another attempt at
    // each paint.
    QPixmapCache::insert(key, picture);
    return picture;
}

} // namespace

void CheckBoxCellEditor::setValues(const QVariant &checked, const QVariant &unchecked)
{
    m_checked = checked;
    m_unchecked = unchecked;
}

void CheckBoxCellEditor::paint(const CellPaint &cell, const BandedLook &look, const QVariant &value) const
{
    QPainter &painter = *cell.painter;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // From here on the coordinates are relative to the middle of the cell; restore undoes this for
    // the next user of the painter.
    painter.translate(QRectF(cell.rect).center());
    const bool checked = isChecked(value);
    painter.setPen(QPen(checked ? look.accent : look.mutedText, 1));
    painter.setBrush(checked ? look.accent : look.background);
    painter.drawRoundedRect(QRectF(-Side / 2, -Side / 2, Side, Side), 2, 2);
    if (checked) {
        painter.setPen(QPen(look.background, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolyline(QPolygonF({{-3.2, 0.2}, {-1, 2.6}, {3.4, -2.6}}));
    }
    painter.restore();
}

QVariant CheckBoxCellEditor::toggled(const QVariant &value) const
{
    // Whatever is not the checked value becomes checked, so a null turns to "1" with the default
    // values, then to " ", and does not return to null.
    return isChecked(value) ? m_unchecked : m_checked;
}

bool CheckBoxCellEditor::takesClick(const QRect &cell, const QPoint &point) const
{
    const QPointF fromMiddle = QRectF(cell).center() - point;
    // The larger of the two distances counts, which makes the target a square: 6.5 + 4 = 10.5
    // pixels to each side. In a cell 100 wide from 0, x = 60 hits and x = 61 misses.
    return qMax(qAbs(fromMiddle.x()), qAbs(fromMiddle.y())) <= Side / 2 + ClickMargin;
}

void ImageCellEditor::paint(const CellPaint &cell, const BandedLook &, const QVariant &value) const
{
    const QByteArray bytes = value.toByteArray();
    // One pixel stays free on each side; a cell too small for that has an empty room and shows
    // nothing.
    const QRect room = cell.rect.adjusted(1, 1, -1, -1);
    if (bytes.isEmpty() || room.isEmpty())
        return;
    const QPixmap picture = scaledPicture(bytes, room.size(), cell.painter->device()->devicePixelRatioF());
    if (picture.isNull())
        return;
    QRect place(QPoint(), picture.deviceIndependentSize().toSize());
    place.moveCenter(room.center());
    cell.painter->drawPixmap(place.topLeft(), picture);
}

} // namespace toolkit
