#pragma once

#include <QString>

namespace platform::NativePath {

// Hosts, documents and settings write paths with "\" and in any case. toNative turns one into a path of this
// machine: on systems that tell "A" from "a", each part that exists under another spelling is found by it (an
// exact match first); parts that do not exist stay as written.
QString toNative(const QString &stored);

// The way back, for paths that are sent to a host or written into its documents.
QString toStored(const QString &native);

} // namespace platform::NativePath
