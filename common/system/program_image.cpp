#include "program_image.h"

#include <QFile>
#include <QtEndian>

namespace {

constexpr qint64 LargestResources = 64 << 20;

// Bytes of a file that may be broken: numbers behind their end are 0.
struct Bytes
{
    QByteArray bytes;

    template<typename Number>
    Number at(qint64 offset) const
    {
        const bool inside = offset >= 0 && offset + qint64(sizeof(Number)) <= bytes.size();
        return inside ? qFromLittleEndian<Number>(bytes.constData() + offset) : Number(0);
    }
    quint16 word(qint64 offset) const { return at<quint16>(offset); }
    quint32 number(qint64 offset) const { return at<quint32>(offset); }
};

// The part of a file that holds its resources, with the address that its bytes have in the running program.
struct ResourceSection
{
    Bytes content;
    quint32 address = 0;
};

ResourceSection readResourceSection(QFile &file)
{
    const Bytes headers{file.read(4096)};
    const quint32 signature = headers.number(0x3c);
    if (!headers.bytes.startsWith("MZ") || headers.number(signature) != 0x4550) // "PE"
        return {};
    const quint32 optionalHeader = signature + 24;
    const bool is64Bit = headers.word(optionalHeader) == 0x20b;
    const quint32 resources = headers.number(optionalHeader + (is64Bit ? 112 : 96) + 2 * 8);
    const quint32 sections = optionalHeader + headers.word(signature + 20);
    for (int i = 0; i < headers.word(signature + 6); ++i) {
        const quint32 section = sections + 40 * i;
        const quint32 address = headers.number(section + 12);
        const quint32 size = headers.number(section + 16);
        if (resources == 0 || resources != address || size > LargestResources)
            continue;
        file.seek(headers.number(section + 20));
        return {{file.read(size)}, address};
    }
    return {};
}

// Where the entry with this number leads, or the first entry for 0. Folders have the highest bit set.
quint32 entryOf(const Bytes &content, quint32 folder, quint32 wanted)
{
    const int entries = content.word(folder + 12) + content.word(folder + 14);
    for (int i = 0; i < entries; ++i) {
        const quint32 entry = folder + 16 + 8 * i;
        if (wanted == 0 || content.number(entry) == wanted)
            return content.number(entry + 4);
    }
    return 0;
}

} // namespace

QByteArray resourceOfProgram(const QString &path, int type)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const ResourceSection section = readResourceSection(file);
    const Bytes &content = section.content;

    // Resources stand in folders by type, name and language.
    constexpr quint32 Folder = 0x80000000;
    quint32 place = entryOf(content, 0, quint32(type));
    for (int level = 0; level < 2 && place & Folder; ++level)
        place = entryOf(content, place & ~Folder, 0);
    if (place == 0 || place & Folder)
        return {};
    return content.bytes.mid(qint64(content.number(place)) - section.address, content.number(place + 4));
}
