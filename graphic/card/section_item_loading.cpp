/*
 * Takes a section from its XML item to a request for its data. ElaboraItem runs an ItemLoad, whose
 * steps settle the kind of section, its setup, the moment of loading, the function and the title,
 * and share their results through its members. At the end the request goes to the host, or the
 * program sends itself the data it has in the document or the cache. Both ways are registered
 * alike, so both answers can be taken up by the same request id.
 */
#include "common/functions/function_groups.h"
#include "common/hostlink/host_message.h"
#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/widgets/loading_panel.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "graphic/shell/request_counters.h"
#include "graphic_session.h"
#include "inline_section_data.h"
#include "performance_marks.h"
#include "section_function.h"
#include "section_guard.h"
#include "section_lookup.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/messages/window_messages.h"
#include "window_numbers.h"

#include <QTimer>
#include <algorithm>

using toolkit::isAlive;

namespace {

// Keeps the interval within an int: 1e6 seconds are 1e9 milliseconds, below the limit of about
// 2.1e9.
constexpr double LongestRefreshSeconds = 1e6;

// Prepares a section for its item and gets the item's data. Each step may wait for the host, and the section may be
// gone afterwards: the caller asks before the next one.
class ItemLoad
{
public:
    ItemLoad(TFrmScheda &card, tSchedaTabSheet *page, const XmlNode &item, const CardItemOptions &options)
        : m_card(card)
        , m_page(page)
        , m_item(item)
        , m_options(options)
    {
    }

    // The order counts: settleKind fixes the names by which readSetups looks for a setup,
    // decideMoment reads that setup and m_activated, and request needs the function from
    // gatherFunction. A step that sets m_done ends the run without an error.
    void run()
    {
        struct Step
        {
            const char *name; // in the log
            void (ItemLoad::*run)();
        };
        static constexpr Step steps[] = {{"Step1", &ItemLoad::keepDefinition}, {"Step2", &ItemLoad::settleKind},
            {"Step2", &ItemLoad::readSetups}, {"Step4.1", &ItemLoad::nameCard}, {"Step10", &ItemLoad::decideMoment},
            {"Step11", &ItemLoad::gatherFunction}, {"Step11", &ItemLoad::nameSection},
            {"Step11", &ItemLoad::showForDebug}, {"Step11", &ItemLoad::request}};
        for (const Step &step : steps) {
            if (!isAlive(m_page) || m_done)
                return;
            guarded("tFrmScheda.ElaboraItem", QString::fromLatin1(step.name), m_card.gCodFinestra,
                [&] { (this->*step.run)(); });
        }
    }

private:
    void keepDefinition()
    {
        if (const XmlNode variables = m_item.child(QStringLiteral("SetVar")))
            m_card.ImpostaVariabiliDefault(variables, m_page);
        // Filled on the first load only; a reload goes on with the definition that the section
        // already has.
        if (!m_page->XmlMod.root())
            m_page->XmlMod.LoadCustomXml(m_item.parent().toXml(), true);
        m_page->XmlNodeSub = m_page->XmlMod.root();
        m_data = m_item.elements(QStringLiteral("Dati"));
        m_card.LastSheet = m_page;
    }

