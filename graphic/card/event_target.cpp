#include "common/log/guarded.h"
#include "common/text/yes_no.h"
#include "common/xml/xml_attributes.h"
#include "event_targets.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "toolkit/core/liveness.h"

#include <array>

namespace {

constexpr std::array eventWords = {"CLICK", "CHANGE", "CHANGECOL", "CHANGEROW", "DBLCLICK", "DROP", "RETURN", "EXPAND",
    "INIT", "UPDATE", "FOCUS", "LOSTFOCUS", "*ALL"};

// "{…}" is an expression, anything else a text with variables.
QString resolved(const QString &text, const tTargetsOnEvent *list, bool isCondition)
{
    if (!list)
        return text;
    if (toolkit::isAlive(list->fSheet)) {
        if (text.startsWith(QLatin1Char('{'))) {
            const QString value = list->fSheet->CallExpressionSolver(text);
            if (!isCondition)
                return value;
            return value == QLatin1String("1") ? QStringLiteral("Yes")
                : value == QLatin1String("0")  ? QStringLiteral("No")
                                               : value;
        }
        TFrmScheda *card = list->fSheet->card();
        return card ? card->SolveFormula(text, list->fSheet, ttText) : text;
    }
    if (isCondition || !toolkit::isAlive(list->fSubForm))
        return text;
    return list->fSubForm->SolveFormula(text, nullptr, ttText);
}

} // namespace

tSchedaEventType tTargetOnEvent::StringtoEventType(const QString &text)
{
    for (size_t i = 0; i < eventWords.size(); ++i) {
        if (text.compare(QLatin1String(eventWords[i]), Qt::CaseInsensitive) == 0)
            return tSchedaEventType(i);
    }
    return sevOnChange;
}

QString tTargetOnEvent::EventTypetoString(tSchedaEventType event)
{
    const bool known = event >= 0 && size_t(event) < eventWords.size();
    return QString::fromLatin1(known ? eventWords[size_t(event)] : "CHANGE");
}

tSchedaEventMode tTargetOnEvent::StringtoEventMode(const QString &text)
{
    const QString word = text.toUpper();
    if (word == QLatin1String("AUTOMATIC"))
        return emAuto;
    if (word == QLatin1String("ACTION"))
        return emAction;
    return word == QLatin1String("GRAPHICMODE") ? emGraphic : emDyn;
}

QString tTargetOnEvent::GetEnabledState() const
{
    return guarded("tTargetOnEvent.GetEnabledState", [&] { return resolved(fEnabled, fParentList, true); });
}

QString tTargetOnEvent::GetResolvedTargetName() const
{
    return guarded("tTargetsOnEvent.GetResolvedTargetName", [&] { return resolved(fTSName, fParentList, false); });
}

std::vector<tTargetOnEvent> readEventTarget(const XmlNode &node, const TargetDefaults &defaults,
    const std::function<QString(const XmlNode &, const QString &)> &formula)
{
    const auto plain = [&node](const char *name) { return GetAttributeString(node, QString::fromLatin1(name)); };
    const auto solved = [&](const char *name) { return formula(node, QString::fromLatin1(name)); };

    tTargetOnEvent target;
    target.fMode = tTargetOnEvent::StringtoEventMode(plain("Mode"));
    target.fEventType = tTargetOnEvent::StringtoEventType(plain("When"));
    target.fAction = plain("Action");
    target.fSync = UI_YesToBool(plain("Sync"));
    target.fSourceComponent = plain("Source");
    if (const QString enabled = plain("Enabled"); !enabled.isEmpty())
        target.fEnabled = enabled;
    target.fHasFocus = UI_YesToBool(plain("Focus"));
    target.fBase = plain("Base").trimmed();
    target.fOnlyFocus = UI_YesToBool(plain("OnlyFocus")) || !target.fBase.isEmpty();
    target.fNoTransVar = UI_YesToBool(solved("NoTransVar"));
    target.fExec = plain("Exec");
    target.fImmediate = solved("Load") != QLatin1String("D") || defaults.immediateWhenDelayed;
    target.fTitle = UI_YesToBool(solved("TitleLock")) ? QStringLiteral("*LOCKED") : plain("Title");
    target.fSecVar = plain("Sec.Var");
    target.fSscVar = plain("Ssc.Var");
    target.fSchVar = plain("Sch.Var");
    target.fComVar = plain("Com.Var");
    target.fMirVar = plain("Mir.Var");

    std::vector<tTargetOnEvent> targets;
    for (const QString &name : plain("Where").split(QLatin1Char(','))) {
        targets.push_back(target);
        targets.back().fTSName = name;
    }
    return targets;
}

EventTargets menuTargets(const XmlNode &node, TFrmScheda *card)
{
    auto list = std::make_shared<tTargetsOnEvent>();
    list->fSubForm = card;
    tTargetOnEvent target = readEventTarget(node, {}, GetAttributeString).front();
    // A menu has no events of its own but the click, and its variables always go with it.
    target.fTSName = GetAttributeString(node, QStringLiteral("Where"));
    target.fEventType = sevOnClick;
    target.fNoTransVar = false;
    list->add(target);
    return list;
}
