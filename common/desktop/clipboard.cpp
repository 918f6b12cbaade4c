/*
 * Puts text, HTML and file links on the clipboard, and builds or strips the frame around HTML.
 * Both directions share frameStart and FrameSize, so UI_CopyHtmlToClipboard recognises what
 * UI_BuildHtmlClipboardText has made.
 */
#include "clipboard.h"

#include "platform/native_path.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QUrl>

namespace {

const QLatin1String frameStart("Version:0.9\r\nStartHTML:-1\r\nEndHTML:-1\r\nStartFragment:000081\r\nEndFragment:");
// 73 characters of frameStart, 6 digits and 2 for the line break. The 000081 inside frameStart has
// to agree with it.
constexpr int FrameSize = 81; // with the six digits and the line break behind it
const QLatin1String lineBreak("\r\n");

// The toolkit makes the frame by itself where the system wants one.
QString withoutFrame(const QString &html)
{
    if (!html.startsWith(frameStart))
        return html;
    const QString content = html.mid(FrameSize);
    return content.endsWith(lineBreak) ? content.chopped(lineBreak.size()) : content;
}

} // namespace

bool UI_ClipboardHasText()
{
    const QString text = QGuiApplication::clipboard()->text();
    // A clipboard that holds exactly this word counts as having no text.
    return !text.isEmpty() && text != u"clipbrd";
}

void UI_CopyHtmlToClipboard(const QString &text, const QString &html, const QStringList &files)
{
    auto *data = new QMimeData;
    data->setText(text);
    if (!html.isEmpty())
        data->setHtml(withoutFrame(html));
    QList<QUrl> urls;
    for (const QString &file : files)
        urls.append(QUrl::fromLocalFile(platform::NativePath::toNative(file)));
    if (!urls.isEmpty())
        data->setUrls(urls);
    // The clipboard takes ownership of the data, so it is not deleted here.
    QGuiApplication::clipboard()->setMimeData(data);
}

QString UI_BuildHtmlClipboardText(const QString &html)
{
    // HTML of 8 characters gives 81 + 8 + 2 = 91, written as 000091.
    const qsizetype size = FrameSize + html.size() + lineBreak.size();
    return frameStart + QString::number(size).rightJustified(6, u'0') + lineBreak + html + lineBreak;
}
