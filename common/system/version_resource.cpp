/*
 * Reads the version resource out of a Windows program file and keeps its fixed numbers,
 * translations and texts. The resource is a tree of blocks: firstBlock cuts one off, blocksIn
 * walks through neighbours, and the constructor goes down the levels. Numbers behind the end read
 * as 0, which ends the loops over damaged data.
 */
#include "version_resource.h"

#include "platform/native_path.h"
#include "program_image.h"

#include <QtEndian>

namespace {

constexpr int VersionType = 16; // RT_VERSION
constexpr qsizetype FixedInfoSize = 52;

// A block of the resource: its key, a value and further blocks, each beginning at a multiple of four bytes.
struct Block
{
    QString key;
    QByteArray value;
    QByteArray children;
    qsizetype size = 0; // of all; 0 when there is none
};

qsizetype aligned(qsizetype offset)
{
    return (offset + 3) & ~qsizetype(3);
}

// The bytes are made unsigned first; a signed 0xb0 would fill the upper half with ones.
quint16 numberAt(const QByteArray &bytes, qsizetype offset)
{
    return offset + 2 <= bytes.size() ? quint16(quint8(bytes[offset]) | quint8(bytes[offset + 1]) << 8) : 0;
}

QString textAt(const QByteArray &bytes, qsizetype offset)
{
    QString text;
    for (quint16 c; (c = numberAt(bytes, offset)) != 0; offset += 2)
        text += QChar(c);
    return text;
}

// Three numbers of 16 bits come first: size of the whole, size of the value, and 1 for a text
// value; then the key with a closing zero. A size that does not exceed this header or goes past
// the bytes means no block.
Block firstBlock(const QByteArray &bytes)
{
    constexpr qsizetype HeaderSize = 6;
    Block block;
    const qsizetype size = numberAt(bytes, 0);
    if (size <= HeaderSize || size > bytes.size())
        return block;
    const QByteArray all = bytes.left(size);
    const bool valueIsText = numberAt(all, 4) == 1;
    // The size of a text is given in characters of two bytes, that of other values in bytes.
    const qsizetype valueSize = numberAt(all, 2) * (valueIsText ? 2 : 1);
    block.key = textAt(all, HeaderSize);
    // For "VS_VERSION_INFO", 15 characters and the zero take 32 bytes behind the header, which
    // ends at 38, so the value starts at 40.
    const qsizetype valueStart = aligned(HeaderSize + (block.key.size() + 1) * 2);
    block.value = all.mid(valueStart, valueSize);
    block.children = all.mid(aligned(valueStart + valueSize));
    block.size = size;
    return block;
}

std::vector<Block> blocksIn(QByteArray bytes)
{
    std::vector<Block> blocks;
    for (Block block = firstBlock(bytes); block.size > 0; block = firstBlock(bytes)) {
        bytes = bytes.mid(aligned(block.size));
        blocks.push_back(std::move(block));
    }
    return blocks;
}

// Reads without a check up to the eleventh number, which ends at byte 44; the constructor has made
// sure of 52. The order is that of the members of FixedInfo.
VersionResource::FixedInfo readFixedInfo(const QByteArray &bytes)
{
    const auto number = [&bytes](int index) { return qFromLittleEndian<quint32>(bytes.constData() + 4 * index); };
    const auto version = [&number](int index) { return quint64(number(index)) << 32 | number(index + 1); };
    return {version(2), version(4), number(6), number(7), number(9), number(10)};
}

QString hexadecimal(quint16 number)
{
    return QString::number(number, 16).rightJustified(4, u'0');
}

} // namespace

VersionResource::VersionResource(const QString &fileName)
{
    const QByteArray resource = resourceOfProgram(platform::NativePath::toNative(fileName), VersionType);
    const Block root = firstBlock(resource);
    if (root.value.size() < FixedInfoSize)
        return;
    m_exists = true;
    m_fixedInfo = readFixedInfo(root.value);
    for (const Block &part : blocksIn(root.children)) {
        for (const Block &entry : blocksIn(part.children)) {
            if (part.key == u"VarFileInfo") {
                // Language and code page, 0x0409 and 0x04b0, become "040904b0", the form in which
                // the tables of texts have their keys.
                for (qsizetype at = 0; at + 4 <= entry.value.size(); at += 4)
                    m_translations +=
                        hexadecimal(numberAt(entry.value, at)) + hexadecimal(numberAt(entry.value, at + 2));
            } else if (part.key == u"StringFileInfo") {
                for (const Block &text : blocksIn(entry.children))
                    m_texts.push_back({entry.key, text.key, textAt(text.value, 0)});
            }
        }
    }
}

QString VersionResource::fileVersion() const
{
    if (!m_exists)
        return {};
    QStringList numbers;
    for (const int shift : {48, 32, 16, 0})
        numbers += QString::number(m_fixedInfo.fileVersion >> shift & 0xffff);
    return numbers.join(u'.');
}

// Case is ignored because a file may write the key as "040904B0", while the translations are made
// here with small letters.
QString VersionResource::text(const QString &translation, const QString &name) const
{
    for (const Text &text : m_texts) {
        if (text.translation.compare(translation, Qt::CaseInsensitive) == 0
            && text.name.compare(name, Qt::CaseInsensitive) == 0)
            return text.value;
    }
    return {};
}
