#include "service_engine.h"

#include "common/log/log_files.h"
#include "platform/standard_folders.h"
#include "update/common/service_names.h"
#include "update/service/operations/file_task.h"
#include "update/service/operations/null_session_pipes.h"
#include "update/service/operations/service_log.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

// Where the service keeps its logs and its restart list. Started by an ordinary user it may have no right to the
// machine's folder and works in his.
QString serviceFolder()
{
    for (const QString &parent :
        {platform::StandardFolders::commonApplicationData(), platform::StandardFolders::applicationData()}) {
        const QString folder = parent + u"/Korvosvc/"_s;
        if (QDir().mkpath(folder) && QFileInfo(folder).isWritable())
            return folder;
    }
    return QDir::rootPath();
}

} // namespace

TKorvoSvcMainEngine::TKorvoSvcMainEngine(bool anonymousOk)
    : TKorvoSvcMainEngine(ServiceNames::channel, anonymousOk)
{
}

TKorvoSvcMainEngine::TKorvoSvcMainEngine(const QString &name, bool anonymousOk, ProtectedFolders protectedFolders)
    : m_name(name)
    , m_surroundings{std::move(protectedFolders), RestartList(serviceFolder() + u"restart.json"_s)}
    , m_files(m_state, m_surroundings)
    , m_runs(m_state, m_files)
    , m_downloads(m_state, m_surroundings.protectedFolders)
{
    fillTable();
    setLogFolder(serviceFolder());
    logStep(u"Engine created: "_s + name + u" - "_s + (anonymousOk ? u"True"_s : u"False"_s));
    finishScheduledFiles(m_surroundings);
    if (anonymousOk && !RegisterNullSessionPipe(name, true)) {
        logStep(u"Exit"_s);
        return;
    }
    logStep(u"Starting IPCServer: "_s + name);
    const platform::ChannelHandlers handlers{.message = [this](const QByteArray &bytes) { return answerBytes(bytes); },
        .failed = [this](int code, const QString &text) { HandleServerError(code, text); }};
    m_server = std::make_unique<platform::ChannelServer>(name,
        anonymousOk ? platform::ChannelUsers::Machine : platform::ChannelUsers::OwnUser, handlers,
        ServiceNames::clientGroup);
}

TKorvoSvcMainEngine::~TKorvoSvcMainEngine()
{
    m_state.stop.request_stop();
    m_server.reset();
    RegisterNullSessionPipe(m_name, false);
}

void TKorvoSvcMainEngine::fillTable()
{
    using Request = const RequestValues &;
    m_handlers = {
        {ServiceNames::runUpdater, [this](Request request) { return m_runs.runUpdater(request); }},
        {ServiceNames::runUnzipHelper, [this](Request request) { return m_runs.runUnzipHelper(request); }},
        {ServiceNames::runOther, [this](Request request) { return m_runs.runOther(request); }},
        {ServiceNames::copyFile, [this](Request request) { return m_files.copyFile(request); }},
        {ServiceNames::copyFolder, [this](Request request) { return m_files.copyFolder(request); }},
        {ServiceNames::downloadAny, [this](Request request) { return m_downloads.downloadAny(request); }},
        {ServiceNames::downloadUpdate, [this](Request request) { return m_downloads.downloadUpdate(request); }},
        {ServiceNames::downloadState, [this](Request) { return m_downloads.answerState(); }},
        {ServiceNames::backup, [this](Request request) { return m_files.backUp(request); }},
    };
}

std::optional<QByteArray> TKorvoSvcMainEngine::answerBytes(const QByteArray &bytes)
{
    const std::optional<ServiceMessage> request = ServiceMessage::fromBytes(bytes);
    if (!request) {
        HandleServerError(0, u"not a message"_s);
        return std::nullopt;
    }
    return ServiceMessage{request->id, HandleExecuteRequest(RequestValues(*request))}.toBytes();
}

AnswerValues TKorvoSvcMainEngine::HandleExecuteRequest(const RequestValues &request)
{
    try {
        const QString key = request.text(ServiceNames::request);
        for (const auto &[name, handler] : m_handlers) {
            if (key.compare(name, Qt::CaseInsensitive) == 0)
                return handler(request);
        }
        if (request.text(ServiceNames::command).compare(u"EXECUTE"_s, Qt::CaseInsensitive) == 0)
            return m_runs.execute(request);
        return answerWith({false, u"Command unknown "_s + key});
    } catch (const std::exception &error) {
        return answerWith({false, u"ERROR: "_s + QString::fromUtf8(error.what())});
    }
}

void TKorvoSvcMainEngine::HandleServerError(int code, const QString &text)
{
    m_state.setLastMessage(u"Server error: "_s + QString::number(code) + u' ' + text);
}
