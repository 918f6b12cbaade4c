#include "card_auto_fit.h"
#include "common/card/component_roles.h"
#include "common/widgets/loading_panel.h"
#include "component_constructor.h"
#include "graphic/shell/card_window.h"
#include "performance_marks.h"
#include "section_answer.h"
#include "section_guard.h"
#include "section_lookup.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/layout/align_layout.h"
#include "toolkit/messages/window_messages.h"
#include "window_numbers.h"

#include <QScopeGuard>

using toolkit::isAlive;

namespace {

void endLoading(tSchedaTabSheet &page)
{
    if (tSchedaScrollbox *box = FindParentScrollbox(page.PageControl());
        box && page.FinalItemName() != QLatin1String("SCH"))
        box->fLoadingPanel->HidePanel();
    if (tSchedaTabSheet *host = GetParentSchedaScrollBox(&page))
        host->SetSectionCount(host->fSectionCount - 1);
}

} // namespace

// The answer to a section's request becomes its component.
void TFrmScheda::CostruisciItem(
    tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId)
{
    if (itemName == QLatin1String("VIR")) {
        tSchedaDomDocument actions;
        if (actions.LoadCustomXml(mergedDocuments(xml), true))
            CostruisciItemVirtual(page, actions);
        return;
    }
    if (!isAlive(page))
        return;
    if (page->fRequestId != requestId) {
        logForeignAnswer("tFrmScheda.CostruisciItem", *this);
        endLoading(*page);
        return;
    }
    const QPointer<TFrmScheda> self(this);
    const QPointer<tSchedaTabSheet> section(page);
    section->state |= tSchedaTabSheet::tsCreating;
    const auto built = qScopeGuard([section] {
        if (!isAlive(section))
            return;
        section->state &= ~tSchedaTabSheet::States(tSchedaTabSheet::tsCreating);
        endLoading(*section);
    });
    guardedSection("tFrmScheda.CostruisciItem", QStringLiteral("Generico"), gCodFinestra, section, [&] {
        markPerformance(section, itemName, "Elaborazione", section->Fnz());
        section->DestroyControls(true);
        SectionAnswer answer(*this, *section, itemName, SectionAnswer::Build);
        const bool readable = answer.prepare(xml);
        if (!isAlive(section))
            return;
        section->BuildTitleLabel();
        if (readable)
            buildComponent(section, itemName);
        else
            section->SetComponente(nullptr); // the message about it has been shown
        if (!isAlive(section))
            return;
        if (readable)
            section->WriteToDataCache(section->fAnsweredFnz, xml);
        finishSection(section);
        notePerformance(section, itemName, "Elaborazione");
    });
}

void TFrmScheda::buildComponent(const QPointer<tSchedaTabSheet> &page, const QString &itemName)
{
    QWidget *component = itemName == QLatin1String("DYN") ? CostruisciItemDynamically(page, page->XmlCos)
                                                          : m_constructor->build(itemName, page, page->XmlCos);
    if (!isAlive(page))
        return;
    page->SetComponente(component);
    if (isAlive(component)) {
        component->show();
        const Qt::FocusPolicy policy = component->focusPolicy();
        if (page->TabOpz == tsoNo)
            component->setFocusPolicy(Qt::FocusPolicy(policy & ~Qt::TabFocus));
        const bool hadFocus = window()->focusWidget() == page;
        const bool wantsFocus = page->SelectedFromSetup() && page->SheetType() != SchInput;
        if (hadFocus || (wantsFocus && policy != Qt::NoFocus))
            component->setFocus();
    }
}

void TFrmScheda::finishSection(const QPointer<tSchedaTabSheet> &page)
{
    fFromTimerRefresh = false;
    page->StartTimer();
    CostruisciItemVirtual(page, page->XmlCos);
    if (!isAlive(page))
        return;
    static const QList<tSheetType> neverFirst = {SchImage, SchImageList, SchLabel, SchTabTree, SchScheda};
    tSchedaPageControl *control = page->OriginalPageControl();
    if (!isAlive(FirstFocused) && isAlive(control) && control->isVisibleTo(this)
        && !neverFirst.contains(page->SheetType()))
        FirstFocused = page;
    if (fAutoFit)
        fitCardTo(*this, *page);
    if (GetLastFocusedSheet() == page)
        page->SetFocusRect(true);
    if (FirstFocused == page)
        page->ShowTabSheet();
    if (!page->fServiceRequest.isEmpty())
        ActionItem(page, page->fServiceRequest, UI_SheetTypeToStr(page->SheetType()), page->fRequestId);
}
