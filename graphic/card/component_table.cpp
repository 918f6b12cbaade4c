#include "component_table.h"

#include "common/widgets/label.h"
#include "graphic/components/grid/db_grid.h"

#include <algorithm>
#include <vector>

const ComponentKind *findComponentKind(const QString &tag)
{
    static const std::vector<ComponentKind> kinds = {
        {QStringLiteral("MAT"), SchMatrix, [](QWidget *page) { return new tSchedaDbGrid(page); }},
        {QStringLiteral("LAB"), SchLabel, [](QWidget *page) { return new tSchedaLabel(page); }},
    };
    const auto found =
        std::find_if(kinds.begin(), kinds.end(), [&](const ComponentKind &kind) { return kind.tag == tag; });
    return found == kinds.end() ? nullptr : &*found;
}
