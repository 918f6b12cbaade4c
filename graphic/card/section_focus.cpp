#include "common/card/component_roles.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"
#include "window_numbers.h"

using toolkit::isAlive;

// Once the component is there, the card's first section gets the focus: the user can begin at once.
void tSchedaTabSheet::ShowTabSheet()
{
    if (ShowedCount > 0 || !isAlive(m_component) || !isAlive(m_originalControl) || !isAlive(m_card)
        || m_card->FirstFocused != this)
        return;
    ShowedCount = 1;
    m_component->setFocus();
}

void tSchedaTabSheet::TabOnShow()
{
    if (!isAlive(m_component))
        return;
    const bool isFirst = isAlive(m_card) && m_card->FirstFocused == this;
    if (m_sheetType == SchInput && (fCompFocus || isFirst))
        toolkit::WindowMessages::post(toolkit::WindowMessages::handleOf(m_component), FocusInputField);
    else if (fCompFocus)
        m_component->setFocus();
    fCompFocus = false;
}

void tSchedaTabSheet::EnterTabSheet()
{
    tSchedaPageControl *control = PageControl();
    if (!isAlive(this) || !control)
        return;
    if (control->StopFocus)
        control->StopFocus = false;
    else if (isAlive(m_card))
        m_card->SetLastFocusedSheet(this);
    control->StartFocus = false;
}

void tSchedaTabSheet::ExitTabSheet()
{
    if (auto *input = dynamic_cast<CommitsOnExit *>(m_component.data()); input && isAlive(m_component))
        input->CommitOnExit();
}

bool tSchedaTabSheet::IsSectionVisible() const
{
    const tSchedaPageControl *control = PageControl();
    const auto *box = control ? qobject_cast<tSchedaScrollbox *>(control->parentWidget()) : nullptr;
    return box && !box->isHidden();
}
