#include "format_settings.h"

#include <QLocale>
#include <QStringList>
#include <algorithm>
#include <cmath>
#include <mutex>
#include <optional>

namespace toolkit {
namespace {

std::mutex settingsLock;
std::optional<FormatSettings> settingsInUse;

// The digits of a value rounded to some decimals, half away from zero, as the user would round what he sees.
QString roundedDigits(double value, int decimals)
{
    const int magnitude = value == 0 ? 0 : int(std::floor(std::log10(value))) + 1;
    const int shown = std::clamp(15 - magnitude, 0, 30);
    QString digits = QString::number(value, 'f', std::max(shown, decimals));
    const int point = digits.indexOf(QLatin1Char('.'));
    if (point < 0)
        return digits;
    const int cut = point + 1 + decimals;
    const bool up = cut < digits.size() && digits.at(cut) >= QLatin1Char('5');
    digits.truncate(decimals ? cut : point);
    if (!up)
        return digits;
    int at = digits.size() - 1;
    for (; at >= 0; --at) {
        if (digits.at(at) == QLatin1Char('.'))
            continue;
        if (digits.at(at) != QLatin1Char('9')) {
            digits[at] = QChar(digits.at(at).unicode() + 1);
            break;
        }
        digits[at] = QLatin1Char('0');
    }
    return at < 0 ? QLatin1Char('1') + digits : digits;
}

QStringList maskParts(const QString &mask)
{
    QStringList parts {QString()};
    QChar quote;
    for (QChar c : mask) {
        if (!quote.isNull()) {
            if (c == quote)
                quote = QChar();
        } else if (c == QLatin1Char('"') || c == QLatin1Char('\'')) {
            quote = c;
        } else if (c == QLatin1Char(';')) {
            parts.append(QString());
            continue;
        }
        parts.last() += c;
    }
    return parts;
}

struct NumberMask
{
    int wholeZeros = 0; // digits that always stand before the decimal separator
    int decimals = 0;
    int fixedDecimals = 0;
    bool thousands = false;
    QString before, after;
};

NumberMask readNumberMask(const QString &mask)
{
    NumberMask result;
    bool inDecimals = false, seenDigit = false;
    QChar quote;
    for (QChar c : mask) {
        QString &text = seenDigit ? result.after : result.before;
        if (!quote.isNull()) {
            if (c == quote)
                quote = QChar();
            else
                text += c;
        } else if (c == QLatin1Char('"') || c == QLatin1Char('\'')) {
            quote = c;
        } else if (c == QLatin1Char('0') || c == QLatin1Char('#')) {
            seenDigit = true;
            if (inDecimals) {
                ++result.decimals;
                if (c == QLatin1Char('0'))
                    result.fixedDecimals = result.decimals;
            } else if (c == QLatin1Char('0') || result.wholeZeros) {
                ++result.wholeZeros;
            }
        } else if (c == QLatin1Char('.')) {
            inDecimals = true;
            seenDigit = true;
        } else if (c == QLatin1Char(',')) {
            result.thousands = true;
        } else {
            text += c;
        }
    }
    return result;
}

} // namespace

FormatSettings FormatSettings::current()
{
    std::lock_guard lock(settingsLock);
    if (!settingsInUse)
        settingsInUse = fromLocale();
    return *settingsInUse;
}

void FormatSettings::setCurrent(const FormatSettings &settings)
{
    std::lock_guard lock(settingsLock);
    settingsInUse = settings;
}

FormatSettings FormatSettings::fromLocale()
{
    const QLocale locale;
    FormatSettings result;
    result.decimalSeparator = locale.decimalPoint().at(0);
    const QString group = locale.groupSeparator();
    result.thousandsSeparator = group.isEmpty() ? QChar() : group.at(0);

    // Qt writes "dd/MM/yy"; here months are "m", and years always have four digits.
    QString format = locale.dateFormat(QLocale::ShortFormat).toLower();
    if (!format.contains(QLatin1String("yyyy")))
        format.replace(QLatin1String("yy"), QLatin1String("yyyy"));
    for (QChar c : std::as_const(format)) {
        if (!c.isLetter()) {
            result.dateSeparator = c;
            break;
        }
    }
    format.replace(result.dateSeparator, QLatin1Char('/'));
    result.shortDateFormat = format;
    return result;
}

QString formatNumber(const QString &mask, double value, const FormatSettings &settings)
{
    const QStringList parts = maskParts(mask);
    QString part = parts.first();
    bool negative = std::signbit(value) && value != 0;
    if (negative && parts.size() > 1 && !parts.at(1).isEmpty()) {
        part = parts.at(1);
        negative = false;
    } else if (value == 0 && parts.size() > 2 && !parts.at(2).isEmpty()) {
        part = parts.at(2);
    }

    const NumberMask form = readNumberMask(part);
    QString digits = roundedDigits(std::fabs(value), form.decimals);
    const int point = digits.indexOf(QLatin1Char('.'));
    QString whole = point < 0 ? digits : digits.left(point);
    QString decimals = point < 0 ? QString() : digits.mid(point + 1);

    while (decimals.size() > form.fixedDecimals && decimals.endsWith(QLatin1Char('0')))
        decimals.chop(1);
    if (whole == QLatin1String("0"))
        whole.clear();
    whole = whole.rightJustified(form.wholeZeros, QLatin1Char('0'));
    if (whole.count(QLatin1Char('0')) == whole.size() && decimals.count(QLatin1Char('0')) == decimals.size())
        negative = false; // no "-0"
    if (form.thousands && !settings.thousandsSeparator.isNull()) {
        for (int at = whole.size() - 3; at > 0; at -= 3)
            whole.insert(at, settings.thousandsSeparator);
    }
    QString result = negative ? QStringLiteral("-") : QString();
    result += form.before + whole;
    if (!decimals.isEmpty())
        result += settings.decimalSeparator + decimals;
    return result + form.after;
}

QString formatDate(const QString &mask, const QDateTime &moment, const FormatSettings &settings)
{
    const QDate date = moment.date();
    const QTime time = moment.time();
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
            result += mask.mid(at, run);
        }
        if (c.isLetter())
            afterHours = c == QLatin1Char('h');
        at += run;
    }
    return result;
}

QString formatDate(const QString &mask, QDate date, const FormatSettings &settings)
{
    return formatDate(mask, date.startOfDay(), settings);
}

QDate parseShortDate(const QString &text, const FormatSettings &settings)
{
    const QStringList values = text.trimmed().split(settings.dateSeparator);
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
                year += now / 100 * 100;
                if (year > now + 50)
                    year -= 100;
                else if (year <= now - 50)
                    year += 100;
            }
        }
    }
    return QDate(year, month, day);
}

} // namespace toolkit
