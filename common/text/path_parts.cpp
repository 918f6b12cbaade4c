#include "path_parts.h"

QString UI_CleanPathPart(const QString &text, bool keepBlanks)
{
    static const QString forbidden = QStringLiteral("\\/:*?\"<>|");
    QString result = text;
    for (QChar &c : result) {
        if (forbidden.contains(c) || c.isNull() || (c == QLatin1Char(' ') && !keepBlanks))
            c = QLatin1Char('-');
    }
    if (result == QLatin1String(".") || result == QLatin1String(".."))
        result.fill(QLatin1Char('-'));
    return result;
}
