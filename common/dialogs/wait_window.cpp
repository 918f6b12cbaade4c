/*
 * Keeps the program painting while slow work runs. waitDuring starts the body on another thread
 * and handles events on its own until the result is ready, so the body must not touch widgets.
 */
#include "wait_window.h"

#include "toolkit/application/pump_until.h"

#include <QGuiApplication>
#include <QLabel>
#include <QScreen>
#include <QVBoxLayout>
#include <QWindow>
#include <chrono>
#include <future>

WaitWindow::WaitWindow(const QString &text)
    : QWidget(nullptr, Qt::Tool | Qt::CustomizeWindowHint | Qt::WindowStaysOnTopHint)
{
    // Must be set before the window is shown; it keeps input from the other windows while events
    // are handled.
    setWindowModality(Qt::ApplicationModal);
    auto *label = new QLabel(text, this);
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(Qt::AlignCenter);
    QFont bold = label->font();
    bold.setBold(true);
    label->setFont(bold);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(label);
    setMinimumSize(200, 80);
    showInTheMiddle(*this);
}

void waitDuring(const QString &text, const std::function<void()> &body)
{
    const WaitWindow window(text);
    // The launch policy matters: a deferred task would never become ready, and the loop below
    // would not end. If the loop throws, the future's destructor still waits for the body, so what
    // it refers to stays valid.
    std::future<void> work = std::async(std::launch::async, body);
    toolkit::pumpUntil([&] { return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }, 0);
    // Throws again here what the body threw.
    work.get();
}

void showInTheMiddle(QWidget &window)
{
    window.adjustSize();
    // On a free area of 1920 x 1040 at 0,0 a window of 200 x 80 goes to 959 - 99 = 860 and 519 -
    // 39 = 480.
    window.move(QGuiApplication::primaryScreen()->availableGeometry().center() - window.rect().center());
    window.show();
    toolkit::pumpUntil([&] { return window.windowHandle()->isExposed(); }, 200);
    window.repaint();
}
