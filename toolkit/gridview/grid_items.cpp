#include "grid_items.h"

#include <limits>

namespace toolkit {

void GridItems::setTable(LocalTable *table)
{
    m_table = table;
    connectFields();
}

void GridItems::createAll()
{
    m_items.clear();
    for (int i = 0; m_table && i < m_table->fieldCount(); ++i) {
        const TableField &field = m_table->field(i);
        GridItem item;
        item.fieldName = field.name();
        if (field.type() == FieldType::Float || field.type() == FieldType::AutoIncrement)
            item.kind = ValueKind::Number;
        else if (field.type() == FieldType::Date)
            item.kind = ValueKind::Date;
        m_items.push_back(item);
    }
    connectFields();
}

void GridItems::clear()
{
    m_items.clear();
    m_fields.clear();
}

void GridItems::connectFields()
{
    m_fields.clear();
    for (const GridItem &item : m_items) {
        const TableField *field = m_table ? m_table->findField(item.fieldName) : nullptr;
        m_fields.push_back(field ? field->index() : -1);
    }
}

int GridItems::find(const QString &fieldName) const
{
    for (int item = 0; item < count(); ++item) {
        if (at(item).fieldName.compare(fieldName, Qt::CaseInsensitive) == 0)
            return item;
    }
    return -1;
}

int GridItems::fieldIndex(int item) const
{
    return m_table && has(item) ? m_fields[std::size_t(item)] : -1;
}

TableField *GridItems::field(int item) const
{
    const int index = fieldIndex(item);
    return index >= 0 && index < m_table->fieldCount() ? &m_table->field(index) : nullptr;
}

QVariant GridItems::value(int record, int item) const
{
    return m_table ? m_table->value(record, fieldIndex(item)) : QVariant();
}

QString GridItems::dataText(int record, int item) const
{
    const int field = fieldIndex(item);
    if (field < 0)
        return {};
    QString text = m_table->text(record, field);
    if (at(item).dataText)
        at(item).dataText(record, text);
    return text;
}

QString GridItems::displayText(int record, int item) const
{
    const int field = fieldIndex(item);
    if (field < 0)
        return {};
    QString text = m_table->displayText(record, field);
    if (at(item).dataText)
        at(item).dataText(record, text);
    if (at(item).displayText)
        at(item).displayText(record, text);
    return text;
}

QByteArray GridItems::dataBytes(int record, int item) const
{
    const TableField *shown = field(item);
    if (!shown)
        return {};
    const bool isText = shown->type() == FieldType::String || shown->type() == FieldType::Memo;
    if (!isText || at(item).dataText)
        return dataText(record, item).toUtf8();
    const QByteArrayView cell = m_table->cell(record, shown->index());
    return QByteArray::fromRawData(cell.data(), cell.size());
}

bool GridItems::holdsNumbers(int item) const
{
    const TableField *shown = field(item);
    return shown
        && (shown->type() == FieldType::Float || shown->type() == FieldType::Date
            || shown->type() == FieldType::AutoIncrement);
}

double GridItems::number(int record, int item) const
{
    if (holdsNumbers(item))
        return m_table->number(record, fieldIndex(item));
    return numberOf(dataText(record, item), item);
}

double GridItems::numberOf(const QVariant &value, int item) const
{
    constexpr double none = std::numeric_limits<double>::quiet_NaN();
    if (!value.isValid() || !has(item) || at(item).kind == ValueKind::Text)
        return none;
    if (at(item).kind == ValueKind::Number)
        return value.typeId() == QMetaType::QString ? numberOfText(value.toString()) : value.toDouble();

    QDate date = value.toDate();
    if (value.typeId() == QMetaType::QString) {
        const QString text = value.toString().trimmed();
        date = QDate::fromString(text, at(item).dateDigits);
        if (!date.isValid())
            date = dateOfText(text);
    }
    return date.isValid() ? double(date.toJulianDay()) : none;
}

} // namespace toolkit
