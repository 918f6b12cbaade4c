#pragma once

#include <QString>
#include <memory>
#include <vector>

// How grids, charts, trees, input panels and exports describe the columns of their data. The loaders of these
// components fill the descriptions; codes in them have "_" in front and at most 29 characters.

// From a text of groups: "OBB(1) CNT(1) GLUN(12)".
struct TGraphicAttrInfo
{
    bool fMandatory = false;
    bool fCheck = false; // the object is checked
    int fGLun = 0; // width in characters

    void CreateFromString(const QString &groups); // a blank text changes nothing
};

struct ColumnHeading
{
    QString fTxt; // lines divided by "|"
    QString fETxt;
    QString fStyle;
    QString fDpy; // display mode
    QString fPopupXml; // a menu of its own
    TGraphicAttrInfo fGraphicAttrInfo;
};

// What the values are. Every "[", which names another column, is written "[_", since those names have "_" in front.
struct ColumnObject
{
    QString fTip; // data type
    QString fLun; // length and decimals as texts of the document
    QString fDec;
    int fTag = 0; // decimals to show
    bool fAutoDec = false; // they come from the data
    QString fOgg; // object type
    bool fOgV = false; // which other columns of the row complete
    QString fOgF;
    QString fIdOgv; // those columns, divided by ";"
    QString fFormula;
};

struct ColumnInput
{
    QString fIO; // see io_modes.h
    int fAut = -1; // number of the authorisation that it needs
    QString fFill;
    QString fUse;
    QString fDft; // default value
    QString fFmt;
    bool fFirst = false; // just built from its node
};

enum tAutoFitInfo { afIgnore, afSingle, afMulti };

// Collected while rows are loaded, for widths that fit.
struct ColumnFit
{
    int fMaxLun = 0;
    QString fMaxString;
    int fMaxRecordIndex = 0;
    QString fMaxRecordString;
    int fMaxRecordWidth = 0;
    tAutoFitInfo fAutoFitInfo = afIgnore;
    QString fAutoFitValue; // of all rows so far, while there is one
};

// Of a column that was taken over from a related table.
struct ColumnRelation
{
    QString fParentField;
    QString fParentAttr; // three values divided by ";"
};

// A copy is an assignment.
struct tColumnInfo : ColumnHeading, ColumnObject, ColumnInput, ColumnFit, ColumnRelation
{
    QString fCod; // with "_" in front, as the data table knows it
};

// Owns its descriptions; pointers to them stay good while others come and go.
class tColumnsInfo : public std::vector<std::unique_ptr<tColumnInfo>>
{
public:
    tColumnInfo *add(const tColumnInfo &info = {});

    bool ElementExist(const QString &codeWithoutMark) const; // compares exactly
    int GetCiIndex(const tColumnInfo *info) const; // by the code, exactly; -1 when there is none
    tColumnInfo *GetColumnInfo(const QString &code) const; // in any case of letters; none when missing
};
