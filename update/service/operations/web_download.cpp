#include "web_download.h"

#include "common/net/http_fetch.h"
#include "platform/file_operations.h"
#include "service_log.h"
#include "toolkit/core/error.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;
using namespace platform;

namespace {

// Takes away what lies in the file's place; of a link the link itself.
void clearPlace(const QString &path)
{
    const FileOutcome removed = FileOperations::deleteFile(path, FileOperations::ReadOnly::Override);
    if (!removed && removed.problem != FileProblem::Missing)
        throw toolkit::Error(removed.errorText());
    const QFileInfo folder(QFileInfo(path).path());
    if (!folder.isDir() || !folder.isWritable())
        throw toolkit::Error(folder.filePath() + u" cannot be written"_s);
}

void fetch(const WebDownload &download, const TransferEvents &events)
{
    qint64 announced = -1;
    HttpFetch{.url = download.baseUrl + (download.kind == 3 ? download.remoteName : download.remoteName.toLower()),
        .progress =
            [&](qint64 bytes, qint64 total) {
                if (std::exchange(announced, total) != total)
                    logStep(u"Total Bytes: "_s + QString::number(total));
                events.progress(bytes, total);
            },
        .stop = events.stop}
        .toFile(download.localFile);
}

} // namespace

StepResult TrasferisceDaWWW(const WebDownload &download, const TransferEvents &events)
{
    logStep(u"TrasferisceDaWWW:"_s + download.baseUrl);
    try {
        clearPlace(download.localFile);
    } catch (const std::exception &error) {
        return {false, u"TrasferisceDaWWW-create ListaOut:"_s + toolkit::errorText(error)};
    }
    try {
        fetch(download, events);
        return {true, {}};
    } catch (const std::exception &error) {
        QFile(download.localFile).open(QFile::WriteOnly | QFile::NewOnly);
        return {false, u"TrasferisceDaWWW-http.get:"_s + toolkit::errorText(error)};
    }
}