    void settleKind()
    {
        // An element "Ab" with T="c" gives the tag "ABC".
        m_tag = (m_item.name() + GetAttributeString(m_item, QStringLiteral("T"))).toUpper();
        // A box with a setup of type MAT is handled as a MAT from here on, also in the request.
        if (m_tag == QLatin1String("BOX")
            && m_item.childWith(QStringLiteral("Setup"), QStringLiteral("_Type"), QStringLiteral("MAT")))
            m_tag = QStringLiteral("MAT");

        // A section that is loaded again shows itself; one that is built with the card may wait for its tab.
        const QString before = m_page->fOrigItemName;
        // Worked out before fOrigItemName is overwritten below, because a name left by an earlier
        // load is one of the two signs that the section was loaded before. readSetups may still
        // turn it on for other kinds.
        m_activated = (m_page->SetupNode || !before.isEmpty()) && m_tag == QLatin1String("DYN");
        m_page->fOrigItemName = m_tag;
        // Without data there is no function to resolve a dynamic item by, so the tag itself stays
        // the name.
        m_page->SetFinalItemName(m_data.isEmpty() ? m_tag : m_card.GetResolvedItemName(m_tag, m_data.first(), m_page));
        m_page->SetSheetType(UI_StrToSheetType(m_page->FinalItemName()));

        // An accordion without a Cache attribute is cached for the session; a value that is given
        // counts for every kind.
        const QString cache = m_page->GetAttributeWithFormula(m_page->XmlNodeSub, QStringLiteral("Cache"));
        m_page->SetCache(cache.isEmpty() && m_page->SheetType() == SchAccordion ? tcYes : UI_StrToCacheType(cache));
    }

    void readSetups()
    {
        m_page->SName.clear();
        const QString tag = m_page->FinalItemName();
        // A setup from an earlier load keeps its name only if it suits the present kind: same
        // type, no type, or DFT. Otherwise SName stays empty, and GetSetupNode below is asked
        // without a name.
        if (const XmlNode inForce = m_page->SetupNode) {
            const QString type = GetAttributeString(inForce, QStringLiteral("_Type"));
            if (type == tag || type.isEmpty() || type == QLatin1String("DFT")) {
                m_activated = true;
                m_page->SName = GetAttributeString(inForce, QStringLiteral("Name"));
            }
        }
        // The section's own setups come first, then the card's are added, and both are normalized
        // before one is chosen.
        m_page->SetupNodes.SDNodesLoadFrom(m_item.elements(QStringLiteral("Setup")));
        m_card.AddGlobalSetupNodes(m_page->SetupNodes);
        m_page->NormalizeSetupNodes(m_page->SetupNodes.root().elements());
        m_page->SetupNode = m_page->GetSetupNode(m_page->SName, tag, false);
    }

    void nameCard()
    {
        // A section inside a subcard takes the names of the section that hosts it, one at the top
        // those of the card. An SCH section gets only its parent's name here. Where there is no
        // outer host, the parent is the section's own card.
        const tSchedaTabSheet *host = GetParentSchedaScrollBox(m_page);
        if (m_tag == QLatin1String("SCH")) {
            if (host)
                m_page->fSchedaPadre = host->fScheda;
            return;
        }
        m_page->fScheda = host ? host->fScheda : m_card.fNomeScheda;
        m_page->fLibreria = host ? host->fLibreria : m_card.fNomeLibreria;
        const tSchedaTabSheet *outer = host ? GetParentSchedaScrollBox(const_cast<tSchedaTabSheet *>(host)) : nullptr;
        m_page->fSchedaPadre = outer ? outer->fScheda : m_page->fScheda;
    }

    // Only the first tab of a panel loads with the card: the host is asked for what is seen.
    void decideMoment()
    {
        const tSchedaPageControl *control = m_page->PageControl();
        // Index 0 is the tab in front; a section that is not in the control has -1 and is not
        // behind either.
        const bool isBehind = control && control->indexOf(m_page) > 0;
        if (const XmlNode setup = m_page->SetupNode) {
            const bool later =
                GetAttributeString(setup, QStringLiteral("Load")).trimmed().toUpper() == QLatin1String("D");
            // With Load="D" a section is delayed on its first load and loads at once when it is
            // activated. If it is neither marked nor behind and not activated, Delayed keeps the
            // value it had.
            if (later || isBehind)
                m_page->Delayed = !m_activated;
            else if (m_activated)
                m_page->Delayed = false;
            // Overrules Load and the position of the tab: a section with any auto-hide mode is
            // loaded right away.
            if (m_page->fAutoHide != tahNone)
                m_page->Delayed = false;
            m_page->fRefreshOnClick =
                GetAttributeString(setup, QStringLiteral("RefreshOnClick")) == QLatin1String("Yes");
            prepareTimer(m_page->GetAttributeWithFormula(setup, QStringLiteral("Refresh")).trimmed());
        } else {
            // Without a setup a delay that is already set is kept, even for an activated section;
            // only the explicit request below lifts it.
            m_page->Delayed = m_page->Delayed || (isBehind && !m_activated);
        }
        // Comes last because an explicit request outweighs everything decided above.
        if (m_options.explicitly)
            m_page->Delayed = false;
    }

