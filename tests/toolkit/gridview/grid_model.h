/*
 * Keeps records, cursor, edit state, grouping, sorting and one equality filter as plain fields,
 * and derives the shown rows, their order and the sum from them on each call, without a cache.
 * Insert, edit, post and cancel change the fields; rows() then takes the order from
 * visibleRecords() and the group rows from path() and isOpen(). Records are addressed by index, so
 * code that erases one from outside has to set the cursor again. An edit works on a copy of the
 * cells, and until post() the filter, the order and the sum go by the stored ones.
 */
#pragma once

#include "toolkit/gridview/grid_data.h"

#include <QStringList>
#include <map>
#include <set>

// What a grid of small texts should show, worked out anew each time in the most obvious way.
struct GridModel
{
    struct Record
    {
        qint64 key = 0; // 0 while it is new
        std::map<int, QString> cells; // by item; item 0 is the key
    };

    std::vector<Record> records;
    // Only post() raises it, so the first record gets key 1 and the key of a removed record does
    // not come back.
    qint64 lastKey = 0;
    int cursor = -1;

    bool editing = false;
    bool modified = false;
    std::map<int, QString> edited; // rows keep their places until it is posted
    // A key and not an index, so that cancel() can look the old record up again; 0 leads it to -1.
    qint64 beforeInsert = 0;

    std::vector<int> groups;
    std::vector<toolkit::SortKey> sorting;
    int filterItem = -1;
    QString filterValue;
    // The state of the groups that are not in exceptions; those in it have the opposite one.
    bool expanded = false;
    std::set<QString> exceptions;

    QString cell(int record, int item) const
    {
        const Record &r = records.at(std::size_t(record));
        if (item > 0)
            return r.cells.at(item);
        // Padded so that comparing texts orders keys as numbers: a bare "10" would stand before
        // "9", but with the blanks in front 9 comes first.
        return r.key ? QString::number(r.key).rightJustified(8) : QString();
    }

    int recordOfKey(qint64 key) const
    {
        const auto found =
            std::find_if(records.begin(), records.end(), [key](const Record &r) { return r.key == key; });
        return found == records.end() || key == 0 ? -1 : int(found - records.begin());
    }

    void insert()
    {
        const int neighbour = cursor >= 0 && passes(cursor) ? cursor : -1;
        beforeInsert = cursor < 0 ? 0 : records[std::size_t(cursor)].key;
        Record fresh;
        for (int item = 1; item <= 3; ++item) {
            // In a grouped grid the new record joins the group of the record under the cursor,
            // unless the filter hides that one.
            const bool isGrouped = std::count(groups.begin(), groups.end(), item) > 0;
            fresh.cells[item] = isGrouped && neighbour >= 0 ? cell(neighbour, item) : QString();
        }
        records.push_back(fresh);
        // A new record is the last one, and cancel() relies on that when it drops it with
        // pop_back().
        cursor = int(records.size()) - 1;
        edit();
        open(cursor);
    }

    void edit()
    {
        editing = true;
        modified = false;
        edited = records[std::size_t(cursor)].cells;
    }

    void post()
    {
        if (!editing)
            return;
        Record &record = records[std::size_t(cursor)];
        // Stored before passes() and open() are asked, since both read the stored cells.
        record.cells = edited;
        if (!record.key)
            record.key = ++lastKey;
        editing = false;
        if (passes(cursor))
            open(cursor); // the user goes on seeing it
    }

    void cancel()
    {
        if (!editing)
            return;
        editing = false;
        if (records[std::size_t(cursor)].key == 0) {
            records.pop_back();
            cursor = recordOfKey(beforeInsert);
        }
    }

    // An edit without a change is cancelled, so an untouched new record disappears. With no edit
    // both ways return at once, and an old value of modified does no harm.
    void finishEditing() { modified ? post() : cancel(); }

