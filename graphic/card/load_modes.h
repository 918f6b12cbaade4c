#pragma once

#include "section_state.h"

#include <QString>

// How a section is loaded, as functions and targets name it. Anything unknown reloads.
tLoadMode StringToLoadMode(const QString &text);
QString LoadModeToString(int mode);
