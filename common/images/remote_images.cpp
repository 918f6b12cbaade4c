/*
 * Asks the host where the picture of an object lies, and brings pictures from addresses onto this
 * machine. Two ways lead there: the host copies the file through its synchronous call, or the
 * program downloads it itself. Both write into the session's picture folder under a name made from
 * the current time, and put that name in place of the caller's address.
 */
#include "remote_images.h"

#include "common/card/host_requests.h"
#include "common/card/host_variables.h"
#include "common/net/http_fetch.h"
#include "image_names.h"
#include "picture_file.h"
#include "platform/native_path.h"

#include <QDateTime>
#include <algorithm>

namespace {

// The ending decides with what a file is opened, and comes from outside.
QString safeExtension(const QString &text)
{
    // One character outside ASCII letters and digits rejects the whole ending: "a/b" becomes
    // "png".
    const bool isPlain = !text.isEmpty()
        && std::all_of(text.begin(), text.end(), [](QChar c) { return c.unicode() < 128 && c.isLetterOrNumber(); });
    return isPlain ? text : QStringLiteral("png");
}

} // namespace

bool isPictureAddress(const QString &name)
{
    return name.startsWith(QLatin1String("HTTP://"), Qt::CaseInsensitive);
}

QString serverImage(const QString &type, const QString &parameter, const QString &code)
{
    QString answer;
    // Type A, parameter B and code C ask for "IMG:A;B;C".
    GetMirVariable(QStringLiteral("IMG:") + QStringList{type, parameter, code}.join(QLatin1Char(';')), answer);
    return answer.trimmed();
}

QString GetServerImageFolder(const QString &type, const QString &parameter, const QString &code)
{
    const QString file = serverImage(type, parameter, code);
    return file.left(fileNameStart(file));
}

bool ImageUrlToFile(QString &name)
{
    const tSyncCall &call = hostRequests().syncCall;
    if (!call)
        return false;
    constexpr int LongestExtension = 3;
    // Without a point lastIndexOf gives -1, so the tail is the whole name. Such a tail, or "jpeg"
    // with its four letters, is too long and the file ends in "png".
    const QString tail = name.mid(name.lastIndexOf(QLatin1Char('.')) + 1);
    const QString file = pictureFolder() + QStringLiteral("I_TXT_")
        + QDateTime::currentDateTime().toString(QStringLiteral("yyyyMd_Hmsz")) + QLatin1Char('.')
        + safeExtension(tail.size() > LongestExtension ? QString() : tail);
    call({.id = QStringLiteral("GETIMAGEFROMURL"),
        .function = QStringLiteral("F(INT;JA_00_05;CPY) 1(J1;URL;") + name + QStringLiteral(") 2(J1;PATHFILE;")
            + platform::NativePath::toStored(file) + QStringLiteral(") P(FODIR(1)OVERW(1)SIL(1))"),
        .seconds = 120,
        .trace = true});
    // True tells that the host was asked; the outcome of the call is not looked at.
    name = file;
    return true;
}

void DownloadUrlImage(QString &name, const QString &extension)
{
    const QString file = pictureFolder() + QDateTime::currentDateTime().toString(QStringLiteral("yyyyMMddHHmmsszzz"))
        + QLatin1Char('.') + safeExtension(extension);
    // Raises before the name is replaced, so after a failure the caller still holds the address.
    HttpFetch{.url = name}.toFile(file);
    name = file;
}
