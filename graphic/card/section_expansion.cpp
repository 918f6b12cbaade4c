/*
 * Moves a section out of its panel into a page control of its own that takes the place of the
 * card's MainPanel, and back again. ExpandTabSheet notes the old page control and index in m_home
 * and m_homeIndex, and RestoreTabSheet depends on both. The flag fMaximized is kept on the section
 * and on the card, and the two are set and cleared together.
 */
#include "common/log/guarded.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/core/liveness.h"
#include "toolkit/layout/align_layout.h"

namespace {

constexpr int DeepestExpandable = 7;

// These lay themselves out only while they are built.
bool isBuiltForItsSize(tSheetType type)
{
    return type == SchHtml || type == SchPdf || type == SchInput || type == SchOcx;
}

} // namespace

void tSchedaTabSheet::ExpandTabSheet()
{
    if (fMaximized || m_sheetType == SchScheda || fLevel > DeepestExpandable || children().isEmpty() || !m_card
        || !m_card->MainPanel || !PageControl())
        return;
    guarded("tSchedaTabSheet.ExpandTabSheet", [&] {
        // The others go back first: their restoring shows MainPanel and clears the card's flag,
        // which would undo the steps below if it came later.
        for (const QPointer<tSchedaTabSheet> &other : m_card->sheets()) {
            if (toolkit::isAlive(other) && other->fMaximized)
                other->RestoreTabSheet();
        }
        // Place and caption are noted before insertPage moves the section, because from then on
        // PageControl() is the new control.
        m_home = PageControl();
        m_homeIndex = m_home->indexOf(this);
        const QString caption = Caption();
        m_card->fMaximized = fMaximized = true;

        auto *whole = new tSchedaPageControl(m_card->MainPanel->parentWidget(), m_card);
        toolkit::AlignLayout::of(m_card->MainPanel->parentWidget()).dock(whole, toolkit::AlignLayout::Client);
        whole->insertPage(0, this, caption);
        SetTabVisible(Tab && !fEnableAltLabel);
        whole->setActivePage(this);
        m_card->MainPanel->hide();
        whole->show();
        if (isBuiltForItsSize(m_sheetType))
            LoadTabSheet(0, lmLoad);
        m_card->SetLastFocusedSheet(this);
    });
}

void tSchedaTabSheet::RestoreTabSheet()
{
    if (!fMaximized || !m_card || !m_home)
        return;
    guarded("tSchedaTabSheet.RestoreTabSheet", [&] {
        // Fetched before the move for the same reason: afterwards PageControl() is the home panel,
        // and the temporary control could no longer be reached to be hidden and retired.
        tSchedaPageControl *whole = PageControl();
        const QString caption = Caption();
        m_home->insertPage(m_homeIndex, this, caption);
        SetTabVisible(Tab && !fEnableAltLabel);
        whole->hide();
        toolkit::retire(whole);
        m_card->MainPanel->show();
        m_card->fMaximized = fMaximized = false;
        m_home->setActivePage(this);
        if (isBuiltForItsSize(m_sheetType))
            LoadTabSheet(0, lmLoad);
    });
}
