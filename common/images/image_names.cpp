/*
 * Turns codes into names that can stand for files or library resources, and takes file names
 * apart. The functions work on text alone and do not look at the disk.
 */
#include "image_names.h"

#include "common/text/encoding_info.h"
#include "common/text/path_parts.h"

#include <QSet>

QString UI_NormalizeStringForFileSystemInt(const QString &text, bool admitPoint, bool admitSpace)
{
    QString name = UI_CleanPathPart(text, admitSpace);
    // Done after the cleaning, so points that the cleaning leaves in are replaced as well.
    if (!admitPoint)
        name.replace(QLatin1Char('.'), QLatin1Char('-'));
    return name;
}

QString UI_NormalizeStringForFileSystem(const QString &text, bool admitPoint)
{
    return UI_NormalizeStringForFileSystemInt(text, admitPoint, false);
}

void NormalizzaCodicePerNomiRiservati(QString &code)
{
    static const QSet<QString> devices = {
        QStringLiteral("CON"), QStringLiteral("PRN"), QStringLiteral("AUX"), QStringLiteral("NUL")};
    const QString upper = code.toUpper();
    // COM1 to COM9 and LPT1 to LPT9 count as ports; COM0 and the longer COM10 do not.
    const bool isPort = upper.size() == 4 && upper[3] >= u'1' && upper[3] <= u'9'
        && (upper.startsWith(QLatin1String("COM")) || upper.startsWith(QLatin1String("LPT")));
    if (isPort || devices.contains(upper))
        code = code + QLatin1Char('-') + code;
}

QString UI_ConvertforDLL(const QString &text)
{
    const tEncInfo &encoding = encodingInfo();
    const std::pair<QChar, const char *> markers[] = {
        {encoding.Lira, "UIL"},
        {encoding.Para, "UIS"},
        {encoding.Dollaro, "UID"},
        {QLatin1Char('@'), "UI0"},
        {QLatin1Char('-'), "UIM"},
        {QLatin1Char('='), "UIU"},
    };
    QString name = text.toUpper();
    // The markers consist of capitals and a zero, so the later replacements of "@", "-" and "="
    // cannot hit one inserted earlier. "A-1" becomes "AUIM1".
    for (const auto &[character, marker] : markers)
        name.replace(character, QLatin1String(marker));
    return name;
}

qsizetype fileNameStart(const QString &path)
{
    // Without a separator both searches give -1, and the name starts at 0.
    return qMax(path.lastIndexOf(QLatin1Char('\\')), path.lastIndexOf(QLatin1Char('/'))) + 1;
}

QString extensionOf(const QString &fileName)
{
    const qsizetype point = fileName.lastIndexOf(QLatin1Char('.'));
    // A point in a folder's name does not count: in "a.b\c" it stands at 1, before the name's
    // start at 4, so the ending is empty.
    return point >= fileNameStart(fileName) ? fileName.mid(point + 1).toUpper() : QString();
}
