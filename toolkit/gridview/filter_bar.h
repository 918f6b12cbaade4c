#pragma once

#include <QWidget>

class QCheckBox;
class QLabel;
class QToolButton;

namespace toolkit {

// Below the rows, only while a filter is set: its text, a box that turns it off and on, the filters used before,
// and the ways to change and to end it.
class FilterBar : public QWidget
{
    Q_OBJECT

public:
    explicit FilterBar(QWidget *parent);

    void showFilter(const QString &text, bool active, const QStringList &recent);
    QSize sizeHint() const override;

signals:
    void activated(bool active);
    void recentChosen(int place);
    void changeWanted();
    void cleared();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void showRecent();

    QCheckBox *m_active;
    QLabel *m_text;
    QToolButton *m_recentButton;
    QStringList m_recent;
};

} // namespace toolkit
