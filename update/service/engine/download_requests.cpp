#include "download_requests.h"

#include "platform/file_operations.h"
#include "update/common/service_names.h"
#include "update/service/operations/local_path.h"
#include "update/service/operations/protected_folders.h"
#include "update/service/operations/service_log.h"
#include "update/service/operations/web_download.h"

#include <QFileInfo>
#include <QScopeGuard>
#include <chrono>
#include <condition_variable>

using namespace Qt::StringLiterals;

namespace {

// The updater that asked tells the launcher and ends before the service touches its files.
constexpr std::chrono::milliseconds beforeUpdate(2500);

void pause(std::chrono::milliseconds time, const std::stop_token &stop)
{
    std::mutex lock;
    std::unique_lock guard(lock);
    std::condition_variable_any().wait_for(guard, stop, time, [] { return false; });
}

// Buffer and pause were for slow lines; they only have to be numbers and stand in the texts.
QString descriptionOf(const RequestValues &request)
{
    const int bufferSize = request.number(ServiceNames::bufferSize);
    const int pause = request.number(ServiceNames::pause);
    return request.text(ServiceNames::address) + request.text(ServiceNames::remoteName) + u" -> "_s
        + request.text(ServiceNames::localFile) + u" %1 %2"_s.arg(bufferSize).arg(pause);
}

} // namespace

DownloadRequests::DownloadRequests(EngineState &state, const ProtectedFolders &protectedFolders)
    : m_state(state)
    , m_protectedFolders(protectedFolders)
{
}

AnswerValues DownloadRequests::downloadAny(const RequestValues &request)
{
    const QString description = descriptionOf(request);
    const int kind = request.number(ServiceNames::connectionKind);
    logStep(u"Download Generic Request: "_s + description);
    return serve(description, [&] {
        const StepResult result = fetch(request.text(ServiceNames::address), request.text(ServiceNames::remoteName),
            request.text(ServiceNames::localFile), kind);
        if (result.done)
            m_download.complete({});
        return result;
    });
}

AnswerValues DownloadRequests::downloadUpdate(const RequestValues &request)
{
    const QString description = descriptionOf(request);
    logStep(u"Download Request: "_s + description);
    return serve(description, [&] { return fetchUpdate(request); });
}

AnswerValues DownloadRequests::serve(const QString &description, const std::function<StepResult()> &transfers)
{
    if (!m_download.begin())
        return answerWith(m_state.keep({false, u"Another download already in progress"_s}));
    const auto ended = qScopeGuard([this] { m_download.end(); });
    try {
        const StepResult result = transfers();
        if (!result.done)
            return answerWith(result);
        return answerWith(m_state.keep({true, u"Download completed successfully: "_s + description}));
    } catch (const std::exception &error) {
        m_state.setLastMessage(u"Download error: "_s + QString::fromUtf8(error.what()));
        return {};
    }
}

StepResult DownloadRequests::fetchUpdate(const RequestValues &request)
{
    pause(beforeUpdate, m_state.stop.get_token());
    const int kind = request.number(ServiceNames::connectionKind);
    // Beside a new version file the old package would pass for the new one.
    discardOld(request.text(ServiceNames::localFile));
    discardOld(request.text(ServiceNames::localChecksum));
    DownloadState::Files files;
    files.version = fetchBeside(request, ServiceNames::remoteVersion, ServiceNames::localVersion, kind);
    files.package = localPath(request.text(ServiceNames::localFile));
    const StepResult result =
        fetch(request.text(ServiceNames::address), request.text(ServiceNames::remoteName), files.package, kind);
    if (result.done) {
        files.checksum = fetchBeside(request, ServiceNames::remoteChecksum, ServiceNames::localChecksum, kind);
        m_download.complete(files);
    }
    return result;
}

void DownloadRequests::discardOld(const QString &localFile) const
{
    const QString path = localPath(localFile);
    if (!localFile.trimmed().isEmpty() && !isProtected(path))
        platform::FileOperations::deleteFile(path, platform::FileOperations::ReadOnly::Override);
}

bool DownloadRequests::isProtected(const QString &path) const
{
    // The user's folders, where updates go, may lie on a share.
    return m_protectedFolders.IsProtectedFolder(QFileInfo(path).path(), ProtectedFolders::Network::Allowed);
}

QString DownloadRequests::fetchBeside(
    const RequestValues &request, QLatin1String remoteName, QLatin1String localFile, int kind)
{
    const QString remote = request.text(remoteName), local = request.text(localFile);
    if (remote.trimmed().isEmpty() || local.trimmed().isEmpty())
        return {};
    return fetch(request.text(ServiceNames::address), remote, local, kind).done ? localPath(local) : QString();
}

StepResult DownloadRequests::fetch(
    const QString &address, const QString &remoteName, const QString &localFile, int kind)
{
    logStep(u"Download: "_s + address + remoteName + u" -> "_s + localFile);
    const QString path = localPath(localFile);
    if (isProtected(path))
        return m_state.keep({false, u"TrasferisceDaWWW-create ListaOut:Unable to copy in "_s + QFileInfo(path).path()});

    const auto ended = qScopeGuard([this] { m_download.transferEnded(); });
    const StepResult result =
        TrasferisceDaWWW({.baseUrl = address, .remoteName = remoteName, .kind = kind, .localFile = path},
            {.progress = [this](qint64 bytes, qint64 total) { reportProgress(bytes, total); },
                .stop = m_state.stop.get_token()});
    return result.done ? result : m_state.keep(result);
}

void DownloadRequests::reportProgress(qint64 bytes, qint64 total)
{
    if (m_download.received(bytes, total))
        m_state.setLastMessage(DownloadState::progressText(bytes, total));
}

AnswerValues DownloadRequests::answerState()
{
    return answerWith(m_state.keep(m_download.question(m_state.backups > 0)));
}
