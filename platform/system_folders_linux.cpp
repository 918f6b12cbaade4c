#include "system_folders.h"

namespace platform {

SystemFolders SystemFolders::ofSystem()
{
    return {{QStringLiteral("/bin"), QStringLiteral("/boot"), QStringLiteral("/dev"), QStringLiteral("/etc"),
                QStringLiteral("/lib"), QStringLiteral("/lib32"), QStringLiteral("/lib64"), QStringLiteral("/libx32"),
                QStringLiteral("/proc"), QStringLiteral("/run"), QStringLiteral("/sbin"), QStringLiteral("/sys"),
                QStringLiteral("/usr")},
        {QStringLiteral("/home"), QStringLiteral("/opt"), QStringLiteral("/root"), QStringLiteral("/srv"),
            QStringLiteral("/var"), QStringLiteral("/var/lib")}};
}

} // namespace platform
