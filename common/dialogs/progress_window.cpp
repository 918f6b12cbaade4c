/*
 * Shows how far a task has come while that task occupies the main thread: the constructor returns
 * with the window already shown, and each new position is painted at once.
 */
#include "progress_window.h"

#include "wait_window.h"

#include <QGuiApplication>
#include <QProgressBar>
#include <QScreen>
#include <QVBoxLayout>

ProgressWindow::ProgressWindow(const QString &title)
    : QWidget(nullptr, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
    , m_bar(new QProgressBar(this))
{
    setWindowTitle(title);
    setAttribute(Qt::WA_ShowWithoutActivating);
    m_bar->setTextVisible(false);
    m_bar->setFixedHeight(16);
    // QProgressBar ignores values outside this range, so the bar stays where it is.
    m_bar->setRange(0, 104);
    m_bar->setValue(1);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(16, 14, 16, 14);
    layout->addWidget(m_bar);

    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    // The size must be fixed before showInTheMiddle, whose adjustSize then keeps to it.
    setFixedSize(screen.width() / 3, 50);
    showInTheMiddle(*this);
}

void ProgressWindow::setPosition(int position)
{
    m_bar->setValue(position);
    repaint(); // the caller keeps the event loop busy
}
