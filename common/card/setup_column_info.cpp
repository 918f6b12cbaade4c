/*
 * Tells which search or combo function belongs to a field, and finds a field by its code. The
 * order of the search list is its precedence, since SearchInList takes the first entry that fits.
 */
#include "setup_column_info.h"

#include "common/log/routine_trace.h"
#include "common/text/name_markers.h"
#include "object_types.h"

#include <algorithm>

QString tSetupColumnInfo::comboFunction() const
{
    const QString mark = QStringLiteral("_$_ComboFunction_$_=");
    for (const QString &entry : fComboList) {
        // The case of the mark does not matter: "_$_combofunction_$_=F(X)" gives "F(X)".
        if (entry.startsWith(mark, Qt::CaseInsensitive))
            return entry.mid(mark.size());
    }
    return {};
}

SearchFunction tSetupColumnInfo::SearchInList(const QString &text) const
{
    const RoutineTrace trace("tSetupColumnInfo.SearchInList");
    if (text.isEmpty())
        return {};
    const auto isForText = [&text](const SearchFunction &search) {
        // "*ALL" fits every text that is not empty, so entries listed behind it are not reached.
        return search.prefix == u"*ALL" || text.startsWith(search.prefix);
    };
    const auto found = std::find_if(fSearchFunctionList.begin(), fSearchFunctionList.end(), isForText);
    return found == fSearchFunctionList.end() ? SearchFunction() : *found;
}

bool tSetupColumnInfo::IsToBeSearchedEx(const QString &text) const
{
    const RoutineTrace trace("tSetupColumnInfo.IsToBeSearchedEx");
    // Here "*ALL" is compared literally, so such an entry does not by itself turn a plain text
    // into a search, although SearchInList would return it.
    return UI_IsSearchRequest(text)
        || std::any_of(fSearchFunctionList.begin(), fSearchFunctionList.end(),
            [&text](const SearchFunction &search) { return text.startsWith(search.prefix); });
}

tSetupColumnInfo *tSetupColumnsInfo::GetInfoByCod(const QString &code) const
{
    const RoutineTrace trace("tSetupColumnsInfo.GetInfoByCod");
    const QString wanted = UI_EncodeSpecialChars(code).toUpper();
    for (const auto &field : *this) {
        const QString known = UI_EncodeSpecialChars(field->fCod).toUpper();
        // The underscore is added to the wanted code only: "abc" finds a field "_ABC". The list
        // keeps ownership of the result.
        if (known == wanted || known == QString(u'_' + wanted))
            return field.get();
    }
    return nullptr;
}
