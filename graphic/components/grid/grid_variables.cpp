// The values of a grid as the card's functions and texts name them.
#include "common/card/object_types.h"
#include "common/log/guarded.h"
#include "common/text/dates_and_times.h"
#include "common/text/references.h"
#include "data/column_code.h"
#include "data/value_forms.h"
#include "db_grid.h"
#include "toolkit/core/format_settings.h"

#include <algorithm>

namespace {

constexpr int LongestName = 20;

// Only the grouping goes, the decimal separator stays: "1.234,50" becomes "1234,50" where "."
// groups.
QString withoutThousands(QString number)
{
    return number.remove(toolkit::FormatSettings::current().thousandsSeparator);
}

QString lengthOf(const tColumnInfo &info)
{
    // fLun "10" with fDec "2" gives "10;2", without decimals "10". If both are empty, the size of
    // fTxt stands in.
    const QString length = info.fDec.isEmpty() ? info.fLun : QString(info.fLun + QLatin1Char(';') + info.fDec);
    return length.isEmpty() ? QString::number(info.fTxt.size()) : length;
}

} // namespace

// The cell's object, where the grid stands, and the values of all columns.
QStringList tSchedaDbGrid::CompileVariables(int column, Rows rows) const
{
    return guarded("tSchedaDbGrid.CompileVariables", QStringLiteral("Generico"), m_place.windowCode, [&] {
        QStringList variables;
        const auto add = [&variables](const QString &name, const QString &value) {
            variables << name + QLatin1Char('=') + value;
        };
        // The record is the place in the table, the row further down is the place on the screen;
        // sorting and grouping make them differ.
        const int record = data().focusedRecord();
        if (const tColumnInfo *info = columnInfo(column); info && record >= 0) {
            const QString type = DBGridGetObject(record, column);
            const bool isNumber = UI_IsNumericType(type);
            const QString shown = data().displayText(record, column);
            // fOgF, where given, is a text with references that is filled from the same record.
            QString value =
                info->fOgF.isEmpty() ? DBGridGetFieldValue(record, column) : SubstituteFieldsValue(info->fOgF, record);
            // A number goes out as it is displayed, but without grouping; this replaces whatever
            // was worked out above.
            if (isNumber)
                value = withoutThousands(shown);
            const bool isDate = UI_IsDateType(type);
            // The first two characters go to T1, the rest to P1: "D8*DMYY" becomes "D8" and
            // "*DMYY". Numbers leave both empty.
            add(QStringLiteral("T1"), isNumber ? QString() : type.left(2));
            add(QStringLiteral("P1"), isNumber ? QString() : type.mid(2));
            add(QStringLiteral("K1"), value);
            // Differs from K1 in one case: a blank date is "0" here and stays blank there.
            add(QStringLiteral("KV"), isDate && value.trimmed().isEmpty() ? QStringLiteral("0") : value);
            add(QStringLiteral("CellTx"), UI_IsJ4Type(type) ? value : shown);
            add(QStringLiteral("Lun"), lengthOf(*info));
            add(QStringLiteral("Column"), codeOfField(info->fCod));
        } else if (record >= 0 && column == 0) { // the number of the record, which no document describes
            const QString id = QString::number(m_shown->keyOf(record));
            // These names bring their "=" along and go straight into the list, so both stand there
            // without a value.
            for (const char *name : {"T1=", "P1="})
                variables << QString::fromLatin1(name);
            for (const char *name : {"K1", "KV", "CellTx"})
                add(QString::fromLatin1(name), id);
            add(QStringLiteral("Lun"), QString::number(id.size()));
            add(QStringLiteral("Column"), QStringLiteral("ID"));
        } else {
            // No cell to describe: the names are still given, each with the mark "*CLEAR".
            for (const char *name : {"T1", "P1", "K1", "Lun", "CellTx", "Column"})
                add(QString::fromLatin1(name), QStringLiteral("*CLEAR"));
        }

        const int row = data().focusedRow();
        const QList<int> visible = columns().visible();
        // Value of the first visible column. A group row has none of its own, and first() needs a
        // list that is not empty.
        if (record >= 0 && !data().row(row).isGroup && !visible.isEmpty())
            add(QStringLiteral("*CallerData"), DBGridGetFieldValue(record, visible.first()));
        // Row counts from 1 and RowId from 0: the fifth row gives Row=5 and RowId=4.
        add(QStringLiteral("Row"), QString::number(row + 1));
        add(QStringLiteral("RowId"), QString::number(row));

        // Gathered once before the loop over the columns, and only if asked for, since it walks
        // through rows.
        const std::vector<int> marked = rows == Rows::Marked ? markedRecords() : std::vector<int>();
        for (int other = FirstDataField; other < columns().count(); ++other) {
            const tColumnInfo *info = columnInfo(other);
            if (!info)
                continue;
            // Longer codes are cut to their first 20 characters; whoever looks a value up must use
            // the cut name.
            const QString name = codeOfField(info->fCod).left(LongestName);
            const auto valueIn = [&](int from) {
                return UI_IsNumericType(info->fOgg) ? withoutThousands(data().displayText(from, other))
                                                    : DBGridGetFieldValue(from, other);
            };
            if (rows == Rows::Focused) {
                // Without a focused record the name is still there, with an empty value.
                add(name, record < 0 ? QString() : valueIn(record));
                continue;
            }
            // One value per marked record in the order of markedRecords(), such as
            // "CIT=Roma;Milano"; no records give an empty value.
            QStringList values;
            for (const int from : marked)
                values << valueIn(from);
            add(name, values.join(QLatin1Char(';')));
        }
        return variables;
    });
}

