#pragma once

#include "sheet_types.h"

// A way to see the data of a section as another component, or to hand them to an export or a report.
struct tAlternativeComponent
{
    enum Mode { sendXml, sendFunction, sendExportTable, sendExportChart, autoSendXml };

    tSheetType SheetType = SchNone; // of the section that has the data
    QString Testo;
    QString Componente; // code of the target
    QString Code; // command of the menu entry: "*MAT", "*CHA" …
    Mode mode = sendXml;
    // What to put into the target's function, empty: keep
    QString Funzione = {};
    QString Metodo = {};
};
