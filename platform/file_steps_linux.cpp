#include "file_steps_linux.h"

#include <QFile>
#include <dirent.h>
#include <fcntl.h>
#include <unistd.h>

namespace platform {
namespace {

constexpr mode_t Permissions = 0777; // never "run as the owner"

EntryKind kindOf(const dirent &entry, const Handle &folder)
{
    switch (entry.d_type) {
    case DT_DIR:
        return EntryKind::Folder;
    case DT_REG:
    case DT_LNK:
        return EntryKind::File;
    case DT_UNKNOWN: // some file systems tell only when asked for each
        break;
    default:
        return EntryKind::Special;
    }
    struct stat status = {};
    fstatat(folder.number(), entry.d_name, &status, AT_SYMLINK_NOFOLLOW);
    if (S_ISDIR(status.st_mode))
        return EntryKind::Folder;
    return S_ISREG(status.st_mode) || S_ISLNK(status.st_mode) ? EntryKind::File : EntryKind::Special;
}

int copyLink(const Place &from, const Place &to)
{
    char target[PATH_MAX + 1];
    const ssize_t length = readlinkat(from.folder, from.name, target, PATH_MAX);
    if (length < 0)
        return errno;
    target[length] = '\0';
    return symlinkat(target, to.folder, to.name) == 0 ? 0 : errno;
}

int writeAll(int to, const char *data, ssize_t size)
{
    while (size > 0) {
        const ssize_t written = write(to, data, size_t(size));
        if (written < 0)
            return errno;
        data += written;
        size -= written;
    }
    return 0;
}

int copyContents(int from, int to)
{
    constexpr size_t AtOnce = 1 << 30;
    while (copy_file_range(from, nullptr, to, nullptr, AtOnce, 0) > 0) { }
    // What the kernel does not copy by itself, as between some file systems, passes through here.
    thread_local std::vector<char> buffer(256 * 1024);
    while (const ssize_t size = read(from, buffer.data(), buffer.size())) {
        if (size < 0)
            return errno;
        if (const int error = writeAll(to, buffer.data(), size))
            return error;
    }
    return 0;
}

} // namespace

Handle::~Handle()
{
    if (m_number >= 0)
        close(m_number);
}

std::string systemPath(const QString &path)
{
    return QFile::encodeName(path).toStdString();
}

FileOutcome failed(int error, const std::string &path)
{
    FileOutcome outcome{FileProblem::Other, error, QFile::decodeName(path.c_str())};
    switch (error) {
    case 0:
        return {};
    case ENOENT:
        outcome.problem = FileProblem::Missing;
        break;
    case EEXIST:
    case ENOTEMPTY:
        outcome.problem = FileProblem::Exists;
        break;
    case EACCES:
    case EPERM:
    case EBUSY:
    case ETXTBSY:
        outcome.problem = FileProblem::Locked;
        break;
    }
    return outcome;
}

int faultAt(FileOperations::Step step, const std::string &path)
{
    const FileOperations::Fault &fault = FileOperations::fault();
    return fault ? fault(step, QFile::decodeName(path.c_str())) : 0;
}

Handle openFolder(const Place &place, Links links)
{
    return Handle(openat(
        place.folder, place.name, O_RDONLY | O_DIRECTORY | O_CLOEXEC | (links == Links::Refuse ? O_NOFOLLOW : 0)));
}

int listEntries(const Handle &folder, std::vector<Entry> &entries)
{
    const int copy = openat(folder.number(), ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC); // is closed with the listing
    DIR *const listing = copy < 0 ? nullptr : fdopendir(copy);
    if (!listing)
        return errno;
    errno = 0; // readdir answers null at the end as well as for a failure
    while (const dirent *entry = readdir(listing)) {
        const std::string_view name = entry->d_name;
        if (name != "." && name != "..")
            entries.push_back({std::string(name), kindOf(*entry, folder)});
        errno = 0;
    }
    const int error = errno;
    closedir(listing);
    return error;
}

int copyFileOrLink(const Place &from, const Place &to)
{
    if (const int error = faultAt(FileOperations::Step::Read, from.path))
        return error;
    // Without waiting: somebody may have put a pipe under the name of a file.
    const Handle source(openat(from.folder, from.name, O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
    if (!source)
        return errno == ELOOP ? copyLink(from, to) : errno;
    struct stat status;
    if (fstat(source.number(), &status) != 0)
        return errno;
    if (!S_ISREG(status.st_mode))
        return EINVAL;

    if (const int error = faultAt(FileOperations::Step::Write, to.path))
        return error;
    const Handle target(openat(to.folder, to.name, O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW | O_CLOEXEC, 0600));
    if (!target)
        return errno;
    if (const int error = copyContents(source.number(), target.number()))
        return error;
    return copyAttributes(status, target);
}

int copyAttributes(const struct stat &from, const Handle &to)
{
    const timespec times[] = {from.st_atim, from.st_mtim};
    if (fchmod(to.number(), from.st_mode & Permissions) != 0 || futimens(to.number(), times) != 0)
        return errno;
    return 0;
}

int putInPlace(const Place &unfinished, const Place &final, FileOperations::Existing existing)
{
    if (const int error = faultAt(FileOperations::Step::Place, final.path))
        return error;
    const bool keep = existing == FileOperations::Existing::Keep;
    if (renameat2(unfinished.folder, unfinished.name, final.folder, final.name, keep ? RENAME_NOREPLACE : 0) == 0)
        return 0;
    // Some network file systems cannot promise to keep what exists: there it is asked beforehand.
    if (!keep || errno != EINVAL)
        return errno;
    if (faccessat(final.folder, final.name, F_OK, AT_SYMLINK_NOFOLLOW) == 0)
        return EEXIST;
    return renameat(unfinished.folder, unfinished.name, final.folder, final.name) == 0 ? 0 : errno;
}

int removeEntry(const Place &place, EntryKind kind)
{
    if (const int error = faultAt(FileOperations::Step::Remove, place.path))
        return error;
    const int flags = kind == EntryKind::Folder ? AT_REMOVEDIR : 0;
    if (unlinkat(place.folder, place.name, flags) == 0)
        return 0;
    // A folder without the right to write keeps its entries from everybody but the system's account.
    if (errno != EACCES || place.folder == AT_FDCWD || fchmod(place.folder, 0700) != 0)
        return errno;
    return unlinkat(place.folder, place.name, flags) == 0 ? 0 : errno;
}

} // namespace platform
