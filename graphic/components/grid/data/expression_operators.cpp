/*
 * Reads the two operands of a single operation, computes it and writes the result as text, ready
 * to replace the operation in the expression. The solver puts signs in place of words, takes the
 * operators class by class and asks isNumeric whether numericResult or textResult applies. Numbers
 * are read in the user's notation or else in that of the data, and written in the user's, so that
 * a result can be read again as the next operand. Magnitudes are held at Overflow.
 */
#include "expression_operators.h"

#include "toolkit/core/error.h"
#include "toolkit/core/format_settings.h"

#include <algorithm>
#include <cmath>
#include <optional>

using toolkit::FormatSettings;

namespace {

// What grids show as overflow: a number from here on stays this one.
constexpr double Overflow = 922337203670000;

// Groups of three digits, or none at all; and nothing but digits otherwise.
bool hasProperGroups(const QString &whole, QChar separator)
{
    // With "." as the separator, "1.234" passes and "12.5" fails, which lets readNumber go on to
    // the notation of the data.
    const QStringList groups = whole.split(separator);
    for (qsizetype i = 1; i < groups.size(); ++i) {
        if (groups.at(i).size() != 3)
            return false;
    }
    return groups.size() == 1 || (!groups.first().isEmpty() && groups.first().size() <= 3);
}

std::optional<double> readWith(QString text, QChar decimal, QChar thousands)
{
    // The sign goes first, so that "-123.456" has a first group of three characters, not four. A
    // minus at the end counts too: "12-" is -12.
    QString sign;
    if (text.startsWith(QLatin1Char('-')) || text.startsWith(QLatin1Char('+')))
        sign = text.left(1), text.remove(0, 1);
    if (text.endsWith(QLatin1Char('-')))
        sign = QStringLiteral("-"), text.chop(1);
    const qsizetype end = text.indexOf(decimal);
    if (!hasProperGroups(end < 0 ? text : text.left(end), thousands))
        return {};
    // The order matters where "." separates thousands: "1.234,5" becomes "1234,5" and then
    // "1234.5"; the other way round the new point would be removed as well.
    text.remove(thousands).replace(decimal, QLatin1Char('.'));
    bool ok = false;
    const double value = QString(sign + text).toDouble(&ok);
    return ok && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

// The user's own way of writing comes first; data of the host may differ from it.
std::optional<double> readNumber(const QString &operand)
{
    const QString text = operand.trimmed();
    if (text.isEmpty())
        return {};
    const FormatSettings settings = FormatSettings::current();
    const auto local = readWith(text, settings.decimalSeparator, settings.thousandsSeparator);
    return local ? local : readWith(text, settings.dataDecimalSeparator, settings.dataThousandsSeparator);
}

QString written(double value)
{
    value = std::clamp(value, -Overflow, Overflow);
    // Fifteen digits hide binary residue, so 0.1 + 0.2 gives 0.3, and still hold Overflow without
    // an exponent.
    QString text = QString::number(value, 'g', 15);
    // Small numbers are written out down to the fifth place, as the user would.
    if (text.contains(QLatin1Char('e')) && std::fabs(value) >= 0.00001) {
        text = QString::number(value, 'f', 19);
        while (text.endsWith(QLatin1Char('0')))
            text.chop(1);
    }
    return text.replace(QLatin1Char('.'), FormatSettings::current().decimalSeparator)
        .replace(QLatin1Char('e'), QLatin1Char('E'));
}

QString flag(bool value)
{
    return value ? QStringLiteral("1") : QStringLiteral("0");
}

double quotient(double left, double right)
{
    if (right != 0)
        return left / right;
    // 5 / 0 gives Overflow, -5 / 0 its negative, and 0 / 0 gives 0.
    return left == 0 ? 0 : std::copysign(Overflow, left);
}

double power(double left, double right)
{
    const double value = std::pow(left, right);
    if (std::isnan(value))
        throw toolkit::Error(QStringLiteral("Invalid floating point operation"));
    return value;
}

qint64 wholeRemainder(double left, double right)
{
    // Both sides lose their fractions first: 7.9 % 2.5 is 7 % 2 = 1, and a divisor of 0.5 counts
    // as zero.
    if (qint64(right) == 0)
        throw toolkit::Error(QStringLiteral("Division by zero"));
    return qint64(right) == -1 ? 0 : qint64(left) % qint64(right);
}

QString unquoted(const QString &operand)
{
    if (operand.compare(QLatin1String("*blank"), Qt::CaseInsensitive) == 0)
        return {};
    return operand.startsWith(QLatin1Char('\'')) ? operand.mid(1, operand.size() - 2) : operand;
}

} // namespace

const QStringList &operatorClasses()
{
    // Within a class the leftmost operator goes first, so 2*3^2 is solved as 6^2 = 36.
    static const QStringList classes = {
        QStringLiteral("!"), QStringLiteral("^*/%&"), QStringLiteral("|_+"), QStringLiteral("=#>»<«¦")};
    return classes;
}

bool isOperator(QChar c)
{
    const QStringList &classes = operatorClasses();
    return std::any_of(classes.begin(), classes.end(), [c](const QString &operators) { return operators.contains(c); });
}

QString withOperatorSigns(const QString &text)
{
    // The spaces belong to the words and vanish with them. "NOT " has none in front, so it is
    // still found after " AND " has taken the space before it.
    static const std::pair<const char *, const char16_t *> words[] = {
        {" AND ", u"&"},
        {" OR ", u"|"},
        {"NOT ", u"!"},
        {" EQ ", u"="},
        {" GT ", u">"},
        {" LT ", u"<"},
        {" NE ", u"#"},
        {" LE ", u"«"},
        {" GE ", u"»"},
        {" IN ", u"¦"},
    };
    QString result = text;
    for (const auto &[word, sign] : words)
        result.replace(QLatin1String(word), QString::fromUtf16(sign), Qt::CaseInsensitive);
    return result;
}

bool Operation::isNumeric() const
{
    // Quoted digits are texts: 10 > 9 gives 1, but '10' > '9' gives 0.
    return sign == QLatin1Char('!') || (readNumber(left) && readNumber(right));
}

QString Operation::numericResult() const
{
    const auto value = [](const QString &operand) {
        const auto number = readNumber(operand);
        if (!number && !operand.trimmed().isEmpty())
            throw toolkit::Error(QLatin1Char('\'') + operand + QStringLiteral("' is not a number"));
        return number.value_or(0);
    };
    const double a = value(left), b = value(right);
    // An operand at Overflow decides the result whatever the sign, comparisons included; the
    // positive one is tested first and wins if both occur.
    if (a >= Overflow || b >= Overflow)
        return written(Overflow);
    if (a <= -Overflow || b <= -Overflow)
        return written(-Overflow);
    switch (sign.unicode()) {
    case '!':
        return flag(b == 0);
    case '^':
        return written(power(a, b));
    case '*':
        return written(a * b);
    case '/':
        return written(quotient(a, b));
    case '%':
        return written(double(wholeRemainder(a, b)));
    case '+':
        return written(a + b);
    case '_':
        return written(a - b);
    case '&':
        return written(double(qint64(a) & qint64(b)));
    case '|':
        return written(double(qint64(a) | qint64(b)));
    case '=':
        return flag(a == b);
    case '#':
        return flag(a != b);
    case '>':
        return flag(a > b);
    case '<':
        return flag(a < b);
    case u'»':
        return flag(a >= b);
    case u'«':
        return flag(a <= b);
    default: // u'¦'
        return flag(right.contains(left));
    }
}

QString Operation::textResult() const
{
    const QString a = unquoted(left), b = unquoted(right);
    switch (sign.unicode()) {
    case '=':
        return flag(a == b);
    case '#':
        return flag(a != b);
    case '<':
        return flag(a < b);
    case '>':
        return flag(a > b);
    case u'«':
        return flag(a <= b);
    case u'»':
        return flag(a >= b);
    case '+':
        // The quotes keep the result a text for the next step: 'ab' + 'c' gives 'abc'.
        return QLatin1Char('\'') + a + b + QLatin1Char('\'');
    case '_':
        return b.isEmpty() ? a : QString(a).remove(b);
    case u'¦':
        // The operands are searched as they were handed over, so their quotes count: 'a' is found
        // in 'a','b' but not in 'abc'.
        return flag(right.contains(left));
    default:
        return {};
    }
}
