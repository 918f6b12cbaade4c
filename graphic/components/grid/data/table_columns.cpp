/*
 * Turns the column descriptions of a document into table fields, and answers for columns and cells
 * afterwards. defineColumns reads a column, derives its field and notes its relations, in that
 * order, because reading settles the type and length that the field depends on. ColumnsInfo is the
 * shared state: its codes are the field names, so a change to one must reach the other.
 * SetupFieldsDisplay and SetNumDecimal later put titles, widths and number formats on the created
 * fields, and the last methods look up fields and the text or type of a cell.
 */
#include "column_code.h"
#include "common/card/io_modes.h"
#include "common/card/object_types.h"
#include "common/card/setup_column_info.h"
#include "common/functions/function_groups.h"
#include "common/messages/message_service.h"
#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/text/references.h"
#include "common/text/translated_texts.h"
#include "common/xml/xml_attributes.h"
#include "expression_solver.h"
#include "grid_document.h"
#include "kor_dbisam_table.h"
#include "value_forms.h"

#include <QTime>
#include <algorithm>

using toolkit::FieldDefinition;
using toolkit::FieldType;

namespace {

constexpr int LongestText = 512;

QString given(const XmlNode &node, const char *name)
{
    return GetAttributeString(node, QString::fromLatin1(name));
}

// References to other columns name their fields.
QString withFieldNames(QString text)
{
    // "[ART]" becomes "[_ART]". Text that already has the underscore would get a second one, so
    // this runs once, on text that comes from the document.
    return text.replace(QLatin1Char('['), QLatin1String("[_"));
}

void tellWrongColumn(const QString &what, const QString &end, const tColumnInfo &column)
{
    const auto text = [](const char *code, const char *defaultText) {
        return translatedTexts().GetStringByNameDef(QString::fromLatin1(code), QString::fromUtf8(defaultText));
    };
    UI_ShowMessage(text("DLP.0160", "Attenzione") + QStringLiteral(": ") + what + QLatin1Char(' ')
        + codeOfField(column.fCod) + QLatin1Char(' ') + end + QStringLiteral(" (") + text("DLP.0163", "Titolo")
        + QStringLiteral(": ") + column.fTxt + QLatin1Char(')'));
}

void tellWrongLength(const tColumnInfo &column)
{
    const TNamedStringList &texts = translatedTexts();
    tellWrongColumn(texts.GetStringByNameDef(QStringLiteral("DLP.0161"), QStringLiteral("la lunghezza della colonna")),
        texts.GetStringByNameDef(QStringLiteral("DLP.0162"), QStringLiteral("non è corretta")), column);
}

void tellDouble(const tColumnInfo &column)
{
    const TNamedStringList &texts = translatedTexts();
    tellWrongColumn(texts.GetStringByNameDef(QStringLiteral("DLP.0164"), QStringLiteral("la colonna")),
        texts.GetStringByNameDef(QStringLiteral("DLP.0165"), QStringLiteral("è presente più volte")) + QLatin1Char('!'),
        column);
}

int longestLine(const QString &title)
{
    // A bar in a title breaks the line: "Net|weight" needs a width of 6, not 10.
    int longest = 0;
    for (const QString &line : title.split(QLatin1Char('|')))
        longest = std::max(longest, int(line.size()));
    return longest;
}

} // namespace

std::vector<FieldDefinition> TKorDBIsamTable::defineColumns(
    const QList<XmlNode> &nodes, const GridTableOptions &options)
{
    std::vector<FieldDefinition> fields = {
        {QStringLiteral("_ID"), FieldType::AutoIncrement}, {QStringLiteral("_Cont"), FieldType::Boolean}};
    const auto isTaken = [&fields](const QString &name) {
        return std::any_of(fields.begin(), fields.end(),
            [&name](const FieldDefinition &field) { return field.name.compare(name, Qt::CaseInsensitive) == 0; });
    };
    for (const XmlNode &node : nodes) {
        if (GridDocument::isAttributeColumn(node))
            continue;
        tColumnInfo &column = *ColumnsInfo.add();
        readColumn(node, column, options);
        FieldDefinition field = fieldFor(column, options.silent);
        if (isTaken(field.name)) {
            if (!options.silent)
                tellDouble(column);
            // The clock just supplies a starting name; stepping by a millisecond finds a free one
            // even when several duplicates are met at the same moment. At 10:15:30.250 the first
            // is "Error101530250" and the next "Error101530251".
            for (QTime time = QTime::currentTime(); isTaken(field.name); time = time.addMSecs(1))
                field.name = QStringLiteral("Error") + time.toString(QStringLiteral("hhmmsszzz"));
            // The description follows the field's new name, or lookups by code would reach the
            // earlier column. readRelations comes after this because it takes the code from here.
            column.fCod = field.name;
        }
        readRelations(node, column);
        fields.push_back(field);
    }
    return fields;
}

