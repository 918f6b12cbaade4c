#pragma once

#include <QString>
#include <stdexcept>

namespace toolkit {

// The exception of this system: carries its text without loss, whatever the code page.
class Error : public std::runtime_error
{
public:
    explicit Error(const QString &text)
        : std::runtime_error(text.toStdString())
    {
    }
};

inline QString errorText(const std::exception &error)
{
    return QString::fromUtf8(error.what());
}

} // namespace toolkit
