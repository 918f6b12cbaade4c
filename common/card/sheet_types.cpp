/*
 * Converts section types to tags and back through one table indexed by the enum; logs get other
 * tags for three types.
 */
#include "sheet_types.h"

namespace {

// Must follow the order of tSheetType. SchPreview and SchNone have empty tags.
const char *const tags[] = {"IMG", "IML", "LAB", "TRE", "TRA", "CHA", "MAT", "HTM", "WED", "TXT", "SEM", "GAU", "SCH",
    "BTN", "PDF", "INP", "OCX", "EXE", "EMU", "G18", "DEV", "ACC", "", "SPL", "BOX", ""};
// Checks the number of entries, not their order.
static_assert(std::size(tags) == SchNone + 1);

} // namespace

QString UI_SheetTypeToStr(tSheetType type)
{
    return QLatin1String(tags[type]);
}

tSheetType UI_StrToSheetType(const QString &tag)
{
    for (int type = 0; type < SchNone; ++type) {
        // Without the test for emptiness, an empty tag would match SchPreview.
        if (!tag.isEmpty() && tag == QLatin1String(tags[type]))
            return tSheetType(type);
    }
    return SchNone;
}

QString UI_SheetTypeToLogStr(tSheetType type)
{
    switch (type) {
    case SchChart:
        return QStringLiteral("EXA");
    case SchMatrix:
        return QStringLiteral("EXB");
    case SchScheda:
        return QStringLiteral("EXD");
    default:
        return UI_SheetTypeToStr(type);
    }
}
