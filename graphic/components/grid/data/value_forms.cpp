#include "value_forms.h"

#include "common/card/object_types.h"
#include "common/text/dates_and_times.h"
#include "common/text/numbers.h"
#include "toolkit/core/format_settings.h"

#include <QDate>
#include <array>
#include <cmath>
#include <optional>

namespace {

constexpr auto DigitsYearFirst = "D8*YYMD";

struct Number
{
    double value = 0;
    int decimals = 0;
};

// What nearly all numbers are: digits with separators and a sign on either side. Exact, since whole numbers of that
// size and the powers of ten are.
std::optional<Number> plainNumber(QStringView text, const toolkit::FormatSettings &settings)
{
    static constexpr std::array<double, 16> powers = {
        1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    bool negative = false;
    // One sign is taken off, in front or behind. A second one, as in "-5-", stays in the text for
    // the loop to judge.
    if (text.endsWith(u'-') || text.startsWith(u'-')) {
        negative = true;
        text = text.startsWith(u'-') ? text.mid(1) : text.chopped(1);
    }
    qint64 digits = 0;
    int count = 0, decimals = -1, written = 0;
    for (const QChar c : text) {
        if (c >= u'0' && c <= u'9') {
            digits = digits * 10 + (c.unicode() - u'0');
            ++count;
            // "decimals" counts the digits behind the separator and "written" remembers the last
            // that is not zero: 1.250 gives 3 and 2, and the value is 1250 / 1000.
            if (decimals >= 0 && ++decimals && c != u'0')
                written = decimals;
        } else if (c == settings.dataDecimalSeparator && decimals < 0) {
            decimals = 0;
        } else if (c != settings.dataThousandsSeparator || decimals >= 0) {
            // A second decimal separator, a thousands separator behind the decimal one, or any
            // other character leaves the text to the fallback. The spacing of thousands separators
            // is not checked.
            return {};
        }
    }
    // Up to 15 digits a double holds the whole number exactly, and the decimals cannot exceed the
    // last index of the powers.
    if (count == 0 || count >= int(powers.size()))
        return {};
    const double value = double(digits) / powers[size_t(std::max(decimals, 0))];
    return Number{negative ? -value : value, written};
}

int decimalsOf(const QString &number, QChar separator)
{
    const qsizetype start = number.indexOf(separator);
    if (start < 0)
        return 0;
    qsizetype last = number.size() - 1;
    // The sign may stand at the end, so it is skipped along with the zeros: "12,50-" has one
    // decimal.
    while (last > start && (number.at(last) == u'0' || number.at(last) == u'-'))
        --last;
    return int(last - start);
}

StoredValue storedNumber(const QString &text)
{
    const QString trimmed = text.trimmed();
    // No text means zero and is no error, in contrast to a text that is no number.
    if (trimmed.isEmpty())
        return {0.0};
    const toolkit::FormatSettings &settings = toolkit::FormatSettings::current();
    std::optional<Number> number = plainNumber(trimmed, settings);
    if (!number) {
        if (!UI_IsValidFloat(trimmed))
            return {0.0, true};
        // Decimals are counted after the exponent is gone, since they depend on it.
        const QString plain = UI_ExpandExponent(trimmed, 10);
        number = {UI_StrToFloatDef(UI_ToLocalNumber(plain), 0), decimalsOf(plain, settings.dataDecimalSeparator)};
    }
    // A number that is too large becomes exactly the limit, which isOverflow still recognises
    // because it compares with "at least".
    return {std::clamp(number->value, -LargestNumber, LargestNumber), false, number->decimals};
}

bool isPlainDate(const QString &text, const QString &type)
{
    // Eight nines pass as a date although no calendar has it. Texts of any other length are left
    // to the general conversion.
    if (text.size() != 8 || text == QLatin1String("99999999"))
        return text.size() == 8;
    int digits[8];
    for (int i = 0; i < 8; ++i) {
        digits[i] = text.at(i).unicode() - u'0';
        if (digits[i] < 0 || digits[i] > 9)
            return false;
    }
    const auto number = [&digits](int from, int count) {
        int value = 0;
        for (int i = from; i < from + count; ++i)
            value = value * 10 + digits[i];
        return value;
    };
    // The same date is "20240131" with the year first and "31012024" otherwise.
    return type == QLatin1String(DigitsYearFirst) ? QDate::isValid(number(0, 4), number(4, 2), number(6, 2))
                                                  : QDate::isValid(number(4, 4), number(2, 2), number(0, 2));
}

StoredValue storedDate(const QString &type, const QString &text)
{
    const QString trimmed = text.trimmed();
    // Zeros mean that there is no date: the value is empty and not marked as bad.
    if (trimmed.isEmpty() || trimmed == QLatin1String("0") || trimmed == QLatin1String("00000000")
        || trimmed == QLatin1String("000000"))
        return {QString()};
    if (isPlainDate(trimmed, type))
        return {trimmed};
    bool error = false;
    // Called for its error flag alone; the text for display is dropped, because the table keeps
    // digits.
    UI_ServerDateToDisplay(trimmed, type, &error);
    if (error)
        return {QString(), true};
    QString digits = trimmed;
    // An accepted "31/01/2024" is kept as "31012024". A text with an ampersand keeps its
    // separators.
    if (!digits.contains(u'&'))
        digits.remove(u'/').remove(u'-');
    return {digits};
}

} // namespace

ValueForm valueFormOf(const QString &type, const QString &length)
{
    // The first match decides, so the order matters. The length plays a part only in the last
    // choice, between long and short texts.
    if (UI_IsNumericType(type))
        return ValueForm::Number;
    if (UI_IsDateType(type))
        return ValueForm::Date;
    if (UI_IsA8Type(type))
        return ValueForm::DayText;
    if (type == QLatin1String("J4IMG") || type == QLatin1String("J4ICO") || type == QLatin1String("J4BTN"))
        return ValueForm::Picture;
    if (type == QLatin1String("VOCOD_VER"))
        return ValueForm::CodeWithIcon;
    if (UI_IsTimeType(type))
        return ValueForm::Time;
    if (type == QLatin1String("V2SI/NO"))
        return ValueForm::YesNo;
    return UI_IsLongTextType(type, length) ? ValueForm::LongText : ValueForm::Text;
}

bool isOverflow(double number)
{
    return std::abs(number) >= LargestNumber;
}

StoredValue storedValue(ValueForm form, const QString &type, const QString &text)
{
    switch (form) {
    case ValueForm::Number:
        return storedNumber(text);
    case ValueForm::Date:
        return storedDate(type, text);
    case ValueForm::DayText:
        return {UI_ServerDateToDisplay(text, QString::fromLatin1(DigitsYearFirst))};
    case ValueForm::Time: {
        bool error = false;
        const QString time = UI_ServerTimeToDisplay(text, type, &error);
        return {time, error};
    }
    case ValueForm::YesNo:
        // "No" is kept as a blank, never as an empty text. Anything besides an empty text, "0" and
        // a blank counts as yes.
        return {text.isEmpty() || text == QLatin1String("0") || text == QLatin1String(" ") ? QStringLiteral(" ")
                                                                                           : QStringLiteral("1")};
    default:
        return {text};
    }
}
