/*
 * Builds and takes apart the texts exchanged with the host client. Received messages are not split
 * as a whole: each question counts bars from the start, so a payload with bars of its own stays in
 * one piece when it is read with hostFieldsFrom(). A RequestId is written into a text and read
 * back from its echo.
 */
#include "host_message.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr QChar Bar = QLatin1Char('|');

// In |A|B field 2 starts at 1 and field 3 at 3. For field 4 no bar is found, so -1 + 1 gives 0,
// which means that the message is too short.
qsizetype startOfField(const QString &message, int n)
{
    qsizetype at = 0;
    for (int field = 1; field < n; ++field) {
        at = message.indexOf(Bar, at) + 1;
        if (at == 0)
            return -1;
    }
    return at;
}

// The digits behind a mark, up to the end that must follow them; 0 when they are missing or too long.
int numberBetween(const QString &text, const char *mark, QChar end)
{
    const qsizetype start = text.indexOf(QLatin1String(mark));
    if (start < 0)
        return 0;
    const qsizetype from = start + qsizetype(strlen(mark));
    const qsizetype to = text.indexOf(end, from);
    // toInt() gives 0 for anything that is no number or does not fit, and negative numbers are
    // raised to 0, so a result above 0 is a real one.
    return to < 0 ? 0 : std::max(0, text.mid(from, to - from).toInt());
}

} // namespace

QString HostMessage::toText() const
{
    // The empty first field yields the leading bar. With 3 + 10 + 2 there are always 15 fields:
    // missing objects are filled up, and those beyond the tenth are dropped.
    QStringList fields = {QString(), kind, function};
    const QString missing = filler == Blanks ? QStringLiteral(" ") : QString();
    for (int i = 0; i < ObjectFields; ++i)
        fields << objects.value(i, missing);
    fields << stackCode << payload;
    return fields.join(Bar) + (end == ClosingBar ? QStringLiteral("|") : QString());
}

QString hostField(const QString &message, int n)
{
    const qsizetype start = startOfField(message, n);
    if (start < 0)
        return {};
    const qsizetype end = message.indexOf(Bar, start);
    // The last field has no bar behind it; -1 takes all that is left.
    return message.mid(start, end < 0 ? -1 : end - start);
}

QString hostFieldsFrom(const QString &message, int n)
{
    const qsizetype start = startOfField(message, n);
    return start < 0 ? QString() : message.mid(start);
}

// Compared from the first character, so the beginning has to include the leading bar.
bool isHostKind(const QString &message, const char *beginning)
{
    return message.startsWith(QLatin1String(beginning), Qt::CaseInsensitive);
}

QString RequestId::toText() const
{
    // The unique part is appended after the numbers are filled in, so a percent sign in it is not
    // taken for a place to fill.
    return QStringLiteral("SCO[H=%1;M=%2]-").arg(handle).arg(messageNumber) + unique;
}

RequestId RequestId::fromText(const QString &text)
{
    RequestId id;
    id.handle = numberBetween(text, "H=", QLatin1Char(';'));
    id.messageNumber = numberBetween(text, "M=", QLatin1Char(']'));
    // Half an id is none: if either number is missing, both are given back as 0.
    if (!id.handle || !id.messageNumber)
        return {};
    const qsizetype end = text.indexOf(QLatin1String("]-"));
    if (end >= 0)
        id.unique = text.mid(end + 2);
    return id;
}
