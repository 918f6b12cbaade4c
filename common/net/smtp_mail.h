#pragma once

#include <QString>
#include <QStringList>

struct Mail
{
    QString sender;
    QStringList recipients;
    QString subject;
    QString body;
    QStringList attachments; // files of this machine
};

// Hands a mail to an SMTP server ("mail.example" or "mail.example:2525") and waits until the server has taken it.
// Raises toolkit::Error with the reason when it does not.
void sendMail(const QString &server, const Mail &mail);
