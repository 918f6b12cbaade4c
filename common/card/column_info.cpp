/*
 * Reads graphic attributes from a text of groups and searches the column list from the front by
 * code, so the first of several equal codes wins.
 */
#include "column_info.h"

#include "common/functions/function_groups.h"

#include <algorithm>

void TGraphicAttrInfo::CreateFromString(const QString &groups)
{
    if (groups.trimmed().isEmpty())
        return;
    fMandatory = GetFunctionKeyValue(groups, QStringLiteral("OBB")) == u"1";
    fCheck = GetFunctionKeyValue(groups, QStringLiteral("CNT")) == u"1";
    // A width that is no number becomes 0, because toInt gives 0 when it fails.
    fGLun = GetFunctionKeyValue(groups, QStringLiteral("GLUN")).toInt();
}

tColumnInfo *tColumnsInfo::add(const tColumnInfo &info)
{
    // The vector may move its pointers when it grows, but the description itself stays where it is
    // on the heap, so the returned address holds.
    return emplace_back(std::make_unique<tColumnInfo>(info)).get();
}

bool tColumnsInfo::ElementExist(const QString &codeWithoutMark) const
{
    return std::any_of(
        begin(), end(), [code = QString(u'_' + codeWithoutMark)](const auto &column) { return column->fCod == code; });
}

int tColumnsInfo::GetCiIndex(const tColumnInfo *info) const
{
    // Matching goes by code and not by address, so a copy finds its original; a null info matches
    // nothing.
    const auto same = [info](const auto &column) { return info && column->fCod == info->fCod; };
    const auto found = std::find_if(begin(), end(), same);
    return found == end() ? -1 : int(found - begin());
}

tColumnInfo *tColumnsInfo::GetColumnInfo(const QString &code) const
{
    const auto found = std::find_if(
        begin(), end(), [&code](const auto &column) { return column->fCod.compare(code, Qt::CaseInsensitive) == 0; });
    return found == end() ? nullptr : found->get();
}
