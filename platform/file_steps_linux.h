#pragma once

#include "file_operations.h"

#include <string>
#include <sys/stat.h>
#include <utility>
#include <vector>

// The system calls under FileOperations. Folders are worked in through their handles: nobody can slip a link
// into a path while it is being walked, and the system need not resolve long paths for each file.
namespace platform {

class Handle
{
public:
    explicit Handle(int number = -1)
        : m_number(number)
    {
    }
    Handle(Handle &&other) noexcept
        : m_number(std::exchange(other.m_number, -1))
    {
    }
    Handle &operator=(Handle &&other) noexcept
    {
        std::swap(m_number, other.m_number);
        return *this;
    }
    ~Handle();

    explicit operator bool() const { return m_number >= 0; }
    int number() const { return m_number; }

private:
    int m_number;
};

// A name in an open folder (or a path of the caller's), and the whole path for reports.
struct Place
{
    int folder;
    const char *name;
    const std::string &path;
};

enum class EntryKind { File, Folder, Special }; // a link counts as a file; pipes and sockets are special

struct Entry
{
    std::string name;
    EntryKind kind;
};

enum class Links { Follow, Refuse };

std::string systemPath(const QString &path);
FileOutcome failed(int error, const std::string &path);

Handle openFolder(const Place &place, Links links = Links::Refuse);

// These answer 0 or the system's error code.
int listEntries(const Handle &folder, std::vector<Entry> &entries);
int faultAt(FileOperations::Step step, const std::string &path);
int copyFileOrLink(const Place &from, const Place &to);
int copyAttributes(const struct stat &from, const Handle &to);
// Gives a finished copy its name.
int putInPlace(const Place &unfinished, const Place &final, FileOperations::Existing existing);
int removeEntry(const Place &place, EntryKind kind);

} // namespace platform
