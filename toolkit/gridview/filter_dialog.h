#pragma once

#include "grid_filter.h"

#include <QDialog>
#include <functional>

class QComboBox;
class QVBoxLayout;

namespace toolkit {

class DropDownEdit;

// A column as the filter dialog offers it.
struct FilterColumn
{
    int item = -1;
    QString caption;
    ValueKind kind = ValueKind::Text;
};

// One condition: column, operator and value.
class ConditionEdit : public QWidget
{
    Q_OBJECT

public:
    ConditionEdit(const QList<FilterColumn> &columns, const FilterNode &condition, QWidget *parent);

    FilterNode condition() const;

signals:
    void removed();

private:
    const FilterColumn &column() const;
    void fillOperators(FilterOperator chosen);
    void showValue();

    const QList<FilterColumn> &m_columns;
    QComboBox *m_column;
    QComboBox *m_operator;
    DropDownEdit *m_value;
};

// A group of conditions and groups, joined by one word.
class ConditionGroupEdit : public QWidget
{
    Q_OBJECT

public:
    ConditionGroupEdit(const QList<FilterColumn> &columns, const FilterNode &group, QWidget *parent);

    FilterNode group() const;

signals:
    void removed();

private:
    void add(const FilterNode &node);

    const QList<FilterColumn> &m_columns;
    QComboBox *m_join;
    QVBoxLayout *m_nodes;
};

// Writes the conditions of a filter, for all columns or for one.
class FilterDialog : public QDialog
{
    Q_OBJECT

public:
    FilterDialog(const QList<FilterColumn> &columns, const FilterNode &root, QWidget *parent);

    FilterNode root() const { return m_root->group(); }

private:
    const QList<FilterColumn> m_columns;
    ConditionGroupEdit *m_root;
};

} // namespace toolkit
