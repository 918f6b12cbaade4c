#pragma once

#include <QString>

namespace platform {

// The name of the user whose rights this program has.
QString userName();

} // namespace platform
