#pragma once

#include <QString>

// Whether the data of a section is kept for the next time: not at all, for this session, or beyond it.
enum tCacheType { tcNo, tcYes, tcPermanent };

inline tCacheType UI_StrToCacheType(const QString &text)
{
    if (text.compare(QLatin1String("YES"), Qt::CaseInsensitive) == 0)
        return tcYes;
    return text.compare(QLatin1String("PERMANENT"), Qt::CaseInsensitive) == 0 ? tcPermanent : tcNo;
}
