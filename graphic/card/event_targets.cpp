#include "event_targets.h"

#include "common/card/component_interface.h"
#include "common/functions/function_groups.h"
#include "common/log/guarded.h"
#include "common/text/fields.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "load_modes.h"
#include "section_lookup.h"
#include "section_page.h"
#include "section_page_control.h"
#include "toolkit/core/liveness.h"
#include "toolkit/messages/window_messages.h"
#include "variable_lists.h"
#include "window_numbers.h"

#include <algorithm>

using toolkit::isAlive;

namespace {

const QString Source = QStringLiteral("*SOURCE");

// What an event brings along.
struct Happening
{
    tSchedaEventType event;
    QStringList variables;
    QString cargo;
    QStringList dragList;
    QString source; // part of the component that it came from
    TFrmScheda *card; // of targets without a section
};

QString nameOf(const QString &line)
{
    return line.section(QLatin1Char('='), 0, 0);
}

QString valueOf(const QString &line)
{
    return line.section(QLatin1Char('='), 1);
}

QString variable(const QStringList &lines, const QString &name)
{
    for (const QString &line : lines) {
        if (nameOf(line).compare(name, Qt::CaseInsensitive) == 0)
            return valueOf(line);
    }
    return {};
}

QString takeSource(QStringList &variables)
{
    const QString source = variable(variables, Source);
    variables.removeIf([](const QString &line) { return nameOf(line).compare(Source, Qt::CaseInsensitive) == 0; });
    return source;
}

// Takes one part of what was dropped out of the cargo: "TIP.1=CN|" or "*FILE(a|b)".
QString takePart(QString &cargo, const QString &begin, const QString &end)
{
    const qsizetype at = cargo.indexOf(begin);
    const qsizetype from = at + begin.size();
    const qsizetype to = at < 0 ? -1 : cargo.indexOf(end, from);
    if (to < 0)
        return {};
    const QString part = cargo.mid(from, to - from);
    cargo.remove(at, to + end.size() - at);
    return part;
}

void describeDrop(tMirvalVariables &target, QString &cargo)
{
    const std::pair<const char *, const char *> parts[] = {
        {"TIP.1=", "FROM.T1"},
        {"PAR.1=", "FROM.P1"},
        {"COD.1=", "FROM.K1"},
        {"DES.1=", "FROM.DES"},
        {"SEZID.1=", "FROM.SEZID"},
    };
    for (const auto &[mark, name] : parts)
        target.set(QLatin1String(name), takePart(cargo, QLatin1String(mark), QStringLiteral("|")));
    for (const char *mark : {"FILENAME", "FILE"}) {
        const QString begin = QLatin1Char('*') + QLatin1String(mark) + QLatin1Char('(');
        const qsizetype at = cargo.indexOf(begin);
        const QString files = takePart(cargo, begin, QStringLiteral(")"));
        target.set(
            QStringLiteral("FROM.") + QLatin1String(mark), QString(files).replace(QLatin1Char('|'), QLatin1Char(';')));
        cargo.insert(std::max<qsizetype>(at, 0), files); // the function gets the names without their mark
    }
}

void setTitle(tSchedaTabSheet &section, const tTargetOnEvent &target)
{
    const QString title = target.fTitle.trimmed();
    if (title == QLatin1String("*LOCKED")) {
        section.fTitleLocked = true;
        section.Variables.set(QStringLiteral("Ti"), section.fOriginalCaption.trimmed());
    } else {
        section.Variables.set(QStringLiteral("Ti"), title);
    }
}

// The way of one event through one target.
class TargetRun
{
public:
    TargetRun(tTargetsOnEvent &list, const tTargetOnEvent &target, Happening &happening)
        : m_list(list)
        , m_target(target)
        , m_happening(happening)
        , m_own(list.fSheet)
        , m_name(target.GetResolvedTargetName())
        , m_function(target.fExec)
    {
    }

