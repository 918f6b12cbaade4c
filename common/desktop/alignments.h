/*
 * Maps words to layout edges and text alignments by comparing them as a whole. An unknown or empty
 * word gives a default instead of an error: None for an edge, left for an alignment.
 */
#pragma once

#include "toolkit/layout/align_layout.h"

// Documents name edges and alignments with English words, in any case of letters.

inline toolkit::AlignLayout::Edge UI_StrToAlign(const QString &text)
{
    using toolkit::AlignLayout;
    const std::pair<const char *, AlignLayout::Edge> edges[] = {{"TOP", AlignLayout::Top},
        {"BOTTOM", AlignLayout::Bottom}, {"LEFT", AlignLayout::Left}, {"RIGHT", AlignLayout::Right},
        {"CLIENT", AlignLayout::Client}};
    for (const auto &[name, edge] : edges) {
        if (text.compare(QLatin1String(name), Qt::CaseInsensitive) == 0)
            return edge;
    }
    return AlignLayout::None;
}

// The result holds a horizontal flag only; a vertical one is left to the caller.
inline Qt::Alignment UI_StrToAlignment(const QString &text)
{
    if (text.compare(QLatin1String("RIGHT"), Qt::CaseInsensitive) == 0)
        return Qt::AlignRight;
    return text.compare(QLatin1String("CENTER"), Qt::CaseInsensitive) == 0 ? Qt::AlignHCenter : Qt::AlignLeft;
}
