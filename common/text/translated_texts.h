#pragma once

#include <QHash>
#include <QString>

// The texts of the interface in the user's language, by codes such as "DLP.0057". The host supplies them at the start
// of a session; callers carry a default where the program must speak without it.
class TNamedStringList
{
public:
    void add(const QString &code, const QString &text); // the first text of a code counts
    void clear() { m_texts.clear(); }
    bool isEmpty() const { return m_texts.isEmpty(); }

    QString GetStringByName(const QString &code) const; // as stored; empty when there is none
    // With its line breaks and tabs decoded; the default also in place of an empty text.
    QString GetStringByNameDef(const QString &code, const QString &defaultText) const;

private:
    QHash<QString, QString> m_texts; // by the code in capitals
};

// The texts of this program. Main thread.
TNamedStringList &translatedTexts();
