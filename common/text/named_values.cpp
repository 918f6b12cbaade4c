/*
 * Stores the pairs in a vector and searches it from the front, which keeps their order; value(),
 * contains() and set() share find() and with it the comparison without case.
 */
#include "named_values.h"

#include <algorithm>

std::vector<NamedValues::Entry>::const_iterator NamedValues::find(const QString &name) const
{
    return std::find_if(m_entries.begin(), m_entries.end(),
        [&name](const Entry &entry) { return entry.name.compare(name, Qt::CaseInsensitive) == 0; });
}

QString NamedValues::value(const QString &name) const
{
    const auto entry = find(name);
    return entry == m_entries.end() ? QString() : entry->value;
}

void NamedValues::set(const QString &name, const QString &value)
{
    const auto entry = find(name);
    if (entry == m_entries.end()) {
        if (!value.isEmpty())
            m_entries.push_back({name, value});
    } else if (value.isEmpty()) {
        m_entries.erase(entry);
    } else {
        // find() gives a const iterator, so the entry is reached by its index. Its name keeps the
        // first spelling.
        m_entries[size_t(entry - m_entries.begin())].value = value;
    }
}