// Marked by the user, selected or focused, in the order on the screen.
std::vector<int> tSchedaDbGrid::markedRecords() const
{
    // Without a selection the focused row is a range of one. The loop below relies on top not
    // lying under bottom, hence normalized().
    const toolkit::CellRange range = selectedRange().isEmpty()
        ? toolkit::CellRange{0, data().focusedRow(), 0, data().focusedRow()}
        : selectedRange().normalized();
    const bool hasMarks = !m_marked.isEmpty(); // else no row beyond the range counts
    std::vector<int> records;
    // Marks can be anywhere, so with them all rows are visited; otherwise a selection of rows 3 to
    // 5 costs three steps. With no focus and no selection the range is -1 to -1, the loop stops at
    // row 0 and the list is empty.
    for (int row = hasMarks ? 0 : std::max(0, range.top); row < data().rowCount(); ++row) {
        if (!hasMarks && row > range.bottom)
            break;
        const toolkit::GridRow shown = data().row(row);
        const bool isSelected = (row >= range.top && row <= range.bottom) || row == data().focusedRow();
        // A group row carries a record too, as groupKey() shows, and must not bring it in a second
        // time.
        if (!shown.isGroup && (isSelected || isMarked(shown.record)))
            records.push_back(shown.record);
    }
    return records;
}

QStringList tSchedaDbGrid::GetCurrentItemVariables() const
{
    return focusedColumn() < 0 ? QStringList() : CompileVariables(focusedColumn(), Rows::Marked);
}

QStringList tSchedaDbGrid::GetDragList() const
{
    // Unlike GetCurrentItemVariables() this does not ask for a focused column first.
    return CompileVariables(focusedColumn(), Rows::Marked);
}

QString tSchedaDbGrid::SubstituteFieldsValue(const QString &text, int record) const
{
    // Spares the parsing of texts that have no references.
    if (!text.contains(QLatin1Char('[')))
        return text;
    return expandReferences(text, [&](const Reference &reference) -> ReferenceValue {
        // Not a total but the terms of one: 10, 20 and 5 in the numeric columns give "10+20+5".
        if (reference.name == QLatin1String("_SUM")) {
            QStringList numbers;
            for (int column = FirstDataField; column < columns().count(); ++column) {
                if (const tColumnInfo *info = columnInfo(column); info && UI_IsNumericType(info->fOgg))
                    numbers << DBGridGetFieldValue(record, column);
            }
            return {numbers.join(QLatin1Char('+'))};
        }
        const int column = columnOf(reference.name);
        // A name that is no column stays in the text as it was written.
        if (!columnInfo(column))
            return {{}, ReferenceValue::KeepReference};
        return {reference.partOf(DBGridGetFieldValue(record, column))};
    });
}

// A column that is computed stands for its formula; without any value there is no result.
QString tSchedaDbGrid::SubstituteSummaryFieldsValue(const QString &text, int groupRow) const
{
    // One missing total is enough to make the whole result empty.
    bool isEmpty = false;
    // Codes of the columns whose formulas are being expanded right now. They stop a formula that
    // leads back to itself; such a reference takes the column's total instead.
    QStringList within;
    // A std::function because the function calls itself for inner formulas.
    const std::function<QString(const QString &)> expand = [&](const QString &formula) {
        return expandReferences(formula, [&](const Reference &reference) -> ReferenceValue {
            const int column = columnOf(reference.name);
            const tColumnInfo *info = columnInfo(column);
            if (info && !info->fFormula.isEmpty() && !within.contains(info->fCod)) {
                within << info->fCod;
                // The brackets keep the order of calculation: if M is A-B, twice M with 10 and 4
                // must be 2*(10-4) = 12, not 2*10-4 = 16.
                const QString inner = QLatin1Char('(') + expand(info->fFormula) + QLatin1Char(')');
                // Taken off again, so that the same column may be expanded once more further on in
                // the text.
                within.removeLast();
                return {inner};
            }
            // A negative groupRow asks for the footer, that is the whole table.
            const QVariant total = groupRow >= 0 ? data().groupTotal(groupRow, column) : data().footerValue(column);
            isEmpty = isEmpty || !total.isValid();
            // 15 digits hide the rounding noise of doubles, so 0.1 + 0.2 gives 0.3. The point
            // becomes the decimal separator of the settings, as in the other numbers of the texts.
            return {QString::number(total.toDouble(), 'g', 15)
                        .replace(QLatin1Char('.'), toolkit::FormatSettings::current().decimalSeparator)};
        });
    };
    const QString result = expand(text);
    return isEmpty ? QString() : result;
}
