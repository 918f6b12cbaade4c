/*
 * Loads the rows of a document into the table and gathers facts about each column on the way: its
 * longest text, its decimals, whether its values differ, and the pictures of its cells.
 * CompilaRighe passes a page of rows to one RowLoader, which for each row keeps the row info,
 * inserts a record, fills the plain columns, computes the others from them and posts. The page is
 * then noted with its first key, which is how rowInfoOf finds the info of a record later.
 */
#include "common/card/object_key.h"
#include "common/card/object_types.h"
#include "common/images/image_provider.h"
#include "common/log/guarded.h"
#include "common/text/numbers.h"
#include "common/xml/xml_attributes.h"
#include "grid_document.h"
#include "kor_dbisam_table.h"
#include "text_widths.h"
#include "toolkit/core/format_settings.h"
#include "value_forms.h"

#include <QDate>
#include <algorithm>
#include <cmath>

namespace {

constexpr int RowsThatFit = 2000; // enough to tell whether the values of a column differ

void feedAutoFit(tColumnInfo &column, const QString &value)
{
    // The state only moves forward, from no value to one value to differing values. "A", "A", "B"
    // gives afSingle, afSingle, afMulti; empty texts change nothing.
    if (value.isEmpty() || column.fAutoFitInfo == afMulti)
        return;
    if (column.fAutoFitInfo == afIgnore) {
        column.fAutoFitInfo = afSingle;
        column.fAutoFitValue = value;
    } else if (column.fAutoFitValue != value) {
        column.fAutoFitInfo = afMulti;
    }
}

// The object whose picture a cell shows: "J4IMG" may say in front what kind of picture is meant.
ObjectKey pictureOf(const QString &type, QString value)
{
    if (type == QLatin1String("VOCOD_VER"))
        return {QStringLiteral("VO"), QStringLiteral("COD_VER"), value};
    if (type == QLatin1String("J4IMG") && UI_IsPrefixedObject(value))
        value = value.mid(value.indexOf(QLatin1Char(':')) + 1);
    // A semicolon marks a text that names the whole object. Otherwise the text is only the code,
    // and the type of the column supplies the rest of the key.
    if (value.contains(QLatin1Char(';')) || type == QLatin1String("J4BTN"))
        return ObjectKey::fromText(value);
    return type == QLatin1String("J4ICO") ? ObjectKey{QStringLiteral("J4"), QStringLiteral("ICO"), value}
                                          : ObjectKey{QStringLiteral("J1"), QStringLiteral("PATHFILE"), value};
}

QString pictureKey(const QString &type, const QString &value)
{
    // The type belongs to the key because the same code can mean another picture under another
    // type. loadPicture and picture must both build their keys here.
    return type + QLatin1Char(':') + value;
}

// The sign may stand behind the number.
QString localNumber(const QString &text)
{
    const QString number = UI_ToLocalNumber(text);
    // "12-" becomes "-12".
    return number.endsWith(QLatin1Char('-')) ? QLatin1Char('-') + number.chopped(1) : number;
}

bool hasPictures(ValueForm form)
{
    return form == ValueForm::Picture || form == ValueForm::CodeWithIcon;
}

} // namespace

// What the loader keeps for a column between rows. Both pointers are borrowed from the table, and
// "widestNumber" is a measure of noteNumber, in half digits, not in pixels.
struct TKorDBIsamTable::ColumnLoader
{
    tColumnInfo *info;
    toolkit::TableField *field;
    ValueForm form;
    bool isFormula;
    int widestNumber = 0;
};

// Carries the state of one load from row to row. It points into the columns and fields of the
// table, so neither may be added or removed while it lives.
class TKorDBIsamTable::RowLoader
{
public:
    explicit RowLoader(TKorDBIsamTable &table)
        : m_table(table)
    {
        for (const auto &info : table.ColumnsInfo)
            m_columns.push_back(
                {info.get(), &table.field(info->fCod), valueFormOf(info->fOgg, info->fLun), !info->fFormula.isEmpty()});
        // Without a font no pixel widths are measured, and noteText compares the number of
        // characters only.
        if (table.m_font)
            m_widths.emplace(*table.m_font);
    }

    void load(const XmlNode &row, int number)
    {
        readRowInfo(row);
        m_number = number;
        m_table.insert();
        const QStringList values = GridDocument::values(GetAttributeString(row, QStringLiteral("Fld")));
        qsizetype next = 0; // computed columns have no value in the document
        for (ColumnLoader &column : m_columns) {
            // Values are matched by position, and a computed column takes none: with A, computed B
            // and C, the second value goes to C. A row with too few values gives empty texts for
            // the rest.
            if (!column.isFormula)
                loadValue(column, values.value(next++));
        }
        // Formulas read the fields of the current record, so this has to follow the loop above and
        // come before the post.
        if (m_table.HasFormula)
            computeColumns();
        m_table.post();
    }

