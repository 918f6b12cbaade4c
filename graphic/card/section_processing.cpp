/*
 * Builds the sections of a card from its XML. For each section element ElaboraSezioni finds the
 * panel of that name, puts a page control into it and makes one page for each Sub. PageReader
 * fills the page from the attributes, readTargets attaches its event targets and runs the INIT
 * ones, and only then are the items processed. Each of these steps may run functions that end the
 * page or the card, so both are watched through QPointers.
 */
#include "common/log/guarded.h"
#include "common/text/yes_no.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "section_guard.h"
#include "section_page.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "toolkit/core/liveness.h"
#include "toolkit/layout/align_layout.h"

#include <QLabel>

using toolkit::AlignLayout;
using toolkit::isAlive;

namespace {

tTabStopOpz StringToTabOption(const QString &text)
{
    // Case does not matter, and an empty or unknown word counts as yes.
    const QString word = text.toUpper();
    return word == QLatin1String("NO") ? tsoNo : word == QLatin1String("COMP") ? tsoComp : tsoYes;
}

tSchedaScrollbox *findPanel(QWidget *container, const QString &name)
{
    // Searches panels at any depth below the container. Blanks around the name and its case are
    // ignored, and the first match wins.
    for (tSchedaScrollbox *panel : container->findChildren<tSchedaScrollbox *>()) {
        if (panel->Name.trimmed().compare(name.trimmed(), Qt::CaseInsensitive) == 0)
            return panel;
    }
    return nullptr;
}

// A panel that holds panels, or has its control already, takes no sections.
bool isFree(const tSchedaScrollbox &panel)
{
    return !panel.pageControl() && !panel.findChild<tSchedaScrollbox *>(QString(), Qt::FindDirectChildrenOnly);
}

tSchedaPageControl *addPageControl(tSchedaScrollbox &panel, TFrmScheda *card, const XmlNode &section)
{
    // Deleted at once and before the control is docked, so that no label shares the panel with it.
    qDeleteAll(panel.findChildren<QLabel *>(Qt::FindDirectChildrenOnly)); // of the debug view
    auto *control = new tSchedaPageControl(&panel, card);
    control->SetTabOpz(StringToTabOption(GetAttributeString(section, QStringLiteral("TabStop"))));
    // Set before the pages are read, because readTargets gets this type for its defaults.
    panel.fType = GetAttributeString(section, QStringLiteral("Type"));
    AlignLayout::of(&panel).dock(control, AlignLayout::Client);
    return control;
}

// Reads what a Sub element says of its page.
class PageReader
{
public:
    PageReader(tSchedaTabSheet &page, const XmlNode &sub)
        : m_page(page)
        , m_sub(sub)
    {
    }

    void read(int sectionsInPanel)
    {
        readTitles();
        readHeader(sectionsInPanel);
        readBehaviour();
        // Comes last, since the icon depends on fIco and fUsr, which readTitles has set.
        m_page.LoadIcon();
    }

private:
    QString plain(const char *name) const { return GetAttributeString(m_sub, QString::fromLatin1(name)); }
    // Goes through the page, so a formula in the attribute is solved for this section; plain takes
    // the text as it is written.
    QString formula(const char *name) const { return m_page.GetAttributeWithFormula(m_sub, QString::fromLatin1(name)); }

    void readTitles()
    {
        const QString caption = plain("Tit");
        // The title by which other sections find this one: the Id, or the caption if there is
        // none.
        m_page.Title = plain("Id").isEmpty() ? caption : plain("Id");
        m_page.OriginalTitle = m_page.Title;
        // The blanks are part of the caption that hosts and variables know; tabs show it without them.
        m_page.fOriginalCaption = QStringLiteral("     ") + caption;
        m_page.SetCaption(m_page.fOriginalCaption);
        // A missing or unreadable level becomes "0", which LoadIcon takes as no badge. "07"
        // becomes "7" and is padded again there.
        m_page.fUsr = QString::number(plain("Usr").toInt());
        m_page.fIco = formula("Ico");
    }

    void readHeader(int sectionsInPanel)
    {
        // A missing attribute counts as yes here.
        m_page.fShowInfoPanel = plain("ShowInfoPanel").isEmpty() || UI_YesToBool(plain("ShowInfoPanel"));
        m_page.ShowFocusRect = UI_YesToBool(plain("ShowFocusRect"));
        // A single section may show its title as a label in place of the tab.
        const QString label = formula("ShowLabel");
        if (label.compare(QLatin1String("NO"), Qt::CaseInsensitive) != 0 && sectionsInPanel <= 1) {
            bool isSize = false;
            const int size = label.toInt(&isSize);
            m_page.fEnableAltLabel = true;
            // No value gives 0, "14" gives 14, and any other word such as "YES" gives 18.
            m_page.fLabelFontSize = label.isEmpty() ? 0 : isSize ? size : 18;
        }
    }

