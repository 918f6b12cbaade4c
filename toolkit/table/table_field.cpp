/*
 * Forwards reads and writes of one column to its LocalTable, at whatever record is current at that
 * moment. Nothing is cached here, so results change as the table moves.
 */
#include "table_field.h"

#include "local_table.h"

namespace toolkit {

TableField::TableField(LocalTable &table, const FieldDefinition &definition, int index)
    : m_table(table)
    , m_definition(definition)
    , m_index(index)
{
    display.label = definition.name;
}

QVariant TableField::value() const
{
    return m_table.value(m_table.currentRecord(), m_index);
}

bool TableField::isNull() const
{
    // An invalid QVariant stands for null, so a valid zero is not null.
    return !value().isValid();
}

QString TableField::text() const
{
    return m_table.text(m_table.currentRecord(), m_index);
}

QString TableField::displayText() const
{
    return m_table.displayText(m_table.currentRecord(), m_index);
}

void TableField::setValue(const QVariant &value)
{
    m_table.setCell(m_index, cellOf(type(), value));
}

void TableField::setText(const QString &text)
{
    m_table.setCell(m_index, cellOfText(type(), text));
}

} // namespace toolkit
