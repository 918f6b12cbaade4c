/*
 * Keeps the current settings in one shared record, filled from the default locale at its first
 * use, and derives settings from a locale. The time separator and those of received data keep
 * their defaults.
 */
#include "format_settings.h"

#include "shared_record.h"

#include <QStringList>

namespace toolkit {
namespace {

SharedRecord<FormatSettings> &record()
{
    static SharedRecord<FormatSettings> settings(FormatSettings::fromLocale());
    return settings;
}

} // namespace

const FormatSettings &FormatSettings::current()
{
    return record().get();
}

void FormatSettings::setCurrent(const FormatSettings &settings)
{
    record().set(settings);
}

FormatSettings FormatSettings::fromLocale(const QLocale &locale)
{
    FormatSettings result;
    result.decimalSeparator = locale.decimalPoint().at(0);
    const QString group = locale.groupSeparator();
    // A null character makes formatNumber write no groups.
    result.thousandsSeparator = group.isEmpty() ? QChar() : group.at(0);

    result.setShortDateFormat(locale.dateFormat(QLocale::ShortFormat));
    return result;
}

// Locales write "dd/MM/yy", "d. M. yyyy", "yyyy. MM. dd." or "d.MM.yy 'г'.": three parts and one separator remain.
void FormatSettings::setShortDateFormat(const QString &format)
{
    QStringList parts;
    QChar separator;
    QChar former;
    for (const QChar c : format.toLower()) {
        // Any other character ends a part: "d. M. yyyy" gives d, m and yyyy with "." as separator.
        if (QStringLiteral("dmy").contains(c)) {
            if (c != former)
                parts.append(QString());
            parts.last() += c;
        } else if (separator.isNull() && !c.isSpace()) {
            separator = c;
        }
        former = c;
    }
    for (QString &part : parts)
        part = part.startsWith(QLatin1Char('y')) ? QStringLiteral("yyyy") : part.left(2);
    dateSeparator = separator.isNull() ? QLatin1Char('/') : separator;
    // Joined with "/", where parseShortDate splits it and formatDate puts the real separator.
    shortDateFormat = parts.join(QLatin1Char('/'));
}

} // namespace toolkit
