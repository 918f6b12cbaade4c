#pragma once

#include "graphic/card/function_string.h"

#include <QPoint>
#include <QPointer>
#include <QString>

class tSchedaTabSheet;

// What kind of document a card was made from. All but a card document are wrapped into a card of one section.
enum TKorModulo {
    kmGrid,
    kmChart,
    kmCard,
    kmSheet,
    kmGauge,
    kmTrafficLight,
    kmInput,
    kmHtml,
    kmWed,
    kmTree,
    kmPreview
};

enum tDebugMode { debugNone, debugStructure, debugData };

struct TXmlHeader
{
    QString rTitolo1, rTitolo2, rFunzione;
};

// The state of a card window, grouped by what changes together. TFrmScheda inherits these structs.

struct CardIdentity
{
    int FormId = 0; // serial number, in component ids
    QString gCodFinestra; // stack code: "0-1" is the first card
    QString ParentCodFinestra; // of the card that called this one
    QString vXMLBase; // the document as received
    TXmlHeader XmlHeader;
    TRecF RecF; // the card's own function
    QString fNomeScheda, fNomeLibreria;
    TKorModulo fModuleType = kmCard;
};

struct CardDisplay
{
    int sH = 0, sW = 0; // 0: the whole screen
    QString PositionX, PositionY;
    bool TreeIndex = false;
    bool ShowButtonBar = true, ShowMenuBar = true, fShowHeaderbar = true;
    bool fIsModal = false, ShowDialogMode = false, fIsDetailWindow = false;
    bool NotVisible = false, fNotShowable = false;
    bool fAutoFit = false, fAutoPos = false;
    int XOffset = 0, YOffset = 0;
};

struct CardWork
{
    QString fResString; // goes back to the caller
    bool vFormValido = false; // the host wants to keep the card
    bool justrefreshed = false;
    bool fFromTimerRefresh = false;
    bool fMaximized = false;
    bool ProgrammaticFocused = false;
    tDebugMode fDebugMode = debugNone;
    int fLastFreeId = -1;
    QPoint vPosMouse;
    // A dialog or modal card that stands over this one, by the desktop's number; and the title of the host client's.
    quint64 fDialogHandle = 0;
    QString fStringDialogHandle;
    QPointer<tSchedaTabSheet> LastSheet, FirstFocused;
};
