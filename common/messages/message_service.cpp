#include "message_service.h"

#include <atomic>

namespace {

class NoMessages : public MessageService
{
public:
    void show(const QString &) override { }
    Answer ask(const Question &) override { return No; }
    std::unique_ptr<Progress> progress(const QString &) override
    {
        struct Nothing : Progress
        {
            void setPosition(int) override { }
        };
        return std::make_unique<Nothing>();
    }
    void openDocument(const QString &) override { }
};

std::atomic<MessageService *> service = nullptr;
std::atomic_bool silent = false;

} // namespace

MessageService &MessageService::current()
{
    static NoMessages none;
    MessageService *given = service;
    return given ? *given : none;
}

void MessageService::setCurrent(MessageService *newService)
{
    service = newService;
}

bool silentMode()
{
    return silent;
}

void setSilentMode(bool on)
{
    silent = on;
}

void UI_ShowMessage(const QString &text)
{
    if (!silent)
        MessageService::current().show(text);
}
