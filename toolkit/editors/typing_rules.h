#pragma once

#include <QRegularExpression>
#include <QString>

namespace toolkit {

// What the user may type into an edit. The rules look only at what he adds: a text that the program has set
// stays as it is, however long, and can always be shortened.
class TypingRules
{
public:
    enum Case { AsTyped, Upper, Lower };

    // 0 is no limit. What is pasted beyond it is cut off.
    void setLimit(int characters) { m_limit = characters; }
    void setCase(Case letters) { m_case = letters; }

    // "##/##/####": "#" is a digit, all else writes itself. A separator typed early fills its group with zeros.
    void setMask(const QString &mask) { m_mask = mask; }
    bool hasMask() const { return !m_mask.isEmpty(); }
    // The whole text has to be able to grow into a match.
    void setPattern(const QString &pattern);

    // A text that the user has changed: "added" characters stand before the caret. Corrects what he added, and
    // answers false when the change has to be refused.
    bool apply(QString &text, int &caret, int added, int lengthBefore) const;

private:
    void fillMask(QString &text, int &caret) const;

    int m_limit = 0;
    Case m_case = AsTyped;
    QString m_mask;
    QRegularExpression m_pattern;
};

} // namespace toolkit
