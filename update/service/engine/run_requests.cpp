#include "run_requests.h"

#include "platform/program_start.h"
#include "platform/standard_folders.h"
#include "update/common/service_names.h"
#include "update/common/system_error_text.h"
#include "update/service/operations/local_path.h"
#include "update/service/operations/service_log.h"
#include "update/service/operations/session_program.h"

using namespace Qt::StringLiterals;

namespace {

// "#" and no folder at all stand for the service's own.
QString programPath(const RequestValues &request, const QString &program)
{
    const QString text = request.text(ServiceNames::programFolder).trimmed();
    const bool isOwn = text.isEmpty() || text == u"#"_s;
    return platform::findProgramFile(isOwn ? platform::StandardFolders::program() : localPath(text), program);
}

} // namespace

RunRequests::RunRequests(EngineState &state, FileRequests &files)
    : m_state(state)
    , m_files(files)
{
}

AnswerValues RunRequests::run(const RequestValues &request, const QString &program)
{
    const QString path = programPath(request, program);
    const QString parameters = request.text(ServiceNames::parameters);
    const bool wait = !request.saysNo(ServiceNames::wait);
    logStep(path + u' ' + parameters + u' ' + (wait ? u"True"_s : u"False"_s));

    const qint64 result = EseguiAppComeUtenteSistema(path, parameters, wait, m_state.stop.get_token());
    if (result == 0)
        return {{ServiceNames::response, ServiceNames::ok}};
    if (result > 0) {
        return answerWith({false, u"Error : "_s + GetSystemErrorText(int(result)) + u"\r\nExecuting "_s + path});
    }
    return answerWith({false,
        u"Error Number : "_s + QString::number(result) + u"\r\ninto : "_s + path + u"\r\nParam : "_s + parameters});
}

AnswerValues RunRequests::runUpdater(const RequestValues &request)
{
    return run(request, u"Koragg.exe"_s);
}

AnswerValues RunRequests::runUnzipHelper(const RequestValues &request)
{
    const bool answers = !request.saysNo(ServiceNames::answer);
    logStep(answers ? u"Synchronous"_s : u"Not Synchronous"_s);

    const QString source = request.text(ServiceNames::backupSource);
    const QString folder = request.text(ServiceNames::backupFolder);
    const QString archive = request.text(ServiceNames::archiveName);
    if (!source.isEmpty() && !folder.isEmpty() && !archive.isEmpty()) {
        logStep(u"BackUp "_s + source + u" --> "_s + folder + archive);
        if (!m_files.backUpFolder(request).done)
            return {};
    }
    const AnswerValues answer = run(request, u"KorUnzip.exe"_s);
    return answers ? answer : AnswerValues();
}

AnswerValues RunRequests::runOther(const RequestValues &request)
{
    return run(request, request.text(ServiceNames::program).trimmed());
}

AnswerValues RunRequests::execute(const RequestValues &request)
{
    const QString program = request.text(ServiceNames::commandProgram);
    const bool isPath = program.contains(u'/') || program.contains(u'\\');
    EseguiAppComeUtenteSistema(isPath ? localPath(program) : program, request.text(ServiceNames::commandParameters),
        false, m_state.stop.get_token());
    return {{ServiceNames::response, u"SUCCESS"_s}};
}
