/*
 * Unpacks a zip archive entry by entry with libzip. The constructor opens it and lists the entries
 * in libzip's order, so a position in that list is also the index that libzip expects. extract
 * checks the name and type, makes the folders, and has the content written under an unfinished
 * name that is moved into place at the end. Failures leave as toolkit::Error.
 */
#include "zip_archive.h"

#include "platform/file_operations.h"
#include "platform/unfinished_names.h"
#include "toolkit/core/error.h"

#include <QDateTime>
#include <QDir>
#include <QRegularExpression>
#include <QScopeGuard>
#include <zip.h>

namespace {

using namespace platform;

constexpr quint32 UnixFileType = 0170000, UnixLink = 0120000, UnixExecute = 0100;

// What the archive says of the file's permissions and type; 0 when it comes from a system without them.
quint32 unixMode(zip *archive, qsizetype entry)
{
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(archive, zip_uint64_t(entry), 0, &system, &attributes);
    // The upper 16 bits hold the Unix mode, such as 0100755 for an executable file. If the call
    // fails, system stays 0, which is not Unix, and the answer is 0.
    return system == ZIP_OPSYS_UNIX ? attributes >> 16 : 0;
}

// "/a", "C:a" and "a/../b" lead out, while "a..b" does not, because only a whole part ".." counts.
// Names must already have "/" as separator.
bool leadsOut(const QString &name)
{
    static const QRegularExpression absolute(QStringLiteral("^(/|[A-Za-z]:)"));
    return absolute.match(name).hasMatch() || name.split(u'/').contains(QStringLiteral(".."));
}

void raise(const FileOutcome &outcome)
{
    if (!outcome)
        throw toolkit::Error(outcome.path + QStringLiteral(": ") + outcome.errorText());
}

} // namespace

ZipArchive::ZipArchive(const QString &path)
    : m_path(path)
{
    int code = 0;
    m_archive = zip_open(QFile::encodeName(path).constData(), ZIP_RDONLY, &code);
    if (!m_archive) {
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        // Frees the error after its text has been copied into the exception.
        const auto free = qScopeGuard([&] { zip_error_fini(&error); });
        throw toolkit::Error(path + QStringLiteral(": ") + QString::fromUtf8(zip_error_strerror(&error)));
    }
    const zip_int64_t count = zip_get_num_entries(m_archive, 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        QString name = QString::fromUtf8(zip_get_name(m_archive, zip_uint64_t(i), ZIP_FL_ENC_GUESS));
        // leadsOut and the test for folders know only "/", so "a\b" has to become "a/b" first.
        name.replace(u'\\', u'/');
        m_entries.push_back({name, name.endsWith(u'/')});
    }
}

ZipArchive::~ZipArchive()
{
    // Closes the archive without writing to it.
    zip_discard(m_archive);
}

void ZipArchive::extract(qsizetype entry, const QString &folder)
{
    const QString name = m_entries.at(entry).name;
    // Refused before anything is created on disk. A link could send later entries to a place
    // outside the folder.
    if (leadsOut(name) || (unixMode(m_archive, entry) & UnixFileType) == UnixLink)
        throw toolkit::Error(m_path + QStringLiteral(": entry refused: ") + name);

    const QString path = QDir::cleanPath(folder + u'/' + name);
    // In the folder "out", both the file "a/b/c.txt" and the folder "a/b/" give "out/a/b".
    const QString parent = m_entries.at(entry).isFolder ? path : QFileInfo(path).path();
    if (parent != m_lastFolder)
        makeFolders(folder, parent);
    // Remembered only after makeFolders succeeded; the next entry of the same folder then skips
    // the walk.
    m_lastFolder = parent;
    if (!m_entries.at(entry).isFolder)
        writeFile(entry, path);
}

// Goes down one part at a time, "out/a" and then "out/a/b", because mkpath alone would follow a
// link on the way. Links are refused only below the starting folder.
void ZipArchive::makeFolders(const QString &from, const QString &to)
{
    QDir().mkpath(from);
    QString path = from;
    for (const QString &part : QDir(from).relativeFilePath(to).split(u'/')) {
        path += u'/' + part;
        const QFileInfo info(path);
        // Somebody may have put a link in the way.
        if (info.isSymLink() || (!info.isDir() && !QDir().mkdir(path)))
            throw toolkit::Error(path + QStringLiteral(": cannot be made a folder"));
    }
}

void ZipArchive::writeFile(qsizetype entry, const QString &path)
{
    const auto failed = [&](const QString &why) {
        return toolkit::Error(m_path + QStringLiteral(": ") + m_entries.at(entry).name + QStringLiteral(": ") + why);
    };
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> source(
        zip_fopen_index(m_archive, zip_uint64_t(entry), 0), &zip_fclose);
    if (!source)
        throw failed(QString::fromUtf8(zip_strerror(m_archive)));

    const QString unfinished = unfinishedPathFor(path);
    QFile file(unfinished);
    // Removes the partial file on every failure. After a successful move nothing has the
    // unfinished name any more, and the call has no effect.
    const auto remove = qScopeGuard([&] { file.remove(); });
    // NewOnly fails if the name is taken, so nothing existing is written through. Unbuffered lets
    // a full disk show in the result of write().
    if (!file.open(QIODevice::WriteOnly | QIODevice::NewOnly | QIODevice::Unbuffered))
        throw failed(file.errorString());
    QByteArray buffer(256 * 1024, Qt::Uninitialized);
    zip_int64_t size = 0;
    // Reads up to 256 KiB a round, so 600 KiB take at least three. Zero is the end, and a negative
    // size is an error, told apart after the loop.
    while ((size = zip_fread(source.get(), buffer.data(), zip_uint64_t(buffer.size()))) > 0) {
        if (file.write(buffer.constData(), size) != size)
            throw failed(file.errorString());
    }
    if (size < 0)
        throw failed(QString::fromUtf8(zip_file_strerror(source.get())));

    zip_stat_t status;
    // The time can be set only while the file is open.
    if (zip_stat_index(m_archive, zip_uint64_t(entry), 0, &status) == 0 && status.valid & ZIP_STAT_MTIME)
        file.setFileTime(QDateTime::fromSecsSinceEpoch(status.mtime), QFileDevice::FileModificationTime);
    // Of the archive's permissions only the owner's execute bit counts: 0700 and 0755 both make
    // the file executable for everyone.
    if (unixMode(m_archive, entry) & UnixExecute)
        file.setPermissions(file.permissions() | QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther);
    // Closed before the move, as Windows may refuse to move an open file.
    file.close();
    if (FileOperations::isReadOnly(path))
        raise(FileOperations::setReadOnly(path, false));
    // Comes last, so an entry that cannot be read or written in full leaves the contents of an
    // older file at this path alone.
    raise(FileOperations::moveFile(unfinished, path, FileOperations::Existing::Replace));
}
