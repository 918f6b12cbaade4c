/*
 * Builds the paths of the user's folders, creates them and publishes them through one shared
 * record. Until UI_InitUserFolders has run, userFolders answers with empty paths.
 */
#include "user_folders.h"

#include "common/log/log_files.h"
#include "common/text/path_parts.h"
#include "platform/standard_folders.h"
#include "toolkit/core/shared_record.h"

#include <QDir>

namespace {

toolkit::SharedRecord<UserFolders> &record()
{
    static toolkit::SharedRecord<UserFolders> folders(UserFolders{});
    return folders;
}

} // namespace

void UI_InitUserFolders(const QString &system, const QString &environment, const QString &user)
{
    // Empty parts leave no gap: "P1", "" and "U7" give "P1/U7/", and no parts at all give the base
    // folders.
    QString ofSession;
    for (const QString &part : {system, environment, user}) {
        if (!part.isEmpty())
            ofSession += UI_CleanPathPart(part, false) + u'/';
    }
    const QString base = platform::StandardFolders::applicationData() + QStringLiteral("/Mirval/");
    const UserFolders folders = {
        .appearance = base + QStringLiteral("Appearance/") + ofSession,
        .autoFill = base + QStringLiteral("AutoFill/") + ofSession,
        .dataCache = base + QStringLiteral("DataCache/") + ofSession,
    };
    const QString logs = base + QStringLiteral("Log/");
    for (const QString &folder : {folders.appearance, folders.autoFill, folders.dataCache, logs})
        QDir().mkpath(folder);
    // Set last, after the folders were made, so that readers do not get a path before its folder.
    record().set(folders);
    setLogFolder(logs);
}

const UserFolders &userFolders()
{
    return record().get();
}
