#include "section_page_control.h"

#include "common/log/guarded.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_page.h"
#include "section_tab_painter.h"
#include "toolkit/core/liveness.h"
#include "toolkit/focus/focus_scopes.h"

#include <QKeyEvent>

using toolkit::isAlive;

tSchedaPageControl::tSchedaPageControl(QWidget *parent, TFrmScheda *card)
    : TabPages(parent)
    , m_card(card)
{
    strip().setPaintHook([this](QPainter &painter, const toolkit::TabStrip::Look &look) {
        if (tSchedaTabSheet *page = sheet(look.index))
            paintSectionTab(painter, look, *page, m_flat);
    });
    strip().setWidthHook([this](int index) {
        const tSchedaTabSheet *page = sheet(index);
        return page ? sectionTabWidth(*page, strip().font()) : 0;
    });
    connect(&strip(), &toolkit::TabStrip::pressed, this, &tSchedaPageControl::pressed);
    connect(&strip(), &toolkit::TabStrip::doubleClicked, this, &tSchedaPageControl::toggleExpansion);
    connect(this, &TabPages::pageShown, this, [](QWidget *page) {
        if (auto *shown = qobject_cast<tSchedaTabSheet *>(page))
            shown->TabOnShow();
    });
}

TFrmScheda *tSchedaPageControl::ParentForm() const
{
    return m_card;
}

tSchedaTabSheet *tSchedaPageControl::sheet(int index) const
{
    return qobject_cast<tSchedaTabSheet *>(page(index));
}

tSchedaTabSheet *tSchedaPageControl::activeSheet() const
{
    return qobject_cast<tSchedaTabSheet *>(activePage());
}

void tSchedaPageControl::MakeFlat(bool flat)
{
    m_flat = flat;
    strip().update();
}

// A press on a tab first shows its page (TabPages does that), then loads it when it has not been yet.
void tSchedaPageControl::pressed(int index, QMouseEvent *event)
{
    const QPointer<tSchedaTabSheet> page = sheet(index);
    if (!isAlive(page) || event->button() != Qt::LeftButton)
        return;
    guarded("tSchedaPageControl.PageControlMouseDown", [&] {
        setActivePage(page);
        page->EnterTabSheet();
        if (isAlive(page) && (!page->fXmlLoaded || page->fRefreshOnClick))
            page->LoadTabSheet(0, lmLoad);
    });
}

void tSchedaPageControl::toggleExpansion(int index)
{
    tSchedaTabSheet *page = sheet(index);
    if (!isAlive(page) || !isAlive(m_card) || page->fRefreshOnClick)
        return;
    guarded("tSchedaPageControl.WMDblClick", [&] {
        if (page->fMaximized)
            page->RestoreTabSheet();
        else if (!m_card->fMaximized)
            page->ExpandTabSheet();
    });
}

tSchedaTabSheet *tSchedaPageControl::CloneSheet(const tSchedaTabSheet &source, const QString &newId)
{
    auto *page = new tSchedaTabSheet(this, m_card);
    static_cast<SectionPlacement &>(*page) = source;
    page->ShowedCount = 0;
    page->fSectionCount = 0;
    page->Title = page->OriginalTitle = newId;
    page->fOriginalCaption = source.fOriginalCaption;
    page->Unique = source.Unique;
    page->AdmitUserSetup = source.AdmitUserSetup;
    page->XmlMod = source.XmlMod;
    page->XmlNodeSub = source.XmlNodeSub;
    page->SetCaption(source.Caption());
    page->TargetsOnEvent->CloneFrom(*source.TargetsOnEvent);
    return page;
}

void tSchedaPageControl::keyPressEvent(QKeyEvent *event)
{
    const bool arrows = GraphicSession::current().display.arrowsMoveFocus;
    switch (event->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (tSchedaTabSheet *page = activeSheet(); page && (!page->fXmlLoaded || page->fRefreshOnClick))
            page->LoadTabSheet(0, lmLoad);
        break;
    case Qt::Key_Up:
        if (arrows)
            focusPreviousChild();
        break;
    case Qt::Key_Down:
        if (arrows)
            focusNextChild();
        break;
    default:
        TabPages::keyPressEvent(event);
    }
}
