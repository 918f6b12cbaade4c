#pragma once

#include <QIcon>
#include <QList>
#include <QString>
#include <functional>

namespace toolkit {

enum class Band { Left, Scrolling, Right };
enum class SortOrder { None, Ascending, Descending };
enum class TotalKind { None, Sum, Minimum, Maximum, Average, Count };

// The order that a click on its header gives a column: the other way around or, with Ctrl held, none.
SortOrder orderAfterClick(SortOrder before, Qt::KeyboardModifiers modifiers);

struct BandedColumn
{
    QString tag; // the program's own name for the column
    QString caption; // may hold line breaks
    QIcon glyph;
    Band band = Band::Scrolling;
    int width = 100;
    int minimumWidth = 24;
    Qt::Alignment alignment = Qt::AlignLeft;
    SortOrder sort = SortOrder::None; // the mark in the header; sorting is the view's matter
    bool visible = true;
    // What the user may do with it.
    bool sizable = true;
    bool movable = true;
    bool hidable = true;
    bool filterable = false; // a filter button in the header
    bool filtered = false;
};

// The columns of a view. A column's number is its place in the order of creation and stays when it is moved;
// the order on the screen is kept beside it, one for each band.
class BandedColumns
{
public:
    // Both run after the change.
    BandedColumns(std::function<void()> changed, std::function<void(int column)> removed)
        : m_changed(std::move(changed))
        , m_removed(std::move(removed))
    {
    }

    int count() const { return int(m_columns.size()); }
    const BandedColumn &operator[](int column) const { return m_columns[column]; }
    // -1 when no column has this tag; case does not count.
    int find(const QString &tag) const;

    int add(const BandedColumn &column);
    // The numbers of later columns go down by one.
    void remove(int column);
    void clear();
    // For changes in one statement: columns.change(2).width = 80;
    BandedColumn &change(int column);

    // Places count within the band, hidden columns included.
    void move(int column, Band band, int place);
    QList<int> inBand(Band band) const;
    // All visible columns in the order on the screen.
    QList<int> visible() const;

private:
    QList<BandedColumn> m_columns;
    QList<int> m_order;
    std::function<void()> m_changed;
    std::function<void(int column)> m_removed;
};

} // namespace toolkit
