#pragma once

#include <QString>
#include <vector>

// Texts by name, in the order in which they came. Names ignore case.
class NamedValues
{
public:
    struct Entry
    {
        QString name;
        QString value;
    };

    QString value(const QString &name) const; // empty when there is none
    bool contains(const QString &name) const { return find(name) != m_entries.end(); }

    // An empty value takes the entry away: whoever looks a name up in several stores then goes on to the next one.
    void set(const QString &name, const QString &value);
    void clear() { m_entries.clear(); }

    bool isEmpty() const { return m_entries.empty(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<Entry>::const_iterator find(const QString &name) const;

    std::vector<Entry> m_entries;
};
