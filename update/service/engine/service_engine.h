#pragma once

#include "download_requests.h"
#include "file_requests.h"
#include "platform/local_channel.h"
#include "run_requests.h"

#include <memory>

// Answers what launcher, updater and unzip helper ask of the upgrade service: one table of request keys and what they
// start. Lives from the service's start to its stop; clients are served side by side.
class TKorvoSvcMainEngine
{
public:
    // With anonymousOk all local users who may ask the service are served, else only programs of its own account.
    // Raises std::runtime_error when the channel cannot be opened.
    explicit TKorvoSvcMainEngine(bool anonymousOk);
    TKorvoSvcMainEngine(const QString &name, bool anonymousOk, ProtectedFolders protectedFolders = ProtectedFolders());
    // Ends downloads and the waiting for programs; copies and backups come to their end.
    ~TKorvoSvcMainEngine();

    QString fLastMessage() const { return m_state.lastMessage(); }

private:
    using Handler = std::function<AnswerValues(const RequestValues &)>;

    void fillTable();
    std::optional<QByteArray> answerBytes(const QByteArray &bytes);
    AnswerValues HandleExecuteRequest(const RequestValues &request);
    void HandleServerError(int code, const QString &text);

    const QString m_name;
    EngineState m_state;
    FileSurroundings m_surroundings;
    FileRequests m_files;
    RunRequests m_runs;
    DownloadRequests m_downloads;
    std::vector<std::pair<QLatin1String, Handler>> m_handlers; // keys are looked up in this order
    std::unique_ptr<platform::ChannelServer> m_server; // last: its threads use all the others
};
