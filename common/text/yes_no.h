#pragma once

#include <QString>

// Documents write flags as "Yes" and "No", some also as "1" and "0".

inline bool UI_YesToBool(const QString &text)
{
    return text == QLatin1String("Yes");
}

// In any case of letters, as users write it in settings.
inline bool UI_IsYes(const QString &text)
{
    return text.compare(QLatin1String("YES"), Qt::CaseInsensitive) == 0;
}

inline QString UI_BoolToYesNo(bool flag)
{
    return flag ? QStringLiteral("Yes") : QStringLiteral("No");
}

// Other texts than "1" and "0" stay as they are.
inline QString UI_FlagToYesNo(const QString &text)
{
    if (text == QLatin1String("1"))
        return UI_BoolToYesNo(true);
    return text == QLatin1String("0") ? UI_BoolToYesNo(false) : text;
}
