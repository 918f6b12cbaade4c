#pragma once

#include <QString>
#include <memory>

// Shows what the common library has to tell or to ask. Has no windows itself: programs with windows give it their
// boxes, services leave it as it is (nothing is shown, questions are answered "no"), tests record.
class MessageService
{
public:
    // The answers are those of a dialog: other numbers stand for "not asked".
    enum Answer { NotAsked = 1, Yes = 6, No = 7 };

    struct Question
    {
        QString text;
        QString caption;
        QString yesCaption;
        bool defaultYes = true;
        bool isError = false;
    };

    // A window that tells how far a long step has come; closed by its destructor.
    class Progress
    {
    public:
        virtual ~Progress() = default;
        virtual void setPosition(int position) = 0; // of 104
    };

    virtual ~MessageService() = default;
    virtual void show(const QString &text) = 0;
    virtual Answer ask(const Question &question) = 0;
    virtual std::unique_ptr<Progress> progress(const QString &title) = 0;
    // Shows a file with the program that the user has for it.
    virtual void openDocument(const QString &path) = 0;

    static MessageService &current();
    // Stays with the caller, who sets it back to nullptr before it ends.
    static void setCurrent(MessageService *service);
};

// Unattended programs (the host's server and batch modes) show no boxes at all.
bool silentMode();
void setSilentMode(bool silent);

// Tells the user something; nothing in silent mode. Call it on the main thread.
void UI_ShowMessage(const QString &text);

// A question with the usual caption and buttons. Compare with the answer that the caller acts on: an unattended
// program answers neither Yes nor No, but NotAsked.
MessageService::Answer UI_AskYesNo(const QString &text, bool defaultYes);
