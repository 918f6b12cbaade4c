#pragma once

#include "field_types.h"

namespace toolkit {

class LocalTable;

// How a field is shown. Changing it touches no data and tells nobody: repaint what shows it.
struct FieldDisplay
{
    QString label;
    bool visible = true;
    int width = 0; // in characters
    QString format; // a mask for numbers: see formatNumber
    int tag = 0;
};

// A column of a LocalTable and, by it, a value of the table's current record.
class TableField
{
public:
    TableField(LocalTable &table, const FieldDefinition &definition, int index);

    const QString &name() const { return m_definition.name; }
    FieldType type() const { return m_definition.type; }
    int size() const { return m_definition.size; }
    int index() const { return m_index; }
    const FieldDefinition &definition() const { return m_definition; }

    QVariant value() const;
    bool isNull() const;
    // The text that an editor starts with, and the one that a cell shows.
    QString text() const;
    QString displayText() const;

    // The record has to be in edit or insert state.
    void setValue(const QVariant &value);
    // Takes what a user typed; raises when the field cannot hold it.
    void setText(const QString &text);

    FieldDisplay display;

private:
    friend class LocalTable;

    LocalTable &m_table;
    FieldDefinition m_definition;
    int m_index;
};

} // namespace toolkit
