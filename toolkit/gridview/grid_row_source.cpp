#include "grid_row_source.h"

#include "grid_view.h"
#include "toolkit/core/call_handler.h"

namespace toolkit {

const GridData &GridRowSource::data() const
{
    return m_view.data();
}

int GridRowSource::rowCount() const
{
    return data().rowCount();
}

QString GridRowSource::text(int row, int column) const
{
    return data().displayText(data().row(row).record, column);
}

QVariant GridRowSource::value(int row, int column) const
{
    return data().value(data().row(row).record, column);
}

QString GridRowSource::footerText(int column) const
{
    return data().footerText(column);
}

int GridRowSource::rowHeight(int row) const
{
    const int groupFooter = m_view.groupFooterHeight();
    if (!m_view.gridHandlers.cellHeight && groupFooter == 0)
        return -1;
    const int footers = groupFooter > 0 ? int(groupsEndingAt(row).size()) * groupFooter : 0;
    return ownHeight(row) + footers;
}

int GridRowSource::ownHeight(int row) const
{
    const GridRow shown = data().row(row);
    if (!m_view.gridHandlers.cellHeight || m_heightsFail || shown.isGroup)
        return m_view.defaultRowHeight();
    int highest = 0;
    m_heightsFail = !callHandler([&] {
        for (int column : m_view.columns().visible()) {
            int height = m_view.defaultRowHeight();
            m_view.gridHandlers.cellHeight(shown.record, column, height);
            highest = std::max(highest, height);
        }
    });
    return m_heightsFail ? m_view.defaultRowHeight() : highest;
}

std::vector<int> GridRowSource::groupsEndingAt(int row) const
{
    const GridRow last = data().row(row);
    std::vector<int> ending;
    if (last.isGroup && last.expanded)
        return ending;
    // What follows belongs to the groups above its own level, which go on.
    const int going = row + 1 < rowCount() ? data().row(row + 1).level : 0;
    int head = last.isGroup ? row : data().rows().parentOf(row);
    for (; head >= 0 && data().row(head).level >= going; head = data().rows().parentOf(head))
        ending.push_back(head);
    return ending;
}

} // namespace toolkit
