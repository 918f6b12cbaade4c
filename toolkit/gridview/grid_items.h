#pragma once

#include "toolkit/table/local_table.h"

#include <QPointer>
#include <functional>
#include <vector>

namespace toolkit {

// What a column holds, whatever the type of its field is: decides order, filter conditions and totals.
enum class ValueKind { Text, Number, Date };

// An entry of the list that drops from a filter button.
struct FilterValue
{
    QVariant value; // invalid: the blank one
    QString text;
};

// The data side of a column. After changing an item, let GridData refresh.
struct GridItem
{
    QString fieldName;
    ValueKind kind = ValueKind::Text;
    QString dateDigits = QStringLiteral("yyyyMMdd"); // how dates are read that stand as digits alone

    // The text of a value, from the field's: sorting, grouping and filters go by it …
    std::function<void(int record, QString &text)> dataText;
    // … and from that the text that the user sees.
    std::function<void(int record, QString &text)> displayText;
    // Below, at or above 0, as the first record stands before, with or after the second one.
    std::function<int(int record1, int record2, const QString &dataText1, const QString &dataText2)> compare;
    // May change the list of values to filter by.
    std::function<void(std::vector<FilterValue> &values)> filterValues;
};

// The items of a grid over the table that it shows: one for each field, by number. Asked for what is not there,
// they answer nothing, so a look that comes late does no harm.
class GridItems
{
public:
    void setTable(LocalTable *table);
    LocalTable *table() const { return m_table; }

    void createAll();
    void clear();
    int count() const { return int(m_items.size()); }
    bool has(int item) const { return item >= 0 && item < count(); }
    GridItem &at(int item) { return m_items.at(std::size_t(item)); }
    const GridItem &at(int item) const { return m_items.at(std::size_t(item)); }
    int find(const QString &fieldName) const;
    TableField *field(int item) const; // none when the table has no such field

    int recordCount() const { return m_table ? m_table->recordCount() : 0; }
    QVariant value(int record, int item) const;
    QString dataText(int record, int item) const;
    QString displayText(int record, int item) const;
    // The data text in UTF-8; without copying where the table holds it so: valid until the table changes.
    QByteArray dataBytes(int record, int item) const;

    // Numbers, and dates as day numbers; not-a-number for blank values and for what is neither.
    double number(int record, int item) const;
    double numberOf(const QVariant &value, int item) const;

    // True when the field itself holds numbers or dates, so that no text has to be read.
    bool holdsNumbers(int item) const;

private:
    int fieldIndex(int item) const;
    void connectFields();

    QPointer<LocalTable> m_table;
    std::vector<GridItem> m_items;
    std::vector<int> m_fields; // by item, -1 without one
};

} // namespace toolkit
