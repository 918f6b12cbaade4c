#include "smtp_mail.h"

#include "toolkit/core/error.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <algorithm>
#include <curl/curl.h>
#include <memory>

namespace {

// Some servers ask who sends; the account has no password.
constexpr char User[] = "Mirval";

using Curl = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;
using Mime = std::unique_ptr<curl_mime, decltype(&curl_mime_free)>;
struct Lines
{
    ~Lines() { curl_slist_free_all(list); }
    void operator+=(const QByteArray &line) { list = curl_slist_append(list, line.constData()); }
    curl_slist *list = nullptr;
};

// Headers hold plain ASCII; other texts are cut into "encoded words" of at most 75 characters.
QByteArray headerText(const QString &text)
{
    const bool isPlain = std::all_of(text.begin(), text.end(), [](QChar c) { return c >= u' ' && c < u'\x7f'; });
    if (isPlain)
        return text.toLatin1();
    QByteArray words;
    QByteArray word;
    const auto finishWord = [&] {
        words += (words.isEmpty() ? "=?utf-8?B?" : "\r\n =?utf-8?B?") + word.toBase64() + "?=";
        word.clear();
    };
    for (const char32_t character : text.toStdU32String()) {
        const QByteArray bytes = QString::fromUcs4(&character, 1).toUtf8();
        if (word.size() + bytes.size() > 45)
            finishWord();
        word += bytes;
    }
    finishWord();
    return words;
}

QByteArray address(const QString &text)
{
    return text.simplified().toUtf8();
}

void addHeaders(Lines &headers, const Mail &mail)
{
    QByteArrayList recipients;
    for (const QString &recipient : mail.recipients)
        recipients += '<' + address(recipient) + '>';
    headers += "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1();
    headers += "From: <" + address(mail.sender) + '>';
    headers += "To: " + recipients.join(",\r\n ");
    headers += "Subject: " + headerText(mail.subject);
}

void addParts(curl_mime *mime, const Mail &mail)
{
    const QByteArray body = mail.body.toUtf8();
    curl_mimepart *text = curl_mime_addpart(mime);
    curl_mime_data(text, body.constData(), size_t(body.size()));
    curl_mime_type(text, "text/plain; charset=utf-8");
    curl_mime_encoder(text, "quoted-printable");
    for (const QString &file : mail.attachments) {
        curl_mimepart *part = curl_mime_addpart(mime);
        if (curl_mime_filedata(part, QFile::encodeName(file).constData()) != CURLE_OK)
            throw toolkit::Error(QStringLiteral("%1 cannot be read").arg(file));
        curl_mime_filename(part, QFileInfo(file).fileName().toUtf8().constData());
        curl_mime_encoder(part, "base64");
    }
}

} // namespace

void sendMail(const QString &server, const Mail &mail)
{
    const Curl curl(curl_easy_init(), &curl_easy_cleanup);
    const Mime mime(curl_mime_init(curl.get()), &curl_mime_free);
    Lines headers;
    addHeaders(headers, mail);
    addParts(mime.get(), mail);
    Lines recipients;
    for (const QString &recipient : mail.recipients)
        recipients += address(recipient);

    char reason[CURL_ERROR_SIZE] = "";
    const QByteArray url = "smtp://" + server.toUtf8();
    const QByteArray sender = address(mail.sender);
    CURL *c = curl.get();
    curl_easy_setopt(c, CURLOPT_URL, url.constData());
    curl_easy_setopt(c, CURLOPT_USERNAME, User);
    curl_easy_setopt(c, CURLOPT_MAIL_FROM, sender.constData());
    curl_easy_setopt(c, CURLOPT_MAIL_RCPT, recipients.list);
    curl_easy_setopt(c, CURLOPT_HTTPHEADER, headers.list);
    curl_easy_setopt(c, CURLOPT_MIMEPOST, mime.get());
    curl_easy_setopt(c, CURLOPT_CONNECTTIMEOUT_MS, 10000L);
    curl_easy_setopt(c, CURLOPT_LOW_SPEED_LIMIT, 1L); // a server that falls silent is given up
    curl_easy_setopt(c, CURLOPT_LOW_SPEED_TIME, 60L);
    curl_easy_setopt(c, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(c, CURLOPT_ERRORBUFFER, reason);
    const CURLcode result = curl_easy_perform(c);
    if (result != CURLE_OK)
        throw toolkit::Error(QString::fromUtf8(*reason ? reason : curl_easy_strerror(result)));
}
