/*
 * Turns mouse, keyboard and focus events on the tabs into actions on section pages. A left press
 * or a key leads to choose, which activates the page and loads it if needed; a release on the icon
 * opens the cover, and a double click elsewhere on the tab expands or restores the page. Loading
 * and entering can run code that destroys pages, so choose holds its page by QPointer. CloneSheet
 * adds a page that looks like another one but counts its own showings.
 */
#include "section_page_control.h"

#include "common/log/guarded.h"
#include "common/text/encoding_info.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_lookup.h"
#include "section_page.h"
#include "section_tab_painter.h"
#include "toolkit/core/liveness.h"
#include "toolkit/focus/focus_scopes.h"

#include <QCursor>
#include <QKeyEvent>

using toolkit::isAlive;

tSchedaPageControl::tSchedaPageControl(QWidget *parent, TFrmScheda *card)
    : TabPages(parent)
    , m_card(card)
{
    // The strip knows only indexes, so both hooks look the page up again at each call and do
    // nothing, or give width 0, when there is no section at that index.
    strip().setPaintHook([this](QPainter &painter, const toolkit::TabStrip::Look &look) {
        if (tSchedaTabSheet *page = sheet(look.index))
            paintSectionTab(painter, look, *page);
    });
    strip().setWidthHook([this](int index) {
        const tSchedaTabSheet *page = sheet(index);
        return page ? sectionTabWidth(*page, strip().font()) : 0;
    });
    connect(&strip(), &toolkit::TabStrip::pressed, this, [this](int index, QMouseEvent *event) {
        if (event->button() == Qt::LeftButton)
            choose(sheet(index));
    });
    connect(this, &TabPages::pageChosen, this, // by keys: a press has chosen it already
        [this](QWidget *page) { choose(qobject_cast<tSchedaTabSheet *>(page)); });
    // The press has already made this page the active one, which openCover requires.
    connect(&strip(), &toolkit::TabStrip::released, this, [this](int index, QMouseEvent *event) {
        if (event->button() == Qt::LeftButton && isOverIcon(event->position().toPoint(), index))
            openCover(index, event->globalPosition().toPoint());
    });
    // The signal brings no position, so the cursor is asked. A double click on the icon belongs to
    // the cover and does not expand the page.
    connect(&strip(), &toolkit::TabStrip::doubleClicked, this, [this](int index) {
        if (!isOverIcon(strip().mapFromGlobal(QCursor::pos()), index))
            toggleExpansion(sheet(index));
    });
    connect(this, &TabPages::pageShown, this, [](QWidget *page) {
        if (auto *shown = qobject_cast<tSchedaTabSheet *>(page))
            shown->TabOnShow();
    });
    toolkit::FocusScopes::watch(this, {[this] { enter(); }, [] {}});
}

tSchedaTabSheet *tSchedaPageControl::sheet(int index) const
{
    return qobject_cast<tSchedaTabSheet *>(page(index));
}

tSchedaTabSheet *tSchedaPageControl::activeSheet() const
{
    return qobject_cast<tSchedaTabSheet *>(activePage());
}

void tSchedaPageControl::SetTabOpz(tTabStopOpz option)
{
    m_tabOption = option;
    // Both other options, tsoNo and tsoComp, take the focus from the strip. Then choose leaves it
    // alone, and the keys handled in keyPressEvent no longer apply.
    strip().setFocusPolicy(option == tsoYes ? Qt::TabFocus : Qt::NoFocus);
}

void tSchedaPageControl::choose(const QPointer<tSchedaTabSheet> &page)
{
    if (!isAlive(page))
        return;
    guarded("tSchedaPageControl.PageControlMouseDown", [&] {
        setActivePage(page);
        page->EnterTabSheet();
        // An empty tab rectangle means there is no tab to show the focus on.
        if (strip().focusPolicy() != Qt::NoFocus && !strip().tabRect(indexOf(page)).isEmpty())
            strip().setFocus();
        // Tested again because entering the page may have ended it. With lmLoad the component is
        // never reloaded in place: a page with fRefreshOnClick is built again at each choice.
        if (isAlive(page) && (!page->fXmlLoaded || page->fRefreshOnClick))
            page->LoadTabSheet(0, lmLoad);
    });
}

