#include "host_numbers.h"

#include "encoding_info.h"
#include "toolkit/core/format_settings.h"

#include <algorithm>
#include <cmath>

namespace {

// Instead of the last digit of a negative number. That of 0 depends on the host's language.
QChar negativeDigit(int digit)
{
    return digit == 0 ? encodingInfo().ZeroNeg : QChar('J' + digit - 1);
}

} // namespace

QString UI_FormatFixedNumber(double value, int length, int decimals, FixedNumber form)
{
    toolkit::FormatSettings plain;
    plain.decimalSeparator = u'.';
    const QString mask = decimals > 0 ? u"0." + QString(decimals, u'0') : QStringLiteral("0");
    const QString digits = formatNumber(mask, std::fabs(value), plain).remove(u'.');
    // Like the host, give up the first digits of a number that is too long.
    const QString result = digits.right(std::max(length, 0)).rightJustified(length, u'0');
    if (form == FixedNumber::Unsigned)
        return result;
    return result + (value < 0 ? u'-' : u'+');
}

QString UI_DecodeZonedNumber(const QString &text)
{
    if (text.isEmpty())
        return QStringLiteral("0");
    for (int digit = 0; digit <= 9; ++digit) {
        if (text.back() == negativeDigit(digit))
            return u'-' + text.chopped(1) + QString::number(digit);
    }
    return text;
}

QString UI_EncodeZonedNumber(const QString &numberWithSign)
{
    QString result = numberWithSign.chopped(std::min<qsizetype>(1, numberWithSign.size()));
    if (numberWithSign.endsWith(u'-') && !result.isEmpty() && result.back().isDigit())
        result.back() = negativeDigit(result.back().digitValue());
    return result;
}
