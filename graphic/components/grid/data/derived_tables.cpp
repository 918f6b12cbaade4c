/*
 * Builds new tables out of an existing one: a transposed one, in which records become columns, and
 * one in which the dates missing between neighbouring records are filled in for a chart. Both
 * first describe the columns in the new table's ColumnsInfo, then let createFromColumns turn the
 * descriptions into fields, and only then insert and post records. At the end each sets RowCount
 * from the records posted and goes back to the first one.
 */
#include "common/card/object_types.h"
#include "common/log/guarded.h"
#include "common/text/dates_and_times.h"
#include "kor_dbisam_table.h"
#include "toolkit/core/format_settings.h"

#include <QDate>

using toolkit::FieldDefinition;
using toolkit::FieldType;

namespace {

// Of a source with 800 records, the transposed table gets the columns _A1 to _A500 and the rest is
// left out.
constexpr int MostRecordsAsColumns = 500;

FieldType fieldTypeOf(const tColumnInfo &column, bool datesAsText)
{
    if (UI_IsNumericType(column.fOgg))
        return FieldType::Float;
    return UI_IsDateType(column.fOgg) && !datesAsText ? FieldType::Date : FieldType::String;
}

int fieldSizeOf(const tColumnInfo &column)
{
    if (UI_IsDateType(column.fOgg))
        return 10;
    return column.fLun.isEmpty() ? int(column.fTxt.size()) : column.fLun.toInt();
}

QDate dateOf(const QVariant &value, const QString &type)
{
    if (value.typeId() == QMetaType::QDate)
        return value.toDate();
    return toolkit::parseShortDate(UI_ServerDateToDisplay(value.toString(), type));
}

// The dates that a chart expects between two records, the later one left out.
std::vector<QDate> datesBetween(QDate from, QDate to, const TKorDBIsamTable::GapOptions &options)
{
    std::vector<QDate> dates;
    if (!from.isValid() || !to.isValid())
        return dates;
    switch (options.groupBy) {
    case TKorDBIsamTable::GB_Day:
    case TKorDBIsamTable::GB_Week:
    case TKorDBIsamTable::GB_WeekDay:
        // Weeks are filled day by day too. With both weekend options off, GB_WeekDay from a Friday
        // to the next Tuesday gives only the Monday.
        for (QDate date = from.addDays(1); date < to; date = date.addDays(1)) {
            const bool left = options.groupBy == TKorDBIsamTable::GB_WeekDay
                && ((date.dayOfWeek() == Qt::Saturday && !options.insertMonday)
                    || (date.dayOfWeek() == Qt::Sunday && !options.insertSunday));
            if (!left)
                dates.push_back(date);
        }
        break;
    case TKorDBIsamTable::GB_Month:
    case TKorDBIsamTable::GB_Quarter: {
        // Only calendar months count, not days: November 2023 to February 2024 is 12 + 2 - 11 = 3,
        // which gives December and January. Each date is reckoned from the first one, since
        // stepping from the previous one would turn 31 January into 29 February and then 29 March.
        const int months = (to.year() - from.year()) * 12 + to.month() - from.month();
        for (int i = 1; i < months; ++i)
            dates.push_back(from.addMonths(i));
        break;
    }
    case TKorDBIsamTable::GB_Year:
        for (int i = 1; i < to.year() - from.year(); ++i)
            dates.push_back(from.addYears(i));
        break;
    default:
        break;
    }
    return dates;
}

} // namespace

// Makes the table from descriptions alone; rows are added by the caller.
void TKorDBIsamTable::createFromColumns(Storage storage)
{
    std::vector<FieldDefinition> fields = {
        {QStringLiteral("_ID"), FieldType::AutoIncrement}, {QStringLiteral("_Cont"), FieldType::Boolean}};
    for (const auto &column : ColumnsInfo)
        fields.push_back({column->fCod, fieldTypeOf(*column, DataAsString), fieldSizeOf(*column)});
    create(fields, storage);
    SetupFieldsDisplay(true);
    for (const auto &column : ColumnsInfo) {
        if (UI_IsNumericType(column->fOgg))
            field(column->fCod).display.format = QStringLiteral("#,##0.00");
    }
}