    void prepareTimer(const QString &seconds)
    {
        // Accepts a decimal comma: "2,5" becomes 2.5 and then 2500 milliseconds. Text that is not
        // a number gives 0 and so no timer.
        const double interval = QString(seconds).replace(QLatin1Char(','), QLatin1Char('.')).toDouble();
        // One timer per section: a reload finds the one it has and does not connect a second.
        if (interval <= 0 || m_page->fTimer)
            return;
        m_page->fTimer = new QTimer(m_page);
        m_page->fTimer->setInterval(int(std::min(interval, LongestRefreshSeconds) * 1000 + 0.5));
        // The timer belongs to the page, and the page is also the context of the connection, so
        // both end with it. The lambda holds a guarded pointer because the page can go during
        // LoadTabSheet.
        QObject::connect(m_page->fTimer, &QTimer::timeout, m_page, [page = m_page] {
            if (!isAlive(page) || !isAlive(page->card()) || !page->card()->isVisible())
                return; // a hidden card is not refreshed, but its clock goes on
            // Stopped for the time of the loading, so that a slow answer is not overtaken by the
            // next tick.
            page->fTimer->stop();
            // Read by nameSection, which then leaves the active tab alone.
            page->card()->fFromTimerRefresh = true;
            page->LoadTabSheet(0, lmReload);
            if (!isAlive(page) || !isAlive(page->card()) || page->card()->requests().contains(page->RequestMark()))
                return; // the answer starts the clock again
            page->card()->fFromTimerRefresh = false;
            page->StartTimer();
        });
    }

    void gatherFunction()
    {
        m_page->Service.clear();
        // An item without data elements may still have notes; they are shown as a text section.
        if (m_data.isEmpty()) {
            m_data = m_item.elements(QStringLiteral("Note"));
            m_tag = QStringLiteral("TXT");
        }
        if (m_data.isEmpty()) { // nothing to load
            // Counts as loaded although nothing was asked for, and m_done keeps the later steps
            // from running.
            m_page->SetXmlLoaded(true);
            showFirstPage();
            m_done = true;
            return;
        }
        m_page->fFnz.clear();
        // An EMU item with functions to play is complete here: fFnz stays empty and m_asksHost
        // false, so request sends the text to the program itself.
        m_inline = m_tag == QLatin1String("EMU") ? functionsToPlay(m_data) : QString();
        if (!m_inline.isEmpty())
            return;
        m_page->fFnz = gatherFunctions(m_data);
        // Data that the document carries are never asked of the host again.
        m_asksHost = !m_page->fFnz.isEmpty();
        // Called after m_asksHost is settled. A function that comes with carried data is thus
        // stored in fFnz for reference, but does not lead to a question to the host.
        const InlineData carried = inlineSectionData(*m_page, m_tag, m_data);
        m_inline = carried.text;
        if (!m_asksHost)
            m_page->fFnz = carried.function;
        splitSearch(carried.hasSearch);
    }

    // The search field of a section adds its own group to the function once the user has typed something.
    void splitSearch(bool inlineSearch)
    {
        const QString search = GetFunctionKeyValue(m_page->fFnz, QStringLiteral("SP"));
        const tSchedaTabSheet *host = GetParentSchedaScrollBox(m_page);
        if (!search.isEmpty()) {
            // The function is kept with its SP group before the group is cut from fFnz: "F(A)
            // SP(x)" stays in m_search, "F(A)" is what remains. addSearch decides later which of
            // them is sent.
            m_search = m_page->Fnz();
            m_page->fFnz = m_page->fFnz.remove(QStringLiteral("SP(") + search + QLatin1Char(')')).trimmed();
        }
        // The field is labelled with the section's own title if it has a search itself; otherwise
        // a section in a subcard takes over what its host has.
        if (!search.isEmpty() || inlineSearch)
            m_page->SPEnable = m_page->OriginalTitle;
        else if (host)
            m_page->SPEnable = host->SPEnable;
    }

