#pragma once

#include "toolkit/banded/row_source.h"

#include <vector>

namespace toolkit {

class GridView;
class GridData;

// The rows of a grid as a banded view reads them. A group's row answers with the values of its first record.
class GridRowSource : public RowSource
{
public:
    explicit GridRowSource(const GridView &view)
        : m_view(view)
    {
    }

    int rowCount() const override;
    int rowHeight(int row) const override;
    QString text(int row, int column) const override;
    QVariant value(int row, int column) const override;
    QString footerText(int column) const override;

    // Without the footers of groups.
    int ownHeight(int row) const;
    // The heads of the groups whose last row this is, the innermost first.
    std::vector<int> groupsEndingAt(int row) const;
    // The handler that tells heights has failed: it is not asked again until this is called.
    void askForHeights() { m_heightsFail = false; }

private:
    const GridData &data() const;

    const GridView &m_view;
    mutable bool m_heightsFail = false;
};

} // namespace toolkit
