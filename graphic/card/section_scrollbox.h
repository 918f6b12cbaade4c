#pragma once

#include <QPointer>
#include <QWidget>

class tSchedaLoadingPanel;
class tSchedaPageControl;

// A panel of a card's layout. Its overlay tells that a section in it is loading.
class tSchedaScrollbox : public QWidget
{
    Q_OBJECT

public:
    explicit tSchedaScrollbox(QWidget *parent);

    QString Name; // by which the document's sections find it
    QString fRemark;
    QString fType;
    QPointer<tSchedaLoadingPanel> fLoadingPanel;

    // Also when a panel around it is one.
    bool IsBottom() const;
    void SetIsBottom(bool bottom) { m_isBottom = bottom; }

    tSchedaPageControl *pageControl() const;

private:
    bool m_isBottom = false;
};

// The nearest one, beginning with the widget itself.
tSchedaScrollbox *FindParentScrollbox(QWidget *widget);
