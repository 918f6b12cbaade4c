/*
 * Cuts fields, list entries and bracketed parts out of texts by searching for their separators.
 * The functions keep no state, and what is not found gives an empty text, 0 or false instead of an
 * error. Several of them add 1 to the result of indexOf(), so that its -1 becomes 0 and can be
 * tested or returned as "none".
 */
#include "fields.h"

#include "xml_escapes.h"

QString UI_ExtractString(const QString &text, int index, QChar separator, bool toEnd)
{
    if (index < 1)
        return {};
    qsizetype start = 0;
    for (int field = 1; field < index; ++field) {
        // In "a;b;c" with index 3, start goes from 0 to 2 to 4. A missing separator gives -1 + 1 =
        // 0: there are too few fields.
        start = text.indexOf(separator, start) + 1;
        if (start == 0)
            return {};
    }
    const qsizetype end = toEnd ? -1 : text.indexOf(separator, start);
    return end < 0 ? text.mid(start) : text.mid(start, end - start);
}

QStringList entriesUntilEmpty(const QString &list, QChar separator)
{
    QStringList entries = list.split(separator);
    // A null QString equals an empty one, so "A;B;;C" gives A and B, and an empty list gives no
    // entries.
    const qsizetype firstEmpty = entries.indexOf(QString());
    return firstEmpty < 0 ? entries : entries.mid(0, firstEmpty);
}

QStringList UI_SplitToStrings(const QString &text, QChar separator, int minCount)
{
    QStringList fields = text.split(separator);
    for (QString &field : fields) // not before: the references hold ";"
        field = UI_XmlEscape(field);
    while (fields.size() < minCount)
        fields.append(QString());
    return fields;
}

QString UI_ExtractStringBetween(const QString &text, const QString &open, const QString &close, bool toEnd)
{
    const qsizetype found = open.isEmpty() ? -1 : text.indexOf(open);
    if (found < 0)
        return {};
    const qsizetype start = found + open.size();
    const qsizetype end = close.isEmpty() ? -1 : text.indexOf(close, start);
    if (end >= 0)
        return text.mid(start, end - start);
    return toEnd ? text.mid(start) : QString();
}

QString UI_GetStringBetween(const QString &text, const QString &open, const QString &close)
{
    return UI_ExtractStringBetween(text, open, close, true);
}

QString UI_GetStringBetween2(const QString &text, QChar open, QChar close, int *openPosition)
{
    const qsizetype start = text.indexOf(open) + 1;
    if (openPosition)
        *openPosition = int(start);
    if (start == 0)
        return {};
    int depth = 1;
    for (qsizetype at = start; at < text.size(); ++at) {
        // The closing character is tested first, so with the same character for both the text ends
        // at the next one instead of nesting. "(a(b)c)" gives "a(b)c".
        if (text.at(at) == close && --depth == 0)
            return text.mid(start, at - start);
        if (text.at(at) == open)
            ++depth;
    }
    return text.mid(start);
}

int UI_GetPosIndex(const QString &text, const QString &part, int count)
{
    if (part.isEmpty() || count < 1)
        return 0;
    qsizetype at = text.indexOf(part);
    // Going on behind the match keeps matches apart: "aa" stands in "aaaa" at 1 and 3.
    while (at >= 0 && --count > 0)
        at = text.indexOf(part, at + part.size());
    return int(at) + 1;
}

bool UI_ListContains(const QString &item, const QString &list, QChar separator)
{
    // The last item needs its separator too: "B" is not found in "A;B".
    return list.contains(item + separator);
}
