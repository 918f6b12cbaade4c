#pragma once

#include "banded_columns.h"

#include <QVariant>

namespace toolkit {

// A total over the values of a column, for its footer. Texts have a first and a last one, but no sum; an
// empty value counts as a row and is otherwise left out.
class ColumnTotal
{
public:
    explicit ColumnTotal(TotalKind kind)
        : m_kind(kind)
    {
    }

    void add(const QVariant &value);
    void addNumber(double value);
    void addText(const QString &text);
    void add(const ColumnTotal &part); // of the same kind: a group's total into that of the group around it

    // Invalid when no value was there to tell anything.
    QVariant value() const;
    // Numbers by the mask, see formatNumber().
    QString text(const QString &mask) const;

private:
    TotalKind m_kind;
    int m_rows = 0;
    int m_numbers = 0;
    double m_sum = 0;
    double m_extreme = 0;
    QString m_extremeText;
};

} // namespace toolkit