    void run()
    {
        findSection();
        passSharedVariables();
        chooseFunctionByMode();
        if (isAlive(m_section))
            passSectionVariables();
        if (m_target.fMode == emAuto && isAlive(m_section) && !takesFunctions())
            fallBackToOwnFunction();

        if (isAlive(m_section) && m_section == m_own)
            act();
        else if (isAlive(m_section))
            load();
        else if (isAlive(m_own) || m_happening.card)
            leaveOrRefreshCard();
        if (m_target.fHasFocus && isAlive(m_section))
            takeFocus();
    }

private:
    TFrmScheda *card() const
    {
        if (isAlive(m_own) && m_own->card())
            return m_own->card();
        return isAlive(m_list.fSubForm) ? m_list.fSubForm.data() : m_happening.card;
    }

    void findSection()
    {
        if (!isAlive(m_own)) {
            TFrmScheda *card = m_happening.card;
            if (card && !m_name.isEmpty()) {
                tSchedaTabSheet *from = card->GetLastFocusedSheet();
                m_section = GetAbsoluteTabSheetByTitle(from ? from : card->LastSheet.data(), m_name);
            }
            return;
        }
        if (m_name.isEmpty() || m_name.compare(m_own->Title, Qt::CaseInsensitive) == 0) {
            m_section = m_own;
            m_reloadsItself = !m_name.isEmpty();
        } else if (m_target.fBase.isEmpty()) {
            m_section = GetAbsoluteTabSheetByTitle(m_own, m_name);
        } else {
            m_section = instanceOfBase();
        }
    }

    // A section of its own for this object, made from the one that serves as its pattern.
    tSchedaTabSheet *instanceOfBase()
    {
        const QString id = m_target.fBase + QLatin1Char('.') + m_name;
        if (tSchedaTabSheet *known = GetAbsoluteTabSheetByTitle(m_own, id))
            return known;
        tSchedaTabSheet *base = GetAbsoluteTabSheetByTitle(m_own, m_target.fBase);
        if (!base || !base->PageControl() || !base->card())
            return nullptr;
        tSchedaTabSheet *copy = base->PageControl()->CloneSheet(*base, id);
        copy->Delayed = true;
        copy->card()->ElaboraItem(copy, base->XmlNodeSub.firstElement(), {.showLoadPanel = true});
        return copy;
    }

    void passSharedVariables()
    {
        if (TFrmScheda *owner = card(); owner && isAlive(m_section))
            addVariables(owner->fVariables, m_target.fSchVar);
        addVariables(GraphicSession::current().componentVariables, m_target.fComVar);
        addClientVariables(m_target.fMirVar);
    }

    void fallBackToOwnFunction()
    {
        m_section = m_own;
        m_reloadsItself = false;
        m_function = variable(m_happening.variables, QStringLiteral("Fu"));
    }

    void chooseFunctionByMode()
    {
        const QString own = variable(m_happening.variables, QStringLiteral("Fu"));
        if (m_target.fMode == emAction
            || (m_target.fMode == emGraphic && !GetFunctionKeyValue(own, QStringLiteral("G")).trimmed().isEmpty()))
            fallBackToOwnFunction();
    }

    void passSectionVariables()
    {
        if (TFrmScheda *owner = card()) {
            const tSchedaTabSheet *host = GetParentSchedaSheet(m_section);
            addVariables(owner->fVariables, m_target.fSscVar, (host ? host->Title : QString()) + QLatin1Char('.'));
        }
        if (m_target.fOnlyFocus && m_section->fXmlLoaded)
            return;
        tMirvalVariables &variables = m_section->Variables;
        if (!m_target.fNoTransVar && isAlive(m_own) && m_own != m_section) {
            for (const auto &entry : m_own->Variables)
                variables.set(entry.name, entry.value);
        }
        addVariables(variables, m_target.fSecVar);
        if (m_happening.event == sevOnDrop)
            passDrop(variables);
        else
            passObject(variables);
        variables.set(QStringLiteral("EvFu"), m_happening.event == sevOnDrop ? QString() : m_function);
        resolveVariables();
        variables.set(QStringLiteral("*ALLSH"), {});
        variables.set(QStringLiteral("*ALLSH"), variableListOf(variables).trimmed());
    }

