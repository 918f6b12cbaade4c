#include "system_error_text.h"

#include <system_error>

QString GetSystemErrorText(int code)
{
    constexpr int longest = 256;
    if (code == 0)
        return QStringLiteral("Unknow 0");
    const QString text = QString::fromStdString(std::system_category().message(code));
    return text.startsWith(QLatin1String("Unknown error")) ? QString() : text.left(longest);
}
