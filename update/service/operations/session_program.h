#pragma once

#include <QString>
#include <stop_token>

// Starts a program with the service's rights in the session of the user who sits at the computer, so that he sees its
// window; programs whose name contains ".BAT" run unseen. Never raises. Answers
//    0     it was started and, with `wait`, ended well
//   > 0    the system's error code: it could not be started
//   < 0    minus the exit code with which it ended
//   -999   how it ended is not known: the service stops, or something unexpected happened
qint64 EseguiAppComeUtenteSistema(
    const QString &fileName, const QString &parameters, bool wait, const std::stop_token &stop);
