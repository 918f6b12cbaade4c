/*
 * Writes numbers by a mask and reads them without one. formatNumber chooses a part of the mask by
 * the value's sign, turns it into a list of items, rounds the absolute value to as many decimals
 * as the part has places, and lets fillMask put the digits into the items from left to right.
 * Rounding is done on decimal text, not on the double. Sign and surplus zeros are settled between
 * rounding and filling.
 */
#include "format_settings.h"

#include <QStringList>
#include <algorithm>
#include <cmath>
#include <vector>

namespace toolkit {
namespace {

// The digits of a value rounded to some decimals, half away from zero, as the user would round what he sees.
QString roundedDigits(double value, int decimals)
{
    // Digits before the decimal point, so the value must not be negative: 1234.5 gives 4, which
    // leaves 11 decimals of the 15 digits.
    const int magnitude = value == 0 ? 0 : int(std::floor(std::log10(value))) + 1;
    // 1.005 is stored slightly too low, but with 14 decimals it reads 1.00500000000000, and so two
    // decimals give 1.01.
    const int shown = std::clamp(15 - magnitude, 0, 30);
    QString digits = QString::number(value, 'f', std::max(shown, decimals));
    const int point = digits.indexOf(QLatin1Char('.'));
    if (point < 0)
        return digits;
    // The place of the first digit to drop. Without decimals the point goes as well.
    const int cut = point + 1 + decimals;
    const bool up = cut < digits.size() && digits.at(cut) >= QLatin1Char('5');
    digits.truncate(decimals ? cut : point);
    if (!up)
        return digits;
    // Carries by hand: 9.995 is cut to "9.99", the nines turn to "0.00", and the 1 put in front
    // makes "10.00".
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
    // There is always a first part, even for an empty mask. Quotes stay in the parts, because
    // readNumberMask needs them to tell text from digits.
    QStringList parts{QString()};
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

// One part of a mask. Texts stand where the mask has them, also between digits ("##/##/####").
struct NumberMask
{
    struct Item
    {
        enum { Digit, Point, Text } kind;
        QChar text;
    };
    std::vector<Item> items;
    int wholePlaces = 0;
    int wholeZeros = 0; // digits that always stand before the decimal separator
    int decimals = 0;
    int fixedDecimals = 0;
    bool thousands = false;

    void add(QChar c);
    void addDigit(bool fixed);
};

void NumberMask::addDigit(bool fixed)
{
    const bool afterPoint =
        std::any_of(items.begin(), items.end(), [](const Item &item) { return item.kind == Item::Point; });
    items.push_back({Item::Digit, {}});
    if (afterPoint) {
        ++decimals;
        // The last "0" counts, with all places before it: ".0#0" always shows three decimals.
        if (fixed)
            fixedDecimals = decimals;
    } else {
        ++wholePlaces;
        // Once a "0" has come, each whole place after it is fixed too: "#0##" always shows three
        // digits.
        if (fixed || wholeZeros)
            ++wholeZeros;
    }
}

void NumberMask::add(QChar c)
{
    if (c == QLatin1Char('0') || c == QLatin1Char('#'))
        addDigit(c == QLatin1Char('0'));
    else if (c == QLatin1Char('.'))
        items.push_back({Item::Point, {}});
    else if (c == QLatin1Char(','))
        thousands = true;
    else
        items.push_back({Item::Text, c});
}

NumberMask readNumberMask(const QString &mask)
{
    NumberMask result;
    QChar quote;
    for (QChar c : mask) {
        if (c == quote)
            quote = QChar();
        else if (!quote.isNull())
            result.items.push_back({NumberMask::Item::Text, c});
        else if (c == QLatin1Char('"') || c == QLatin1Char('\''))
            quote = c;
        else
            result.add(c);
    }
    return result;
}

QString fillMask(const NumberMask &mask, const QString &whole, const QString &decimals, const FormatSettings &settings)
{
    QString result;
    const bool thousands = mask.thousands && !settings.thousandsSeparator.isNull();
    // For 1234567 in "#,##0", the first of four places writes 1234, the others one digit each. A
    // separator follows places 7 and 4, which gives 1.234.567 with "." between thousands.
    int place = int(whole.size()); // of the next digit, counted from the decimal separator
    const auto writeDigitsDownTo = [&](int last) {
        for (; place >= last && place > 0; --place) {
            result += whole.at(whole.size() - place);
            if (thousands && place > 1 && place % 3 == 1)
                result += settings.thousandsSeparator;
        }
    };
    int placesLeft = mask.wholePlaces;
    int nextDecimal = 0;
    for (const NumberMask::Item &item : mask.items) {
        if (item.kind == NumberMask::Item::Text) {
            result += item.text;
        } else if (item.kind == NumberMask::Item::Point) {
            // Writes whole digits that had no place in the mask: 12.5 in ".00" still shows its 12.
            writeDigitsDownTo(1);
            // With no decimals left, "0.##" writes 5 without a trailing separator.
            if (!decimals.isEmpty())
                result += settings.decimalSeparator;
        } else if (placesLeft > 0) {
            writeDigitsDownTo(placesLeft--); // the first place takes the digits that have none
        } else if (nextDecimal < decimals.size()) {
            result += decimals.at(nextDecimal++);
        }
    }
    return result;
}

} // namespace

QString formatNumber(const QString &mask, double value, const FormatSettings &settings)
{
    const QStringList parts = maskParts(mask);
    QString part = parts.first();
    bool negative = std::signbit(value) && value != 0;
    // A part for negatives brings its own sign: -5 in "0;(0)" gives (5). If that part is empty,
    // the first one serves, with "-" in front.
    if (negative && parts.size() > 1 && !parts.at(1).isEmpty()) {
        part = parts.at(1);
        negative = false;
    } else if (value == 0 && parts.size() > 2 && !parts.at(2).isEmpty()) {
        // Chosen by the value before rounding, so 0.001 in "0.00" stays with the first part.
        part = parts.at(2);
    }

    const NumberMask form = readNumberMask(part);
    QString digits = roundedDigits(std::fabs(value), form.decimals);
    const int point = digits.indexOf(QLatin1Char('.'));
    QString whole = point < 0 ? digits : digits.left(point);
    QString decimals = point < 0 ? QString() : digits.mid(point + 1);

    while (decimals.size() > form.fixedDecimals && decimals.endsWith(QLatin1Char('0')))
        decimals.chop(1);
    // A lone zero shows only where the mask demands it: 0.5 in "#.00" starts with the decimal
    // separator, in "0.00" with a 0.
    if (whole == QLatin1String("0"))
        whole.clear();
    whole = whole.rightJustified(form.wholeZeros, QLatin1Char('0'));
    // Looks at the rounded digits: -0.001 in "0.00" loses its sign.
    if (whole.count(QLatin1Char('0')) == whole.size() && decimals.count(QLatin1Char('0')) == decimals.size())
        negative = false; // no "-0"
    const QString result = fillMask(form, whole, decimals, settings);
    return negative ? QLatin1Char('-') + result : result;
}

std::optional<double> parseNumber(const QString &text, QChar decimalSeparator, QChar thousandsSeparator)
{
    QByteArray number;
    for (const QChar c : text.trimmed()) {
        // Dropped wherever it stands; the grouping isn't checked.
        if (c == thousandsSeparator)
            continue;
        if (c == decimalSeparator)
            number += '.';
        else if ((c >= u'0' && c <= u'9') || c == u'-' || c == u'+' || c == u'e' || c == u'E')
            number += char(c.unicode());
        else
            return std::nullopt;
    }
    if (number.endsWith('-')) {
        number.chop(1);
        number.prepend('-');
    }
    bool isNumber = false;
    const double value = number.toDouble(&isNumber);
    return isNumber ? std::optional(value) : std::nullopt;
}

} // namespace toolkit
