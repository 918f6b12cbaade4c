/*
 * Expands bracketed references in one pass over a text. Expansion pairs the brackets, cuts out
 * each reference, has parse split it into name and part, and puts what the resolver returns in its
 * place. Values that may hold references go through expand again, so the count, the end flag and
 * the list of open names are shared by all depths.
 */
#include "references.h"

#include <QHash>
#include <QStringList>

namespace {

constexpr int MostReferences = 10000; // values that hold each other several times would grow without end

// Maps each "[" to its "]" by means of a stack: "[A[B]]" gives 0 to 5 and 2 to 4. Brackets without
// a partner get no entry.
QHash<qsizetype, qsizetype> bracketPairs(const QString &text)
{
    QHash<qsizetype, qsizetype> pairs;
    QList<qsizetype> open;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text.at(i) == u'[')
            open.append(i);
        else if (text.at(i) == u']' && !open.isEmpty())
            pairs.insert(open.takeLast(), i);
    }
    return pairs;
}

// "CITY:3:4" gives name CITY, from 3, length 4; "CITY:3" runs to the end. If a part is no number
// or there are more than two colons, the whole text remains the name.
Reference parse(const QString &text)
{
    Reference reference{text, text};
    const QStringList fields = text.split(u':');
    bool hasFrom = false;
    bool hasLength = fields.size() == 2;
    const int from = fields.value(1).toInt(&hasFrom);
    const int length = hasLength ? 0 : fields.value(2).toInt(&hasLength);
    if (hasFrom && hasLength && fields.size() <= 3) {
        reference.name = fields.first();
        reference.from = from;
        reference.length = length;
    }
    return reference;
}

class Expansion
{
public:
    explicit Expansion(const ReferenceResolver &resolve)
        : m_resolve(resolve)
    {
    }

    QString expand(const QString &text)
    {
        const QHash<qsizetype, qsizetype> pairs = bracketPairs(text);
        QString result;
        qsizetype done = 0;
        for (qsizetype start = text.indexOf(u'['); start >= 0 && !m_ended; start = text.indexOf(u'[', start)) {
            const qsizetype end = pairs.value(start, -1);
            if (end < 0) {
                // Steps over the unpaired bracket without moving done, so it is copied as plain
                // text later.
                ++start;
                continue;
            }
            result += QStringView(text).mid(done, start - done);
            result += valueOf(text.mid(start + 1, end - start - 1));
            done = start = end + 1;
        }
        return result + QStringView(text).mid(done);
    }

private:
    QString valueOf(const QString &text)
    {
        const Reference reference = parse(text);
        if (m_expanding.contains(reference.name, Qt::CaseInsensitive))
            return {};
        const ReferenceValue value =
            ++m_count > MostReferences ? ReferenceValue{{}, ReferenceValue::End} : m_resolve(reference);
        // Set in a nested value, this flag also stops the loops of the outer texts, which then
        // append their rest unchanged.
        m_ended = value.use == ReferenceValue::End;
        if (m_ended || value.use == ReferenceValue::KeepReference)
            return u'[' + text + u']';
        if (value.use == ReferenceValue::Insert)
            return value.value;
        m_expanding.append(reference.name);
        const QString expanded = expand(value.value);
        m_expanding.removeLast();
        return expanded;
    }

    const ReferenceResolver &m_resolve;
    QStringList m_expanding; // names whose values are being read
    int m_count = 0;
    bool m_ended = false;
};

} // namespace

QString Reference::partOf(const QString &value) const
{
    // From 3 with length 4 takes "CDEF" out of "ABCDEFGH".
    return from > 0 ? value.mid(from - 1, length > 0 ? length : -1) : value;
}

QString expandReferences(const QString &text, const ReferenceResolver &resolve)
{
    return Expansion(resolve).expand(text);
}
