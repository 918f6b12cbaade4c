#include "file_operations.h"

#include "file_steps_linux.h"
#include "unfinished_names.h"

#include <QDir>
#include <fcntl.h>
#include <unistd.h>

namespace platform::FileOperations {
namespace {

bool operator==(const struct stat &one, const struct stat &other)
{
    return one.st_dev == other.st_dev && one.st_ino == other.st_ino;
}

struct stat statusOf(const Handle &folder)
{
    struct stat status = {};
    fstat(folder.number(), &status);
    return status;
}

// One copy of a folder's contents. A folder that is new at the target is filled under one unfinished name;
// only entries of a folder that was there before need such names one by one.
class TreeCopy
{
public:
    TreeCopy(const QString &source, const QString &target)
        : m_source(systemPath(source))
        , m_target(systemPath(target))
    {
    }

    FileOutcome run()
    {
        const Handle from = openFolder({AT_FDCWD, m_source.c_str(), m_source}, Links::Follow);
        if (!from)
            return failed(errno, m_source);
        const std::string to = m_target; // which grows during the walk
        const int error = copyFolder(from, {AT_FDCWD, to.c_str(), to}, Target::MayExist);
        return failed(error, m_failedAt.empty() ? m_source : m_failedAt);
    }

private:
    // Whether others see the place that is written to, and something may stand there already.
    enum class Target { MayExist, Unfinished };

    int copyFolder(const Handle &from, const Place &to, Target target)
    {
        // A target that lies within the source is not copied into itself.
        const struct stat status = statusOf(from);
        if (status == m_root)
            return 0;
        if (target == Target::Unfinished)
            return makeFolder(from, status, to);
        const Handle existing = openFolder(to, m_root.st_ino ? Links::Refuse : Links::Follow);
        if (!existing && errno != ENOENT)
            return errno;
        if (!existing)
            return underUnfinishedName(to, [&](const Place &place) { return makeFolder(from, status, place); });
        if (!m_root.st_ino)
            m_root = statusOf(existing);
        clearLeftovers(QFile::decodeName(m_target.c_str()));
        return copyEntries(from, existing, Target::MayExist);
    }

    int makeFolder(const Handle &from, const struct stat &status, const Place &to)
    {
        if (mkdirat(to.folder, to.name, 0700) != 0)
            return errno;
        const Handle made = openFolder(to);
        if (!made)
            return errno;
        if (!m_root.st_ino)
            m_root = statusOf(made);
        const int error = copyEntries(from, made, Target::Unfinished);
        return error ? error : copyAttributes(status, made);
    }

    int copyEntries(const Handle &from, const Handle &to, Target target)
    {
        std::vector<Entry> entries;
        if (const int error = listEntries(from, entries))
            return error;
        for (const Entry &entry : entries) {
            if (entry.kind == EntryKind::Special || isUnfinishedName(QString::fromStdString(entry.name)))
                continue;
            const size_t sourceLength = m_source.size(), targetLength = m_target.size();
            m_source += '/' + entry.name;
            m_target += '/' + entry.name;
            const int error = copyEntry(entry, from, to, target);
            if (error && m_failedAt.empty())
                m_failedAt = m_source;
            m_source.resize(sourceLength);
            m_target.resize(targetLength);
            if (error)
                return error;
        }
        return 0;
    }

    int copyEntry(const Entry &entry, const Handle &fromFolder, const Handle &toFolder, Target target)
    {
        const Place from{fromFolder.number(), entry.name.c_str(), m_source};
        const Place to{toFolder.number(), entry.name.c_str(), m_target};
        if (entry.kind == EntryKind::Folder) {
            const Handle folder = openFolder(from);
            return folder ? copyFolder(folder, to, target) : errno;
        }
        if (target == Target::Unfinished)
            return copyFileOrLink(from, to);
        return underUnfinishedName(to, [&](const Place &place) { return copyFileOrLink(from, place); });
    }

    template<typename Make>
    int underUnfinishedName(const Place &final, const Make &make)
    {
        const QString unfinished = unfinishedPathFor(QFile::decodeName(m_target.c_str()));
        const std::string path = systemPath(unfinished);
        const Place place{
            final.folder, final.folder == AT_FDCWD ? path.c_str() : path.c_str() + path.rfind('/') + 1, final.path};
        int error = make(place);
        if (!error)
            error = putInPlace(place, final, Existing::Replace);
        if (error && unlinkat(place.folder, place.name, 0) != 0)
            deleteTree(unfinished);
        return error;
    }

    // Both grow and shrink with the walk.
    std::string m_source;
    std::string m_target;
    std::string m_failedAt;
    struct stat m_root = {}; // of the target, once it is there
};

} // namespace

FileOutcome copyTree(const QString &source, const QString &target)
{
    const QString to = QDir::cleanPath(target);
    if (QFileInfo(source).isDir())
        QDir().mkpath(QFileInfo(to).absolutePath());
    return TreeCopy(QDir::cleanPath(source), to).run();
}

FileOutcome moveTree(const QString &source, const QString &target)
{
    const std::string from = systemPath(QDir::cleanPath(source)), to = systemPath(QDir::cleanPath(target));
    if (QFileInfo::exists(target))
        return failed(EEXIST, to);
    const int error = putInPlace({AT_FDCWD, from.c_str(), from}, {AT_FDCWD, to.c_str(), to}, Existing::Keep);
    if (error != EXDEV)
        return failed(error, from);
    // Onto another disk: copy, wait until all is written, and only then delete.
    if (const FileOutcome copied = copyTree(source, target); !copied)
        return copied;
    const Handle copy = openFolder({AT_FDCWD, to.c_str(), to});
    if (!copy || syncfs(copy.number()) != 0)
        return failed(errno, to);
    const std::vector<FileOutcome> left = deleteTree(source);
    return left.empty() ? FileOutcome() : left.front();
}

} // namespace platform::FileOperations
