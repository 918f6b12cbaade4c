/*
 * Turns the formulas of computed columns into values for the current record. References in a
 * formula are first replaced by the texts of the record, with nested formulas expanded in
 * parentheses, and the result goes to the expression solver if the formula holds more than
 * references. RecalculateFormulas runs this over the computed columns and works out all values
 * before it stores any, while SubstituteFieldsValue stops at the expanded text. The record must be
 * the current one beforehand, since texts are read from there.
 */
#include "common/card/object_types.h"
#include "common/log/guarded.h"
#include "common/text/numbers.h"
#include "common/text/references.h"
#include "expression_solver.h"
#include "kor_dbisam_table.h"
#include "toolkit/core/error.h"
#include "toolkit/table/field_types.h"

namespace {

// Reads like a column, and stands for the sum of all numbers of the record.
bool isSum(const QString &name)
{
    return name == QLatin1String("_SUM") || name == QLatin1String("__SUM");
}

} // namespace

QString TKorDBIsamTable::fieldText(const QString &name) const
{
    const toolkit::TableField *field = findField(name);
    return field ? field->text() : QString();
}

// A column that is computed stands for its formula; the texts of others go in as they are, whatever they hold.
QString TKorDBIsamTable::expandFormula(const QString &formula, QStringList &within) const
{
    return expandReferences(formula, [&](const Reference &reference) -> ReferenceValue {
        if (isSum(reference.name)) {
            QStringList numbers;
            for (const auto &column : ColumnsInfo) {
                // Computed columns stay out of the sum, so a formula that uses it cannot run into
                // itself. Values 3, 4 and 5 give the text "3+4+5".
                if (UI_IsNumericType(column->fOgg) && column->fFormula.isEmpty())
                    numbers << fieldText(column->fCod);
            }
            return {numbers.join(QLatin1Char('+'))};
        }
        const tColumnInfo *column = DBIsamTableGetColumnInfo(reference.name);
        if (!column || column->fFormula.isEmpty())
            return {reference.partOf(fieldText(reference.name))};
        if (within.contains(column->fCod))
            throw toolkit::Error(QStringLiteral("The formula of %1 needs its own result").arg(column->fCod));
        // Holds the path of formulas being expanded, not all that were seen: A that needs B that
        // needs A throws, while A may use B twice because B is taken off again.
        within << column->fCod;
        // The parentheses keep the inner formula whole: with B as 1+2, B*3 becomes (1+2)*3.
        const QString inner = QLatin1Char('(') + expandFormula(column->fFormula, within) + QLatin1Char(')');
        within.removeLast();
        return {inner};
    });
}

QString TKorDBIsamTable::SubstituteFieldsValue(const QString &Stringa) const
{
    return guarded("TKorDBIsamTable.SubstituteFieldsValue", [&] {
        QStringList within;
        return expandFormula(Stringa, within);
    });
}

bool TKorDBIsamTable::GetIsFieldFormula(const QString &Formula)
{
    const QString rest = expandReferences(Formula, [](const Reference &reference) -> ReferenceValue {
        return {{}, isSum(reference.name) ? ReferenceValue::End : ReferenceValue::Insert};
    });
    return !rest.trimmed().isEmpty();
}

QVariant TKorDBIsamTable::formulaValue(const tColumnInfo &column) const
{
    // Starts with the column itself, so that a direct reference to its own result is caught at
    // once.
    QStringList within{column.fCod};
    QString value = expandFormula(column.fFormula, within);
    if (GetIsFieldFormula(column.fFormula))
        value = tExpressionSolver().SolveComplexExpression(value);
    if (!UI_IsNumericType(column.fOgg))
        return value;
    const double number = toolkit::numberOfText(value);
    // Only NaN differs from itself; it is kept as 0.
    return number == number ? QVariant(number) : QVariant(0.0);
}

void TKorDBIsamTable::RecalculateFormulas(Recalculation how)
{
    if (!HasFormula || currentRecord() < 0)
        return;
    guarded("TKorDBIsamTable.RecalculateFormulas", [&] {
        std::vector<std::pair<QString, QVariant>> values;
        for (const auto &column : ColumnsInfo) {
            if (column->fFormula.isEmpty())
                continue;
            QVariant value;
            try {
                value = formulaValue(*column);
            } catch (const std::exception &) {
                // shows as an empty cell: the user is still typing what the formula needs
            }
            // A failed formula is stored too, as an invalid value, so that no outdated result
            // stays in the cell.
            values.emplace_back(column->fCod, value);
        }
        if (how == Recalculation::Deferred) {
            updateRecord(keyOf(currentRecord()), values);
            return;
        }
        for (const auto &[name, value] : values)
            field(name).setValue(value);
    });
}
