/*
 * Translates load modes to words and back through one table; the mode is the index, so the words
 * must stand in the order of tLoadMode.
 */
#include "load_modes.h"

namespace {

constexpr const char *words[] = {"LOAD", "RELOAD", "CLEAR", "INTERNAL", "UPDATE"};

} // namespace

tLoadMode StringToLoadMode(const QString &text)
{
    for (int mode = lmLoad; mode <= lmUpdate; ++mode) {
        if (text.compare(QLatin1String(words[mode]), Qt::CaseInsensitive) == 0)
            return tLoadMode(mode);
    }
    return lmReload;
}

QString LoadModeToString(int mode)
{
    return QString::fromLatin1(words[mode >= lmLoad && mode <= lmUpdate ? mode : lmReload]);
}
