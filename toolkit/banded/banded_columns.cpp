#include "banded_columns.h"

namespace toolkit {

SortOrder orderAfterClick(SortOrder before, Qt::KeyboardModifiers modifiers)
{
    if (modifiers & Qt::ControlModifier)
        return SortOrder::None;
    return before == SortOrder::Ascending ? SortOrder::Descending : SortOrder::Ascending;
}

int BandedColumns::find(const QString &tag) const
{
    for (int column = 0; column < count(); ++column) {
        if (m_columns[column].tag.compare(tag, Qt::CaseInsensitive) == 0)
            return column;
    }
    return -1;
}

int BandedColumns::add(const BandedColumn &column)
{
    m_columns.append(column);
    m_order.append(count() - 1);
    m_changed();
    return count() - 1;
}

void BandedColumns::remove(int column)
{
    m_columns.removeAt(column);
    m_order.removeOne(column);
    for (int &other : m_order)
        other -= other > column ? 1 : 0;
    m_removed(column);
    m_changed();
}

void BandedColumns::clear()
{
    while (count() > 0)
        remove(count() - 1);
}

BandedColumn &BandedColumns::change(int column)
{
    m_changed();
    return m_columns[column];
}

void BandedColumns::move(int column, Band band, int place)
{
    m_order.removeOne(column);
    m_columns[column].band = band;
    const QList<int> others = inBand(band);
    m_order.insert(place < others.size() ? m_order.indexOf(others[qMax(0, place)]) : m_order.size(), column);
    m_changed();
}

QList<int> BandedColumns::inBand(Band band) const
{
    QList<int> columns;
    for (int column : m_order) {
        if (m_columns[column].band == band)
            columns.append(column);
    }
    return columns;
}

QList<int> BandedColumns::visible() const
{
    QList<int> columns;
    for (Band band : {Band::Left, Band::Scrolling, Band::Right}) {
        for (int column : m_order) {
            if (m_columns[column].band == band && m_columns[column].visible)
                columns.append(column);
        }
    }
    return columns;
}

} // namespace toolkit
