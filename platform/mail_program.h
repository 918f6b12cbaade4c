#pragma once

#include <QString>
#include <QStringList>

namespace platform {

struct MailDraft
{
    QStringList recipients;
    QString subject;
    QString body;
    QStringList attachments;
};

// Opens the user's mail program with a message that he can complete and send. False when there is none.
bool openMailDraft(const MailDraft &draft);

} // namespace platform
