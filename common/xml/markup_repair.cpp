/*
 * Mends XML text in two independent ways. The first walks through the text once, copies it to a
 * result and changes only what stands inside tags; comments, CDATA sections and quoted values go
 * over as they are. The second changes the text in place, at the offset where a parser stopped, so
 * a caller can repeat it with the offset of the next refusal.
 */
#include "markup_repair.h"

#include "common/text/name_markers.h"

#include <QRegularExpression>

namespace {

// Copies a text piece by piece and mends its tags on the way.
class TagRepair
{
public:
    TagRepair(const QString &text, SpecialNames names)
        : m_text(text)
        , m_names(names)
    {
        m_result.reserve(text.size() + text.size() / 16);
    }

    QString run()
    {
        while (m_position < m_text.size()) {
            copyUntil(m_text.indexOf(QLatin1Char('<'), m_position));
            if (startsWith("<!--"))
                copyThrough(QStringLiteral("-->"));
            else if (startsWith("<![CDATA["))
                copyThrough(QStringLiteral("]]>"));
            else if (m_position < m_text.size())
                copyTag();
        }
        return m_result;
    }

private:
    bool startsWith(const char *word) const
    {
        return QStringView(m_text).mid(m_position).startsWith(QLatin1String(word));
    }

    void copyUntil(qsizetype end) // -1: the end of the text
    {
        const QStringView rest = QStringView(m_text).mid(m_position, end < 0 ? -1 : end - m_position);
        m_result += rest;
        m_position += rest.size();
    }

    void copyThrough(const QString &word)
    {
        const qsizetype found = m_text.indexOf(word, m_position);
        copyUntil(found < 0 ? -1 : found + word.size());
    }

    void copyTag()
    {
        copyUntil(m_position + 1);
        if (m_position < m_text.size() && (m_text.at(m_position).isSpace() || m_text.at(m_position).isDigit()))
            return; // a comparison, not a tag
        while (m_position < m_text.size()) {
            const QChar c = m_text.at(m_position);
            // A value is copied whole, so a ">" in it does not end the tag and its characters are
            // not marked.
            if (c == QLatin1Char('"') || c == QLatin1Char('\'')) {
                copyValue(c);
                continue;
            }
            ++m_position;
            if (m_names == SpecialNames::Mark && isSpecial(c))
                m_result += UI_EncodeSpecialChars(c);
            else
                m_result += c;
            if (c == QLatin1Char('>'))
                return;
        }
    }

    void copyValue(QChar quote)
    {
        const qsizetype end = m_text.indexOf(quote, m_position + 1);
        copyUntil(end < 0 ? -1 : end + 1);
        if (m_position == m_text.size())
            return;
        // In a="1"b="2" the character behind the second quote is "b", so a blank goes in between.
        // In front of "?>" one goes in too, which XML allows.
        const QChar next = m_text.at(m_position);
        if (!next.isSpace() && next != QLatin1Char('/') && next != QLatin1Char('>'))
            m_result += QLatin1Char(' ');
    }

    static bool isSpecial(QChar c) { return QStringLiteral("#$@\\\u00a3\u00a7").contains(c); }

    const QString &m_text;
    const SpecialNames m_names;
    qsizetype m_position = 0;
    QString m_result;
};

bool isForbidden(QChar c)
{
    const char16_t code = c.unicode();
    return (code < 0x20 && code != '\t' && code != '\n' && code != '\r') || code >= 0xfffe;
}

// An "&" that begins no reference, or a reference to a forbidden character.
const QRegularExpression &refusedReference()
{
    // Tab, line feed and carriage return are the control characters that XML allows, so 9, 10, 13
    // and their hex forms 9, a, d are left out.
    static const QRegularExpression pattern(
        QStringLiteral("&(?:#0*(?:[0-8]|1[124-9]|2[0-9]|3[01]);|#x0*(?:[0-8bcefBCEF]|1[0-9a-fA-F]);"
                       "|(?!(?:amp|lt|gt|quot|apos|#[0-9]+|#x[0-9a-fA-F]+);))"));
    return pattern;
}

// Parsers report a refused reference somewhere behind its "&".
bool followsRefusedReference(const QString &text, qsizetype offset)
{
    const qsizetype start = offset > 0 ? text.lastIndexOf(QLatin1Char('&'), offset - 1) : -1;
    if (start < 0)
        return false;
    // A "<" or ">" in between means that the "&" belongs to an earlier piece and is not blamed for
    // this error.
    const QStringView between = QStringView(text).mid(start, offset - start);
    return !between.contains(QLatin1Char('<')) && !between.contains(QLatin1Char('>'))
        && refusedReference()
               .match(text, start, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption)
               .hasMatch();
}

} // namespace

QString repairTags(const QString &text, SpecialNames names)
{
    return TagRepair(text, names).run();
}

bool replaceRefused(QString &text, qsizetype offset)
{
    const QChar substitute = u'?';
    // Comes before the range check, because an error can be reported at the very end of the text,
    // behind the "&". In "a & b" only the sign goes, which gives "a ? b"; "&#0;" goes as a whole.
    if (followsRefusedReference(text, offset)) {
        text.replace(refusedReference(), QString(substitute));
        return true;
    }
    if (offset < 0 || offset >= text.size())
        return false;
    // A forbidden character goes everywhere at once, which saves the caller a load for each; the
    // other two cases change one place.
    if (isForbidden(text.at(offset)))
        text.replace(text.at(offset), substitute);
    else if (offset > 0 && text.at(offset - 1) == QLatin1Char('<'))
        text[offset - 1] = substitute; // it began no tag, which shows only behind it
    else
        text[offset] = substitute;
    return true;
}
