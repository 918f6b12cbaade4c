/*
 * Reads one column's ReadOnly text out of the row's attribute groups.
 */
#include "row_info.h"

#include "common/functions/function_groups.h"
#include "common/text/fields.h"

QString tRowInfo::GetReadOnly(int column) const
{
    if (fRowAttributes.isEmpty())
        return {};
    // Columns count from 0, the fields of UI_ExtractString from 1.
    return GetFunctionKeyValue(UI_ExtractString(fRowAttributes, column + 1, u'|'), QStringLiteral("ReadOnly"));
}
