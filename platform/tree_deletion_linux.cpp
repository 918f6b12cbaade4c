#include "file_operations.h"

#include "file_steps_linux.h"

#include <QDir>
#include <fcntl.h>
#include <unistd.h>

namespace platform::FileOperations {
namespace {

class TreeDeletion
{
public:
    explicit TreeDeletion(const QString &folder)
        : m_path(systemPath(folder))
    {
    }

    std::vector<FileOutcome> run(const Deletion &deletion)
    {
        const std::string path = m_path; // which grows during the walk
        const Place top{AT_FDCWD, path.c_str(), path};
        const Handle folder = openFolder(top);
        if (!folder) {
            report(errno);
            return m_left;
        }
        const bool spared = deleteEntries(folder, deletion.sparedFile);
        if (!deletion.keepFolder && !spared)
            report(removeEntry(top, EntryKind::Folder));
        return m_left;
    }

private:
    // Answers whether an entry was spared.
    bool deleteEntries(const Handle &folder, const QString &sparedFile = {})
    {
        bool spared = false;
        std::vector<Entry> entries;
        report(listEntries(folder, entries));
        for (const Entry &entry : entries) {
            if (!sparedFile.isEmpty() && entry.kind == EntryKind::File
                && sparedFile.compare(QFile::decodeName(entry.name.c_str()), Qt::CaseInsensitive) == 0) {
                spared = true;
                continue;
            }
            const size_t length = m_path.size();
            m_path += '/' + entry.name;
            deleteEntry({folder.number(), entry.name.c_str(), m_path}, entry.kind);
            m_path.resize(length);
        }
        return spared;
    }

    void deleteEntry(const Place &place, EntryKind kind)
    {
        if (kind == EntryKind::Folder) {
            const Handle folder = openFolder(place);
            if (!folder)
                return report(errno);
            deleteEntries(folder);
        }
        report(removeEntry(place, kind));
    }

    void report(int error)
    {
        if (error && error != ENOENT)
            m_left.push_back(failed(error, m_path));
    }

    std::string m_path; // grows and shrinks with the walk
    std::vector<FileOutcome> m_left;
};

} // namespace

std::vector<FileOutcome> deleteTree(const QString &folder, const Deletion &deletion)
{
    const QString path = QDir::cleanPath(folder);
    // An empty text would mean the current folder.
    if (path.isEmpty() || QDir(path).isRoot())
        return {{FileProblem::Other, EINVAL, path}};
    if (QFileInfo(path).isSymLink() && !deletion.keepFolder) {
        const FileOutcome removed = deleteFile(path, ReadOnly::Override);
        return removed ? std::vector<FileOutcome>() : std::vector{removed};
    }
    return TreeDeletion(path).run(deletion);
}

} // namespace platform::FileOperations
