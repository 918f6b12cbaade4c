#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

// The white sheet with a moving bar that covers a part of a window while its content is on the way. It covers another
// child of its owner and follows its size. The covered widget stays as it is below: it keeps the keyboard focus, and
// nothing in it learns that it was covered.
class tSchedaLoadingPanel : public QWidget
{
    Q_OBJECT

public:
    // Covers whatever stands in the container when it is shown.
    explicit tSchedaLoadingPanel(QWidget *container);
    // The master overlay of a window: counts its shows and comes down when the last piece of work has ended.
    tSchedaLoadingPanel(QWidget *window, QWidget *covered);

    // In place of the default caption when it is not empty. A widget too small for the pictures is not covered, and
    // neither is one inside a panel that is covered already.
    void ShowPanel(const QString &text = QString());
    void HidePanel();
    void ChangeCaption(const QString &text);
    QString ActualTesto() const { return m_caption; }
    bool Showing() const { return m_showing; }

    QString Testo = QStringLiteral("Caricamento in corso..");
    bool Locked = false; // nothing hides it, and shows do not count
    bool Enabled = true;
    bool ImageVisible = true; // the logo above the bar
    int timerInterval = 15000; // it comes down by itself: an answer may never come

protected:
    void paintEvent(QPaintEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override; // on the logo: the user has waited enough
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QWidget *findCovered() const;
    bool isInsideCoveredPanel() const;
    bool fits(const QSize &size) const;
    void takeDown();

    QPointer<QWidget> m_covered;
    bool m_isMaster = false;
    bool m_showing = false;
    int m_counter = 0;
    int m_step = 0;
    QString m_caption;
    QTimer m_safety;
    QTimer m_animation;
};
