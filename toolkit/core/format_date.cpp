/*
 * Writes dates by walking a mask in runs of equal letters, and reads them back by matching the
 * parts of a text to the places in shortDateFormat. Both formatDate versions end in formatMoment;
 * a date alone counts as midnight. In a mask "/" is only a placeholder, and the settings give the
 * character that is written or expected.
 */
#include "format_settings.h"

#include <QStringList>
#include <algorithm>

namespace toolkit {
namespace {

QString formatMoment(const QString &mask, QDate date, QTime time, const FormatSettings &settings)
{
    const auto padded = [](int number, int width) {
        return QString::number(number).rightJustified(width, QLatin1Char('0'));
    };
    QString result;
    bool afterHours = false;
    for (int at = 0; at < mask.size();) {
        const QChar c = mask.at(at).toLower();
        int run = 1;
        while (at + run < mask.size() && mask.at(at + run).toLower() == c)
            ++run;
        switch (c.unicode()) {
        case 'd':
            // The width pads but never cuts: "d" gives 5 or 17, "dd" gives 05. Longer runs count
            // as two.
            result += padded(date.day(), std::min(run, 2));
            break;
        case 'm':
            result += padded(afterHours ? time.minute() : date.month(), std::min(run, 2));
            break;
        case 'y':
            result += run > 2 ? padded(date.year(), 4) : padded(date.year() % 100, 2);
            break;
        case 'h':
            result += padded(time.hour(), std::min(run, 2));
            break;
        case 'n':
            result += padded(time.minute(), std::min(run, 2));
            break;
        case 's':
            result += padded(time.second(), std::min(run, 2));
            break;
        case 'z':
            result += padded(time.msec(), run);
            break;
        case '/':
            result += QString(run, settings.dateSeparator);
            break;
        case ':':
            result += QString(run, settings.timeSeparator);
            break;
        default:
            // Taken from the mask, since c is in lower case by now.
            result += mask.mid(at, run);
        }
        // Only letters change this, so the ":" in "hh:mm" leaves it set. The "mm" then clears it,
        // and in "hh:mm dd/mm" the second "mm" is the month again.
        if (c.isLetter())
            afterHours = c == QLatin1Char('h');
        at += run;
    }
    return result;
}

} // namespace

QString formatDate(const QString &mask, const QDateTime &moment, const FormatSettings &settings)
{
    return formatMoment(mask, moment.date(), moment.time(), settings);
}

QString formatDate(const QString &mask, QDate date, const FormatSettings &settings)
{
    return formatMoment(mask, date, QTime(0, 0), settings);
}

QDate parseShortDate(const QString &text, const FormatSettings &settings)
{
    const QStringList values = text.trimmed().split(settings.dateSeparator);
    // The format is kept with "/" whatever the date separator is, so the two are split at
    // different characters.
    const QStringList places = settings.shortDateFormat.toLower().split(QLatin1Char('/'));
    if (values.size() != 3 || places.size() != 3)
        return {};
    int day = 0, month = 0, year = 0;
    for (int i = 0; i < 3; ++i) {
        const QString part = values.at(i).trimmed();
        bool ok = false;
        const int number = part.toInt(&ok);
        if (!ok || number < 0 || part.size() > 4)
            return {};
        if (places.at(i).startsWith(QLatin1Char('d'))) {
            day = number;
        } else if (places.at(i).startsWith(QLatin1Char('m'))) {
            month = number;
        } else {
            year = number;
            if (part.size() <= 2) {
                const int now = QDate::currentDate().year();
                // Starts in the current century and moves by one if too far off. In 2030, "85"
                // becomes 2085, then 1985; in 2070, "15" becomes 2015, then 2115.
                year += now / 100 * 100;
                if (year > now + 50)
                    year -= 100;
                else if (year <= now - 50)
                    year += 100;
            }
        }
    }
    // A day or month out of range, such as 31 February, makes the date invalid here.
    return QDate(year, month, day);
}

} // namespace toolkit