    void passDrop(tMirvalVariables &variables)
    {
        for (const QString &line : m_happening.variables) {
            const QString value = valueOf(line);
            variables.set(QStringLiteral("TO.") + nameOf(line), value == QLatin1String("*CLEAR") ? QString() : value);
        }
        variables.set(QStringLiteral("TO.SEZID"), m_section->Title);
        for (const QString &line : m_happening.dragList)
            variables.set(QStringLiteral("FROM.") + nameOf(line), valueOf(line));
        if (!m_happening.cargo.isEmpty())
            describeDrop(variables, m_happening.cargo);
    }

    void passObject(tMirvalVariables &variables)
    {
        for (const QString &line : m_happening.variables)
            variables.set(nameOf(line), valueOf(line));
        setTitle(*m_section, m_target);
    }

    void resolveVariables()
    {
        TFrmScheda *owner = card();
        if (!owner)
            return;
        for (tMirvalVariables *store :
            {&m_section->Variables, &owner->fVariables, &GraphicSession::current().componentVariables}) {
            const tMirvalVariables before = *store;
            for (const auto &entry : before) {
                // These two are texts for the host, brackets and all.
                const QString name = entry.name.toUpper();
                if (name != QLatin1String("PA.*CALLERID") && name != QLatin1String("PA.*CALLERFLDS")
                    && entry.value.contains(QLatin1Char('[')))
                    store->set(entry.name, owner->SolveFormula(entry.value, m_section, ttText));
            }
        }
    }

    // Whether the function of the section can be loaded there, or has to run as an action.
    bool takesFunctions() const
    {
        for (const XmlNode &item : m_section->XmlNodeSub.elements()) {
            for (const XmlNode &data : item.elements(QStringLiteral("Dati"))) {
                const QString function = m_section->GetAttributeWithFormula(data, QStringLiteral("Funzione"));
                if (!function.trimmed().isEmpty() && !m_section->CheckSectionCompatibility(function))
                    return false;
            }
        }
        return true;
    }

    void postReload(int sourceHandle)
    {
        toolkit::WindowMessages::post(m_section->handle(), ReloadXml, sourceHandle, StringToLoadMode(m_target.fAction));
    }

    void act()
    {
        if (m_happening.event == sevOnExpand)
            return;
        if (m_reloadsItself)
            postReload(0);
        else if (TFrmScheda *owner = card(); owner && !m_function.isEmpty())
            owner->ExecuteFunction(m_function, m_happening.cargo, m_own, {}, {});
    }

    void load()
    {
        if (!m_target.fImmediate) {
            m_section->SetXmlLoaded(false); // once it is shown
            return;
        }
        for (tSchedaTabSheet *page = m_section; page; page = GetParentSchedaScrollBox(page)) {
            if (tSchedaPageControl *control = page->PageControl(); control && control->activePage())
                control->setActivePage(page);
            if (!m_target.fOnlyFocus)
                break;
        }
        if (!m_target.fOnlyFocus || !m_section->fXmlLoaded)
            postReload(m_target.fSync && isAlive(m_own) ? m_own->handle() : 0);
    }

    void takeFocus()
    {
        TFrmScheda *owner = m_section->card();
        if (!owner)
            return;
        owner->SetLastFocusedSheet(m_section);
        if (isAlive(m_own) && m_own->PageControl()) {
            m_own->PageControl()->StartFocus = true;
            if (m_section->PageControl())
                m_section->PageControl()->StartFocus = true;
        }
        m_section->fCompFocus = true;
        if (QWidget *component = m_section->Componente())
            component->setFocus();
    }

