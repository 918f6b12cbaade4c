#pragma once

#include <QString>

// What a section of a card can show. Some rules test ranges of this order.
enum tSheetType {
    SchImage,
    SchImageList,
    SchLabel,
    SchTree,
    SchTabTree,
    SchChart,
    SchMatrix,
    SchHtml,
    SchWed,
    SchText,
    SchTLight,
    SchGauge,
    SchScheda,
    SchButtons,
    SchPdf,
    SchInput,
    SchOcx,
    SchExe,
    SchEmu,
    SchG18,
    SchDev,
    SchAccordion,
    SchPreview,
    SchSpot,
    SchBox,
    SchNone
};

// The element that holds the section's component: "MAT" a grid, "CHA" a chart …; some have none.
QString UI_SheetTypeToStr(tSheetType type);
tSheetType UI_StrToSheetType(const QString &tag); // SchNone for others

// The tag in logs, where charts, grids and cards have the codes of their modules.
QString UI_SheetTypeToLogStr(tSheetType type);
