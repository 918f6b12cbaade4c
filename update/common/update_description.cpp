#include "update_description.h"

#include "common/log/log_writer.h"
#include "toolkit/core/format_settings.h"

#include <QFile>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

void log(const QString &text, const QString &recordType = u"INFO"_s)
{
    WriteLogLine({.recordType = recordType, .description = u"VersioneDiversa"_s, .data = text});
}

// -1, which no date takes, for anything but digits.
int number(const QString &line, int from, int count)
{
    bool isNumber = false;
    const int value = line.mid(from, count).toInt(&isNumber);
    return isNumber ? value : -1;
}

QDate compactDate(const QString &line)
{
    return QDate(number(line, 0, 4), number(line, 4, 2), number(line, 6, 2));
}

} // namespace

std::optional<UpdateDescription> UpdateDescription::read(const QString &path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return std::nullopt;
    QString text = QString::fromUtf8(file.readAll());
    if (text.startsWith(QChar::ByteOrderMark))
        text.remove(0, 1);
    static const QRegularExpression lineEnd(u"\r\n|\r|\n"_s);
    QStringList lines = text.split(lineEnd);
    if (lines.constLast().isEmpty())
        lines.removeLast();
    return UpdateDescription{lines};
}

QDateTime UpdateDescription::dateOf(const QString &line)
{
    if (line.size() > 11) {
        const QTime time(number(line, 9, 2), number(line, 11, 2), number(line, 13, 2));
        if (compactDate(line).isValid() && time.isValid())
            return QDateTime(compactDate(line), time);
    }
    const QDate shortDate = toolkit::parseShortDate(line.left(10));
    const QDate date = shortDate.isValid() ? shortDate : compactDate(line);
    return date.isValid() ? date.startOfDay() : QDateTime();
}

bool VersioneDiversa(const QString &pathA, const QString &pathB)
{
    log(pathA + u" vs "_s + pathB);
    const std::optional<UpdateDescription> a = UpdateDescription::read(pathA);
    if (!a)
        log((QFile::exists(pathA) ? u"File cannot be read: "_s : u"File not exists: "_s) + pathA, u"ERR"_s);
    if (!a || a->version().isEmpty())
        return false;
    const std::optional<UpdateDescription> b = UpdateDescription::read(pathB);
    if (!b || b->version().isEmpty())
        return true;
    if (!a->date().isValid() || !b->date().isValid())
        return false;
    const QString mask = u"yyyymmdd hhnnss"_s;
    log(toolkit::formatDate(mask, b->date()) + u" vs "_s + toolkit::formatDate(mask, a->date()));
    return b->date() < a->date();
}
