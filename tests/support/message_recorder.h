#pragma once

#include "common/messages/message_service.h"

#include <QStringList>

// Takes the place of all boxes while it lives: keeps what they would have shown and answers every question alike.
class MessageRecorder : public MessageService
{
public:
    explicit MessageRecorder(Answer answer = Yes)
        : answer(answer)
    {
        setCurrent(this);
    }
    ~MessageRecorder() override { setCurrent(nullptr); }

    void show(const QString &text) override { shown << text; }
    Answer ask(const Question &question) override
    {
        asked << question.text;
        return answer;
    }
    std::unique_ptr<Progress> progress(const QString &title) override
    {
        struct Silent : Progress
        {
            void setPosition(int) override { }
        };
        shown << title;
        return std::make_unique<Silent>();
    }
    void openDocument(const QString &path) override { opened << path; }

    Answer answer;
    QStringList shown;
    QStringList asked;
    QStringList opened; // files
};
