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

    TFrmScheda *ParentForm() const;
    tSchedaTabSheet *sheet(int index) const;
    tSchedaTabSheet *activeSheet() const;
    void MakeFlat(bool flat);
    // A page here with the presentation of another one.
    tSchedaTabSheet *CloneSheet(const tSchedaTabSheet &source, const QString &newId);

    bool IsBottom = false;
    tTabStopOpz TabOpz = tsoYes;
    bool StopFocus = false; // the next enter is not the user's
    bool StartFocus = false;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void pressed(int index, QMouseEvent *event);
    void toggleExpansion(int index);

    QPointer<TFrmScheda> m_card;
    bool m_flat = false;
};
