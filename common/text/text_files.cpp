/*
 * Writes and reads whole text files, converting between QString and the code page and turning
 * stored paths into native ones first.
 */
#include "text_files.h"

#include "code_pages.h"
#include "platform/native_path.h"

#include <QFile>
#include <QSaveFile>

bool UI_SaveTextToFile(const QString &fileName, const QString &text)
{
    QSaveFile file(platform::NativePath::toNative(fileName));
    if (!file.open(QIODevice::WriteOnly))
        return false;
    // The result need not be checked: QSaveFile remembers a failed write, and commit then returns
    // false.
    file.write(UI_StringToCodePage(text));
    return file.commit();
}

QString UI_LoadTextFromFile(const QString &fileName)
{
    QFile file(platform::NativePath::toNative(fileName));
    if (!file.open(QIODevice::ReadOnly))
        return {};
    QString text = UI_CodePageToString(file.readAll());
    // Brings CR LF, CR and LF to one form, so that a single final break can be dropped: "a\r\nb\n"
    // is returned as "a\r\nb".
    text.replace(QLatin1String("\r\n"), QLatin1String("\n")).replace(u'\r', u'\n');
    if (text.endsWith(u'\n'))
        text.chop(1);
    return text.replace(u'\n', QLatin1String("\r\n"));
}