void tSchedaPageControl::toggleExpansion(tSchedaTabSheet *page)
{
    // A page that loads at each click is not expanded, as the clicks of the double click are
    // choices already.
    if (!isAlive(page) || !isAlive(m_card) || page->fRefreshOnClick)
        return;
    guarded("tSchedaPageControl.WMDblClick", [&] {
        // The page's own flag comes first, so the expanded section can be restored. While another
        // one is expanded, the card's flag blocks a second expansion.
        if (page->fMaximized)
            page->RestoreTabSheet();
        else if (!m_card->fMaximized)
            page->ExpandTabSheet();
    });
}

bool tSchedaPageControl::isOverIcon(const QPoint &point, int index)
{
    const tSchedaTabSheet *page = sheet(index);
    return page && page->fHasCover && sectionIconArea(strip().tabRect(index)).contains(point);
}

// The icon of a section with a cover opens it as a card of its own, there where it was clicked.
void tSchedaPageControl::openCover(int index, const QPoint &screenPoint)
{
    const QPointer<tSchedaTabSheet> page = sheet(index);
    if (!isAlive(m_card) || page != activePage())
        return;
    // The offsets have to be set before the call, so that the card opened by the function can find
    // them.
    m_card->XOffset = screenPoint.x();
    m_card->YOffset = screenPoint.y();
    m_card->ExecuteFunction(QStringLiteral("F(EXB;MISER_25;COS.COV) G(DLGR)"),
        GetNodeXml(page->fDataCoverNode, xmlDeclaration()), page, {}, {});
}

// The focus came from outside, to the tabs or into the page.
void tSchedaPageControl::enter()
{
    tSchedaTabSheet *page = activeSheet();
    // A section that holds a sub-card is not remembered, nor is one whose TabOpz is other than
    // tsoYes. StopFocus keeps a focus change made by the program from counting.
    if (!StopFocus && isAlive(m_card) && isAlive(page) && page->TabOpz == tsoYes && page->SheetType() != SchScheda)
        m_card->SetLastFocusedSheet(page);
}

tSchedaTabSheet *tSchedaPageControl::CloneSheet(const tSchedaTabSheet &source, const QString &newId)
{
    auto *page = new tSchedaTabSheet(this, m_card);
    // Copies just the SectionPlacement part; whatever else the clone needs is set one by one
    // below.
    static_cast<SectionPlacement &>(*page) = source;
    page->ShowedCount = 0;
    page->fSectionCount = 0;
    // A clone of an expanded page is not expanded itself. With the flag left on, toggleExpansion
    // would try to restore it.
    page->fMaximized = page->fCompFocus = false;
    // Title is what GetTabSheetByTitle compares, so the clone is found by newId and not by the
    // name of its source.
    page->Title = page->OriginalTitle = newId;
    page->fOriginalCaption = source.fOriginalCaption;
    page->AdmitUserSetup = source.AdmitUserSetup;
    page->XmlMod = source.XmlMod;
    // Both pages refer to the same items, so the clone loads what the source loads.
    page->XmlNodeSub = source.XmlNodeSub;
    page->SetCaption(source.Caption());
    page->TargetsOnEvent->CloneFrom(*source.TargetsOnEvent);
    return page;
}

// Keys that a component has left alone come here too; only those that are meant for the tabs count.
void tSchedaPageControl::keyPressEvent(QKeyEvent *event)
{
    const bool arrows = GraphicSession::current().display.arrowsMoveFocus;
    // Key 0 matches none of the cases below, so without focus on the strip the event goes to the
    // base class.
    const int key = strip().hasFocus() ? event->key() : 0;
    if (key == Qt::Key_Return || key == Qt::Key_Enter) {
        choose(activeSheet());
    } else if (key == Qt::Key_Up && !arrows) {
        // Up leads out of a sub-card to the tabs of the section that hosts it. Without such a host
        // the key has no effect.
        if (tSchedaTabSheet *host = GetParentSchedaScrollBox(this); host && host->PageControl())
            host->PageControl()->strip().setFocus();
    } else if (key == Qt::Key_Up || (key == Qt::Key_Down && arrows)) {
        // With arrowsMoveFocus on, Down goes to the next widget and Up to the previous one. With
        // it off, Down falls through to the base class.
        focusNextPrevChild(key == Qt::Key_Down);
    } else {
        TabPages::keyPressEvent(event);
    }
}
