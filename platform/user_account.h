#pragma once

#include <QString>

namespace platform {

// The name of the user whose rights this program has.
QString userName();

// Whether it runs where services do, without a screen of its own.
bool isInServiceSession();

} // namespace platform
