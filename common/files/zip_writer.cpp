/*
 * Writes a folder tree into a zip archive. TreeWriter first walks the tree and only registers
 * entries; closing the archive then reads, packs and writes all of them at once. That happens
 * under a temporary folder, and the result is forced to the disk before it is moved to its real
 * name. A failure on the way raises an error, and the temporary folder is deleted in either case.
 */
#include "platform/file_operations.h"
#include "platform/unfinished_names.h"
#include "toolkit/core/error.h"
#include "zip_archive.h"
#include "zip_source.h"

#include <QDir>
#include <QScopeGuard>
#include <filesystem>
#include <zip.h>

using namespace platform;

namespace {

class TreeWriter
{
public:
    // ZIP_EXCL makes this fail when the file exists already, so that nothing is added to an old
    // archive.
    TreeWriter(const QString &archive, const QString &folder)
        : m_folder(folder.toStdString())
        , m_archive(zip_open(QFile::encodeName(archive).constData(), ZIP_CREATE | ZIP_EXCL, nullptr))
    {
        m_packer.failedAt = folder; // as long as no single file is to blame
        if (!m_archive)
            throw toolkit::Error(archive + QStringLiteral(": cannot be created"));
    }
    ~TreeWriter()
    {
        // Still set only when finish() was not reached or failed. Discarding frees the sources,
        // which refer to m_packer; that member is still alive here, as members go after this body.
        if (m_archive)
            zip_discard(m_archive);
    }

    void addAll()
    {
        std::error_code error;
        std::filesystem::recursive_directory_iterator entries(m_folder, error), end;
        for (; !error && entries != end; entries.increment(error)) {
            // Leaves out the whole subtree. The archive may be written into the very folder that
            // is being packed, and its temporary folder must not end up in it.
            if (isUnfinishedName(QString::fromStdString(entries->path().filename().string())))
                entries.disable_recursion_pending();
            else
                add(*entries);
        }
        if (error)
            throw toolkit::Error(QString::fromStdString(m_folder.string() + ": " + error.message()));
    }

    // Everything is read and written here.
    void finish()
    {
        // When closing fails, libzip keeps the archive open: the error text can still be read from
        // it and the destructor discards it. After success the pointer is dead and has to be
        // cleared.
        if (zip_close(m_archive) != 0)
            raise(m_packer.failedAt);
        m_archive = nullptr;
    }

private:
    void add(const std::filesystem::directory_entry &entry)
    {
        // For the folder /a/b the entry /a/b/c/d.txt becomes c/d.txt.
        const std::string name = entry.path().lexically_relative(m_folder).generic_string();
        zip_int64_t index = -1;
        quint32 type = 0100000;
        // Links have to be asked for first: the other two questions follow a link and would answer
        // for its target.
        if (entry.is_symlink()) {
            type = 0120000;
            index = addFile(name, textSource(std::filesystem::read_symlink(entry.path()).string()));
        } else if (entry.is_directory()) {
            type = 0040000;
            index = zip_dir_add(m_archive, name.c_str(), encodingOf(name));
        } else if (entry.is_regular_file()) {
            index = addFile(name, zipSourceOf(m_archive, entry.path(), m_packer));
        } else {
            return; // pipes and sockets hold nothing
        }
        if (index < 0)
            raise(QString::fromStdString(name));
        // The link's own permissions, not those of its target. The Unix mode goes into the upper
        // 16 bits: a regular file with 0755 has the mode 0100755, which is 0x81ED, and gets
        // 0x81ED0000.
        const auto permissions = quint32(entry.symlink_status().permissions()) & 0777;
        zip_file_set_external_attributes(m_archive, zip_uint64_t(index), 0, ZIP_OPSYS_UNIX, (type | permissions) << 16);
    }

    zip_source_t *textSource(const std::string &text)
    {
        // The buffer is read only on closing, long after the text is gone, hence the copy. The
        // last argument hands it to libzip, which releases it with free(), so it must come from
        // malloc().
        void *const copy = malloc(text.size());
        memcpy(copy, text.data(), text.size());
        return zip_source_buffer(m_archive, copy, text.size(), 1);
    }

    zip_int64_t addFile(const std::string &name, zip_source_t *source)
    {
        const zip_int64_t index = zip_file_add(m_archive, name.c_str(), source, encodingOf(name));
        // libzip takes over the source only when the entry was added; otherwise it still belongs
        // to us.
        if (index < 0)
            zip_source_free(source);
        else
            zip_set_file_compression(m_archive, zip_uint64_t(index), ZIP_CM_DEFLATE, zipCompressionLevel);
        return index;
    }

    // A name whose bytes are no text in UTF-8, from an older system perhaps, is kept as it is.
    static zip_flags_t encodingOf(const std::string &name)
    {
        // Bytes that are not valid UTF-8 turn into replacement characters and do not come back the
        // same.
        return QString::fromStdString(name).toStdString() == name ? ZIP_FL_ENC_UTF_8 : ZIP_FL_ENC_GUESS;
    }

    [[noreturn]] void raise(const QString &where)
    {
        throw toolkit::Error(where + QStringLiteral(": ") + QString::fromUtf8(zip_strerror(m_archive)));
    }

    std::filesystem::path m_folder;
    zip *m_archive;
    Packer m_packer;
};

// libzip makes no archive without entries.
void writeEmptyArchive(const QString &path)
{
    // The record that ends every zip archive, 4 + 18 = 22 bytes, here with no entries before it.
    QFile file(path);
    if (file.open(QIODevice::WriteOnly))
        file.write(QByteArray("PK\5\6") + QByteArray(18, '\0'));
}

} // namespace

void writeZipArchive(const QString &archive, const QString &folder)
{
    // libzip writes under a name of its own beside the archive: in a folder that is known to be unfinished.
    const QString unfinished = unfinishedPathFor(archive);
    QDir().mkpath(unfinished);
    // Also runs when an error is raised below, and after success clears away the emptied folder.
    const auto remove = qScopeGuard([&] { FileOperations::deleteTree(unfinished); });
    const QString written = unfinished + QStringLiteral("/zip");
    {
        TreeWriter writer(written, QDir::cleanPath(folder));
        writer.addAll();
        writer.finish();
    }
    if (!QFile::exists(written))
        writeEmptyArchive(written);
    // First the contents, then the name: after a crash the archive's name must not stand for a
    // file whose data never reached the disk. An older archive of that name stays untouched until
    // the move.
    FileOutcome placed = FileOperations::writeToDisk(written);
    if (placed)
        placed = FileOperations::moveFile(written, archive, FileOperations::Existing::Replace);
    if (!placed)
        throw toolkit::Error(archive + QStringLiteral(": ") + placed.errorText());
}
