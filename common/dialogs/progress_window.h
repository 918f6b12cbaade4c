#pragma once

#include "common/messages/message_service.h"

#include <QWidget>

class QProgressBar;

// A small window with a bar in the middle of the screen. It shows itself at once, which lets waiting events run:
// test with isAlive what the caller goes on with. It never takes the focus.
class ProgressWindow : public QWidget, public MessageService::Progress
{
public:
    explicit ProgressWindow(const QString &title);
    void setPosition(int position) override;

private:
    QProgressBar *m_bar;
};
