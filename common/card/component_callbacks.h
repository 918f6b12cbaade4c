#pragma once

#include "alternative_component.h"
#include "event_types.h"
#include "host_requests.h"
#include "object_key.h"
#include "scheda_dom_document.h"
#include "toolkit/core/callback.h"

#include <QPoint>
#include <memory>

class QWidget;
class TTrayMenuItem;
class TTrayPopUpMenu;
class tTargetsOnEvent;

// How the components of a card reach what they stand in. The card fills these in before a component reads its document;
// other programs show the same components with few of them or none. Calling one that is not there does nothing and
// answers an empty value.

// The targets of a section, a button or a menu entry. Only the card looks inside.
using EventTargets = std::shared_ptr<tTargetsOnEvent>;

// How a solved formula is written into its surroundings.
enum tTextType { ttText, ttXml, ttHtml };

// A question to the host on behalf of the card, which waits for the answer.
struct CardRequest
{
    QString function;
    QString xml = {};
    QList<ObjectKey> objects = {}; // up to five
    int seconds = 0; // 0: as long as the card allows
    tSynchTypeRequest type = strDirect;
    bool lock = true; // no events until the answer is there; without it the card lives on meanwhile
    bool toForeground = false; // afterwards
};

// A section page of the card, by default the one that the component stands in.
struct SectionCallbacks
{
    toolkit::Callback<QString()> GetTitle;
    toolkit::Callback<QString(const QString &name)> GetSheetAttr; // "SETUPNAME", "FNZ", "PAGINAZIONE" …
    toolkit::Callback<QWidget *()> GetComponente;

    // Events. Variables are lines such as "T1=CN"; a drag list describes what was dropped in the same way. A component
    // with targets of its own runs them with "independent".
    toolkit::Callback<bool(tSchedaEventType event)> EventAllowed;
    toolkit::Callback<bool(tSchedaEventType event, const QStringList &variables, const QString &cargo, bool independent,
        const QStringList &dragList)>
        ExecuteEvent;
    toolkit::Callback<QStringList(QObject *source)> GetDraggedVariables;
    toolkit::Callback<QString(QObject *source)> GetDroppedString;
    toolkit::Callback<QString()> GetNotifyCodes;

    // Setup and data.
    toolkit::Callback<QString(const XmlNode &node, const QString &name)> GetAttributeWithFormula;
    toolkit::Callback<XmlNode()> GetCurrentSetupNode;
    toolkit::Callback<XmlNode(const QString &name)> GetSpecificSetupNode;
    toolkit::Callback<void(
        const XmlNode &setup, const QString &name, const QString &current, const QString &defaultValue, bool sameSetup)>
        SetSetupAttribute;
    toolkit::Callback<QString()> GetSheetXmlString;
    toolkit::Callback<void(const QString &xml)> SetSheetXmlString;
    toolkit::Callback<QString()> GetVariablesString;
    toolkit::Callback<void(const QStringList &variables)> SetSectionVariables;
    toolkit::Callback<QStringList()> LoadInputInfo; // what the user had typed, for the next build
    toolkit::Callback<void(const QStringList &values)> WriteInputInfo;

    // Further pages of data.
    toolkit::Callback<void(const tSchedaDomDocument &page)> PagingProcedure;
    toolkit::Callback<bool(bool always)> PagingNeeded;
    toolkit::Callback<void(bool paging)> SetPaginazione;

    // What stands around the component.
    toolkit::Callback<std::shared_ptr<TTrayPopUpMenu>()> GetAddonPopup; // entries that join the next popup
    toolkit::Callback<void(const std::shared_ptr<TTrayPopUpMenu> &menu)> SetAddonPopup;
    toolkit::Callback<void(TTrayMenuItem &parent)> AddRelatedTablesItems;
    toolkit::Callback<void(const tAlternativeComponent &alternative, const QString &xml)> ExecuteOriginalInt;
    toolkit::Callback<void(QWidget *panel)> HandleShowButtons;
    toolkit::Callback<QString()> GetCmdBarStatus; // "YES", "NO" or another word
    toolkit::Callback<QString()> GetSheetUipopup;
    toolkit::Callback<void(const QString &definition)> SetSheetUipopup;
    toolkit::Callback<void(const QString &function)> SetSheetFunction;
    toolkit::Callback<void()> SetButtons;
    toolkit::Callback<void(bool visible)> SetXmlSetupMenuVisibility;
    toolkit::Callback<bool()> GetStartFocus;
};

