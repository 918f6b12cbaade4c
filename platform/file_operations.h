#pragma once

#include <QString>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <vector>

namespace platform {

// Why a file could not be handled, told apart as far as callers act on it differently.
enum class FileProblem {
    None,
    Missing,
    Exists, // the target is there and was not to be replaced
    ReadOnly, // the file's own attribute forbids it
    Locked, // in use or refused to this account: may succeed after a restart
    Other
};

struct FileOutcome
{
    FileProblem problem = FileProblem::None;
    int systemError = 0;
    QString path; // what it failed on

    explicit operator bool() const { return problem == FileProblem::None; }
    QString errorText() const; // the system's words
};

// Copies, moves and deletes files and folders. What is written grows under a temporary name and gets its own
// when it is complete, so a process that is killed leaves nothing half-written behind (and the next one clears
// the rest away). Links are copied, replaced and deleted as links, never followed; only the folders that the
// caller names himself for a copy may be reached through one. Copies keep contents, times and permissions and
// belong to the account that makes them.
namespace FileOperations {

enum class Existing { Keep, Replace };
enum class ReadOnly { Refuse, Override };

FileOutcome copyFile(const QString &source, const QString &target, Existing existing = Existing::Keep);
FileOutcome moveFile(const QString &source, const QString &target, Existing existing = Existing::Keep);
FileOutcome deleteFile(const QString &path, ReadOnly readOnly = ReadOnly::Refuse);

// Waits until the file would outlive a power failure: before its source is deleted.
FileOutcome writeToDisk(const QString &path);

// Opens any file for reading: on some systems names are bytes, which need not make a text. Null when that fails.
std::FILE *openForReading(const std::filesystem::path &path);

bool isReadOnly(const QString &path);
FileOutcome setReadOnly(const QString &path, bool readOnly);

// Copies the contents of a folder. An existing target keeps what the source does not hold; files of the same
// name are replaced, read-only ones too. Stops at the first failure.
FileOutcome copyTree(const QString &source, const QString &target);
// The target must not exist yet.
FileOutcome moveTree(const QString &source, const QString &target);

struct Deletion
{
    bool keepFolder = false; // only empties it
    QString sparedFile = {}; // a name that stays when it stands directly in the folder, and the folder with it
};
// Deletes all it can, read-only files too, and answers what is left and why; a missing folder is no failure.
// Of a link only the link itself goes: resolve it first when the folder behind it is meant.
std::vector<FileOutcome> deleteTree(const QString &folder, const Deletion &deletion = {});

// For tests: asked before each step; an error code other than 0 makes the step fail with it. Set it while
// no operation runs.
enum class Step { Read, Write, Place, Remove, ChangeAttribute };
using Fault = std::function<int(Step step, const QString &path)>;
void setFault(Fault fault);
const Fault &fault();

} // namespace FileOperations

} // namespace platform
