/*
 * Turns a list of entries separated by "|" into extra columns of a grid, in two ways. Entries with
 * "ATT(" ask for an attribute of an existing column, the others carry a formula. AddFormulaColumns
 * writes the formulas as column nodes into the XML, while attributeColumnsOf gathers the
 * attributes from the entries and from setup nodes. AddAttributeColumns then adds those to a
 * table, which must already have their source columns.
 */
#include "formula_columns.h"

#include "column_code.h"
#include "common/card/object_key.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"

namespace {

QStringList formulaEntries(const QString &formulas)
{
    return entriesUntilEmpty(formulas, QLatin1Char('|'));
}

bool isAttribute(const QString &entry)
{
    return entry.contains(QLatin1String("ATT("));
}

// Titles that were made up when the column was added are not shown.
bool isMadeUp(const QString &title)
{
    // "CALC12" is made up, since toInt reads 12; "CALC" alone and "CALCOLO" are not.
    bool isNumber = false;
    title.mid(4).toInt(&isNumber);
    return isNumber && title.startsWith(QLatin1String("CALC"));
}

XmlNode columnOf(const XmlNode &list, const QString &code)
{
    for (const XmlNode &column : list.elements(QStringLiteral("Colonna"))) {
        if (GetAttributeString(column, QStringLiteral("Cod")) == code)
            return column;
    }
    return {};
}

// "|COLUMN|TYPE;PARAMETER;CODE|SERVICE" in a node of the setup that stands below "Program/EXB".
void readFrom(const XmlNode &setup, std::vector<AttributeColumn> &columns)
{
    // The text begins with a bar, so the column is its second part. No title is set here, and
    // AddAttributeColumns passes an empty one on.
    const QString text = GetAttributeString(setup, QStringLiteral("Ger"));
    if (!text.isEmpty())
        columns.push_back({UI_ExtractString(text, 2, QLatin1Char('|')), UI_ExtractString(text, 3, QLatin1Char('|')),
            UI_ExtractString(text, 4, QLatin1Char('|'))});
}

// Those that the table has already, since another component of it wanted them too.
QString presentColumns(const TKorDBIsamTable &table, const QString &source, const QString &attribute)
{
    QString codes;
    for (const auto &column : table.columns()) {
        // Each code ends with a bar, so that the results can be strung together: "_C1" and "_C2"
        // give "C1|C2|".
        if (column->fParentField == source && column->fParentAttr == attribute)
            codes += codeOfField(column->fCod) + QLatin1Char('|');
    }
    return codes;
}

} // namespace

void AddFormulaColumns(const XmlNode &root, const QString &formulas)
{
    XmlNode list = root.child(QStringLiteral("Griglia"));
    if (!list)
        return;
    for (const QString &entry : formulaEntries(formulas)) {
        if (isAttribute(entry))
            continue;
        const auto field = [&entry](int number) { return UI_ExtractString(entry, number, QLatin1Char(';')); };
        // A node that has the code already is taken over and rewritten, so a second call with the
        // same formulas doubles nothing.
        XmlNode column = columnOf(list, field(1));
        if (!column)
            column = list.appendElement(QStringLiteral("Colonna"));
        // "10" and "2" give "10;2"; a fifth part without a fourth is dropped.
        const QString length =
            field(4).isEmpty() || field(5).isEmpty() ? field(4) : QString(field(4) + QLatin1Char(';') + field(5));
        SetAttributeString(column, QStringLiteral("Cod"), field(1));
        SetAttributeString(column, QStringLiteral("Txt"), field(2));
        SetAttributeString(column, QStringLiteral("Lun"), length);
        SetAttributeString(column, QStringLiteral("IO"), field(7).isEmpty() ? QStringLiteral("O") : field(7));
        SetAttributeString(column, QStringLiteral("Ogg"), field(6));
        SetAttributeString(column, QStringLiteral("Formula"), field(3));
    }
}

QStringList formulaColumnCodes(const QString &formulas)
{
    QStringList codes;
    for (const QString &entry : formulaEntries(formulas)) {
        if (!isAttribute(entry))
            codes << UI_ExtractString(entry, 1, QLatin1Char(';'));
    }
    return codes;
}

std::vector<AttributeColumn> attributeColumnsOf(const QString &formulas, const XmlNode &root, const XmlNode &setup)
{
    std::vector<AttributeColumn> columns;
    for (const QString &entry : formulaEntries(formulas)) {
        if (!isAttribute(entry))
            continue;
        // The brackets hold parts separated by backslashes, the first of which is not used; the
        // title is the second part of the whole entry, split at ";".
        const QString inner = UI_GetStringBetween(entry, QStringLiteral("ATT("), QStringLiteral(")"));
        const auto field = [&inner](int number) { return UI_ExtractString(inner, number, QLatin1Char('\\')); };
        const QString title = UI_ExtractString(entry, 2, QLatin1Char(';'));
        columns.push_back({field(2), field(3), field(4), isMadeUp(title) ? QString() : title});
    }
    // Columns named both in the formulas and in a setup are not sorted out here;
    // AddAttributeColumns compares them with the table.
    for (const XmlNode &node : root.select(QStringLiteral("Setup/Program/EXB/Setup")))
        readFrom(node, columns);
    for (const XmlNode &node : setup.select(QStringLiteral("Program/EXB/Setup")))
        readFrom(node, columns);
    return columns;
}

QString AddAttributeColumns(TKorDBIsamTable &table, const std::vector<AttributeColumn> &columns)
{
    QString added;
    for (const AttributeColumn &column : columns) {
        // The lookup is repeated for each column and so sees the table as the earlier rounds left
        // it. The plain field name wins over the one with "_I_".
        const tColumnInfo *source = table.DBIsamTableGetColumnInfo(QLatin1Char('_') + column.column);
        if (!source)
            source = table.DBIsamTableGetColumnInfo(QStringLiteral("_I_") + column.column);
        if (column.column.isEmpty() || !source)
            continue;
        const ObjectKey attribute = ObjectKey::fromText(column.attribute);
        // The attribute is compared in the form that toText gives it. A column found this way is
        // not added again, but its code is still reported to the caller.
        if (const QString present = presentColumns(table, source->fCod, attribute.toText()); !present.isEmpty()) {
            added += present;
            continue;
        }
        table.AggiungiColonna({.service = column.service,
                                  .field = source->fCod,
                                  .title = source->fTxt,
                                  .newTitle = column.title,
                                  .attribute = {attribute.type, attribute.parameter, attribute.code}},
            added);
    }
    return added;
}