// Transposes: each record of this table becomes a column titled with its text in Asse, and each
// known column named in Dati becomes a record. With January and February in Asse and "Sales" in
// Dati, the result has one record: the title of "Sales" in _Asse, then its two values in _A1 and
// _A2. The result is null when Asse or the first name in Dati is unknown.
TKorDBIsamTable::Pointer TKorDBIsamTable::DBIsamTableTraslation(const QString &Asse, const QStringList &Dati) const
{
    return guarded("TKorDBIsamTable.DBIsamTableTraslation", [&]() -> Pointer {
        const tColumnInfo *axis = DBIsamTableGetColumnInfo(Asse);
        const tColumnInfo *data = DBIsamTableGetColumnInfo(Dati.value(0));
        if (!axis || !data)
            return {};
        const Pointer table = make();
        tColumnInfo &titles = *table->ColumnsInfo.add(*axis);
        titles.fCod = QStringLiteral("_Asse");
        titles.fTxt.clear();
        titles.fLun = QStringLiteral("50");

        const int records = std::min(recordCount(), MostRecordsAsColumns);
        for (int record = 0; record < records; ++record) {
            // Each value column is a copy of the first data column, so its type and length also
            // hold for the records of the later names.
            tColumnInfo &column = *table->ColumnsInfo.add(*data);
            column.fCod = QStringLiteral("_A%1").arg(record + 1);
            column.fTxt = text(record, fieldOf(*axis));
        }
        table->createFromColumns(storage());
        for (const QString &name : Dati) {
            const tColumnInfo *source = DBIsamTableGetColumnInfo(name);
            if (!source)
                continue;
            table->insert();
            table->field(titles.fCod).setValue(source->fTxt);
            for (int record = 0; record < records; ++record)
                table->field(QStringLiteral("_A%1").arg(record + 1)).setValue(value(record, fieldOf(*source)));
            table->post();
        }
        table->RowCount = table->recordCount();
        table->first();
        return table;
    });
}

TKorDBIsamTable::Pointer TKorDBIsamTable::DBIsamTableAddNullValue(GapOptions options) const
{
    return guarded("TKorDBIsamTable.DBIsamTableAddNullValue", [&] {
        if (options.insertNullMinDelta && options.groupBy == GB_None)
            options.groupBy = GB_Day;
        const Pointer table = make();
        // Must be set before createFromColumns, which chooses between date and text fields by it;
        // the fillers below write their dates in the matching form.
        table->DataAsString = DataAsString;
        const tColumnInfo *axis = nullptr;
        for (const auto &column : ColumnsInfo) {
            if (column->fFill != QLatin1String("ASSE") && column->fFill != QLatin1String("SERIE"))
                continue;
            table->ColumnsInfo.add(*column);
            // This points to the column of the source, not to its copy. If several columns are
            // marked ASSE, the last one counts.
            if (column->fFill == QLatin1String("ASSE"))
                axis = column.get();
        }
        table->createFromColumns(storage());

        const toolkit::ControlsOff off(*table);
        for (int record = 0; record < recordCount(); ++record) {
            table->insert();
            for (const auto &column : table->ColumnsInfo)
                table->field(column->fCod).setValue(value(record, fieldOf(*column)));
            table->post();
            if (!axis || record + 1 == recordCount())
                continue;
            const int field = fieldOf(*axis);
            const QDate from = dateOf(value(record, field), axis->fOgg);
            // Neighbours are compared in record order, so only ascending dates give fillers. By
            // day, 3 March followed by 6 March adds 4 and 5 March with 0 in the numeric columns;
            // the remaining columns are not set.
            for (const QDate date : datesBetween(from, dateOf(value(record + 1, field), axis->fOgg), options)) {
                table->insert();
                for (const auto &column : table->ColumnsInfo) {
                    if (column->fCod == axis->fCod)
                        table->field(column->fCod)
                            .setValue(DataAsString ? QVariant(UI_FormatDate(axis->fOgg, date)) : date);
                    else if (UI_IsNumericType(column->fOgg))
                        table->field(column->fCod).setValue(0.0);
                }
                table->post();
            }
        }
        table->RowCount = table->recordCount();
        table->first();
        return table;
    });
}
