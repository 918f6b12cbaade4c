#pragma once

#include <QWidget>

class QLabel;
class QProgressBar;
class QStatusBar;

// What stands around the sections of a card: its titles above, the status bar below. StartPanel holds the rest.
class CardControls
{
public:
    static constexpr int ProgressMaximum = 1000;

    explicit CardControls(QWidget &card);

    void setTitles(const QString &first, const QString &second);
    void setHeaderVisible(bool visible);
    void setStatus(int panel, const QString &text); // 0 to 3
    void showProgress(int position); // of ProgressMaximum; 0 hides the bar

    QWidget *const StartPanel;

private:
    QWidget *m_header;
    QLabel *m_title;
    QLabel *m_subtitle;
    QStatusBar *m_statusBar;
    QLabel *m_panels[4] = {};
    QProgressBar *m_progress;
};
