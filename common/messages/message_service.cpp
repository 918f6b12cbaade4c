#include "message_service.h"

#include "common/text/translated_texts.h"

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

MessageService::Answer UI_AskYesNo(const QString &text, bool defaultYes)
{
    if (silent)
        return MessageService::NotAsked;
    const TNamedStringList &texts = translatedTexts();
    return MessageService::current().ask({
        .text = text,
        .caption = texts.GetStringByNameDef(QStringLiteral("DLP.0354"), QStringLiteral("Attenzione")),
        .yesCaption =
            QLatin1Char('&') + texts.GetStringByNameDef(QStringLiteral("DLP.0426"), QStringLiteral("S\u00ec")),
        .defaultYes = defaultYes,
    });
}
