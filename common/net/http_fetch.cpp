#include "http_fetch.h"

#include "platform/file_operations.h"
#include "platform/unfinished_names.h"
#include "toolkit/core/error.h"

#include <QFile>
#include <QScopeGuard>
#include <QUrl>
#include <curl/curl.h>
#include <memory>

namespace {

constexpr qsizetype LargestAnswerInMemory = 256 << 20;

class Transfer
{
public:
    // Takes a piece of the answer; false ends the transfer.
    using Sink = std::function<bool(const char *data, qint64 size)>;

    Transfer(const HttpFetch &fetch, Sink sink)
        : m_fetch(fetch)
        , m_sink(std::move(sink))
    {
    }

    void run()
    {
        const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), &curl_easy_cleanup);
        curl_slist *headers = nullptr;
        for (const QString &header : m_fetch.headers)
            headers = curl_slist_append(headers, header.toUtf8().constData());
        const auto free = qScopeGuard([&] { curl_slist_free_all(headers); });
        char reason[CURL_ERROR_SIZE] = "";
        curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, reason);
        prepare(curl.get());
        const CURLcode result = curl_easy_perform(curl.get());
        if (m_error)
            std::rethrow_exception(m_error);
        if (result == CURLE_OK)
            return;
        QString why = QString::fromUtf8(*reason ? reason : curl_easy_strerror(result));
        if (m_fetch.stop.stop_requested())
            why = QStringLiteral("stopped");
        throw toolkit::Error(m_fetch.url + QStringLiteral(": ") + why);
    }

private:
    void prepare(CURL *curl)
    {
        const QByteArray url = QUrl(m_fetch.url).toEncoded();
        const bool isProtected = url.startsWith("https:");
        curl_easy_setopt(curl, CURLOPT_URL, url.constData());
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, isProtected ? "https" : "http,https");
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
        curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT_MS, long(m_fetch.connectMilliseconds));
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long(m_fetch.silentSeconds));
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &Transfer::write);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, this);
        curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, &Transfer::progress);
        curl_easy_setopt(curl, CURLOPT_XFERINFODATA, this);
    }

    static size_t write(const char *data, size_t, size_t size, void *self)
    {
        return static_cast<Transfer *>(self)->m_sink(data, qint64(size)) ? size : 0;
    }

    // libcurl calls this at least once a second, whatever the server does.
    static int progress(void *self, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
    {
        return static_cast<Transfer *>(self)->report(received, total);
    }

    int report(qint64 received, qint64 total)
    {
        constexpr int GiveUp = 1;
        if (m_fetch.stop.stop_requested())
            return GiveUp;
        if (!m_fetch.progress || (received == m_received && total == m_total))
            return 0;
        m_received = received;
        m_total = total;
        // No exception may pass through a library written in C.
        try {
            m_fetch.progress(received, total);
        } catch (...) {
            m_error = std::current_exception();
            return GiveUp;
        }
        return 0;
    }

    const HttpFetch &m_fetch;
    Sink m_sink;
    qint64 m_received = -1;
    qint64 m_total = -1;
    std::exception_ptr m_error;
};

} // namespace

QByteArray HttpFetch::toBytes() const
{
    QByteArray answer;
    Transfer(*this, [&](const char *data, qint64 size) {
        answer.append(data, size);
        return answer.size() <= LargestAnswerInMemory;
    }).run();
    return answer;
}

void HttpFetch::toFile(const QString &path) const
{
    using namespace platform;
    QFile file(unfinishedPathFor(path));
    const auto remove = qScopeGuard([&] { file.remove(); });
    const auto failed = [&](const QString &reason) { return toolkit::Error(path + QStringLiteral(": ") + reason); };
    if (!file.open(QIODevice::WriteOnly | QIODevice::NewOnly | QIODevice::Unbuffered))
        throw failed(file.errorString());
    Transfer transfer(*this, [&](const char *data, qint64 size) { return file.write(data, size) == size; });
    try {
        transfer.run();
    } catch (const toolkit::Error &) {
        if (file.error() != QFile::NoError)
            throw failed(file.errorString());
        throw;
    }
    file.close();
    if (const FileOutcome placed = FileOperations::moveFile(file.fileName(), path, FileOperations::Existing::Replace);
        !placed)
        throw failed(placed.errorText());
}
