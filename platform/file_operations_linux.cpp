#include "file_operations.h"

#include "file_steps_linux.h"
#include "unfinished_names.h"

#include <fcntl.h>
#include <unistd.h>

namespace platform::FileOperations {
namespace {

bool exists(const std::string &path)
{
    return faccessat(AT_FDCWD, path.c_str(), F_OK, AT_SYMLINK_NOFOLLOW) == 0;
}

FileOutcome refusalOf(const QString &target, Existing existing)
{
    const std::string path = systemPath(target);
    if (!exists(path))
        return {};
    if (existing == Existing::Keep)
        return failed(EEXIST, path);
    if (isReadOnly(target))
        return {FileProblem::ReadOnly, EACCES, target};
    return {};
}

// Copy, wait until the copy is on the disk, and only then delete.
FileOutcome moveToOtherDisk(const QString &source, const QString &target, Existing existing)
{
    if (const FileOutcome copied = copyFile(source, target, existing); !copied)
        return copied;
    if (const FileOutcome written = writeToDisk(target); !written)
        return written;
    return deleteFile(source, ReadOnly::Override);
}

} // namespace

FileOutcome copyFile(const QString &source, const QString &target, Existing existing)
{
    if (const FileOutcome refused = refusalOf(target, existing); !refused)
        return refused;
    const std::string from = systemPath(source), to = systemPath(target);
    const std::string unfinished = systemPath(unfinishedPathFor(target));
    const Place unfinishedPlace{AT_FDCWD, unfinished.c_str(), to};
    int error = copyFileOrLink({AT_FDCWD, from.c_str(), from}, unfinishedPlace);
    if (!error)
        error = putInPlace(unfinishedPlace, {AT_FDCWD, to.c_str(), to}, existing);
    if (error)
        unlink(unfinished.c_str());
    return failed(error, from);
}

FileOutcome moveFile(const QString &source, const QString &target, Existing existing)
{
    if (const FileOutcome refused = refusalOf(target, existing); !refused)
        return refused;
    const std::string from = systemPath(source), to = systemPath(target);
    const int error = putInPlace({AT_FDCWD, from.c_str(), from}, {AT_FDCWD, to.c_str(), to}, existing);
    return error == EXDEV ? moveToOtherDisk(source, target, existing) : failed(error, from);
}

FileOutcome writeToDisk(const QString &path)
{
    const std::string name = systemPath(path);
    const Handle file(open(name.c_str(), O_RDONLY | O_NOFOLLOW | O_CLOEXEC));
    if (!file)
        return failed(errno == ELOOP ? 0 : errno, name); // a link has no contents to wait for
    return failed(fsync(file.number()) == 0 ? 0 : errno, name);
}

FileOutcome deleteFile(const QString &path, ReadOnly readOnly)
{
    if (readOnly == ReadOnly::Refuse && isReadOnly(path))
        return {FileProblem::ReadOnly, EACCES, path};
    const std::string name = systemPath(path);
    return failed(removeEntry({AT_FDCWD, name.c_str(), name}, EntryKind::File), name);
}

std::FILE *openForReading(const std::filesystem::path &path)
{
    if (const int error = faultAt(Step::Read, path.native())) {
        errno = error;
        return nullptr;
    }
    return fopen(path.c_str(), "rbe");
}

bool isReadOnly(const QString &path)
{
    struct stat status;
    return lstat(systemPath(path).c_str(), &status) == 0 && !(status.st_mode & S_IWUSR);
}

FileOutcome setReadOnly(const QString &path, bool readOnly)
{
    const std::string name = systemPath(path);
    if (const int error = faultAt(Step::ChangeAttribute, name))
        return failed(error, name);
    struct stat status;
    if (stat(name.c_str(), &status) != 0)
        return failed(errno, name);
    const mode_t everybody = S_IWUSR | S_IWGRP | S_IWOTH;
    const mode_t mode = readOnly ? status.st_mode & ~everybody : status.st_mode | S_IWUSR;
    return failed(chmod(name.c_str(), mode & 07777) == 0 ? 0 : errno, name);
}

} // namespace platform::FileOperations
