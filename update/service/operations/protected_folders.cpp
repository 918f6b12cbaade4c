#include "protected_folders.h"

#include "local_path.h"

#include <algorithm>

namespace {

QString withSeparator(const QString &folder)
{
    return folder.endsWith(QLatin1Char('/')) ? folder : folder + QLatin1Char('/');
}

} // namespace

ProtectedFolders::ProtectedFolders(platform::SystemFolders folders)
    : m_folders(std::move(folders))
{
}

bool ProtectedFolders::IsProtectedFolder(const QString &path, Network network) const
{
    const QString full = localPath(path);
    if (path.isEmpty() || (network == Network::Refused && full.startsWith(QLatin1String("//"))))
        return true;
    const QString resolved = resolvedPath(full);
    return resolved.isEmpty() || isListed(full) || isListed(resolved);
}

bool ProtectedFolders::isListed(const QString &path) const
{
    const QString folder = withSeparator(path);
    const auto isSame = [&](const QString &listed) {
        return folder.compare(withSeparator(listed), Qt::CaseInsensitive) == 0;
    };
    const auto isWithinOrAround = [&](const QString &listed) {
        return folder.startsWith(withSeparator(listed), Qt::CaseInsensitive)
            || withSeparator(listed).startsWith(folder, Qt::CaseInsensitive);
    };
    return std::any_of(m_folders.folders.begin(), m_folders.folders.end(), isSame)
        || std::any_of(m_folders.trees.begin(), m_folders.trees.end(), isWithinOrAround);
}
