/*
 * Answers who runs the program and on which computer by asking the platform layer, Qt and the
 * environment anew at each call; nothing is kept in between.
 */
#include "environment.h"

#include "platform/user_account.h"

#include <QProcessEnvironment>
#include <QSysInfo>

QString UI_GetUserName()
{
    return platform::userName();
}

QString UI_GetComputerName()
{
    return QSysInfo::machineHostName();
}

QString UI_GetUserDomain()
{
    return qEnvironmentVariable("USERDOMAIN");
}

bool UI_IsSessionZero()
{
    return platform::isInServiceSession();
}

NamedValues UI_GetEnvironmentList()
{
    const QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    NamedValues result;
    // The variable PATH, for example, is entered as "*PATH".
    for (const QString &name : environment.keys())
        result.set(u'*' + name, environment.value(name));
    return result;
}
