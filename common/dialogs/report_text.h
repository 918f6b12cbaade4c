#pragma once

#include <QString>
#include <QStringList>

struct ErrorReportRequest;

// The text of a code in the user's language. A report may be due before the host has sent its texts, so the program
// knows an Italian one for each.
QString reportText(const char *code);

// The subject of the mail; names the running program.
QString reportSubject(const ErrorReportRequest &request);

// What the report says of program, machine and user, with the user's description at its end.
QStringList reportLines(const ErrorReportRequest &request, const QString &description);
