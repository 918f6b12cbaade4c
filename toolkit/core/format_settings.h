#pragma once

#include <QChar>
#include <QDateTime>
#include <QLocale>
#include <QString>
#include <optional>

namespace toolkit {

// The one record of how numbers and dates are written: for the user, and in data received from a host.
// Read it from any thread with current(); changes replace the whole record.
struct FormatSettings
{
    QChar decimalSeparator = QLatin1Char(',');
    QChar thousandsSeparator = QLatin1Char('.');
    QChar dateSeparator = QLatin1Char('/');
    QChar timeSeparator = QLatin1Char(':');
    QString shortDateFormat = QStringLiteral("dd/mm/yyyy"); // always with a four-digit year

    // Separators of received data.
    QChar dataDecimalSeparator = QLatin1Char(',');
    QChar dataThousandsSeparator = QLatin1Char('.');

    bool operator==(const FormatSettings &) const = default;

    static const FormatSettings &current();
    static void setCurrent(const FormatSettings &settings);
    static FormatSettings fromLocale(const QLocale &locale = QLocale());

    // Takes a locale's format of dates: "d. MMM yy" becomes day, month and year with one separator.
    void setShortDateFormat(const QString &format);
};

// Writes a number by a mask: "0" a digit that always stands, "#" one that may, "." the decimal and "," the
// thousands separator, all else as it is, also between digits ("##/##/####"); up to three parts divided by ";" for
// positive, negative and zero. Rounds half away from zero on the 15 digits that a double carries.
QString formatNumber(const QString &mask, double value, const FormatSettings &settings = FormatSettings::current());

// Reads a number with these separators, "-" in front or behind; none when the text is no number.
std::optional<double> parseNumber(const QString &text, QChar decimalSeparator, QChar thousandsSeparator);

// Writes a moment by a mask: d dd m mm yy yyyy h hh n nn s ss z zzz ("n" are minutes; "m" behind "h" too);
// "/" and ":" stand for the separators of the settings.
QString formatDate(
    const QString &mask, const QDateTime &moment, const FormatSettings &settings = FormatSettings::current());
QString formatDate(const QString &mask, QDate date, const FormatSettings &settings = FormatSettings::current());

// Reads a date written in the short format; invalid when it is none. One- and two-digit parts are taken, a
// two-digit year lies within the 50 years before or after this one.
QDate parseShortDate(const QString &text, const FormatSettings &settings = FormatSettings::current());

} // namespace toolkit