void TKorDBIsamTable::readColumn(const XmlNode &node, tColumnInfo &column, const GridTableOptions &options)
{
    const QString code = given(node, "Cod");
    column.fCod = fieldNameOf(code);
    column.fTxt = given(node, "Txt");
    column.fETxt = given(node, "ETxt");
    column.fTip = given(node, "Tip");
    column.fGraphicAttrInfo.CreateFromString(given(node, "Grp"));
    // "15;2" means a length of 15 with 2 decimals; both stay text, so that a missing part can be
    // told from a zero.
    column.fLun = UI_ExtractString(given(node, "Lun"), 1, QLatin1Char(';')).trimmed();
    column.fDec = UI_ExtractString(given(node, "Lun"), 2, QLatin1Char(';')).trimmed();
    column.fStyle = given(node, "Style");
    column.fDpy = given(node, "Dpy");
    column.fFill = given(node, "Fill").trimmed();
    column.fFirst = true;
    // The setup wins over the document, with one difference: a length of "0" counts as not given,
    // while "0" decimals are taken. fObb stays set once one column is mandatory.
    if (options.setupColumns) {
        options.setupColumns->fObb = options.setupColumns->fObb || column.fGraphicAttrInfo.fMandatory;
        if (const tSetupColumnInfo *setup = options.setupColumns->GetInfoByCod(code)) {
            if (!setup->fLun.isEmpty() && setup->fLun != QLatin1String("0"))
                column.fLun = setup->fLun;
            if (!setup->fDec.isEmpty())
                column.fDec = setup->fDec;
        }
    }

    bool isNumber = false;
    column.fAut = given(node, "Aut").toInt(&isNumber);
    // Without a number the column needs no right. One that needs a right the user lacks gets the
    // mode "N" whatever the document says.
    if (!isNumber)
        column.fAut = -1;
    const bool allowed = column.fAut < 0 || Authorization.ItemEnable(QStringLiteral("COL.BAR"), column.fAut);
    column.fIO = allowed ? given(node, "IO") : QStringLiteral("N");

    const QString objects = given(node, "Ogg");
    const QString type = UI_ExtractString(objects, 1, QLatin1Char('|'));
    if (type == QLatin1String("J4BRC"))
        column.fIO = QStringLiteral("H");
    // Must wait until the setup has had its say on fDec, and be kept as a flag, because
    // SetNumDecimal later fills fDec and the difference would be lost.
    column.fAutoDec = UI_IsNumericType(type) && column.fDec.isEmpty();
    // A bracket in the type means that other cells of the record supply it, so objectType()
    // settles it record by record.
    column.fOgV = type.contains(QLatin1Char('['));
    column.fOgg = withFieldNames(type);
    column.fOgF = withFieldNames(UI_ExtractString(objects, 2, QLatin1Char('|')));

    column.fFormula = withFieldNames(expressionOfDocument(given(node, "Formula")));
    HasFormula = HasFormula || !column.fFormula.isEmpty();

    const QList<XmlNode> menu = node.elements(QStringLiteral("Oggetto"));
    if (!menu.isEmpty()) {
        column.fPopupXml = xmlDeclaration() + QStringLiteral("<Oggetto>");
        for (const XmlNode &entry : menu)
            column.fPopupXml += entry.toXml();
        column.fPopupXml += QStringLiteral("</Oggetto>");
    }
}

FieldDefinition TKorDBIsamTable::fieldFor(tColumnInfo &column, bool silent) const
{
    const auto field = [&column](FieldType type, int size = 0) { return FieldDefinition{column.fCod, type, size}; };
    // A type that varies by record has no single form, so it skips this and ends as text of the
    // full length unless UI_IsJ4Type makes it a memo.
    if (!column.fOgV) {
        switch (valueFormOf(column.fOgg, column.fLun)) {
        case ValueForm::Number:
            return field(FieldType::Float);
        case ValueForm::Date:
            return DataAsString ? field(FieldType::String, std::max(10, column.fLun.toInt())) : field(FieldType::Date);
        case ValueForm::LongText:
            return field(FieldType::Memo);
        case ValueForm::Time:
            return field(FieldType::String, 8);
        default:
            break;
        }
    }
    if (UI_IsJ4Type(column.fOgg))
        return field(FieldType::Memo);
    if (column.fOgV)
        return field(FieldType::String, LongestText);

    int size = std::max(15, int(column.fTxt.size()));
    if (!column.fLun.isEmpty()) {
        bool isNumber = false;
        size = column.fLun.toInt(&isNumber);
        const bool hasIcon = column.fOgg == QLatin1String("VOCOD_VER");
        if ((!isNumber || size < 1) && !hasIcon && !silent)
            tellWrongLength(column);
        // A length that is no number falls back to the title plus one: for a title of 8 characters
        // the field gets 9, and fLun is rewritten to "9" because the display width is read from
        // it. A number below 1 becomes 1, or 15 for the icon type, and leaves fLun as it was.
        if (!isNumber) {
            size = int(column.fTxt.size()) + 1;
            column.fLun = QString::number(size);
        } else if (size < 1) {
            size = hasIcon ? 15 : 1;
        }
    }
    constexpr int ShownDate = 10;
    // An A8 column of length 8 is widened to 10, in fLun as well, so that field and display agree.
    if (UI_IsA8Type(column.fOgg) && size < ShownDate) {
        column.fLun = QString::number(ShownDate);
        size = ShownDate;
    }
    return field(FieldType::String, std::min(size, LongestText));
}

