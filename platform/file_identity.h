#pragma once

#include <QString>

namespace platform {

// A text that another file has not, even of the same name, nor this one after a change. Empty when there is no file.
QString fileIdentity(const QString &path);

} // namespace platform
