/*
 * Translates dates and times between the digits of the host and the form that the user's settings
 * ask for, in both directions. A type code such as "D8*DMYY" or "I12" decides how digits are read.
 * The helpers answer with nothing when digits are no date or time, and the public functions turn
 * this into an error mark or the original text. UI_ToServerValue and UI_ToDisplayValue choose the
 * function by type and leave values of other types unchanged.
 */
#include "dates_and_times.h"

#include "common/card/object_types.h"
#include "common/messages/message_service.h"
#include "fields.h"
#include "toolkit/core/format_settings.h"

#include <optional>

using toolkit::formatDate;
using toolkit::FormatSettings;

namespace {

// Empty text and numbers beyond 64 bits fail; a sign in front passes.
bool isWholeNumber(const QString &text)
{
    bool ok = false;
    text.toLongLong(&ok);
    return ok;
}

bool isDayFirst(const QString &type)
{
    return type == QLatin1String("D8*DMYY");
}

QString displayDate(QDate date)
{
    return formatDate(FormatSettings::current().shortDateFormat, date);
}

// "50315" and "150315" lack the first digits of their year.
QString withWholeYear(const QString &digits)
{
    // Four digits or fewer only get zeros in front, so that "0" becomes eight zeros, the mark for
    // no date.
    if (digits.size() < 5 || digits.size() > 7)
        return digits.rightJustified(8, u'0');
    // The missing digits come from the current year: in 2025 "50315" gives the year "05" and then
    // "20050315", while "0150315" lacks only the "2".
    const QString year = digits.chopped(4).rightJustified(2, u'0');
    const QString now = QString::number(QDate::currentDate().year());
    return now.left(4 - year.size()) + year + digits.right(4);
}

// The user's form of one date, empty for none; nothing when the digits are no date.
std::optional<QString> displayDateOf(const QString &digits, const QString &type)
{
    const bool dayFirst = isDayFirst(type);
    // With the day first, a short text lacks the zero of its day: "1032024" is read as 01 03 2024.
    const QString all = dayFirst ? digits.rightJustified(8, u'0') : withWholeYear(digits);
    if (all == QLatin1String("99999999"))
        return displayDate(QDate(9999, 12, 31));
    // An empty text, not nothing: having no date is a valid answer and marks no error.
    if (all == QLatin1String("00000000"))
        return QString();
    const QString year = dayFirst ? all.mid(4, 4) : all.left(4);
    const QString month = dayFirst ? all.mid(2, 2) : all.mid(4, 2);
    const QString day = dayFirst ? all.left(2) : all.mid(6, 2);
    const QDate date(year.toInt(), month.toInt(), day.toInt());
    return date.isValid() ? std::optional(displayDate(date)) : std::nullopt;
}

// Pads with zeros in front. Behind, an hour of one digit gets its zero first: "930" is "093000".
QString withAllDigits(const QString &digits, int size, bool padRight)
{
    if (!padRight || digits.size() >= size)
        return digits.rightJustified(size, u'0');
    return (digits.size() % 2 ? u'0' + digits : digits).leftJustified(size, u'0');
}

struct ClockTime
{
    int hours = 0;
    int minutes = 0;
    int seconds = 0;
};

QString displayTime(const ClockTime &time)
{
    const QChar separator = FormatSettings::current().timeSeparator;
    const auto twoDigits = [](int number) { return QString::number(number).rightJustified(2, u'0'); };
    return twoDigits(time.hours) + separator + twoDigits(time.minutes) + separator + twoDigits(time.seconds);
}

// None when the digits are no time of that type. All nines stand for the end of the day.
std::optional<ClockTime> clockTimeOf(const QString &digits, const QString &type, bool padRight)
{
    const QString nines = QStringLiteral("999999");
    if (type == QLatin1String("I14")) {
        if (digits == nines)
            return ClockTime{23, 59, 59};
        bool isNumber = false;
        // Seconds since midnight: 3661 is 1 hour, 1 minute and 1 second.
        const int seconds = digits.toInt(&isNumber);
        return isNumber ? std::optional(ClockTime{seconds / 3600, seconds % 3600 / 60, seconds % 60}) : std::nullopt;
    }
    const bool hasSeconds = type == QLatin1String("I12");
    const QString all = withAllDigits(digits, hasSeconds ? 6 : 4, padRight);
    if (hasSeconds && all == nines)
        return ClockTime{};
    if (!hasSeconds && all.startsWith(QLatin1String("9999")))
        return ClockTime{23, 59, 59};
    // Checked here because toInt would turn other characters into 0, and so into a time that looks
    // right.
    if (!isWholeNumber(all))
        return std::nullopt;
    return ClockTime{all.left(2).toInt(), all.mid(2, 2).toInt(), hasSeconds ? all.mid(4, 2).toInt() : 0};
}

bool isValid(const ClockTime &time)
{
    // QTime ends at 23:59:59, but 24:00:00 is accepted as well; 86400 seconds give it, for
    // example.
    const bool endOfDay = time.hours == 24 && time.minutes == 0 && time.seconds == 0;
    return endOfDay || QTime::isValid(time.hours, time.minutes, time.seconds);
}

} // namespace

QString UI_FormatDate(const QString &type, QDate date)
{
    if (!date.isValid())
        return {};
    // Another type brings a message but still gets a result, with the year first.
    if (!type.startsWith(QLatin1String("D8")) && !type.startsWith(QLatin1String("A8")))
        UI_ShowMessage(QStringLiteral("Formato Data ") + type + QStringLiteral(" non supportato"));
    return formatDate(isDayFirst(type) ? QStringLiteral("ddmmyyyy") : QStringLiteral("yyyymmdd"), date);
}

