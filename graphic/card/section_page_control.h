#pragma once

#include "section_state.h"
#include "toolkit/tabs/tab_pages.h"

#include <QPointer>

class TFrmScheda;
class tSchedaTabSheet;

// The section pages of one panel, under tabs that show by their colour which section is loaded, selected or focused.
class tSchedaPageControl : public toolkit::TabPages
{
    Q_OBJECT

public:
    tSchedaPageControl(QWidget *parent, TFrmScheda *card);

    tSchedaTabSheet *sheet(int index) const;
    tSchedaTabSheet *activeSheet() const;
    // Whether the Tab key stops at the tabs.
    void SetTabOpz(tTabStopOpz option);
    tTabStopOpz TabOpz() const { return m_tabOption; }
    // The user's choice: shows the page, and loads it when it has not been yet or does so each time.
    void choose(const QPointer<tSchedaTabSheet> &page);
    void toggleExpansion(tSchedaTabSheet *page);
    // A page here with the presentation of another one.
    tSchedaTabSheet *CloneSheet(const tSchedaTabSheet &source, const QString &newId);

    bool StopFocus = false; // the next enter is not the user's
    bool StartFocus = false;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    bool isOverIcon(const QPoint &point, int index);
    void openCover(int index, const QPoint &screenPoint);
    void enter();

    QPointer<TFrmScheda> m_card;
    tTabStopOpz m_tabOption = tsoYes;
};
