#pragma once

#include "common/card/cache_type.h"
#include "common/card/scheda_dom_document.h"
#include "common/card/sheet_types.h"

#include <QDateTime>
#include <QImage>
#include <QStringList>

enum tTabStopOpz { tsoYes, tsoNo, tsoComp };
enum tAutoHide { tahNone, tahCollapsed, tahExpanded };
enum tSetupAdm { usOn, usOff, usNone };
enum tLoadMode { lmLoad = 0, lmReload = 1, lmClear = 2, lmInternal = 3, lmUpdate = 4 };

// The state of a section page, grouped by what changes together. tSchedaTabSheet inherits these structs, so that each
// field is reached by its own name.

struct SectionIdentity
{
    QString IdentString; // unique; marks the requests of this page
    QString Title; // by which others find the page
    QString OriginalTitle;
    QString fOriginalCaption;
    QString fUsr = QStringLiteral("0"); // user level
    QString fIco;
    QImage fIcon; // that these two stand for
    QString fScheda, fLibreria, fSchedaPadre; // card and library that the section belongs to
    int fLevel = 0; // of nesting
    bool fTitleLocked = false;
};

struct SectionData
{
    QString Xml;
    XmlNode XmlNodeSub; // root of XmlMod; its elements are the items to load
    tSchedaDomDocument XmlMod; // a copy of the section's definition
    tSchedaDomDocument XmlCos; // the data that the component was built from
    QString XmlUiPopup;
    XmlNode fDataCoverNode;
    bool fHasCover = false;
    bool fXmlLoaded = false;
};

struct SectionRequest
{
    QString fFnz; // the function as written, variables unresolved
    QString fAnsweredFnz; // the function that brought the present data, as it was asked
    QString InputFnz; // as last sent with the user's input
    QString fRequestId; // of the last question: answers to earlier ones are out of date
    int fRequestNumber = 1;
    QString fOrigItemName; // component tag as the section's definition named it
    QString fServiceRequest;
    QString Service, Programma; // of the last answer
    QString SPEnable, SPValue, SPResolvedFun; // search field of the section
    bool SPKeyPressed = false;
};

struct SectionSetups
{
    tUiSetupDocument SetupNodes;
    tUiSetupDocument UserSetupNodes;
    XmlNode SetupNode; // in force
    QString SName; // name of the setup in force
    XmlNode fUserSetupNode;
    bool fUserSetupActive = false;
    bool fHasDataSetup = false; // setups came with the data
    tSetupAdm AdmitUserSetup = usNone;
    QString fDataContext;
    XmlNode fDataUserSetupsNode;
    bool fDataUserSetupExist = false;
    bool fDataUserSetupDefaultDisabled = false;
};

struct SectionPlacement
{
    bool Delayed = false; // load when first shown
    bool Tab = true;
    bool fMaximized = false;
    bool fRefreshOnClick = false;
    bool fShowInfoPanel = true;
    bool ShowFocusRect = false;
    bool fEnableAltLabel = false;
    int fLabelFontSize = 18;
    QString fShowCmdBar = QStringLiteral("Auto");
    tAutoHide fAutoHide = tahNone;
    tTabStopOpz TabOpz = tsoYes;
    int ShowedCount = 0;
    int fSectionCount = 0; // sections of a sub-card that are still loading
    bool fCompFocus = false;
};

class tSchedaTabSheet;

// How an item of a section is loaded.
struct CardItemOptions
{
    int sourceHandle = 0; // the page that caused the load
    bool refresh = false; // into the component that is there
    bool explicitly = false; // asked for, so not deferred
    tSchedaTabSheet *subCard = nullptr; // that waits for its sections
    bool showLoadPanel = false;
    bool internal = false; // keeps the attached input panel
};

// What the performance log needs to know when an answer or a component is there.
struct tSheetInstant
{
    QString IdScheda, IdComp, ItemName, Msg, Fnz;
    QDateTime Instant;
};