// The card window. "section" is the page that a call is about, null for none.
struct CardCallbacks
{
    toolkit::Callback<SectionCallbacks(QWidget *section)> CallbacksOf;
    toolkit::Callback<QWidget *()> GetLastFocusedSheet;
    toolkit::Callback<void(QWidget *section)> SetLastFocusedSheet;
    toolkit::Callback<QWidget *(const QString &title)> GetTabSheetByTitle;
    toolkit::Callback<QWidget *(QWidget *section, const QString &title)> GetAbsoluteTabSheetByTitle;
    toolkit::Callback<QWidget *(QWidget *control)> GetParentSchedaScrollBox;

    // Functions.
    toolkit::Callback<QString(const QString &function, const QString &cargo, QWidget *section, const ObjectKey &object,
        const EventTargets &targets)>
        ExecuteFunction;
    toolkit::Callback<bool(const QString &function, QWidget *section)> ExecuteStandardFunction;
    toolkit::Callback<void(const ObjectKey &object, QWidget *section)> ExecuteDefaultDblClick;
    toolkit::Callback<QString(const CardRequest &request)> GetSynchronousXml;
    toolkit::Callback<void(const QString &message)> SendSocket;
    toolkit::Callback<void(const QString &message)> AutosendXml; // to this program, as if the host had sent it
    toolkit::Callback<void(QWidget *section, const QString &xml)> AutoSendVirtual;

    // Targets that belong to a button or a menu entry.
    toolkit::Callback<EventTargets(const XmlNode &target)> AddTargetEvent;
    toolkit::Callback<bool(const EventTargets &targets, tSchedaEventType event, const QStringList &variables,
        const QString &cargo, const QStringList &dragList)>
        ExecuteEventIndipendent;

    // Variables.
    toolkit::Callback<QString(const QString &formula, QWidget *section, tTextType type)> SolveFormula;
    toolkit::Callback<QString(const QString &name, QWidget *section)> GetVariable;
    toolkit::Callback<QString()> GetVariablesString;
    toolkit::Callback<void(const XmlNode &node, QWidget *section)> ImpostaVariabiliDefault;
    toolkit::Callback<QString()> GetWaitState; // not empty while the host waits for a choice …
    toolkit::Callback<void(const QString &value)> SetResultValue; // … which goes here

    // Popups open where the mouse was last told to be.
    toolkit::Callback<void(const ObjectKey &object, QWidget *section, const QString &alternativeFunction)> DoPopUp;
    toolkit::Callback<void(const QPoint &screenPoint)> SetMousePos;
    toolkit::Callback<QPoint()> GetMousePos;

    // Keys and buttons.
    toolkit::Callback<QWidget *(QWidget *control, int virtualKey, Qt::KeyboardModifiers modifiers)>
        GetButtonFromKeycode;
    toolkit::Callback<void(QWidget *sender, int virtualKey, Qt::KeyboardModifiers modifiers)> FormKeyDown;
    toolkit::Callback<void(const QString &shortCut, QObject *target)> AddShortCut;
    toolkit::Callback<void()> RefreshGroupVisibility;
    toolkit::Callback<void(const XmlNode &node, QWidget *section)> SetUiPopupButtons;
    toolkit::Callback<void(QWidget *button, QWidget *section, const QString &exec, const QString &text)>
        DynBtnSetupClick;
    toolkit::Callback<XmlNode(QWidget *section, const QString &exec, tSchedaDomDocument &setups)> DynSetupClick;
    toolkit::Callback<void(bool programmatic)> SetProgrammaticFocused;
};

// Makes components that stand inside others; null when it cannot.
struct ComponentFactories
{
    using Build = QWidget *(QWidget *owner, QWidget *section, const XmlNode &setup, const tSchedaDomDocument &xml);
    toolkit::Callback<Build> CostruzioneBottoniera;
    toolkit::Callback<Build> CostruzioneMatrice;
    toolkit::Callback<Build> CostruisciImmagine;
};

struct ComponentCallbacks
{
    CardCallbacks card;
    SectionCallbacks section;
    ComponentFactories build;
};