    void leaveOrRefreshCard()
    {
        const bool leaves = m_name.compare(QLatin1String("*CALLER"), Qt::CaseInsensitive) == 0;
        if (!card() || (!leaves && !m_name.contains(QLatin1String("FormId="))))
            return;
        if (isAlive(m_own)) {
            for (const QString &line : m_happening.variables)
                m_own->Variables.set(nameOf(line), valueOf(line));
        }
        if (leaves)
            card()->UndoForm(variable(m_happening.variables, QStringLiteral("*CallerData")), m_own);
        else
            card()->RefreshForm({});
    }

    tTargetsOnEvent &m_list;
    const tTargetOnEvent m_target; // the event may end the list
    Happening &m_happening;
    const QPointer<tSchedaTabSheet> m_own;
    const QString m_name;
    QPointer<tSchedaTabSheet> m_section;
    QString m_function;
    bool m_reloadsItself = false;
};

bool answers(const tTargetOnEvent &target, const Happening &happening)
{
    return (target.fEventType == sevOnAll || target.fEventType == happening.event)
        && target.fSourceComponent.compare(happening.source, Qt::CaseInsensitive) == 0
        && target.GetEnabledState() == QLatin1String("Yes");
}

} // namespace

void tTargetsOnEvent::add(const tTargetOnEvent &target)
{
    m_targets.push_back(target);
    m_targets.back().fParentList = this;
}

bool tTargetsOnEvent::ProcessCall(tSchedaEventType event) const
{
    // A section that fills the card drives no others: nobody would see it.
    if (!isAlive(fSheet) || !fSheet->fMaximized)
        return true;
    return std::none_of(m_targets.begin(), m_targets.end(), [&](const tTargetOnEvent &target) {
        return (target.fEventType == event || target.fEventType == sevOnAll)
            && !target.GetResolvedTargetName().isEmpty();
    });
}

bool tTargetsOnEvent::ExecuteEvent(tSchedaEventType event, const QStringList &variables, const QString &cargo,
    bool independent, const QStringList &dragList)
{
    return guarded("tTargetsOnEvent.ExecuteEvent", [&] {
        Happening happening{event, variables, cargo, dragList, {}, fSubForm};
        happening.source = takeSource(happening.variables);
        if (!ProcessCall(event) && event != sevOnExpand)
            return false;

        // Functions that run here may build the section anew: keep its list while walking it.
        EventTargets section = isAlive(fSheet) ? fSheet->TargetsOnEvent : nullptr;
        tTargetsOnEvent *list = independent ? this : section.get();
        if (!list)
            return false;
        bool done = false;
        const std::vector<tTargetOnEvent> targets = list->m_targets;
        for (const tTargetOnEvent &target : targets) {
            if (!answers(target, happening))
                continue;
            TargetRun(*list, target, happening).run();
            done = true;
        }
        return done;
    });
}

void tTargetsOnEvent::CloneFrom(const tTargetsOnEvent &source)
{
    for (tTargetOnEvent target : source.m_targets) {
        target.fTSName = target.GetResolvedTargetName();
        target.fHasFocus = false;
        target.fBase.clear();
        add(target);
    }
}

QString tTargetsOnEvent::GetNotifyCodes()
{
    QStringList names;
    for (const tTargetOnEvent &target : m_targets) {
        if (target.fEventType != sevOnReturn)
            continue;
        const QString name = target.GetResolvedTargetName();
        names << (target.fAction == QLatin1String("RELOAD") ? QStringLiteral("RELOAD(%1)").arg(name) : name);
        tSchedaTabSheet *section = GetAbsoluteTabSheetByTitle(fSheet, name);
        if (section && !target.fTitle.isEmpty())
            setTitle(*section, target);
    }
    if (names.isEmpty())
        return {};
    return (isAlive(fSheet) ? fSheet->fRequestId : QString()) + names.join(QLatin1Char('\\'));
}
