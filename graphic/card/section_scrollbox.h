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
    int fTabId = 0;
    QPointer<tSchedaLoadingPanel> fLoadingPanel;

    // Also when a panel around it is one.
    bool IsBottom() const;
    void SetIsBottom(bool bottom) { m_isBottom = bottom; }
    // The first positive offset makes the panel higher by as much: room for the section's toolbar.
    void SetBarOffset(int offset);

    tSchedaPageControl *pageControl() const;

private:
    bool m_isBottom = false;
    int m_barOffset = 0;
};

// The nearest one, beginning with the widget itself.
tSchedaScrollbox *FindParentScrollbox(QWidget *widget);
