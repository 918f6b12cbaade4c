#pragma once

#include "common/text/named_values.h"

// Where and for whom this program runs.

QString UI_GetUserName();
QString UI_GetComputerName();
QString UI_GetUserDomain(); // empty outside Windows domains

// In the session of services, cards get simple frames and users no means to end programs.
bool UI_IsSessionZero();

// The variables of the environment under the names that hosts give them: "*" in front.
NamedValues UI_GetEnvironmentList();
