#include "file_requests.h"

#include "update/common/service_names.h"
#include "update/service/operations/file_task.h"
#include "update/service/operations/folder_backup.h"
#include "update/service/operations/folder_task.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

FileRequests::FileRequests(EngineState &state, FileSurroundings &surroundings)
    : m_state(state)
    , m_surroundings(surroundings)
{
}

AnswerValues FileRequests::copyFile(const RequestValues &request)
{
    FileTask task({.source = request.text(ServiceNames::sourceFile),
                      .target = request.text(ServiceNames::targetFile),
                      .ignoreReadOnly = request.saysYes(ServiceNames::ignoreReadOnly),
                      .scheduleLocked = request.saysYes(ServiceNames::scheduleLocked),
                      .replaceTarget = request.saysYes(ServiceNames::replaceTarget),
                      .deleteSource = request.saysYes(ServiceNames::deleteSource)},
        m_surroundings);
    return answerWith(m_state.keep(task.CopyOrDeleteFile()));
}

AnswerValues FileRequests::copyFolder(const RequestValues &request)
{
    const StepResult result =
        CopyOrDeleteFolder(request.text(ServiceNames::sourceFolder), request.text(ServiceNames::targetFolder),
            request.saysYes(ServiceNames::replaceTarget), m_surroundings.protectedFolders);
    return answerWith(m_state.keep(result));
}

AnswerValues FileRequests::backUp(const RequestValues &request)
{
    StepResult result = backUpFolder(request);
    if (result.done) {
        result.text = u"Backup completed successfully: "_s + request.text(ServiceNames::backupSource) + u" -> "_s
            + request.text(ServiceNames::backupFolder) + request.text(ServiceNames::archiveName);
    }
    return answerWith(result);
}

StepResult FileRequests::backUpFolder(const RequestValues &request)
{
    ++m_state.backups;
    const auto ended = qScopeGuard([this] { --m_state.backups; });
    return m_state.keep(eseguiBackup({.source = request.text(ServiceNames::backupSource),
                                         .backupFolder = request.text(ServiceNames::backupFolder),
                                         .deleteAfter = request.saysYes(ServiceNames::emptySource),
                                         .keepName = request.text(ServiceNames::keptName),
                                         .zipName = request.text(ServiceNames::archiveName)},
        m_surroundings.protectedFolders));
}
