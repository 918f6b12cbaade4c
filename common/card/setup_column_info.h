#pragma once

#include "host_requests.h"

#include <QStringList>
#include <memory>
#include <vector>

// Who checks the object that a user typed.
enum tChkObj { tAs400, tNotControlled, tMirval }; // the server, nobody, this program

// Asks the host for the values that begin with what the user typed.
struct SearchFunction
{
    QString prefix; // typed texts that it is for; "*ALL" for all
    QString function;
    tSynchTypeRequest type = strDirect;
};

// How one field of a record is typed and updated, over what its column says.
struct tSetupColumnInfo
{
    QString fCod; // with "_" in front
    QString fIO; // see io_modes.h
    QString fUse;
    QString fDft; // default value
    QString fFmt;
    bool fObb = false; // mandatory
    QString fLun;
    QString fDec;
    tChkObj fChkObj = tAs400;
    QString fChkObjDecField; // the field that takes the description
    std::vector<SearchFunction> fSearchFunctionList;
    // Entries "code - description", or one "_$_ComboFunction_$_=" with the function that brings them.
    QStringList fComboList;
    QString fPrefix;
    QString fUscitaCampo; // what leaving the field does
    bool fAutoUpd = false;

    QString comboFunction() const;

    // The first search that is for this text; one without a function when there is none.
    SearchFunction SearchInList(const QString &text) const;
    bool IsToBeSearchedEx(const QString &text) const;
};

class tSetupColumnsInfo : public std::vector<std::unique_ptr<tSetupColumnInfo>>
{
public:
    QString fPrefix; // of the fields in update requests
    bool fObb = false; // some field is mandatory

    // By the code with or without "_", in any case of letters; none when missing.
    tSetupColumnInfo *GetInfoByCod(const QString &code) const;
};
