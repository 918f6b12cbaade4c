/*
 * Fills the table of functions through which components reach their card. Each entry pairs the
 * card with a method or a lambda. Sections arrive as plain widgets and are turned back into pages
 * by pageOf() before the card's own methods see them. The lambdas read card and session when they
 * are called, so they see the state of that moment and not that of the binding.
 */
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_lookup.h"
#include "section_page.h"

namespace {

tSchedaTabSheet *pageOf(QWidget *section)
{
    // Gives null for null and for any widget that is not a page, so the functions that receive the
    // result must accept a missing page.
    return qobject_cast<tSchedaTabSheet *>(section);
}

} // namespace

CardCallbacks TFrmScheda::callbacks()
{
    CardCallbacks offered;
    // A widget that is no page gets an empty set of callbacks instead of a null access.
    offered.CallbacksOf = {
        this, [](QWidget *section) { return pageOf(section) ? pageOf(section)->callbacks() : SectionCallbacks(); }};
    offered.GetLastFocusedSheet = {this, &TFrmScheda::GetLastFocusedSheet};
    offered.SetLastFocusedSheet = {this, [this](QWidget *section) { SetLastFocusedSheet(pageOf(section)); }};
    // The leading :: calls the free functions. This one searches from the card, while the next one
    // starts from the given section.
    offered.GetTabSheetByTitle = {this, [this](const QString &title) { return ::GetTabSheetByTitle(this, title); }};
    offered.GetAbsoluteTabSheetByTitle = {this,
        [](QWidget *section, const QString &title) { return ::GetAbsoluteTabSheetByTitle(pageOf(section), title); }};
    offered.GetParentSchedaScrollBox = {this, [](QWidget *control) { return ::GetParentSchedaScrollBox(control); }};

    offered.ExecuteFunction = {this,
        [this](const QString &function, const QString &cargo, QWidget *section, const ObjectKey &object,
            const EventTargets &targets) {
            return ExecuteFunction(function, cargo, pageOf(section), object, targets);
        }};
    offered.ExecuteDefaultDblClick = {
        this, [this](const ObjectKey &object, QWidget *section) { ExecuteDefaultDblClick(object, pageOf(section)); }};
    offered.GetSynchronousXml = {this, &TFrmScheda::GetSynchronousXml};
    // The two ways differ in their target: this one passes the gate to the host, the next one
    // comes back to the program itself. The session is looked up at each call, so a host that was
    // exchanged later is the one used.
    offered.SendSocket = {this, [](const QString &message) { GraphicSession::current().host->SendToHost(message); }};
    offered.AutosendXml = {this, [](const QString &message) { GraphicSession::current().host->SendToSelf(message); }};
    // The card goes along, as the targets are made for it.
    offered.AddTargetEvent = {this, [this](const XmlNode &target) { return menuTargets(target, this); }};
    offered.ExecuteEventIndipendent = {this,
        [](const EventTargets &targets, tSchedaEventType event, const QStringList &variables, const QString &cargo,
            const QStringList &dragList) {
            // Without targets nothing runs and the answer is false. The fourth argument is fixed
            // here, so components cannot choose it.
            return targets && targets->ExecuteEvent(event, variables, cargo, true, dragList);
        }};

    // The type is passed through unchanged; only the section is converted.
    offered.SolveFormula = {this, [this](const QString &formula, QWidget *section, tTextType type) {
                                return SolveFormula(formula, pageOf(section), type);
                            }};
    offered.GetVariable = {
        this, [this](const QString &name, QWidget *section) { return GetVariable(name, pageOf(section)); }};
    offered.GetVariablesString = {this, &TFrmScheda::GetVariablesString};
    offered.ImpostaVariabiliDefault = {
        this, [this](const XmlNode &node, QWidget *section) { ImpostaVariabiliDefault(node, pageOf(section)); }};
    // Read at each call, so a component that asks again sees a change.
    offered.GetWaitState = {this, [this] { return RecF.Wait; }};
    // Only stores the value in the card; nothing is sent or redrawn here.
    offered.SetResultValue = {this, [this](const QString &value) { fResString = value; }};

    offered.DoPopUp = {this, [this](const ObjectKey &object, QWidget *section, const QString &alternativeFunction) {
                           DoPopUp(object, pageOf(section), alternativeFunction);
                       }};
    // Shares vPosMouse with GetMousePos below, so a point set by one component is what all others
    // of this card read.
    offered.SetMousePos = {this, [this](const QPoint &point) { vPosMouse = point; }};
    offered.GetMousePos = {this, [this] { return vPosMouse; }};
    offered.SetProgrammaticFocused = {this, [this](bool programmatic) { ProgrammaticFocused = programmatic; }};
    return offered;
}