    void sort(int item, toolkit::SortOrder order)
    {
        const auto known =
            std::find_if(sorting.begin(), sorting.end(), [item](const auto &key) { return key.item == item; });
        if (known == sorting.end())
            sorting.push_back({item, order});
        else
            known->order = order;
        // None is entered like any other order and erased here; an item that stays keeps its place
        // among the keys.
        std::erase_if(sorting, [](const auto &key) { return key.order == toolkit::SortOrder::None; });
    }

    bool passes(int record) const { return filterItem < 0 || cell(record, filterItem) == filterValue; }

    // Below 0 when a stands before b by this item.
    int compare(int a, int b, int item) const
    {
        const auto known =
            std::find_if(sorting.begin(), sorting.end(), [item](const auto &key) { return key.item == item; });
        const int order = cell(a, item).compare(cell(b, item));
        // Groups are compared here too, so a descending key on a grouped item turns its groups
        // round; without a key the order is ascending.
        return known != sorting.end() && known->order == toolkit::SortOrder::Descending ? -order : order;
    }

    std::vector<int> visibleRecords() const
    {
        std::vector<int> result;
        for (int record = 0; record < int(records.size()); ++record) {
            // The record being edited stays visible even if its stored cells do not pass the
            // filter.
            if (passes(record) || (editing && record == cursor))
                result.push_back(record);
        }
        std::stable_sort(result.begin(), result.end(), [this](int a, int b) {
            for (int item : groups) {
                if (const int order = compare(a, b, item))
                    return order < 0;
            }
            // Asked after the groups but before the sort keys: a new record stands last within its
            // innermost group, whatever the sorting.
            const bool aIsNew = records[std::size_t(a)].key == 0, bIsNew = records[std::size_t(b)].key == 0;
            if (aIsNew || bIsNew)
                return bIsNew && !aIsNew;
            for (const auto &key : sorting) {
                if (const int order = compare(a, b, key.item))
                    return order < 0;
            }
            return false;
        });
        return result;
    }

    // The values of the groups around a record, down to a level.
    QString path(int record, int level) const
    {
        QString result;
        // With groups {1, 2} and cells "3" and "0", level 0 gives "/3" and level 1 "/3/0", so
        // equal inner values in different outer groups stay apart.
        for (int i = 0; i <= level; ++i)
            result += QLatin1Char('/') + cell(record, groups[std::size_t(i)]).trimmed();
        return result;
    }

    bool isOpen(const QString &group) const { return expanded != (exceptions.count(group) > 0); }
    void setOpen(const QString &group, bool open)
    {
        if (open == expanded)
            exceptions.erase(group);
        else
            exceptions.insert(group);
    }
    void open(int record)
    {
        for (int level = 0; level < int(groups.size()); ++level)
            setOpen(path(record, level), true);
    }

    // "2:7" is record 7 below two groups, "0+7" a closed and "0-7" an open outermost group that begins with it.
    QStringList rows() const
    {
        QStringList result;
        const std::vector<int> visible = visibleRecords();
        const int levels = int(groups.size());
        // With one group, records 0 and 2 holding "1" in an open group and record 1 holding "2" in
        // a closed one, this gives 0-0, 1:0, 1:2, 0+1.
        for (std::size_t i = 0; i < visible.size(); ++i) {
            bool isShown = true;
            for (int level = 0; level < levels && isShown; ++level) {
                const QString group = path(visible[i], level);
                if (i == 0 || path(visible[i - 1], level) != group)
                    result << QString("%1%2%3").arg(level).arg(isOpen(group) ? "-" : "+").arg(visible[i]);
                isShown = isOpen(group);
            }
            if (isShown)
                result << QString("%1:%2").arg(levels).arg(visible[i]);
        }
        return result;
    }

    double sum(int item) const
    {
        double result = 0;
        // Goes over the visible records and not the rows, so those in closed groups count as well;
        // an empty cell adds 0.
        for (int record : visibleRecords())
            result += cell(record, item).toInt();
        return result;
    }
};
