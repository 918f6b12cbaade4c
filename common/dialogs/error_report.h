#pragma once

#include <QString>
#include <QStringList>
#include <exception>

// What a program gives to a report about a failure, or about anything else that the user wants to tell.
struct ErrorReportRequest
{
    const std::exception *error = nullptr; // none: a report without an error
    QString programCode = {}; // names the folder of saved reports
    QString subject = {};
    QString sender = {};
    QString recipients = {}; // separated by ";"; the user may change them
    QString smtpServer = {}; // "host" or "host:port"
    QStringList information = {}; // lines of the program's own
    QStringList files = {}; // logs and pictures; missing ones are left out
    bool useMailProgram = false; // before the SMTP server
};

// Asks the user to describe what happened, and sends the report or saves it in a folder with all files, as he chooses.
// A report that cannot be sent is saved. Nothing in silent mode, and while another report is open.
void UI_ShowErrorReport(const ErrorReportRequest &request);
