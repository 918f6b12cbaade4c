#include "null_session_pipes.h"

#include "service_log.h"

#include <QStringList>
#include <stdexcept>

using namespace Qt::StringLiterals;

namespace {

const QString key = u"SYSTEM\\CurrentControlSet\\Services\\LanManServer\\Parameters\\"_s;
const QString valueName = u"NullSessionPipes"_s;

} // namespace

bool RegisterNullSessionPipe(const QString &pipeName, bool add, platform::SettingsStore *registry)
{
    const QString prefix = (add ? u"Register NullPipe: "_s : u"Unregister NullPipe: "_s) + pipeName;
    const auto end = [&](bool done, const QString &reason = {}) {
        logStep(prefix + (done ? u" --> OK"_s : u" --> KO - "_s) + reason);
        return done;
    };
    if (!registry)
        return end(true);
    if (!registry->hasKey(key)) {
        logStep(prefix + u" Key not exists: "_s + key);
        if (!add)
            return end(true);
        if (!registry->createKey(key))
            return end(false, u"Cannot create key: "_s + key);
    }
    try {
        const QVariant value = registry->value(key, valueName);
        if (!value.isValid()) {
            logStep(prefix + u" Value not exists: "_s + valueName);
            if (!add)
                return end(true);
        }
        QStringList names = value.toStringList();
        names.removeAll(pipeName);
        if (add)
            names.append(pipeName);
        registry->setValue(key, valueName, names);
        return end(true);
    } catch (const std::exception &error) {
        return end(false, QString::fromUtf8(error.what()));
    }
}