void TKorDBIsamTable::readRelations(const XmlNode &node, const tColumnInfo &column)
{
    for (const XmlNode &relation : node.elements(QStringLiteral("Relazioni"))) {
        tRelation &read = Relations.emplace_back();
        // Stored without the underscore; joined() puts it back when it compares with the column.
        read.fCod = codeOfField(column.fCod);
        read.fTbl = given(relation, "Tabella");
        for (const XmlNode &match : relation.elements(QStringLiteral("Relazione")))
            read.fRel.push_back({QLatin1Char('_') + given(match, "Campo"), withFieldNames(given(match, "Valore"))});
    }
}

void TKorDBIsamTable::SetupFieldsDisplay(bool first)
{
    toolkit::FieldDisplay &id = field(QStringLiteral("_ID")).display;
    id.label = QStringLiteral("Id");
    id.visible = false;
    field(QStringLiteral("_Cont")).display.visible = false;
    for (const auto &column : ColumnsInfo) {
        toolkit::TableField *field = findField(column->fCod);
        if (!field)
            continue;
        if (column->fOgV) {
            // The expansion is run for its callback alone and its result dropped. It collects the
            // positions of the columns that the type refers to, such as "0;3;", starting anew
            // because this method runs more than once for a table.
            column->fIdOgv.clear();
            expandReferences(column->fOgg, [&](const Reference &reference) -> ReferenceValue {
                const tColumnInfo *other = DBIsamTableGetColumnInfo(reference.name);
                if (other)
                    column->fIdOgv += QString::number(ColumnsInfo.GetCiIndex(other)) + QLatin1Char(';');
                return {};
            });
        }
        const int titleWidth = longestLine(column->fTxt);
        field->display.label = column->fTxt;
        field->display.visible = UI_IsVisibleIO(column->fIO);
        field->display.width = std::max(column->fLun.toInt(), titleWidth);
        // On the first pass fTag takes the decimals of the description. With automatic decimals it
        // is left alone, so that a value found elsewhere is not overwritten.
        if (first && UI_IsNumericType(column->fOgg)) {
            field->display.format = QStringLiteral("#.###");
            if (!column->fAutoDec)
                column->fTag = column->fDec.toInt();
        }
    }
    if (!first)
        showNumbers();
}

void TKorDBIsamTable::showNumbers()
{
    for (const auto &column : ColumnsInfo) {
        if (UI_IsNumericType(column->fOgg))
            SetNumDecimal(*column);
    }
}

void TKorDBIsamTable::SetNumDecimal(const tColumnInfo &column)
{
    toolkit::TableField *field = findField(column.fCod);
    if (!field || column.fOgV)
        return;
    // An fTag of 2 gives "#,##0.00", one of 0 gives "#,##0".
    field->display.format = QStringLiteral("#,##0");
    if (column.fTag > 0)
        field->display.format += QLatin1Char('.') + QString(column.fTag, QLatin1Char('0'));
    DBIsamTableGetColumnInfo(column.fCod)->fDec = QString::number(column.fTag);
}

tColumnInfo *TKorDBIsamTable::DBIsamTableGetColumnInfo(const QString &Codice) const
{
    return ColumnsInfo.GetColumnInfo(Codice);
}

int TKorDBIsamTable::DBIsamTableGetFieldIndexByName(const QString &Cod) const
{
    if (Cod.isEmpty())
        return -1;
    const toolkit::TableField *field = findField(Cod.startsWith(QLatin1Char('_')) ? Cod : QLatin1Char('_') + Cod);
    return field ? field->index() : -1;
}

int TKorDBIsamTable::fieldOf(const tColumnInfo &column) const
{
    const toolkit::TableField *field = findField(column.fCod);
    return field ? field->index() : -1;
}

QString TKorDBIsamTable::objectType(int record, const tColumnInfo &column) const
{
    if (!column.fOgV)
        return column.fOgg;
    // One unknown column makes the whole type empty, instead of a type with a gap in it.
    // cellText() answers a field of -1 with empty text, so the expansion can run to its end.
    bool missing = false;
    const QString type = expandReferences(column.fOgg, [&](const Reference &reference) -> ReferenceValue {
        const int field = DBIsamTableGetFieldIndexByName(reference.name);
        missing = missing || field < 0;
        return {reference.partOf(cellText(record, field))};
    });
    return missing ? QString() : type;
}

QString TKorDBIsamTable::DBIsamTableGetObject(int field) const
{
    // A field outside the range is caught before field() is called, and one without a description
    // gives an empty type.
    const tColumnInfo *column =
        field >= 0 && field < fieldCount() ? DBIsamTableGetColumnInfo(this->field(field).name()) : nullptr;
    const QString type = column ? objectType(currentRecord(), *column) : QString();
    return UI_IsNumericType(type) ? QString() : type;
}

QString TKorDBIsamTable::cellText(int record, int field) const
{
    if (field < 0)
        return {};
    return record == currentRecord() ? this->field(field).text() : text(record, field);
}