    LoadErrors errors;

private:
    void readRowInfo(const XmlNode &row)
    {
        std::unique_ptr<tRowInfo> info;
        const auto take = [&](const char *name, auto &&store) {
            const QString value = GetAttributeString(row, QString::fromLatin1(name));
            if (value.isEmpty())
                return;
            // Created at the first attribute that holds something, so that a plain row costs only
            // a null pointer.
            if (!info)
                info = std::make_unique<tRowInfo>();
            store(value);
        };
        take("Style", [&](const QString &value) {
            info->fStyle = value;
            m_table.HasRiStyles = true;
        });
        take("FldStyle", [&](const QString &value) { info->fRowStyle = value; });
        take("RowAttributes", [&](const QString &value) { info->fRowAttributes = value; });
        take("RowHeight", [&](const QString &value) {
            bool isNumber = false;
            const int height = value.toInt(&isNumber);
            // A height that is no number becomes -1 and does not count as a height of its own,
            // while 0 does.
            info->fHeight = isNumber ? height : -1;
            m_table.HasRowHeights = m_table.HasRowHeights || info->fHeight >= 0;
        });
        // Plain rows need their null entry as well, since rowInfoOf finds a row by its position in
        // this list.
        m_table.RowsInfo.push_back(std::move(info)); // most rows say nothing
    }

    void loadValue(ColumnLoader &column, const QString &text)
    {
        tColumnInfo &info = *column.info;
        ValueForm form = column.form;
        QString type = info.fOgg;
        // The type of such a column differs by record, so the form worked out in the constructor
        // does not apply. The record must have been inserted by now, as the type is asked for the
        // current one.
        if (info.fOgV) {
            type = m_table.objectType(m_table.currentRecord(), info);
            form = valueFormOf(type, info.fLun);
        }
        if (hasPictures(form))
            m_table.loadPicture(type, text);
        StoredValue stored = storedValue(form, type, text);
        if (stored.isBad) {
            note(column);
            if (info.fOgV)
                stored.value = text;
        }
        // The pattern follows the order of digits that the type has: "31012024" for D8*DMYY,
        // "20240131" otherwise. An empty text becomes an invalid date.
        if (form == ValueForm::Date && !m_table.DataAsString && !info.fOgV)
            stored.value = QDate::fromString(stored.value.toString(),
                info.fOgg == QLatin1String("D8*DMYY") ? QStringLiteral("ddMMyyyy") : QStringLiteral("yyyyMMdd"));
        if (form == ValueForm::Number && info.fOgV)
            stored.value = localNumber(text.trimmed()); // cells of all types share one field of texts
        column.field->setValue(stored.value);

        if (form == ValueForm::Number && !info.fOgV) {
            // Grows to the most decimals seen in the column: 1.5 and then 2.25 leave 2. Zeros at
            // the end were not counted, so 1.50 asks for one.
            if (info.fAutoDec)
                info.fTag = std::max(info.fTag, stored.decimals);
            // Zeros are passed over like empty texts, so a column of zeros and a single other
            // value still counts as having one value.
            if (m_number <= RowsThatFit && stored.value.toDouble() != 0)
                feedAutoFit(info, text);
            noteNumber(column, stored.value.toDouble(), text);
            return;
        }
        if (m_number <= RowsThatFit) {
            // These forms count as differing from the first cell that is not empty, without a
            // comparison of the values.
            const bool varies = form == ValueForm::YesNo || form == ValueForm::LongText || hasPictures(form);
            if (varies && !text.isEmpty())
                info.fAutoFitInfo = afMulti;
            else
                feedAutoFit(info, text);
        }
        noteText(info, stored.value.toString());
    }

    void noteText(tColumnInfo &info, const QString &text)
    {
        // Characters and pixels are kept apart, as the longest text need not be the widest: "iiii"
        // has more characters than "WWW" but may take less room.
        if (text.size() > info.fMaxLun) {
            info.fMaxLun = int(text.size());
            info.fMaxString = text;
        }
        if (!m_widths)
            return;
        const int width = m_widths->width(text);
        if (width > info.fMaxRecordWidth) {
            info.fMaxRecordWidth = width;
            info.fMaxRecordIndex = m_table.currentRecord();
            info.fMaxRecordString = text;
        }
    }

    // Digits are equally wide, so that the largest number is also the widest one.
    void noteNumber(ColumnLoader &column, double number, const QString &text)
    {
        // Numbers below 10 are taken as one digit without the logarithm, which would be infinite
        // for 0 and negative below 1. 1234 measures 8 and -1234 measures 9, so a minus sign counts
        // less than another digit. Decimals do not count.
        const int digits = std::abs(number) < 10 ? 1 : int(std::log10(std::abs(number))) + 1;
        const int width = 2 * digits + (number < 0 ? 1 : 0);
        if (width <= column.widestNumber)
            return;
        column.widestNumber = width;
        column.info->fMaxLun = std::max(column.info->fMaxLun, int(text.size()));
        column.info->fMaxString = text;
        column.info->fMaxRecordIndex = m_table.currentRecord();
    }

