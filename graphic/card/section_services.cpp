#include "common/card/component_roles.h"
#include "common/card/init_datas.h"
#include "common/hostlink/host_message.h"
#include "common/images/picture_file.h"
#include "common/widgets/loading_panel.h"
#include "graphic/shell/card_window.h"
#include "section_lookup.h"
#include "section_page.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/core/liveness.h"
#include "variable_lists.h"
#include "window_numbers.h"

#include <algorithm>

using toolkit::isAlive;

namespace {

const QString NotYet = QStringLiteral("-1");

// Drags begin in a part of a component; the component around it knows what is dragged.
DragSource *dragSourceAround(QObject *source)
{
    for (; source; source = source->parent()) {
        if (auto *found = dynamic_cast<DragSource *>(source))
            return found;
    }
    return nullptr;
}

int pendingSections(const QWidget &container)
{
    int count = 0;
    for (QObject *child : container.children()) {
        const auto *widget = qobject_cast<QWidget *>(child);
        if (!isAlive(widget))
            continue;
        const auto *page = qobject_cast<const tSchedaTabSheet *>(widget);
        count += page && page->SheetType() == SchScheda ? page->fSectionCount : pendingSections(*widget);
    }
    return count;
}

} // namespace

QString tSchedaTabSheet::Fnz()
{
    const bool solved = isAlive(m_card) && m_finalItemName != QLatin1String("EMU");
    return solved ? m_card->SolveFormula(fFnz, this, ttText) : fFnz;
}

// Ids are handed out when first asked for: sections of a sub-card are numbered below it, "12-1".
QString tSchedaTabSheet::IdComponente()
{
    if (m_idComponente != NotYet || !isAlive(m_card))
        return m_idComponente;
    if (tSchedaTabSheet *host = GetParentSchedaScrollBox(this))
        m_idComponente = host->IdComponente() + QLatin1Char('-') + QString::number(host->LastFreeId());
    else
        m_idComponente = QString::number(++m_card->fLastFreeId);
    return m_idComponente;
}

QString tSchedaTabSheet::IdScheda()
{
    if (m_idScheda == NotYet && isAlive(m_card)) {
        tSchedaTabSheet *host = GetParentSchedaScrollBox(this);
        m_idScheda = host ? host->IdComponente() : QString::number(m_card->FormId);
    }
    return m_idScheda;
}

int tSchedaTabSheet::LastFreeId()
{
    return ++m_lastFreeId;
}

bool tSchedaTabSheet::IsEventEnabled(tSchedaEventType event) const
{
    const std::vector<tTargetOnEvent> &targets = TargetsOnEvent->targets();
    return std::any_of(
        targets.begin(), targets.end(), [event](const tTargetOnEvent &target) { return target.fEventType == event; });
}

QStringList tSchedaTabSheet::GetDraggedVariables(QObject *source)
{
    const DragSource *dragged = dragSourceAround(source);
    return dragged ? dragged->GetDragList() : QStringList();
}

QString tSchedaTabSheet::GetDroppedString(QObject *source)
{
    const DragSource *dragged = dragSourceAround(source);
    const tSchedaTabSheet *from = isAlive(m_card) ? m_card->GetLastFocusedSheet() : nullptr;
    return (dragged ? dragged->GetDropInfo() : QString()) + QStringLiteral("SEZID.1=") + (from ? from->Title : Title)
        + QLatin1Char('|');
}

void tSchedaTabSheet::SetSectionVariables(const QStringList &variables)
{
    for (const QString &line : variables)
        Variables.set(line.section(QLatin1Char('='), 0, 0), line.section(QLatin1Char('='), 1));
}

QString tSchedaTabSheet::GetVariablesString() const
{
    return variableListOf(Variables);
}

// The overlay over a sub-card goes when its last section, at any depth, is there.
void tSchedaTabSheet::SetSectionCount(int count)
{
    fSectionCount = std::max(0, count);
    if (fSectionCount > 0 || pendingSections(*this) > 0)
        return;
    if (tSchedaScrollbox *box = FindParentScrollbox(PageControl()))
        box->fLoadingPanel->HidePanel();
    if (tSchedaTabSheet *host = GetParentSchedaScrollBox(this))
        host->SetSectionCount(host->fSectionCount);
}

// Hosts answer in any order. While a question is open, the next one gets a number into its id, so that the answer to
// the first is not taken for its own: "{…}", "{…-2}", "{…-3}".
void tSchedaTabSheet::NewRequestId()
{
    QString unique = IdentString;
    if (m_card->requests().contains(RequestMark()))
        unique.insert(unique.size() - 1, QStringLiteral("-%1").arg(++fRequestNumber));
    fRequestId = RequestId{m_card->handle(), AnswerForSection, unique}.toText();
}

QString tSchedaTabSheet::GeneraSScreenshot()
{
    return savePicture(*this, UI_SheetTypeToLogStr(m_sheetType));
}

SectionCallbacks tSchedaTabSheet::callbacks()
{
    SectionCallbacks offered;
    offered.GetTitle = {this, [this] { return Title; }};
    offered.GetSheetAttr = {
        this, [this](const QString &name) { return isAlive(m_card) ? m_card->GetSheetAttr(this, name) : QString(); }};
    offered.GetComponente = {this, &tSchedaTabSheet::Componente};
    offered.EventAllowed = {this, [](tSchedaEventType) { return true; }}; // no component holds changes back so far
    offered.ExecuteEvent = {this,
        [this](tSchedaEventType event, const QStringList &variables, const QString &cargo, bool independent,
            const QStringList &dragList) {
            const EventTargets targets = TargetsOnEvent;
            return targets->ExecuteEvent(event, variables, cargo, independent, dragList);
        }};
    offered.GetDraggedVariables = {this, &tSchedaTabSheet::GetDraggedVariables};
    offered.GetDroppedString = {this, &tSchedaTabSheet::GetDroppedString};
    offered.GetNotifyCodes = {this, [this] { return TargetsOnEvent->GetNotifyCodes(); }};
    offered.GetAttributeWithFormula = {this, &tSchedaTabSheet::GetAttributeWithFormula};
    offered.GetCurrentSetupNode = {this, &tSchedaTabSheet::GetCurrentSetupNode};
    offered.GetSpecificSetupNode = {this, &tSchedaTabSheet::GetSpecificSetupNode};
    offered.SetSetupAttribute = {this, &tSchedaTabSheet::SetSetupAttribute};
    offered.GetSheetXmlString = {this, [this] { return Xml; }};
    offered.SetSheetXmlString = {this, [this](const QString &xml) { Xml = xml; }};
    offered.GetVariablesString = {this, &tSchedaTabSheet::GetVariablesString};
    offered.SetSectionVariables = {this, &tSchedaTabSheet::SetSectionVariables};
    offered.SetPaginazione = {this, &tSchedaTabSheet::SetPaginazione};
    offered.GetCmdBarStatus = {this, [this] { return fShowCmdBar; }};
    offered.GetSheetUipopup = {this, [this] { return XmlUiPopup; }};
    offered.SetSheetUipopup = {this, [this](const QString &definition) { XmlUiPopup = definition; }};
    offered.SetSheetFunction = {this, [this](const QString &function) { fFnz = function; }};
    offered.GetStartFocus = {this, [this] { return PageControl() && PageControl()->StartFocus; }};
    return offered;
}
