#include "session_program.h"

#include "platform/program_start.h"
#include "service_log.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 unknown = -999;

} // namespace

qint64 EseguiAppComeUtenteSistema(
    const QString &fileName, const QString &parameters, bool wait, const std::stop_token &stop)
{
    using namespace platform;
    try {
        const bool isBatch = fileName.contains(u".BAT"_s, Qt::CaseInsensitive);
        const ProgramResult result = startProgram({.program = fileName,
            .arguments = splitArguments(parameters),
            .folder = QFileInfo(fileName).path(),
            .window = isBatch ? ProgramWindow::Hidden : ProgramWindow::Normal,
            .priority = ProgramPriority::High,
            .account = ProgramAccount::OwnAtConsole,
            .wait = wait,
            .stop = stop,
            .openDocuments = true});
        logStep(
            u"EseguiAppComeUtenteSistema: "_s + (result ? u""_s : u"Error "_s) + QString::number(result.systemError));
        // Without waiting nobody is told of a failed start: clients go on as if it had worked.
        if (!wait)
            return 0;
        if (result && stop.stop_requested())
            return unknown;
        return result ? -result.exitCode : result.systemError;
    } catch (const std::exception &error) {
        logStep(u"EseguiAppComeUtenteSistema"_s + QString::fromUtf8(error.what()));
        return unknown;
    }
}
