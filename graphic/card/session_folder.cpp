#include "session_folder.h"

#include "common/system/program_identity.h"
#include "common/text/path_parts.h"
#include "platform/standard_folders.h"

QString sessionFolder()
{
    const QString all = platform::StandardFolders::temporary() + QStringLiteral("/MIRVAL");
    // The id comes from the host: it must not lead elsewhere, since the folder is deleted with all its content.
    const QString session = UI_CleanPathPart(sessionIdentity().id, false);
    return session.isEmpty() ? all : all + QLatin1Char('/') + session;
}