    void nameSection()
    {
        QString caption = m_card.SolveFormula(m_page->fOriginalCaption, m_page, ttText);
        m_page->Title = m_card.SolveFormula(m_page->OriginalTitle, m_page, ttText);
        // Ti goes before Tx, and Tx is ignored while the title is locked. Either one replaces the
        // caption from the definition.
        const QString given = m_page->Variables.value(QStringLiteral("Ti"));
        const QString passed = m_page->fTitleLocked ? QString() : m_page->Variables.value(QStringLiteral("Tx"));
        if (const QString text = given.isEmpty() ? passed : given; !text.isEmpty())
            caption = QStringLiteral("     ") + text;
        // "*NONE" takes the tab away. An empty caption does not create one, but leaves a tab that
        // was there before.
        const bool hasTab = caption.trimmed() != QLatin1String("*NONE") && (!caption.isEmpty() || m_page->Tab);
        m_page->Tab = hasTab;
        m_page->SetCaption(hasTab ? caption : QString());
        m_page->SetTabVisible(hasTab && !m_page->fEnableAltLabel);
        // A refresh by the clock must not take the user away from another tab.
        const bool shows = m_activated && hasTab && !m_card.fFromTimerRefresh;
        if (tSchedaPageControl *control = m_page->PageControl(); control && shows)
            control->setActivePage(m_page);
        showFirstPage();
        // The lock covers one load: it has just been used above, and the next load may take Tx
        // again.
        m_page->fTitleLocked = false;
        if (!m_options.refresh) // otherwise the old data stay in sight
            m_page->SetXmlLoaded(false);
    }

    void showForDebug()
    {
        if (m_card.fDebugMode == debugNone)
            return;
        // In debug mode every section is shown at once, so a delay from decideMoment is dropped.
        m_page->Delayed = false;
        const bool isText = m_tag == QLatin1String("TXT");
        if (m_card.fDebugMode == debugStructure) {
            // For the structure the item's own XML is shown in place of its data: without a
            // function and with m_asksHost off, nothing goes to the host.
            m_page->fFnz.clear();
            m_asksHost = false;
            if (!isText)
                m_inline = asTextSection({m_item});
        } else if (!isText && !m_inline.isEmpty()) {
            m_inline = asTextSection(m_data);
        }
        // What arrives is now text, whatever the section was, and the registered request names its
        // item accordingly.
        m_tag = QStringLiteral("TXT");
    }

    void request()
    {
        if (m_page->Delayed) {
            m_page->BuildTitleLabel(); // a click on it loads the section
            return;
        }
        m_function = m_page->Fnz();
        // The page is asked about again after Fnz() and before it is used further. With neither
        // function nor data there is nothing to send, and no overlay appears that would wait for
        // an answer.
        if (!isAlive(m_page) || (m_function.isEmpty() && m_inline.isEmpty()))
            return;
        showOverlay();
        // Data from the document win, then data written as XML in the function; only a real
        // function reaches the host.
        if (!m_asksHost || m_function.isEmpty())
            answerMyself(m_inline);
        else if (m_function.startsWith(QLatin1Char('<'))) // data written in place of a function
            answerMyself(m_function);
        else
            askHost();
        // Counted for answers from the program itself as well, since those are registered and come
        // in like the host's.
        if (isAlive(m_options.subCard))
            m_options.subCard->SetSectionCount(m_options.subCard->fSectionCount + 1);
    }

