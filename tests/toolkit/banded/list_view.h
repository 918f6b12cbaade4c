/*
 * Supplies a complete small view for tests: a row source that makes up its texts from row and
 * column numbers, and a view that keeps the focus in two plain fields. The base class reads the
 * focus through focusedRow and focusedColumn and changes it through moveFocus.
 */
#pragma once

#include "toolkit/banded/banded_view.h"

#include <gtest/gtest.h>

// The plainest view that there can be: rows of texts, any of which may have the focus.
class ListRows : public toolkit::RowSource
{
public:
    int count = 100;
    std::function<int(int)> height;

    int rowCount() const override { return count; }
    int rowHeight(int row) const override
    {
        EXPECT_LT(row, count) << "asked for a row that is gone";
        // Without a height function -1 leaves the height to the view.
        return height ? height(row) : -1;
    }
    QString text(int row, int column) const override { return QStringLiteral("row %1 column %2").arg(row).arg(column); }
    QString footerText(int column) const override { return QString::number(column * 1000); }
};

class ListView : public toolkit::BandedView
{
public:
    explicit ListView(int columnCount = 5)
        : BandedView(source, nullptr)
    {
        for (int column = 0; column < columnCount; ++column) {
            toolkit::BandedColumn settings;
            settings.tag = settings.caption = QStringLiteral("C%1").arg(column);
            columns().add(settings);
        }
        resize(400, 300);
    }

    // Changing the count directly would leave the view unaware; rowsChanged tells it.
    void setCount(int count)
    {
        source.count = count;
        rowsChanged();
    }
    int focusedRow() const override { return row; }
    int focusedColumn() const override { return column; }

    ListRows source;
    int row = -1;
    int column = 0;

protected:
    void moveFocus(int newRow, int newColumn) override
    {
        row = newRow;
        // A negative column means that the focus keeps its column.
        if (newColumn >= 0)
            column = newColumn;
        showRow(row);
        showColumn(column);
        viewport()->update();
    }
};
