/*
 * Corrects and judges a text just after the user has added to it. apply takes its steps in a fixed
 * order, each on the result of the one before: letter case, length limit, mask, pattern. fillMask
 * writes the whole text anew through a MaskWriter, whose place in the mask is simply the length of
 * what it has written so far.
 */
#include "typing_rules.h"

#include <algorithm>

namespace toolkit {
namespace {

constexpr QChar DigitPlace = QLatin1Char('#');

// Fills a mask character by character.
class MaskWriter
{
public:
    explicit MaskWriter(const QString &mask)
        : m_mask(mask)
    {
    }

    const QString &text() const { return m_text; }

    void add(QChar c)
    {
        if (c.isDigit())
            addDigit(c);
        else
            endGroup(c);
    }

    // The separators behind a full group stand there before they are typed.
    void addSeparators()
    {
        while (m_text.size() < m_mask.size() && m_mask.at(m_text.size()) != DigitPlace)
            m_text += m_mask.at(m_text.size());
    }

private:
    void addDigit(QChar digit)
    {
        addSeparators();
        if (m_text.size() < m_mask.size())
            m_text += digit;
    }

    void endGroup(QChar separator)
    {
        const int place = int(m_mask.indexOf(separator, m_text.size()));
        if (place < 0)
            return;
        // An empty text is a case of its own, as lastIndexOf reads -1 as the last character.
        const int groupStart = m_text.isEmpty() ? 0 : int(m_mask.lastIndexOf(separator, m_text.size() - 1)) + 1;
        // Nothing typed in this group yet: a "/" typed behind "01/" changes nothing.
        if (m_text.size() == groupStart)
            return;
        // In "##/##/####" with "1" written, "/" finds place 2 and groupStart 0: one zero goes in
        // front, which gives "01/".
        m_text.insert(groupStart, QString(place - m_text.size(), QLatin1Char('0')));
        m_text += separator;
    }

    const QString &m_mask;
    QString m_text;
};

} // namespace

void TypingRules::setPattern(const QString &pattern)
{
    // anchoredPattern would make an empty pattern a non-empty one, and apply would no longer skip
    // it.
    m_pattern.setPattern(pattern.isEmpty() ? pattern : QRegularExpression::anchoredPattern(pattern));
}

bool TypingRules::apply(QString &text, int &caret, int added, int lengthBefore) const
{
    if (added <= 0)
        return true;
    const int start = caret - added;
    if (m_case != AsTyped) {
        const QString typed = text.mid(start, added);
        text.replace(start, added, m_case == Upper ? typed.toUpper() : typed.toLower());
    }
    if (m_limit > 0) {
        // Limit 5, 4 characters before, 3 pasted: 7 - 5 = 2 are cut and one stays. A text that was
        // already longer has its old length as the limit.
        const int excess = std::min(added, int(text.size()) - std::max(m_limit, lengthBefore));
        if (excess > 0) {
            text.remove(caret - excess, excess);
            caret -= excess;
        }
        if (excess == added)
            return false;
    }
    if (hasMask()) {
        const QString typed = text.mid(start, caret - start);
        const auto fits = [this](QChar c) { return c.isDigit() || m_mask.contains(c); };
        // Refused only if nothing typed fits; otherwise the writer drops what does not.
        if (std::none_of(typed.begin(), typed.end(), fits))
            return false;
        fillMask(text, caret);
    }
    if (!m_pattern.pattern().isEmpty()) {
        const auto match = m_pattern.match(text, 0, QRegularExpression::PartialPreferCompleteMatch);
        return match.hasMatch() || match.hasPartialMatch();
    }
    return true;
}

void TypingRules::fillMask(QString &text, int &caret) const
{
    MaskWriter writer(m_mask);
    int newCaret = 0;
    for (int i = 0; i < text.size(); ++i) {
        writer.add(text.at(i));
        if (i + 1 == caret) {
            // Puts the caret behind the separators: "12" becomes "12/" with the caret at 3.
            writer.addSeparators();
            newCaret = int(writer.text().size());
        }
    }
    text = writer.text();
    caret = newCaret;
}

} // namespace toolkit
