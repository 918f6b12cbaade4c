#pragma once

#include "common/widgets/label.h"

class tSchedaTabSheet;

// The title above a section that has no tab. A click loads the section, a double click gives it the whole card.
class SectionTitleLabel : public tSchedaLabel
{
    Q_OBJECT

public:
    explicit SectionTitleLabel(tSchedaTabSheet &page);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    tSchedaTabSheet &m_page; // the parent
};
