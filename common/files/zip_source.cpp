/*
 * Feeds files to libzip as a source that answers its commands one by one. A file of up to 4 MB is
 * read and deflated whole on opening and then handed over as finished data, while a larger one is
 * passed on as it is read and left to libzip to compress. The buffers and the compressor lie in
 * the Packer that all sources of an archive share, so what one source has packed lasts only until
 * the next one is opened. A failure leaves its code in the source and the file's name in the
 * Packer, where the caller finds it.
 */
#include "zip_source.h"

#include "platform/file_operations.h"

#include <QFile>
#include <cerrno>
#include <libdeflate.h>
#include <zip.h>

namespace {

// In bytes: a file of exactly 4194304 is still packed here, one byte more goes to libzip.
constexpr zip_uint64_t SmallFile = 4 << 20;

class FileSource
{
public:
    FileSource(const std::filesystem::path &path, Packer &packer)
        : m_path(path)
        , m_packer(packer)
    {
        // The method is always filled in but marked valid only for small files, and that mark is
        // what isPackedHere() goes by later. With it libzip sees deflated data; without it, plain
        // contents. A file that is missing counts as size 0, so it takes the small way and fails
        // on opening.
        zip_error_init(&m_error);
        zip_stat_init(&m_status);
        std::error_code missing; // shows when the file is opened
        const auto changed = std::filesystem::last_write_time(path, missing);
        const auto size = std::filesystem::file_size(path, missing);
        m_status.size = missing ? 0 : size;
        m_status.mtime = std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(changed));
        m_status.comp_method = ZIP_CM_DEFLATE;
        m_status.valid = ZIP_STAT_SIZE | ZIP_STAT_MTIME;
        if (m_status.size <= SmallFile)
            m_status.valid |= ZIP_STAT_COMP_METHOD;
    }
    ~FileSource() { zip_error_fini(&m_error); }

    // libzip knows only a plain function and a pointer; this leads back to the object.
    static zip_int64_t callback(void *object, void *data, zip_uint64_t size, zip_source_cmd_t command)
    {
        return static_cast<FileSource *>(object)->answer(data, size, command);
    }

private:
    zip_int64_t answer(void *data, zip_uint64_t size, zip_source_cmd_t command)
    {
        switch (command) {
        case ZIP_SOURCE_OPEN:
            return open() ? 0 : failed(ZIP_ER_OPEN);
        case ZIP_SOURCE_READ:
            return read(static_cast<char *>(data), qint64(size));
        case ZIP_SOURCE_CLOSE:
            m_file.close();
            return 0;
        case ZIP_SOURCE_STAT:
            memcpy(data, &m_status, sizeof m_status);
            return sizeof m_status;
        case ZIP_SOURCE_ERROR:
            return zip_error_to_data(&m_error, data, size);
        // libzip owns the source and ends its life with this command, so the object has to come
        // from new and must not be touched afterwards.
        case ZIP_SOURCE_FREE:
            delete this;
            return 0;
        // Seeking is not offered, so the data is read once from front to end. The -1 ends the
        // list.
        case ZIP_SOURCE_SUPPORTS:
            return zip_source_make_command_bitmap(ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE, ZIP_SOURCE_STAT,
                ZIP_SOURCE_ERROR, ZIP_SOURCE_FREE, -1);
        default:
            return failed(ZIP_ER_OPNOTSUPP);
        }
    }

    bool isPackedHere() const { return m_status.valid & ZIP_STAT_COMP_METHOD; }

    bool open()
    {
        // The QFile takes over the handle, so that closing it on ZIP_SOURCE_CLOSE closes the file
        // too.
        std::FILE *const file = platform::FileOperations::openForReading(m_path);
        if (!file || !m_file.open(file, QIODevice::ReadOnly | QIODevice::Unbuffered, QFile::AutoCloseHandle))
            return false;
        return !isPackedHere() || pack();
    }

    bool pack()
    {
        QByteArray &contents = m_packer.contents, &packed = m_packer.packed;
        contents = m_file.readAll();
        if (m_file.error() != QFile::NoError)
            return false;
        // Room for the worst case, so that the compressor cannot run out of it. The true length is
        // in comp_size, and bytes of the buffer beyond it mean nothing.
        packed.resize(qsizetype(libdeflate_deflate_compress_bound(m_packer.compressor.get(), size_t(contents.size()))));
        m_status.comp_size = libdeflate_deflate_compress(m_packer.compressor.get(), contents.constData(),
            size_t(contents.size()), packed.data(), size_t(packed.size()));
        // Taken again from what was read, since the file may have changed its size since the
        // constructor looked. Sum and packed size become valid only now.
        m_status.size = zip_uint64_t(contents.size());
        m_status.crc = libdeflate_crc32(0, contents.constData(), size_t(contents.size()));
        m_status.valid |= ZIP_STAT_COMP_SIZE | ZIP_STAT_CRC;
        m_handedOver = 0;
        return true;
    }

    zip_int64_t read(char *data, qint64 size)
    {
        if (!isPackedHere()) {
            const qint64 count = m_file.read(data, size);
            return count >= 0 ? count : failed(ZIP_ER_READ);
        }
        // With 10000 packed bytes and requests of 8192 this gives 8192, then 1808, then 0, which
        // libzip takes as the end.
        size = std::min(size, qint64(m_status.comp_size) - m_handedOver);
        memcpy(data, m_packer.packed.constData() + m_handedOver, size_t(size));
        m_handedOver += size;
        return size;
    }

    zip_int64_t failed(int code)
    {
        // errno comes first, before the conversion of the name can change it.
        zip_error_set(&m_error, code, errno);
        m_packer.failedAt = QString::fromStdString(m_path.string());
        return -1;
    }

    std::filesystem::path m_path;
    QFile m_file;
    Packer &m_packer;
    zip_stat_t m_status;
    zip_error_t m_error;
    qint64 m_handedOver = 0;
};

} // namespace

Packer::Packer()
    : compressor(libdeflate_alloc_compressor(zipCompressionLevel), &libdeflate_free_compressor)
{
}

// The file is opened only when the archive is closed, so the Packer has to live until then.
zip_source *zipSourceOf(zip *archive, const std::filesystem::path &file, Packer &packer)
{
    return zip_source_function(archive, &FileSource::callback, new FileSource(file, packer));
}
