/*
 * Collects the values of one column and gives their count, sum, average or extreme. Numbers and
 * texts keep separate extremes, and only numbers enter the sum; parts can be merged into a larger
 * total.
 */
#include "column_total.h"

#include "toolkit/core/format_settings.h"

namespace toolkit {

void ColumnTotal::add(const QVariant &value)
{
    // Strings are sorted out first, as one like "12" could be converted too and would be summed.
    if (value.typeId() == QMetaType::QString || !value.canConvert<double>())
        addText(value.toString());
    else
        addNumber(value.toDouble());
}

void ColumnTotal::addNumber(double value)
{
    const bool isFurther = m_kind == TotalKind::Maximum ? value > m_extreme : value < m_extreme;
    // The first number is taken unconditionally; otherwise the initial 0 would win as the maximum
    // of negative numbers.
    if (m_numbers == 0 || isFurther)
        m_extreme = value;
    m_sum += value;
    ++m_numbers;
    ++m_rows;
}

void ColumnTotal::addText(const QString &text)
{
    ++m_rows;
    if (text.isEmpty())
        return;
    const bool isFurther = m_kind == TotalKind::Maximum ? text > m_extremeText : text < m_extremeText;
    if (m_extremeText.isEmpty() || isFurther)
        m_extremeText = text;
}

void ColumnTotal::add(const ColumnTotal &part)
{
    // Computed beforehand and put back at the end, as the two calls between serve only to compare
    // the extremes but also count and sum.
    const int rows = m_rows + part.m_rows, numbers = m_numbers + part.m_numbers;
    const double sum = m_sum + part.m_sum;
    if (part.m_numbers)
        addNumber(part.m_extreme);
    addText(part.m_extremeText);
    m_rows = rows;
    m_numbers = numbers;
    m_sum = sum;
}

QVariant ColumnTotal::value() const
{
    switch (m_kind) {
    case TotalKind::None:
        return {};
    case TotalKind::Count:
        return m_rows;
    case TotalKind::Sum:
        return m_numbers ? QVariant(m_sum) : QVariant();
    // Divided by the numbers, not the rows: 4, 8 and an empty value give 6.
    case TotalKind::Average:
        return m_numbers ? QVariant(m_sum / m_numbers) : QVariant();
    case TotalKind::Minimum:
    case TotalKind::Maximum:
        return m_numbers ? QVariant(m_extreme) : m_extremeText.isEmpty() ? QVariant() : QVariant(m_extremeText);
    }
    return {};
}

QString ColumnTotal::text(const QString &mask) const
{
    const QVariant total = value();
    const bool isNumber = total.isValid() && total.typeId() != QMetaType::QString;
    return isNumber && !mask.isEmpty() ? formatNumber(mask, total.toDouble()) : total.toString();
}

} // namespace toolkit