    void showOverlay()
    {
        // A refresh leaves the old data in sight, so it does not cover them with the panel.
        if (m_options.refresh || !m_options.showLoadPanel)
            return;
        if (tSchedaScrollbox *box = FindParentScrollbox(m_page->PageControl()))
            box->fLoadingPanel->ShowPanel();
    }

    void registerRequest(const QString &function)
    {
        // A fresh id for each request, made before the entry is added, so that the entry and the
        // message sent afterwards carry the same one.
        m_page->NewRequestId();
        auto *source = qobject_cast<tSchedaTabSheet *>(toolkit::WindowMessages::objectOf(m_options.sourceHandle));
        // Registered before anything is sent, so that the answer finds its entry. fProce settles
        // what the answer does: reload the item that is there, or build it.
        m_card.requests().add({.fID = m_page->fRequestId,
            .fSheet = m_page,
            .fForSheet = true,
            .fProce = m_options.refresh ? &TFrmScheda::ReloadItem : &TFrmScheda::CostruisciItem,
            .fSourceSheet = source,
            .fItemName = m_tag,
            .fFunction = function});
        m_card.counters().sent();
        if (isAlive(source))
            source->DisableAllControls();
    }

    void answerMyself(const QString &data, const QString &function = {})
    {
        registerRequest(function);
        // The id stands between bars in front of the data: with the id 12 the message is "|12|"
        // and then the data.
        GraphicSession::current().host->SendToSelf(QLatin1Char('|') + m_page->fRequestId + QLatin1Char('|') + data);
        markPerformance(m_page, m_tag, "Autoinvio XML", data);
    }

    // A search that stays the same is sent as the host has understood it.
    void addSearch()
    {
        // Three cases: a changed search is sent whole, with its SP group; an unchanged one uses
        // the function that came back with an earlier answer; and if there is none, fFnz stays as
        // splitSearch left it.
        if (m_search != m_page->SPValue) {
            if (!m_search.isEmpty())
                m_page->fFnz = m_search;
            m_page->SPValue = m_search;
            m_page->SPResolvedFun.clear(); // comes with the answer
        } else if (!m_page->SPResolvedFun.isEmpty()) {
            m_page->fFnz = m_page->SPResolvedFun;
        } else {
            return;
        }
        // Read again because both branches above have replaced fFnz.
        m_function = m_page->Fnz();
    }

    void askHost()
    {
        addSearch();
        if (!isAlive(m_page))
            return;
        // The cache is asked with the function as it is before the SS group is added. A hit takes
        // the way of an answer to oneself, so the section is built as if the host had replied.
        if (const auto kept = m_page->ReadFromDataCache(m_function)) {
            answerMyself(*kept, m_function);
            return;
        }
        registerRequest(m_function);
        const QString group = sectionGroup(*m_page, m_function);
        // Added to the stored function and to the copy that is sent, so the two stay the same; the
        // registered request keeps the function without the group.
        m_page->fFnz += group;
        m_function += group;
        sendRequest(m_function);
        markPerformance(m_page, m_tag, "Richiesta ad AS400", m_function);
    }

    void sendRequest(QString function)
    {
        // The typed input travels as the payload of the message and is therefore cut out of the
        // function below.
        const QString input = GetFunctionKeyValue(function, QStringLiteral("INPUT"));
        if (m_page->SPKeyPressed && !GetFunctionKeyValue(function, QStringLiteral("SP")).isEmpty()) {
            // Relies on the SS group that askHost has added. The 4 is the length of " SS(", so
            // "KEY(YES) " lands right behind the bracket: " SS(KEY(YES) Context(…".
            const qsizetype at = function.indexOf(QLatin1String(" SS("));
            function.insert(at + 4, QStringLiteral("KEY(YES) "));
            // One key press marks one request; a later reload goes without it.
            m_page->SPKeyPressed = false;
        }
        function.remove(QStringLiteral("INPUT(") + input + QLatin1Char(')'));
        describeFunction(function);
        GraphicSession::current().host->SendToHost(HostMessage{.kind = m_page->fRequestId,
            .function = function,
            .stackCode = m_card.gCodFinestra,
            .payload = input,
            .filler = HostMessage::EmptyFields}
                                                       .toText());
    }

