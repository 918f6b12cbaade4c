#include "session_folder.h"

#include "common/system/program_identity.h"
#include "common/text/path_parts.h"
#include "platform/file_operations.h"
#include "platform/standard_folders.h"

namespace {

// The id comes from the host: it must not lead elsewhere, since the folder is deleted with all its content.
QString sessionPart()
{
    return UI_CleanPathPart(sessionIdentity().id, false);
}

} // namespace

QString sessionFolder()
{
    const QString all = platform::StandardFolders::temporary() + QStringLiteral("/MIRVAL");
    const QString session = sessionPart();
    return session.isEmpty() ? all : all + QLatin1Char('/') + session;
}

void deleteSessionFolder()
{
    if (!sessionPart().isEmpty())
        platform::FileOperations::deleteTree(sessionFolder());
}
