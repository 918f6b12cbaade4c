#pragma once

#include "toolkit/core/format_settings.h"
#include "toolkit/gridview/grid_data.h"

#include <QStringList>
#include <gmock/gmock.h>

// Orders of a shop: _ID, _CITY, _DAY (digits of a date), _COUNT, _NAME; and the grid over them.
class GridDataTest : public testing::Test
{
protected:
    enum Item { Id, City, Day, Count, Name };

    GridDataTest()
    {
        using namespace toolkit;
        FormatSettings::setCurrent({});
        table.create({{"_ID", FieldType::AutoIncrement}, {"_CITY"}, {"_DAY"}, {"_COUNT", FieldType::Float}, {"_NAME"}},
            LocalTable::Storage::Memory);
        add("Roma", "20240315", 5, "b");
        add("Milano", "20231231", 3, "a");
        add("Roma", "20240101", 1, "C");
        add("Napoli", "", 4, "è");
        add("Milano", "20240315", 2, "d");
        grid.setTable(&table);
        grid.createItems();
        grid.item(Day).kind = ValueKind::Date;
    }

    void add(const QString &city, const QString &day, double count, const QString &name)
    {
        table.insert();
        table.field("_CITY").setValue(city);
        table.field("_DAY").setValue(day);
        table.field("_COUNT").setValue(count);
        table.field("_NAME").setValue(name);
        table.post();
    }

    // The rows as a user sees them: "[Roma]" and "+Roma" for an open and a closed group, keys for records.
    QString rows() const
    {
        QStringList shown;
        for (int i = 0; i < grid.rowCount(); ++i) {
            const toolkit::GridRow row = grid.row(i);
            if (row.isGroup) {
                const QString value = grid.displayText(row.record, grid.groupedItems()[std::size_t(row.level)]);
                shown << QString(row.expanded ? "[%1]" : "+%1").arg(value);
            } else {
                shown << grid.displayText(row.record, Id);
            }
        }
        return shown.join(' ');
    }

    toolkit::LocalTable table;
    toolkit::GridData grid;
};
