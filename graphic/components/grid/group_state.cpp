// Which groups are open, as a text that outlives the data: entries divided by "|", each with the value of the group and
// those of the groups around it, "CIT=Roma;NAZ=IT".
#include "data/column_code.h"
#include "db_grid.h"

#include <algorithm>

namespace {

const QString NoneOpen = QStringLiteral("*NONE");

} // namespace

QString tSchedaDbGrid::groupKey(int row) const
{
    QStringList pairs;
    for (int group = row; group >= 0; group = data().rows().parentOf(group)) {
        const toolkit::GridRow shown = data().row(group);
        const int column = data().groupedItems().at(size_t(shown.level));
        pairs << codeOfField(columns()[column].tag) + QLatin1Char('=')
                + data().displayText(shown.record, column).simplified();
    }
    return pairs.join(QLatin1Char(';'));
}

QString tSchedaDbGrid::groupState() const
{
    QStringList open;
    for (int row = data().rowCount() - 1; row >= 0; --row) {
        if (data().row(row).isGroup && data().row(row).expanded)
            open << groupKey(row);
    }
    return open.isEmpty() ? NoneOpen : open.join(QLatin1Char('|'));
}

void tSchedaDbGrid::applyGroupState(const QString &state)
{
    QSet<QString> open;
    for (const QString &entry : state.split(QLatin1Char('|'))) {
        QStringList pairs = entry.split(QLatin1Char(';'));
        for (QString &pair : pairs) {
            if (pair.startsWith(QLatin1Char('_')))
                pair.remove(0, 1);
        }
        // Who shows an open group has opened those around it.
        for (; !pairs.isEmpty(); pairs.removeFirst())
            open.insert(pairs.join(QLatin1Char(';')));
    }
    data().collapseAll();
    for (int row = 0; row < data().rowCount(); ++row) {
        if (data().row(row).isGroup && open.contains(groupKey(row)))
            data().setExpanded(row, true);
    }
}

// Brings all groups down to a level into sight, and closes those below it.
void tSchedaDbGrid::openDownTo(int level)
{
    const toolkit::GridUpdate update(data());
    data().collapseAll();
    for (int row = 0; row < data().rowCount(); ++row) {
        if (data().row(row).isGroup && data().row(row).level < level)
            data().setExpanded(row, true);
    }
}

void tSchedaDbGrid::CollapseOneLevel()
{
    int deepest = -1;
    for (int row = 0; row < data().rowCount(); ++row) {
        if (data().row(row).isGroup && data().row(row).expanded)
            deepest = std::max(deepest, data().row(row).level);
    }
    if (deepest >= 0)
        openDownTo(deepest);
}

void tSchedaDbGrid::ExpandOneLevel()
{
    int shallowest = int(data().groupedItems().size());
    for (int row = 0; row < data().rowCount(); ++row) {
        if (data().row(row).isGroup && !data().row(row).expanded)
            shallowest = std::min(shallowest, data().row(row).level);
    }
    openDownTo(shallowest + 1);
}