    void note(const ColumnLoader &column)
    {
        // Every bad value is counted, but only the first is described, by row number and column
        // title.
        if (errors.count++ == 0)
            errors.first = QStringLiteral("%1 campo %2")
                               .arg(m_number)
                               .arg(QString(column.info->fTxt).replace(QLatin1Char('|'), QLatin1Char(' ')));
    }

    void computeColumns()
    {
        for (ColumnLoader &column : m_columns) {
            if (!column.isFormula)
                continue;
            QVariant value;
            try {
                value = m_table.formulaValue(*column.info);
            } catch (const std::exception &) {
                // While loading, a failed formula gives "0", unlike in RecalculateFormulas, where
                // the cell becomes empty.
                value = QStringLiteral("0");
            }
            column.field->setValue(value);
            column.info->fAutoFitInfo = afMulti;
            if (column.form != ValueForm::Number) {
                noteText(*column.info, value.toString());
                continue;
            }
            const double number = value.toDouble();
            if (column.info->fAutoDec) {
                constexpr int MostDecimals = 6;
                const QString text = QString::number(number, 'f', MostDecimals);
                qsizetype last = text.size();
                // The point ends this loop at the latest. 2.5 is written "2.500000", which leaves
                // 3 characters with the point at index 1, hence one decimal; a whole number gives
                // 0.
                while (text.at(last - 1) == QLatin1Char('0'))
                    --last;
                column.info->fTag = std::max(column.info->fTag, int(last - text.indexOf(QLatin1Char('.')) - 1));
            }
            noteNumber(column, number, QString::number(number, 'f', 2));
        }
    }

    TKorDBIsamTable &m_table;
    std::vector<ColumnLoader> m_columns;
    std::optional<TextWidths> m_widths;
    int m_number = 0;
};

TKorDBIsamTable::LoadErrors TKorDBIsamTable::CompilaRighe(const QList<XmlNode> &rows)
{
    return guarded("TKorDBIsamTable.CompilaRighe", [&] {
        const toolkit::ControlsOff off(*this);
        RowLoader loader(*this);
        const int before = recordCount();
        const int firstRow = int(RowsInfo.size());
        RowsInfo.reserve(RowsInfo.size() + size_t(rows.size()));
        int number = 0;
        for (const XmlNode &row : rows)
            loader.load(row, ++number);
        // The first new record has the index that was the count before. Without any row there is
        // no such record to take a key from, so no page is noted.
        if (number > 0)
            m_pages.push_back({keyOf(before), firstRow, number});
        RowCount += number;
        showNumbers();
        return loader.errors;
    });
}

tRowInfo *TKorDBIsamTable::rowInfoOf(qint64 key) const
{
    // A table with a master asks it, under the same key.
    if (m_master)
        return m_master->rowInfoOf(key);
    for (const Page &page : m_pages) {
        // Keys within a page follow one another. With a first key of 100 and a first row of 40,
        // key 103 leads to entry 43. The answer is null for a key on no page and for a row without
        // info of its own.
        if (key >= page.firstKey && key < page.firstKey + page.count)
            return RowsInfo[size_t(page.firstRow + int(key - page.firstKey))].get();
    }
    return nullptr;
}

QVariant TKorDBIsamTable::NormalizzaValore(const QString &Valore, tColumnInfo &CI)
{
    return guarded("TKorDBIsamTable.NormalizzaValore", [&] {
        const QString type = CI.fOgV ? objectType(currentRecord(), CI) : CI.fOgg;
        const ValueForm form = valueFormOf(type, CI.fLun);
        if (hasPictures(form))
            loadPicture(type, Valore);
        const StoredValue stored = storedValue(form, type, Valore);
        // Converts a single value and may change the column's state on the way. Numbers and dates
        // are left out of that, and a date stays as digits here, whereas loadValue may turn it
        // into a QDate.
        if (form != ValueForm::Number && form != ValueForm::Date)
            feedAutoFit(CI, Valore);
        return stored.value;
    });
}

void TKorDBIsamTable::loadPicture(const QString &type, const QString &value)
{
    const QString key = pictureKey(type, value);
    // A picture is fetched once per type and value, and whatever came back is kept, so later cells
    // with the same value do not ask again.
    if (value.trimmed().isEmpty() || m_pictures.contains(key))
        return;
    // Only the request uses the solved text. The key keeps the text of the cell, which is what
    // picture is asked with.
    const QString object = OnSolveFormula ? OnSolveFormula(value) : value;
    const ObjectKey wanted = pictureOf(type, object);
    const tUIImageType kind = type == QLatin1String("J4IMG") ? ImgImage : ImgIcon;
    m_pictures.insert(key, TUIGetImage::shared().GetImage(wanted.type, wanted.parameter, wanted.code, kind));
}

QImage TKorDBIsamTable::picture(const QString &type, const QString &value) const
{
    // Gives a null image for a value that loadPicture has not seen.
    return m_pictures.value(pictureKey(type, value));
}
