/*
 * Reads numbers from texts and converts them between the user's form and that of the data. Each
 * function that depends on separators takes them from FormatSettings::current() when it is called:
 * decimalSeparator and thousandsSeparator are the user's, those with "data" in front belong to the
 * data. The conversions work on characters alone and do not check for a number; UI_IsValidFloat()
 * does so for the form of the data.
 */
#include "numbers.h"

#include "toolkit/core/format_settings.h"

#include <cmath>
#include <limits>

using toolkit::FormatSettings;

double UI_StrToFloatDef(const QString &text, double defaultValue)
{
    // A blank text is 0 and not the default, which is left for texts that cannot be read.
    if (text.trimmed().isEmpty())
        return 0;
    const FormatSettings &settings = FormatSettings::current();
    return toolkit::parseNumber(text, settings.decimalSeparator, settings.thousandsSeparator).value_or(defaultValue);
}

int UI_StrToIntEx(const QString &text, int defaultValue)
{
    if (text.trimmed().isEmpty())
        return 0;
    const auto number = toolkit::parseNumber(text, FormatSettings::current().decimalSeparator, u'.');
    // Tested before the cast, since converting a double outside the range of int is undefined. The
    // smallest int, -2147483648, fails the test as well and gives the default. The cast cuts
    // decimals off: 2.9 gives 2, -2.9 gives -2.
    const bool fits = number && std::fabs(*number) <= std::numeric_limits<int>::max();
    return fits ? int(*number) : defaultValue;
}

bool UI_IsValidFloat(const QString &text)
{
    const FormatSettings &settings = FormatSettings::current();
    return bool(toolkit::parseNumber(text, settings.dataDecimalSeparator, settings.dataThousandsSeparator));
}

QString UI_ToLocalNumber(const QString &text)
{
    const FormatSettings &settings = FormatSettings::current();
    QString result;
    result.reserve(text.size() + 1);
    if (text.startsWith(settings.decimalSeparator))
        result += u'0';
    // Character by character, as one form's decimal separator can be the other's thousands
    // separator: "1,234.5" becomes "1.234,5" where the two are swapped.
    for (const QChar c : text) {
        if (c == settings.dataDecimalSeparator)
            result += settings.decimalSeparator;
        else if (c != settings.dataThousandsSeparator)
            result += c;
        else if (!settings.thousandsSeparator.isNull())
            result += settings.thousandsSeparator;
    }
    return result;
}

QString UI_ToLocalDecimal(const QString &text)
{
    const FormatSettings &settings = FormatSettings::current();
    return QString(text).replace(settings.dataDecimalSeparator, settings.decimalSeparator);
}

QString UI_ToServerNumber(const QString &text)
{
    const FormatSettings &settings = FormatSettings::current();
    // Thousands separators have to go first. "1.234,5" becomes "1234,5" and then "1234.5"; in the
    // other order the new "." would be removed with the old one.
    return QString(text)
        .remove(settings.thousandsSeparator)
        .replace(settings.decimalSeparator, settings.dataDecimalSeparator);
}

QString UI_StripNonNumeric(const QString &text)
{
    const QChar decimal = FormatSettings::current().decimalSeparator;
    const QString trimmed = text.trimmed();
    QString result;
    for (qsizetype at = 0; at < trimmed.size(); ++at) {
        const QChar c = trimmed.at(at);
        // A sign counts only in front: "-12" stays, "12-" becomes "12".
        const bool sign = at == 0 && (c == u'+' || c == u'-');
        if (sign || c == decimal || (c >= u'0' && c <= u'9'))
            result += c;
    }
    // A sign without digits is no number either and gives "0".
    const bool empty = result.isEmpty() || result == QLatin1String("+") || result == QLatin1String("-");
    return empty ? QStringLiteral("0") : result;
}

QString UI_SwapSeparators(const QString &text)
{
    QString result = text;
    for (QChar &c : result) {
        if (c == u'.')
            c = u',';
        else if (c == u',')
            c = u'.';
    }
    return result;
}

QString UI_ExpandExponent(const QString &text, int decimals)
{
    // Texts without a capital "E" come back as they are, not rounded to the decimals.
    if (!text.contains(u'E'))
        return text;
    const QChar decimal = FormatSettings::current().dataDecimalSeparator;
    const auto number = toolkit::parseNumber(text, decimal, QChar());
    // Format 'f' never writes an exponent, and QString::number() uses "." in every locale: 1500
    // with 2 decimals is "1500.00" before the replacement.
    return number ? QString::number(*number, 'f', decimals).replace(u'.', decimal) : text;
}

int UI_NumDisplayLength(const QString &length, const QString &decimals)
{
    // Counts what separators add to the digits, not the full width. Length 9 has (9 - 1) / 3 = 2
    // of them, with decimals 3 in all; an empty length gives -1 / 3 = 0.
    const int thousands = FormatSettings::current().thousandsSeparator.isNull() ? 0 : (length.toInt() - 1) / 3;
    return thousands + (decimals.toInt() > 0 ? 1 : 0);
}
