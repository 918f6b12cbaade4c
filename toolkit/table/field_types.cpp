/*
 * Translates between values, the text a user sees or types, and the bytes of a table cell. An
 * empty cell stands for null, and numbers or dates that cannot be stored become empty cells too.
 * Strings meant for a number or date field go through cellOfText(), which raises an Error when it
 * can read nothing from them; cellOf() can therefore raise as well.
 */
#include "field_types.h"

#include "toolkit/core/error.h"
#include "toolkit/core/format_settings.h"

#include <cmath>
#include <cstring>
#include <limits>

namespace toolkit {
namespace {

QByteArray numberCell(double number)
{
    // Infinity and not-a-number become null, so cellOfText() can tell by an empty cell that
    // parsing failed.
    return std::isfinite(number) ? QByteArray(reinterpret_cast<const char *>(&number), sizeof number) : QByteArray();
}

double numberIn(QByteArrayView cell)
{
    double number = std::numeric_limits<double>::quiet_NaN();
    // Any size but that of a double, null included, leaves not-a-number. Copying the bytes spares
    // the view from having to be aligned.
    if (cell.size() == sizeof number)
        std::memcpy(&number, cell.data(), sizeof number);
    return number;
}

QDate dateIn(QByteArrayView cell)
{
    return QDate::fromString(QString::fromLatin1(cell), Qt::ISODate);
}

QByteArray dateCell(QDate date)
{
    return date.toString(Qt::ISODate).toLatin1();
}

// The 15 digits that a double carries, never with an exponent.
QString numberText(double number)
{
    // With 15 digits 0.1 + 0.2 reads 0.3; 1e+20 is written again as 100000000000000000000.
    QString text = QString::number(number, 'g', 15);
    if (text.contains(QLatin1Char('e')))
        text = QString::number(number, 'f', QLocale::FloatingPointShortest);
    return text.replace(QLatin1Char('.'), FormatSettings::current().decimalSeparator);
}

} // namespace

QByteArray cellOf(FieldType type, const QVariant &value)
{
    if (!value.isValid() || value.isNull())
        return {};
    switch (type) {
    case FieldType::AutoIncrement:
        return {};
    case FieldType::Boolean:
        // False is a byte of zero, not an empty cell, and so differs from null.
        return QByteArray(1, char(value.toBool()));
    case FieldType::Float:
        // QVariant itself reads strings with a decimal point only: where a comma separates the
        // decimals, "1,5" would become 0.
        return value.typeId() == QMetaType::QString ? cellOfText(type, value.toString()) : numberCell(value.toDouble());
    case FieldType::Date:
        return value.typeId() == QMetaType::QString ? cellOfText(type, value.toString()) : dateCell(value.toDate());
    case FieldType::Blob:
        return value.toByteArray();
    case FieldType::String:
    case FieldType::Memo:
        break;
    }
    return value.toString().toUtf8();
}

QVariant cellValue(FieldType type, QByteArrayView cell)
{
    if (cell.isEmpty())
        return {};
    switch (type) {
    case FieldType::Boolean:
        return cell.front() != 0;
    case FieldType::AutoIncrement:
    case FieldType::Float:
        return numberIn(cell);
    case FieldType::Date:
        return dateIn(cell);
    case FieldType::Blob:
        return cell.toByteArray();
    case FieldType::String:
    case FieldType::Memo:
        break;
    }
    return QString::fromUtf8(cell);
}

double cellNumber(FieldType type, QByteArrayView cell)
{
    if (type == FieldType::Float)
        return numberIn(cell);
    // Null is sorted out first because an invalid QDate answers a day number as well.
    if (type == FieldType::Date && !cell.isEmpty())
        return double(dateIn(cell).toJulianDay());
    return std::numeric_limits<double>::quiet_NaN();
}

QString cellText(FieldType type, QByteArrayView cell)
{
    if (cell.isEmpty() || type == FieldType::Blob)
        return {};
    switch (type) {
    case FieldType::Boolean:
        return cell.front() ? QStringLiteral("1") : QStringLiteral("0");
    case FieldType::Float:
        return numberText(numberIn(cell));
    case FieldType::Date:
        return formatDate(FormatSettings::current().shortDateFormat, dateIn(cell));
    default:
        return QString::fromUtf8(cell);
    }
}

QByteArray cellOfText(FieldType type, const QString &text)
{
    if (type == FieldType::Float || type == FieldType::Date) {
        if (text.trimmed().isEmpty())
            return {};
        // Blank text was answered as null above, so an empty cell here can only mean unreadable
        // text.
        const QByteArray cell = type == FieldType::Float ? numberCell(numberOfText(text)) : dateCell(dateOfText(text));
        if (cell.isEmpty())
            throw Error((type == FieldType::Float ? QStringLiteral("\"%1\" is not a number")
                                                  : QStringLiteral("\"%1\" is not a date"))
                            .arg(text));
        return cell;
    }
    // Only "1", with or without blanks around it, is true; a blank text gives false, not null.
    if (type == FieldType::Boolean)
        return QByteArray(1, char(text.trimmed() == QLatin1String("1")));
    return text.toUtf8();
}

double numberOfText(const QString &text)
{
    const FormatSettings &settings = FormatSettings::current();
    return parseNumber(text, settings.decimalSeparator, settings.thousandsSeparator)
        .value_or(std::numeric_limits<double>::quiet_NaN());
}

QDate dateOfText(const QString &text)
{
    // The short form goes first; a text like 2024-03-09 is tried as ISO when that form does not
    // accept it.
    const QDate date = parseShortDate(text);
    return date.isValid() ? date : QDate::fromString(text.trimmed(), Qt::ISODate);
}

} // namespace toolkit