QString UI_DisplayDateToServer(const QString &text, const QString &type, bool multi)
{
    const QString trimmed = text.trimmed();
    // The whole text is tried first; only with multi is a list split. The inner call has no multi,
    // so it goes no deeper, and an entry that is no date stays as typed, only trimmed.
    const QDate date = toolkit::parseShortDate(trimmed);
    if (date.isValid())
        return UI_FormatDate(type, date);
    if (!multi || !trimmed.contains(u';'))
        return trimmed;
    QStringList entries = entriesUntilEmpty(trimmed, u';');
    for (QString &entry : entries)
        entry = UI_DisplayDateToServer(entry, type);
    return entries.join(u';');
}

QString UI_ServerDateToDisplay(const QString &text, const QString &type, bool *error)
{
    if (error)
        *error = false;
    if (!UI_IsDateType(type))
        return {};
    const QString trimmed = text.trimmed();
    const bool multi = trimmed.contains(u';');
    QStringList result;
    for (const QString &entry : entriesUntilEmpty(trimmed, u';')) {
        const QString digits = QString(entry).remove(u'/').remove(u'-').trimmed();
        if (digits.isEmpty()) {
            result.append(QString());
            continue;
        }
        const bool isNumber = isWholeNumber(digits);
        // A single text that begins with "&" is no error: the result stays empty and the text
        // comes back trimmed.
        if (!isNumber && (multi || digits.startsWith(u'&')))
            break;
        // A single entry that is no date is shown as it came, with the error set; in a list it
        // sets none.
        const std::optional<QString> shown = isNumber ? displayDateOf(digits, type) : std::nullopt;
        result.append(shown.value_or(entry));
        if (!shown && !multi && error)
            *error = true;
    }
    return result.isEmpty() ? trimmed : result.join(u';');
}

QString UI_CompleteDateText(const QString &text)
{
    const FormatSettings &settings = FormatSettings::current();
    const bool yearFirst = settings.shortDateFormat.startsWith(u'y');
    QString result = text.trimmed();
    const qsizetype yearAt = yearFirst ? 0 : 4;
    // Years up to 50 get 20 in front, others 19: with the day first, "150324" becomes "15032024"
    // and "150351" becomes "15031951".
    if (result.size() == 6 && isWholeNumber(QString(result).remove(settings.dateSeparator)))
        result.insert(yearAt, result.mid(yearAt, 2).toInt() <= 50 ? QStringLiteral("20") : QStringLiteral("19"));
    if (result.size() != 8)
        return result;
    QString whole = result;
    // From the back, so that the first insertion does not move the place of the second: with a
    // point as separator, "15032024" becomes "1503.2024" and then "15.03.2024".
    whole.insert(yearFirst ? 6 : 4, settings.dateSeparator);
    whole.insert(yearFirst ? 4 : 2, settings.dateSeparator);
    return toolkit::parseShortDate(whole).isValid() ? whole : result;
}

QString UI_DisplayTimeToServer(const QString &text, const QString &type)
{
    QString digits = text.trimmed();
    if (!UI_IsTimeType(type))
        return digits;
    digits.remove(FormatSettings::current().timeSeparator);
    if (type == QLatin1String("I12"))
        digits = withAllDigits(digits, 6, true);
    else if (type == QLatin1String("I13"))
        digits = withAllDigits(digits, 4, true);
    // As a number the text loses its zeros in front: "09:30" as I12 goes through "093000" to
    // "93000". What is no number, or a negative one, gives an empty text.
    bool isNumber = false;
    const qlonglong number = digits.toLongLong(&isNumber);
    return isNumber && number >= 0 ? QString::number(number) : QString();
}

QString UI_ServerTimeToDisplay(const QString &text, const QString &type, bool *error, bool padRight)
{
    if (error)
        *error = false;
    const QString trimmed = text.trimmed();
    if (!UI_IsTimeType(type) || trimmed.isEmpty())
        return trimmed;
    QString digits = UI_ExtractString(trimmed, 1, u',');
    // Once these are gone, "09:30" and "0930" are the same digits.
    for (const QChar c : {QChar(u'/'), QChar(u'-'), QChar(u':'), FormatSettings::current().dataThousandsSeparator})
        digits.remove(c);
    // This type gets no clock form: its digits are shown unchecked.
    if (type == QLatin1String("I11"))
        return digits;
    if (type != QLatin1String("I12") && type != QLatin1String("I13") && type != QLatin1String("I14")) {
        UI_ShowMessage(QStringLiteral("Formato Istante ") + type + QStringLiteral(" non supportato"));
        return trimmed;
    }
    const std::optional<ClockTime> time = clockTimeOf(digits, type, padRight);
    if (time && isValid(*time))
        return displayTime(*time);
    if (error)
        *error = true;
    return {};
}

QString UI_ToServerValue(const QString &type, const QString &value)
{
    if (UI_IsDateType(type))
        return UI_DisplayDateToServer(value, type);
    return UI_IsTimeType(type) ? UI_DisplayTimeToServer(value, type) : value;
}

QString UI_ToDisplayValue(const QString &type, const QString &value)
{
    bool error = false;
    QString shown = value;
    if (UI_IsDateType(type))
        shown = UI_ServerDateToDisplay(value, type, &error);
    else if (UI_IsTimeType(type))
        shown = UI_ServerTimeToDisplay(value, type, &error);
    // A time that cannot be read comes back empty, so the host's own value is shown instead.
    return error ? value : shown;
}

QString UI_GetTimeStampText()
{
    return formatDate(QStringLiteral("yyyymd_hns"), QDateTime::currentDateTime());
}