    // Variables by which other texts of the card name what the section was asked for.
    void describeFunction(const QString &function)
    {
        const auto set = [this](const QString &name, const QString &value) {
            // An empty part sets nothing, so a variable that exists already is not replaced by an
            // empty text.
            if (!value.isEmpty())
                m_page->Variables.set(name, value);
        };
        for (int n = 1; n <= 6; ++n) {
            // Object 2, for example, fills SezT2 with its type, SezP2 with its parameter and SezK2
            // with its code.
            const ObjectKey object = ObjectKey::fromText(GetFunctionKeyValue(function, QString::number(n)));
            set(QStringLiteral("SezT%1").arg(n), object.type.trimmed());
            set(QStringLiteral("SezP%1").arg(n), object.parameter.trimmed());
            set(QStringLiteral("SezK%1").arg(n), object.code.trimmed());
        }
        for (const auto &[name, group] : {std::pair("SezPar", "P"), {"SezG", "G"}, {"SezW", "W"}, {"SezInp", "INPUT"}})
            set(QString::fromLatin1(name), GetFunctionKeyValue(function, QString::fromLatin1(group)));
    }

    // Some page of a panel is always in sight.
    void showFirstPage()
    {
        tSchedaPageControl *control = m_page->PageControl();
        if (control && !control->activePage())
            control->setActivePage(control->page(0));
    }

    TFrmScheda &m_card;
    // Turns null when the page is deleted, which is what the checks between the steps rely on.
    const QPointer<tSchedaTabSheet> m_page;
    const XmlNode m_item;
    const CardItemOptions m_options;
    // The Dati elements of the item, or its Note elements if it has none.
    QList<XmlNode> m_data;
    QString m_tag;
    // Data that need no host: from the document, or the text shown for debugging.
    QString m_inline;
    QString m_function;
    // The whole function including its SP group; empty if the section has no search.
    QString m_search;
    // The section was loaded before and now shows itself; this lifts a delay and brings its tab to
    // the front.
    bool m_activated = false;
    bool m_asksHost = false;
    bool m_done = false;
};

} // namespace

void TFrmScheda::ElaboraItem(tSchedaTabSheet *page, const XmlNode &item, const CardItemOptions &options)
{
    // Each step has its own guard inside run(); this outer one decides what becomes of an error:
    // it is raised again if the page still exists and only noted if it is gone.
    guardedSection("tFrmScheda.ElaboraItem", QStringLiteral("Generico"), gCodFinestra, page,
        [&] { ItemLoad(*this, page, item, options).run(); });
}

// A dynamic item is whatever its function answers with.
QString TFrmScheda::GetResolvedItemName(const QString &tag, const XmlNode &data, tSchedaTabSheet *page)
{
    if (tag != QLatin1String("DYN") || !data)
        return tag;
    static const std::pair<const char *, const char *> tags[] = {
        {"EXB", "MAT"},
        {"EXA", "CHA"},
        {"EXF", "CHF"},
        {"TRE", "TRE"},
        {"EXD", "SCH"},
        {"EDT", "HTM"},
        {"HTM", "HTM"},
        {"DSP", "INP"},
        {"INP", "INP"},
        {"PDF", "PDF"},
        {"DEV", "DEV"},
        {"ACC", "ACC"},
    };
    // Solved first, because variables in the function can decide which program it calls.
    const QString function = SolveFormula(GetAttributeString(data, QStringLiteral("Funzione")), page, ttText);
    // The program stands between "F(" and the first ";", in any case of letters: "F(exb;…" gives
    // EXB and so MAT. A program that is not in the table gives an empty name.
    const QString program = UI_GetStringBetween(function, QStringLiteral("F("), QStringLiteral(";")).toUpper();
    for (const auto &[code, resolved] : tags) {
        if (program == QLatin1String(code))
            return QString::fromLatin1(resolved);
    }
    return {};
}
