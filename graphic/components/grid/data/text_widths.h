#pragma once

#include <QFontMetrics>
#include <array>

// Widths of very many texts in one font: adds up those of the characters, without their kerning.
class TextWidths
{
public:
    explicit TextWidths(const QFont &font)
        : m_metrics(font)
    {
        for (int code = 0; code < int(m_widths.size()); ++code)
            m_widths[size_t(code)] = m_metrics.horizontalAdvance(QChar(code));
    }

    int width(QStringView text) const
    {
        int width = 0;
        for (const QChar c : text) {
            const size_t code = c.unicode();
            width += code < m_widths.size() ? m_widths[code] : m_metrics.horizontalAdvance(c);
        }
        return width;
    }

private:
    QFontMetrics m_metrics;
    std::array<int, 256> m_widths;
};
