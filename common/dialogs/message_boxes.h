#pragma once

#include "common/messages/message_service.h"

// The boxes of programs with windows. A program makes one at its start and hands it to MessageService::setCurrent.
class MessageBoxes : public MessageService
{
public:
    void show(const QString &text) override;
    Answer ask(const Question &question) override;
    std::unique_ptr<Progress> progress(const QString &title) override;
    void openDocument(const QString &path) override;
};
