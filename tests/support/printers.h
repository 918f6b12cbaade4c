#pragma once

#include <QString>
#include <ostream>

// Every test file includes this, so that checks can show texts as texts.
inline std::ostream &operator<<(std::ostream &stream, const QString &text)
{
    return stream << text.toStdString();
}

inline void PrintTo(const QString &text, std::ostream *stream)
{
    *stream << '"' << text << '"';
}
