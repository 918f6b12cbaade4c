/*
 * Derives a mean character size from the metrics of a font, rounded to whole pixels.
 */
#include "character_size.h"

#include <QApplication>
#include <QFontMetricsF>
#include <QStyle>
#include <cmath>

QSize UI_GetFontCharSize(const QFont &font, bool capitalsOnly)
{
    const QString capitals = QStringLiteral("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    const QString all = capitals + QStringLiteral("01234567890abcdefghijklmnopqrstuvwxyz");
    const QFontMetricsF metrics(font);
    const double width = capitalsOnly ? metrics.horizontalAdvance(capitals) / capitals.size() + 1.599999
                                      : metrics.horizontalAdvance(all) / all.size() + 0.599999;
    // The frame counts twice, above and below the text: a height of 15 with a frame of 1 gives 17.
    const int border = QApplication::style()->pixelMetric(QStyle::PM_DefaultFrameWidth);
    return {int(std::lrint(width)), int(std::lrint(metrics.height())) + 2 * border};
}
