#pragma once

#include "common/card/event_types.h"
#include "common/xml/xml_node.h"

#include <QPointer>
#include <QStringList>
#include <functional>
#include <memory>
#include <vector>

class TFrmScheda;
class tSchedaTabSheet;
class tTargetsOnEvent;

using EventTargets = std::shared_ptr<tTargetsOnEvent>;

enum tSchedaEventMode { emAuto, emDyn, emAction, emGraphic };

// What happens when something happens in a component: another section is loaded, a function runs, variables are set.
class tTargetOnEvent
{
public:
    static tSchedaEventType StringtoEventType(const QString &text); // "CHANGE" for unknown words
    static tSchedaEventMode StringtoEventMode(const QString &text);
    static QString EventTypetoString(tSchedaEventType event);

    QString fTSName; // title of the target section
    QString fEnabled = QStringLiteral("Yes"); // may be a formula
    QString fSourceComponent;
    QString fAction; // "RELOAD", "CLEAR" …
    QString fBase;
    QString fExec;
    QString fTitle; // "*LOCKED" keeps the target's title
    tSchedaEventType fEventType = sevOnChange;
    tSchedaEventMode fMode = emDyn;
    bool fOnlyFocus = false;
    bool fHasFocus = false;
    bool fNoTransVar = false;
    bool fImmediate = true;
    bool fSync = false;

    // Variables to set, by scope, each as NAME(value) NAME(value) …
    QString fSecVar, fSscVar, fSchVar, fComVar, fMirVar;

    tTargetsOnEvent *fParentList = nullptr;

    // Enabled ("Yes") and name with their variables resolved.
    QString GetEnabledState() const;
    QString GetResolvedTargetName() const;
};

// Reads a Target element; a list in "Where" gives one target for each name.
struct TargetDefaults
{
    bool immediateWhenDelayed = false; // sections at the bottom of a card load at once all the same
};
std::vector<tTargetOnEvent> readEventTarget(const XmlNode &node, const TargetDefaults &defaults,
    const std::function<QString(const XmlNode &, const QString &)> &formula);

// The targets of a section, a button or a menu entry.
class tTargetsOnEvent
{
public:
    QPointer<tSchedaTabSheet> fSheet;
    QPointer<TFrmScheda> fSubForm; // the card of targets without a section

    void add(const tTargetOnEvent &target);
    const std::vector<tTargetOnEvent> &targets() const { return m_targets; }
    void clear() { m_targets.clear(); }

    // Variables are lines such as "T1=CN". Answers whether a target did something.
    bool ExecuteEvent(tSchedaEventType event, const QStringList &variables, const QString &cargo, bool independent,
        const QStringList &dragList);
    bool ProcessCall(tSchedaEventType event) const;
    void CloneFrom(const tTargetsOnEvent &source);
    // Which sections are reloaded when the user comes back from a card that is called from here.
    QString GetNotifyCodes();

private:
    std::vector<tTargetOnEvent> m_targets;
};

// The targets of a menu entry: one target, read with the rules of menus.
EventTargets menuTargets(const XmlNode &node, TFrmScheda *card);
