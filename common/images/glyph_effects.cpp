/*
 * Derives grey, tinted and doubled pictures from a source picture that stays unchanged. The grey
 * copy and the tint both run through eachPixel(), which hands each pixel to a function and stores
 * its answer. Both keep the pixel's alpha.
 */
#include "glyph_effects.h"

#include <QPainter>
#include <cmath>

namespace {

template<typename Change>
QImage eachPixel(const QImage &picture, Change &&change)
{
    // Plain ARGB32 gives the function channel values that are not multiplied by alpha. A null
    // picture has no lines and stays null.
    QImage result = picture.convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < result.height(); ++y) {
        auto *line = reinterpret_cast<QRgb *>(result.scanLine(y));
        for (int x = 0; x < result.width(); ++x)
            line[x] = change(line[x]);
    }
    return result.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

} // namespace

QImage ToGrayScale(const QImage &picture)
{
    return eachPixel(picture, [](QRgb pixel) {
        // The weights add up to 1, so white stays 255; (200, 100, 50) gives 60 + 60 + 5 = 125.
        const int gray = int(std::lrint(0.3 * qRed(pixel) + 0.6 * qGreen(pixel) + 0.1 * qBlue(pixel)));
        return qRgba(gray, gray, gray, qAlpha(pixel));
    });
}

QImage GetGlyphEx(const QImage &picture)
{
    if (picture.isNull())
        return {};
    QImage glyph(picture.width() * 2, picture.height(), QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds uninitialised pixels, and drawing would blend over them.
    glyph.fill(Qt::transparent);
    QPainter painter(&glyph);
    painter.drawImage(0, 0, picture);
    painter.drawImage(picture.width(), 0, ToGrayScale(picture));
    return glyph;
}

QImage Highlight(const QImage &picture, BgrColour colour)
{
    const QColor tint = colour.toQColor();
    return eachPixel(picture, [&tint](QRgb pixel) {
        // Integer division rounds down: blue 100 under a tint of 164 becomes 16400 / 255 = 64.
        return qRgba(qRed(pixel) * tint.red() / 255, qGreen(pixel) * tint.green() / 255,
            qBlue(pixel) * tint.blue() / 255, qAlpha(pixel));
    });
}

QImage ApplyHotTrackEffect(const QImage &picture, bool hotTracked)
{
    return hotTracked ? Highlight(picture, BgrColour::fromRgb(255, 233, 164)) : picture;
}
