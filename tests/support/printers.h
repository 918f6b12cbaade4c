#pragma once

#include <QString>
#include <ostream>

// Every test file includes this: failed checks then show texts as texts.
inline void PrintTo(const QString &text, std::ostream *stream)
{
    *stream << '"' << text.toStdString() << '"';
}
