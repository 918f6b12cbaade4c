/*
 * Both functions copy the text and swap each unwanted character for one substitute, so the length
 * stays the same and several bad characters in a row give several substitutes.
 */
#include "path_parts.h"

namespace {

const QString forbidden = QStringLiteral("\\/:*?\"<>|");

QString replaceEach(const QString &text, const QString &characters, QChar substitute)
{
    QString result = text;
    for (QChar &c : result) {
        if (characters.contains(c) || c.isNull())
            c = substitute;
    }
    return result;
}

} // namespace

QString UI_CleanPathPart(const QString &text, bool keepBlanks)
{
    QString result = replaceEach(text, keepBlanks ? forbidden : forbidden + u' ', u'-');
    // Checked after the replacement; ".." becomes "--", while "..a" stays.
    if (result == QLatin1String(".") || result == QLatin1String(".."))
        result.fill(u'-');
    return result;
}

QString UI_CleanFileName(const QString &text)
{
    return replaceEach(text, forbidden + QStringLiteral(" -"), u'_');
}
