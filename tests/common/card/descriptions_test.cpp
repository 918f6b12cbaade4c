/*
 * Pins down the small rules by which a card describes its columns, cells, sheets and groups: short
 * codes decide the kind of a value, its database field, whether a cell is seen or typed into, and
 * when a search starts. The tests build their objects by hand and do not depend on each other. Two
 * of them touch settings that outlive a test, the editing by key and the number format, of which
 * the first is switched off again.
 */
#include "common/card/authorisations.h"
#include "common/card/column_info.h"
#include "common/card/header_xml.h"
#include "common/card/io_modes.h"
#include "common/card/list_of_lists.h"
#include "common/card/object_types.h"
#include "common/card/row_info.h"
#include "common/card/setup_column_info.h"
#include "common/card/sheet_types.h"
#include "common/xml/xml_document.h"
#include "toolkit/core/format_settings.h"

#include <gtest/gtest.h>

namespace {

TEST(ObjectTypes, TellWhatAValueIs)
{
    // Digits may follow the code, as in NP12, but case counts, and I2D is refused although I2X is
    // accepted.
    for (const char *type : {"NR", "NP12", "I2", "I2X"})
        EXPECT_TRUE(UI_IsNumericType(type)) << type;
    for (const char *type : {"", "I2D", "I1", "nr", "N"})
        EXPECT_FALSE(UI_IsNumericType(type)) << type;

    // The limit for a long text depends on the type: J1STR is long at 101, while J1PATHFILE still
    // fits at 512. A long text is stored as MEMO, a shorter one as VARCHAR with the length copied
    // unparsed, so "x" gives VARCHAR(x). VOCOD_VER is a MEMO even at length 15, without counting
    // as long.
    const struct
    {
        const char *type;
        const char *length;
        bool isLong;
        bool isText;
        const char *field;
    } cases[] = {
        {"J1STR", "50", false, false, "VARCHAR(50)"},
        {"J1STR", "101", true, false, "MEMO"},
        {"J1STR_OPZ", "50", false, false, "BLOB"},
        {"J1PATHFILE", "512", false, false, "VARCHAR(512)"},
        {"J1PATHDIR", "513", true, false, "MEMO"},
        {"J1URL", "257", true, false, "MEMO"},
        {"J5", "257", true, false, "MEMO"},
        {"J6", "512", false, false, "VARCHAR(512)"},
        {"J4IMG", "15", false, false, "BLOB"},
        {"VOCOD_VER", "15", false, true, "MEMO"},
        {"A10", "50", false, true, "VARCHAR(50)"},
        {"V2SI/NO", "1", false, false, "VARCHAR(1)"},
        {"", "300", true, false, "MEMO"},
        {"", "x", false, false, "VARCHAR(x)"},
        {"NR", "15", false, false, "FLOAT"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(UI_IsLongTextType(c.type, c.length), c.isLong) << c.type << c.length;
        EXPECT_EQ(UI_IsTextType(c.type, c.length), c.isText) << c.type << c.length;
        EXPECT_EQ(UI_GetSqlFieldType(c.type, c.length), c.field) << c.type << c.length;
    }
    EXPECT_TRUE(UI_IsPrefixedObject("IMG:J1;PATHFILE;a"));
    // The prefix needs an object behind it.
    EXPECT_FALSE(UI_IsPrefixedObject("IMG:"));
}

TEST(SheetTypes, GoByTheirTags)
{
    EXPECT_EQ(UI_StrToSheetType("MAT"), SchMatrix);
    EXPECT_EQ(UI_StrToSheetType("BOX"), SchBox);
    EXPECT_EQ(UI_StrToSheetType("mat"), SchNone);
    EXPECT_EQ(UI_StrToSheetType(""), SchNone);
    // SchNone closes the enumeration and so bounds the loop. The types below it, except
    // SchPreview, must survive the way to their tag and back, so a new type needs its tag in both
    // functions.
    for (int type = 0; type < SchNone; ++type) {
        if (type != SchPreview)
            EXPECT_EQ(UI_StrToSheetType(UI_SheetTypeToStr(tSheetType(type))), type);
    }
    EXPECT_EQ(UI_SheetTypeToLogStr(SchMatrix) + UI_SheetTypeToLogStr(SchTree), "EXBTRE");
}

TEST(ColumnsInfo, AreFoundByTheirCode)
{
    tColumnsInfo columns;
    columns.add()->fCod = "_ABC";
    tColumnInfo *second = columns.add();
    second->fCod = "_x";
    second->fLun = "10";
    // ElementExist takes the code without its leading underscore and minds case. GetColumnInfo
    // wants the underscore and ignores case, which is why "_X" finds "_x" but "X" finds nothing.
    EXPECT_TRUE(columns.ElementExist("ABC"));
    EXPECT_FALSE(columns.ElementExist("abc"));
    EXPECT_EQ(columns.GetColumnInfo("_X"), second);
    EXPECT_EQ(columns.GetColumnInfo("X"), nullptr);
    const tColumnInfo copy = *second;
    EXPECT_EQ(copy.fLun, "10");
    // The copy lives outside the list and is still found, so the index does not depend on the
    // address.
    EXPECT_EQ(columns.GetCiIndex(&copy), 1);
    EXPECT_EQ(columns.GetCiIndex(nullptr), -1);
}

TEST(GraphicAttributes, ComeFromGroups)
{
    TGraphicAttrInfo info;
    info.CreateFromString("OBB(1) GLUN(12)");
    EXPECT_TRUE(info.fMandatory && !info.fCheck && info.fGLun == 12);
    info.CreateFromString("  ");
    EXPECT_TRUE(info.fMandatory);
    // OBB(0) is needed to clear fMandatory, as a blank text leaves it true. A length that is no
    // number reads as 0.
    info.CreateFromString("OBB(0) CNT(1) GLUN(x)");
    EXPECT_TRUE(!info.fMandatory && info.fCheck && info.fGLun == 0);
}

TEST(SetupColumnInfo, KnowsWhichTextsAskForASearch)
{
    tSetupColumnInfo field;
    // Without a list of functions the question mark alone asks for a search.
    EXPECT_TRUE(field.IsToBeSearchedEx("?"));
    EXPECT_FALSE(field.IsToBeSearchedEx("abc"));
    // An entry matches texts that begin with its sign, and *ALL takes what is left: "?abc" leads
    // to F1 and "abc" to F2. An empty text matches neither.
    field.fSearchFunctionList = {{"?", "F1", strDirect}, {"*ALL", "F2", strIndirect}};
    EXPECT_EQ(field.SearchInList("?abc").function, "F1");
    EXPECT_EQ(field.SearchInList("abc").function, "F2");
    EXPECT_EQ(field.SearchInList("abc").type, strIndirect);
    EXPECT_EQ(field.SearchInList("").function, "");
    EXPECT_FALSE(field.IsToBeSearchedEx("abc")) << "a search for all texts still waits for its sign";
    // An ordinary beginning such as "ab" starts the search by itself, without a further sign.
    field.fSearchFunctionList = {{"ab", "F1", strDirect}};
    EXPECT_TRUE(field.IsToBeSearchedEx("abc"));

    tSetupColumnsInfo fields;
    fields.push_back(std::make_unique<tSetupColumnInfo>());
    fields.back()->fCod = "_A-b";
    EXPECT_TRUE(fields.GetInfoByCod("a-B"));
    // In an XML name _UIM_ stands for the hyphen, so the repaired form of the code finds the same
    // field. The whole code has to match, hence "A" fails below.
    EXPECT_TRUE(fields.GetInfoByCod("_A_UIM_B"));
    EXPECT_FALSE(fields.GetInfoByCod("A"));
}

TEST(IoModes, SayWhatIsSeenAndTyped)
{
    // A blank mode refuses input and yet counts as visible, as the check of "" further down shows.
    for (const char *io : {"", " ", "O", "H", "G", "M"})
        EXPECT_FALSE(UI_IsInputIO(io)) << io;
    EXPECT_TRUE(UI_IsInputIO("I"));
    for (const char *io : {"H", "G", "N", "M"})
        EXPECT_FALSE(UI_IsVisibleIO(io)) << io;
    EXPECT_TRUE(UI_IsVisibleIO(""));

    tRowInfo row;
    EXPECT_TRUE(UI_IsCellEditable(&row, 0, "I"));
    // Of the two marks only ReadOnly(1) has an effect here: cell 1 is locked, cells 0 and 2 stay
    // editable.
    row.fRowAttributes = "ReadOnly(0)|ReadOnly(1)";
    EXPECT_TRUE(UI_IsCellEditable(&row, 0, "I"));
    EXPECT_FALSE(UI_IsCellEditable(&row, 1, "I"));
    EXPECT_TRUE(UI_IsCellEditable(&row, 2, "I"));
    // Without a row the mode decides alone.
    EXPECT_TRUE(UI_IsCellEditable(nullptr, 1, "I"));
    EXPECT_FALSE(UI_IsCellEditable(nullptr, 1, "O"));

    QString io = "D";
    // The mode is passed by reference and may be rewritten: for a text type "D" comes back as "C".
    // The next call therefore starts from "C" and fails because of the numeric type.
    EXPECT_TRUE(UI_IsComboIO(io, "A10", nullptr));
    EXPECT_EQ(io, "C");
    EXPECT_FALSE(UI_IsComboIO(io, "NR", nullptr));
    io = "E";
    tSetupColumnInfo field;
    EXPECT_FALSE(UI_IsComboIO(io, "A10", &field));
    // Mode "E" becomes a combo only when the field's list names a function to fill it.
    field.fComboList = QStringList("_$_ComboFunction_$_=F(EXB;X;Y)");
    EXPECT_TRUE(UI_IsComboIO(io, "A10", &field));

    EXPECT_FALSE(UI_IsEditStartKey("E", 65));
    // The setting is global, so it has to be switched off again at the end of the test.
    setEditOnKey(true);
    EXPECT_TRUE(UI_IsEditStartKey("E", 65));
    // 112 and 113 lie on either side of a limit: the first starts editing, the second does not.
    EXPECT_TRUE(UI_IsEditStartKey("E", 112));
    for (const int key : {9, 13, 17, 27, 40, 113, 134, 161})
        EXPECT_FALSE(UI_IsEditStartKey("E", key)) << key;
    setEditOnKey(false);
}

TEST(Authorisations, OnlyAnExplicitZeroForbids)
{
    TAuthList list;
    // The text holds one character per position. Position 1 is '0' and forbids; position 5 lies
    // behind the end and, like an unknown name, allows. The name is found regardless of case.
    list.push_back({"UPFUN", "", "101"});
    EXPECT_TRUE(list.ItemEnable("upfun", 0));
    EXPECT_FALSE(list.ItemEnable("upfun", 1));
    EXPECT_TRUE(list.ItemEnable("upfun", 5));
    EXPECT_TRUE(list.ItemEnable("other", 1));
}

TEST(ListOfLists, GroupsAreLedByTheirFirstObject)
{
    tListofLists groups;
    QObject first, second;
    groups.AddObjects("A", {&first, &second});
    groups.RemoveObjects(&second);
    EXPECT_EQ(groups.GetCount(), 1);
    {
        // The object dies at the end of this block while its group lives on, so the group must
        // forget it by itself and not keep a dangling pointer.
        QObject third;
        EXPECT_EQ(groups.AddObjects("B", {&third}), 1);
        EXPECT_EQ(groups.GetMainObject(1), &third);
    }
    EXPECT_EQ(groups.GetMainObject(1), nullptr);
    // Taking the last object out of A removes the group, and B moves from index 1 to 0. B lost its
    // object by destruction and still exists. Index 1 is now out of range and gives an empty list.
    groups.RemoveObjects(&first);
    EXPECT_EQ(groups.GetKey(0), "B");
    EXPECT_TRUE(groups.GetObjects(1).empty());
}

TEST(HeaderXml, TellsWhetherTheValueIsANumber)
{
    // The expected values rest on the default format, in which the point groups thousands and the
    // comma marks decimals.
    toolkit::FormatSettings::setCurrent({});
    const struct
    {
        const char *value;
        const char *field;
    } cases[] = {{"1.234,5", "1234,5|1|"}, {"", "0|1|"}, {"a<b", "a<b|0|"}};
    for (const auto &c : cases) {
        XmlDocument document;
        // The load succeeds for "a<b" only if the value was escaped.
        ASSERT_TRUE(document.load(UI_BuildHeaderXml(c.value)));
        const XmlNode row = document.root().selectFirst("Righe/Riga");
        EXPECT_EQ(row.attribute("Fld"), c.field);
        EXPECT_EQ(row.attribute("Tipo"), "NR");
    }
}

} // namespace
