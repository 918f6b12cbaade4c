/*
 * Builds the paths and lock names of the logs from the folder, the program and the session. The
 * session is asked for at each call, so the path of a kind changes once its id is known. Only the
 * folder is stored here, behind a mutex, as lines come from any thread.
 */
#include "log_files.h"

#include "common/system/program_identity.h"
#include "common/text/path_parts.h"

#include <mutex>

namespace {

std::mutex lock;
QString folder;

} // namespace

QString logFolder()
{
    std::lock_guard guard(lock);
    return folder;
}

void setLogFolder(const QString &newFolder)
{
    std::lock_guard guard(lock);
    folder = newFolder;
}

QString logProgramCode()
{
    QString code = programFileName();
    // Takes off the four characters of ".exe": "KorTray.exe" becomes "KORTRAY" and then "MIVEXD".
    code = code.left(code.size() - 4).toUpper();
    if (code == QLatin1String("KORTRAY"))
        return QStringLiteral("MIVEXD");
    return code == QLatin1String("KORUICLT") ? QStringLiteral("MIVEMU") : code;
}

QString logFilePathWithoutSession(const QString &kind)
{
    return logFolder() + (logProgramCode() + QLatin1Char('.') + kind).toUpper();
}

QString logFilePath(const QString &kind)
{
    const SessionIdentity session = sessionIdentity();
    if (session.id.isEmpty())
        return logFilePathWithoutSession(kind);
    // Id and user come from the host: they must not lead out of the folder.
    const QString name = UI_CleanPathPart(session.id, true) + QLatin1Char('_') + UI_CleanPathPart(session.user, true)
        + QLatin1Char('_') + logProgramCode() + QLatin1Char('.') + kind;
    // Session 12 of user bob gives "12_BOB_MIVEXD.ERR" for errors. The folder keeps its case.
    return logFolder() + name.toUpper();
}

QString logLockName(const QString &kind)
{
    // Without the session on purpose of sharing: sessions of one program also meet in the file
    // without a session.
    return programFileName() + kind + QStringLiteral("Mutex");
}
