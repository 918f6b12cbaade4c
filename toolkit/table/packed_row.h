#pragma once

#include <QByteArray>
#include <cstring>
#include <memory>
#include <vector>

namespace toolkit {

// The cells of one record in a single block of memory: where each cell starts and the last one ends, then their
// bytes. Tables hold hundreds of thousands of cells, and a string object for each would take several times more.
class PackedRow
{
public:
    PackedRow() = default;
    explicit PackedRow(const std::vector<QByteArray> &cells)
    {
        quint32 end = quint32((cells.size() + 1) * sizeof(quint32));
        std::vector<quint32> starts{end};
        for (const QByteArray &cell : cells)
            starts.push_back(end += quint32(cell.size()));

        m_block = std::make_unique_for_overwrite<char[]>(end);
        std::memcpy(m_block.get(), starts.data(), starts.front());
        for (std::size_t i = 0; i < cells.size(); ++i)
            std::memcpy(m_block.get() + starts[i], cells[i].constData(), std::size_t(cells[i].size()));
    }

    QByteArrayView cell(int index) const
    {
        if (!m_block)
            return {};
        const auto *starts = reinterpret_cast<const quint32 *>(m_block.get());
        return QByteArrayView(m_block.get() + starts[index], m_block.get() + starts[index + 1]);
    }

private:
    std::unique_ptr<char[]> m_block;
};

} // namespace toolkit