    void readBehaviour()
    {
        tSchedaPageControl *control = m_page.PageControl();
        const QString tabStop = formula("TabStop");
        // This sets the option for the whole control, so the last Sub with a value decides for the
        // tabs. Pages read earlier keep the option that was in force at their turn.
        if (!tabStop.isEmpty())
            control->SetTabOpz(StringToTabOption(tabStop));
        m_page.TabOpz = control->TabOpz();
        // Compared as written: a small "d" does not delay the section.
        m_page.Delayed = formula("Load") == QLatin1String("D");
        const QString autoHide = formula("AutoHide").trimmed().toUpper();
        // YES means the same as COLLAPSED. Any other word but EXPANDED leaves fAutoHide as it was.
        if (autoHide == QLatin1String("YES") || autoHide == QLatin1String("COLLAPSED"))
            m_page.fAutoHide = tahCollapsed;
        else if (autoHide == QLatin1String("EXPANDED"))
            m_page.fAutoHide = tahExpanded;
        // If several sections ask for the focus, the one read last gets it.
        if (UI_YesToBool(formula("Focus")) && m_page.card())
            m_page.card()->FirstFocused = &m_page;
        const QString userSetup = formula("UserSetup").toUpper();
        m_page.AdmitUserSetup = userSetup == QLatin1String("ON") ? usOn
            : userSetup == QLatin1String("OFF")                  ? usOff
                                                                 : usNone;
    }

    tSchedaTabSheet &m_page;
    const XmlNode m_sub;
};

// INIT targets run while they are read: what they set and send is there before the section asks for its data.
void readTargets(TFrmScheda &card, const QPointer<tSchedaTabSheet> &page, const XmlNode &sub, const QString &panelType)
{
    const TargetDefaults defaults{.immediateWhenDelayed = panelType == QLatin1String("*KEYBOTTOM")};
    // Finds targets one level down, in the Targets element of any item of the Sub.
    for (const XmlNode &node : sub.select(QStringLiteral("*/Targets/Target"))) {
        // Solving a formula can end the page; the remaining attributes of the node then read as
        // empty.
        const auto formula = [&page](const XmlNode &from, const QString &name) {
            return isAlive(page) ? page->GetAttributeWithFormula(from, name) : QString();
        };
        // One node can give several targets, for instance when it names more than one event. Each
        // is added to the page, but only those for sevOnInit go on to run here.
        for (const tTargetOnEvent &target : readEventTarget(node, defaults, formula)) {
            page->TargetsOnEvent->add(target);
            if (target.fEventType != sevOnInit)
                continue;
            // The variables are set first, so that the function run next can already use them.
            card.ImpostaVariabiliDefault(node, page);
            if (!target.fExec.isEmpty())
                card.ExecuteFunction(target.fExec, {}, page, {}, {});
            // Without a page there is nothing left to attach the other targets to.
            if (!isAlive(page))
                return;
        }
    }
}

} // namespace

void TFrmScheda::ElaboraSezioni(QWidget *parent, const QList<XmlNode> &sections, tSchedaTabSheet *subCard)
{
    const QPointer<TFrmScheda> self(this);
    for (const XmlNode &section : sections) {
        tSchedaScrollbox *panel = findPanel(parent, GetAttributeString(section, QStringLiteral("Name")));
        // A section without a panel of its name, or whose panel is taken, is left out without a
        // message.
        if (!panel || !isFree(*panel))
            continue;
        tSchedaPageControl *control = addPageControl(*panel, this, section);
        // Declared outside the guarded block because it is needed afterwards; there it stands for
        // the last page made.
        QPointer<tSchedaTabSheet> page;
        guardedSection("tFrmScheda.ElaboraSezioni", QStringLiteral("Step1"), gCodFinestra, page, [&] {
            const QList<XmlNode> subs = section.elements(QStringLiteral("Sub"));
            for (const XmlNode &sub : subs) {
                page = new tSchedaTabSheet(control, this);
                // The number of Subs is passed on because a title label is allowed only for a
                // section alone in its panel.
                PageReader(*page, sub).read(int(subs.size()));
                ShowDebugLabel(page, *panel);
                readTargets(*this, page, sub, panel->fType);
                for (const XmlNode &item : sub.elements()) {
                    // Tested for each item, as the one before may have ended the page. The next
                    // Sub still gets its turn.
                    if (isAlive(page))
                        ElaboraItem(page, item, {.subCard = subCard, .showLoadPanel = true});
                }
            }
        });
        // If the card has ended meanwhile, the panel and the control must not be touched any more.
        if (!isAlive(self))
            return;
        if (section.childCount() == 0)
            panel->hide();
        // Without any Sub the pointer is still null, and the empty control is hidden.
        control->setVisible(isAlive(page));
        // Arranged last, so that the layout takes account of what was just shown or hidden.
        AlignLayout::of(panel).arrange();
    }
}
