#pragma once

#include <QString>
#include <QVariant>

namespace toolkit {

// What a banded view shows: rows by their place on the screen's list, from 0, cells by row and column number.
// The view asks only for the rows that it shows.
class RowSource
{
public:
    virtual ~RowSource() = default;

    virtual int rowCount() const = 0;
    // Negative: the view's own row height.
    virtual int rowHeight(int) const { return -1; }
    virtual QString text(int row, int column) const = 0;
    // What a cell's editor paints from; most cells show their text only.
    virtual QVariant value(int row, int column) const { return text(row, column); }
    virtual QString footerText(int) const { return {}; }
};

} // namespace toolkit
