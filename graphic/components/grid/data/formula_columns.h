#pragma once

#include "kor_dbisam_table.h"

// Columns that setups add to a table, in a list of entries divided by "|":
//   CODE;TITLE;FORMULA;LENGTH;DECIMALS;OBJECT;IO          a computed one
//   CALC0;CALC0;ATT(Cos\COLUMN\TYPE;PARAMETER;CODE\SERVICE);15;0;OG   what the host knows of a column's objects

// Puts the computed columns into the document before its table is made.
void AddFormulaColumns(const XmlNode &root, const QString &formulas);
QStringList formulaColumnCodes(const QString &formulas); // of the computed ones

struct AttributeColumn
{
    QString column; // whose objects
    QString attribute; // "TYPE;PARAMETER;CODE"
    QString service = {};
    QString title = {};
};
// Those of the list, of the document and of the setup.
std::vector<AttributeColumn> attributeColumnsOf(const QString &formulas, const XmlNode &root, const XmlNode &setup);
// Asks the host for them; answers the codes of the new columns, each with "|" behind.
QString AddAttributeColumns(TKorDBIsamTable &table, const std::vector<AttributeColumn> &columns);
