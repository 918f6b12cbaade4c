/*
 * Reads and changes the groups of a function text, and swaps free texts for placeholders and back.
 * Reading and replacing both rest on findValue(), which scans once from the left and counts
 * brackets, so they agree on which group is meant. Protecting and restoring belong together
 * through the list: the number in a placeholder is the index of its text there.
 */
#include "function_groups.h"

#include "common/text/encoding_info.h"

#include <optional>

namespace {

const QLatin1String freeTextStart("_$_STXT_$_");
const QLatin1String freeTextEnd("_$_ETXT_$_");

QString placeholder(qsizetype number)
{
    return QStringLiteral("_$_FREETEXT") + QString::number(number) + QStringLiteral("_$_");
}

// A place in the text that was searched, valid only as long as that text is unchanged.
struct Span
{
    qsizetype start = 0;
    qsizetype size = 0;
};

// Of the free text with its marks that begins here, 0 when none does.
qsizetype freeTextSize(QStringView text, qsizetype at)
{
    // The single character is compared first because this is asked at each position of a scan. A
    // start mark without an end mark gives 0 and so counts as ordinary text. With two marks of 10
    // characters, a free text "ab" has the size 22.
    if (text.at(at) != u'_' || !text.mid(at).startsWith(freeTextStart))
        return 0;
    const qsizetype end = text.indexOf(freeTextEnd, at + freeTextStart.size());
    return end < 0 ? 0 : end + freeTextEnd.size() - at;
}

// What stands before the bracket, back to a blank or the end of another group.
QStringView keyBefore(QStringView text, qsizetype bracket)
{
    // Stopping at a closing bracket lets groups stand without a blank between them: in A(1)B(2)
    // the second key is B.
    qsizetype start = bracket;
    while (start > 0 && text.at(start - 1) != u' ' && text.at(start - 1) != u')')
        --start;
    return text.mid(start, bracket - start);
}

// Finds the first group at the top with this key. In F(EXB;X;Y) 1(;;) INPUT(A(B) C) the key INPUT
// has its bracket at 22 and the closing one at 29, so the value starts at 23 and has 6 characters.
// An empty value gives a span of size 0, which differs from no group at all.
std::optional<Span> findValue(QStringView text, QStringView key)
{
    const QChar quote = encodingInfo().XmlQuot;
    bool quoted = false;
    int depth = 0;
    qsizetype open = 0;
    for (qsizetype at = 0; at < text.size(); ++at) {
        const QChar c = text.at(at);
        if (const qsizetype size = freeTextSize(text, at)) {
            // One less, as the loop adds it. Free texts are skipped before quotes and brackets are
            // looked at, so a lone quote in one cannot upset the count.
            at += size - 1;
        } else if (c == quote) {
            quoted = !quoted;
        } else if (c == u'(' && !quoted) {
            if (depth++ == 0)
                open = at;
        } else if (c == u')' && !quoted) {
            // Back at depth 0, open still belongs to the outer bracket, because inner ones do not
            // set it.
            if (depth-- == 1 && keyBefore(text, open).compare(key, Qt::CaseInsensitive) == 0)
                return Span{open + 1, at - open - 1};
        }
    }
    return std::nullopt;
}

} // namespace

QString GetFunctionKeyValue(const QString &function, const QString &key)
{
    const std::optional<Span> value = findValue(function, key);
    return value ? function.mid(value->start, value->size) : QString();
}

QString SetFunctionKeyValue(const QString &function, const QString &key, const QString &value)
{
    const std::optional<Span> present = findValue(function, key);
    // A(1) with key B and value 2 becomes A(1) B(2). The value goes in as it is, so its own
    // brackets must match.
    if (!present)
        return function + u' ' + key + u'(' + value + u')';
    QString result = function;
    return result.replace(present->start, present->size, value);
}

bool UI_ProtectFreeText(QStringList &list, QString &text)
{
    const qsizetype before = list.size();
    qsizetype start = 0;
    while ((start = text.indexOf(freeTextStart, start)) >= 0) {
        const qsizetype size = freeTextSize(text, start);
        if (size == 0)
            break;
        // Numbers go on from what the list holds already: with two entries in it the next one is
        // _$_FREETEXT2_$_. Several texts can therefore share one list.
        const QString mark = placeholder(list.size());
        list.append(text.mid(start + freeTextStart.size(), size - freeTextStart.size() - freeTextEnd.size()));
        text.replace(start, size, mark);
        // Goes on behind the placeholder, as the text has changed its length.
        start += mark.size();
    }
    return list.size() > before;
}

QString UI_RestoreFreeText(const QStringList &list, const QString &text)
{
    QString result = text;
    // From the last one back, so that a placeholder which a user typed is not taken for a later one.
    for (qsizetype number = list.size() - 1; number >= 0; --number) {
        const QString mark = placeholder(number);
        const qsizetype at = result.indexOf(mark);
        // A placeholder that is no longer in the text is passed over, and its free text is left
        // out.
        if (at >= 0)
            result.replace(at, mark.size(), freeTextStart + list.at(number) + freeTextEnd);
    }
    return result;
}
