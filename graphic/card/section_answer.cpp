/*
 * Brings a received text to the point where its section can be built or reloaded: the text becomes
 * one document, is loaded into the page and then read in fixed steps. The steps share the root
 * node and pass results on through the page: readTitle finds the user's setups, takeSetups stores
 * those of the data, and chooseSetup picks from both, so their order matters. The page is held
 * weakly and checked again after each step, because it can go while the host is asked.
 */
#include "section_answer.h"

#include "common/functions/function_groups.h"
#include "common/log/log_writer.h"
#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/text/yes_no.h"
#include "common/xml/xml_attributes.h"
#include "graphic/shell/card_window.h"
#include "graphic_session.h"
#include "section_page.h"
#include "toolkit/core/format_settings.h"
#include "toolkit/core/liveness.h"

using toolkit::isAlive;

namespace {

QString value(const XmlNode &node, const char *name)
{
    return GetAttributeString(node, QString::fromLatin1(name)).trimmed();
}

bool isYesInAnyCase(const QString &text)
{
    return text.compare(QLatin1String("YES"), Qt::CaseInsensitive) == 0;
}

void setDataSeparators(const XmlNode &service)
{
    toolkit::FormatSettings settings = toolkit::FormatSettings::current();
    const QString decimal = value(service, "DSep"), thousands = value(service, "TSep");
    // Both must be given and differ, otherwise neither is used: "." for both, or a decimal
    // separator alone, leads to comma and point.
    const bool usable = !decimal.isEmpty() && !thousands.isEmpty() && decimal != thousands;
    settings.dataDecimalSeparator = usable ? decimal.at(0) : QLatin1Char(',');
    settings.dataThousandsSeparator = usable ? thousands.at(0) : QLatin1Char('.');
    // They apply to the current settings as a whole, not to the page. Both are set for every
    // answer, so none is left over from former data.
    toolkit::FormatSettings::setCurrent(settings);
}

// A section of text shows the document itself when the card is looked at with its data.
QString asText(const QString &text)
{
    // XML allows the declaration only at the very start, so the Text element is opened behind it.
    const qsizetype end = text.indexOf(QLatin1String("?>"));
    const QString declaration = end < 0 ? QString() : text.left(end + 2);
    return declaration + QStringLiteral("<Text>") + text.mid(declaration.size()) + QStringLiteral("</Text>");
}

} // namespace

bool SectionAnswer::prepare(const QString &received)
{
    using Step = void (SectionAnswer::*)();
    QString text = mergedDocuments(received);
    // The page keeps the text before it is wrapped for the debug view, and has it before the steps
    // run, since setupCode looks for the function in it.
    m_page->Xml = text;
    m_page->SetXmlLoaded(true);
    if (m_tag == QLatin1String("TXT") && m_card.fDebugMode == debugData && !text.contains(QLatin1String("<Text>")))
        text = asText(text);
    if (!m_page->XmlCos.LoadCustomXml(text, true))
        return false;
    m_root = m_page->XmlCos.root();
    for (const Step step : {&SectionAnswer::readService, &SectionAnswer::readTitle, &SectionAnswer::takeSetups,
             &SectionAnswer::chooseSetup, &SectionAnswer::readFilter}) {
        (this->*step)();
        // The steps use the page without asking first, so none may run once it is gone.
        if (!isAlive(m_page))
            return false;
    }
    for (const XmlNode &variable : m_root.select(QStringLiteral("Variables/SetVar")))
        m_card.ImpostaVariabiliDefault(variable, m_page);
    return isAlive(m_page);
}

void SectionAnswer::readService()
{
    m_page->SetCover(m_root.child(QStringLiteral("Cover")));
    m_page->XmlUiPopup = GetNodeXml(m_root.child(QStringLiteral("UIPopup")), xmlDeclaration());

    const XmlNode service = m_root.child(QStringLiteral("Service"));
    setDataSeparators(service);
    m_page->Service = value(service, "Servizio");
    m_page->Programma = value(service, "Programma");
    // An empty title leaves the variable as it was.
    if (const QString title = value(service, "Titolo1"); !title.isEmpty())
        m_page->Variables.set(QStringLiteral("SezTit1"), title);
    if (const QString title = value(service, "Titolo2"); !title.isEmpty())
        m_page->Variables.set(QStringLiteral("SezTit2"), title);
    // Filled once only: a function that is already resolved is not replaced by later data.
    if (!m_page->SPValue.isEmpty() && m_page->SPResolvedFun.isEmpty())
        m_page->SPResolvedFun = value(service, "Funzione");
}

// Under which the data keep the setups of this component: "EXB" for grids.
QString SectionAnswer::setupCode() const
{
    // The kind of the sheet decides, except for DYN, where the function in the data goes first:
    // "F(EXB;X;Y)" gives "EXB". Without a function DYN falls back to its kind.
    const QString byKind = UI_SheetTypeToLogStr(m_page->SheetType());
    if (!byKind.isEmpty() && m_tag != QLatin1String("DYN"))
        return byKind;
    const QString byFunction = GetFunParam(m_page->Xml).trimmed();
    return byFunction.isEmpty() ? byKind : byFunction;
}

void SectionAnswer::readTitle()
{
    const XmlNode program = m_root.selectFirst(QStringLiteral("Setup/Program"));
    const XmlNode component = program.child(setupCode());
    // Context and title are looked up alike: what the program says goes before what the component
    // says.
    m_page->fDataContext = value(program, "Context");
    if (m_page->fDataContext.isEmpty())
        m_page->fDataContext = value(component, "Context");
    const QString title = value(program, "Title").isEmpty() ? value(component, "Title") : value(program, "Title");
    // A section whose original caption is *NONE stays without a title, whatever the data bring.
    if (!title.isEmpty() && m_page->fOriginalCaption.trimmed() != QLatin1String("*NONE"))
        m_page->SetCaption(QStringLiteral("     ") + title);

    if (GraphicSession::current().modes.newUserSetups) {
        // The node is kept for chooseSetup, which may take the user's setup from it.
        m_page->fDataUserSetupsNode = component.child(QStringLiteral("UserSetups"));
        m_page->fDataUserSetupExist = isYesInAnyCase(value(m_page->fDataUserSetupsNode, "Exist"));
        m_page->fDataUserSetupDefaultDisabled = isYesInAnyCase(value(m_page->fDataUserSetupsNode, "Disabled"));
    }
}

// Setups that come with the data. A build replaces those of the former data, a reload only adds new ones.
void SectionAnswer::takeSetups()
{
    const XmlNode component = m_root.selectFirst(QStringLiteral("Setup/Program")).child(setupCode());
    const QList<XmlNode> given = component.elements(QStringLiteral("Setup"));
    const QString tag = m_page->FinalItemName();
    XmlNode setups = m_page->SetupNodes.root();
    // Data without setups leave the stored ones alone; a build only notes that none came with
    // them.
    if (given.isEmpty()) {
        if (m_use == Build)
            m_page->fHasDataSetup = false;
        return;
    }
    // Asked before anything is removed or added: global setups go only to a page that had no
    // setups at all.
    const bool needGlobals = setups.childCount() == 0;
    if (m_use == Build) {
        // Removes what an earlier build marked as data for this component. Setups from elsewhere
        // and those of other components stay.
        for (XmlNode node : setups.elements()) {
            if (value(node, "_Type") == tag && value(node, "_Data") == QLatin1String("Yes"))
                node.remove();
        }
        m_page->fHasDataSetup = true;
    }
    // Read after the removal, so that setups just taken out do not count as known.
    const QList<XmlNode> present = setups.elements();
    for (const XmlNode &node : given) {
        const bool isKnown = std::any_of(present.begin(), present.end(), [&](const XmlNode &setup) {
            return value(setup, "Name") == value(node, "Name") && value(setup, "_Type") == tag;
        });
        // A build leaves out setups with the attribute Ger and takes all others, even under a
        // known name. A reload leaves out those whose name is already present for this component.
        if (m_use == Build ? node.hasAttribute(QStringLiteral("Ger")) : isKnown)
            continue;
        XmlNode copy = setups.appendCopy(node);
        // By this mark the next build finds the setups it has to replace.
        if (m_use == Build)
            copy.setAttribute(QStringLiteral("_Data"), QStringLiteral("Yes"));
        if (value(copy, "_Type").isEmpty())
            copy.setAttribute(QStringLiteral("_Type"), tag);
    }
    if (needGlobals)
        m_card.AddGlobalSetupNodes(m_page->SetupNodes);
    // Runs last, so that the setups added just now and the global ones are normalized too.
    m_page->NormalizeSetupNodes(setups.elements());
}

void SectionAnswer::chooseSetup()
{
    const QString tag = m_page->FinalItemName();
    // A setup chosen before is kept on a reload. On a build it is chosen again only if the data
    // brought setups, there is more than one, and the present one has no type or the type DFT.
    if (!m_page->SetupNode) {
        m_page->SetupNode = m_page->GetSetupNode(m_page->SName, tag, false);
    } else if (m_use == Build && m_page->fHasDataSetup && m_page->SetupNodes.SDNodesLength() > 1) {
        // A general setup gives way to one that was made for these data.
        const QString type = value(m_page->SetupNode, "_Type");
        if (type.isEmpty() || type == QLatin1String("DFT"))
            m_page->SetupNode = m_page->GetSetupNode({}, tag, true);
    }
    // The user's own setup goes before any other. It stays in the received document, outside
    // SetupNodes, and so has to be normalized by itself.
    if (m_page->fDataUserSetupExist && GraphicSession::current().modes.newUserSetups) {
        if (const XmlNode own = m_page->fDataUserSetupsNode.child(QStringLiteral("Setup"))) {
            m_page->NormalizeSetupNodes({own});
            m_page->SetupNode = own;
        }
    }
    // Read after the choice is final, since the attribute belongs to the chosen setup.
    const QString bar = m_page->GetAttributeWithFormula(m_page->SetupNode, QStringLiteral("ShowCmdBar"));
    m_page->fShowCmdBar = bar.isEmpty() ? QStringLiteral("Auto") : bar;
}

void SectionAnswer::readFilter()
{
    const XmlNode popup = m_root.child(QStringLiteral("UIPopup"));
    // Data without a popup say nothing of pages or filter, so both stay as they were.
    if (!popup)
        return;
    const auto keyEntry = [&popup](const char *code) -> XmlNode {
        for (const XmlNode &entry : popup.elements(QStringLiteral("Oggetto"))) {
            if (value(entry, "Tipo") == QLatin1String("J1") && value(entry, "Parametro") == QLatin1String("KEY")
                && value(entry, "Codice") == QLatin1String(code))
                return entry;
        }
        return {};
    };
    m_page->SetPaginazione(bool(keyEntry("*NEXT")));
    const XmlNode filter = keyEntry("*FILTER");
    // A missing entry gives an empty node and ends here as well.
    if (!value(filter, "I").contains(QLatin1String("*FILTON"))) {
        m_page->SetFiltro(false);
        return;
    }
    // The function of the filter entry holds the object under key 1; the host is asked for its
    // description, and the page may go meanwhile.
    const QString object = GetFunctionKeyValue(value(filter, "Exec"), QStringLiteral("1"));
    const QString answer = m_card.GetSynchronousXml(
        {.function = QStringLiteral(" F(INT;JA_SEARCH;DEC) 1(") + object + QLatin1Char(')'), .seconds = 3});
    if (!isAlive(m_page))
        return;
    tSchedaDomDocument document;
    const bool isTable = document.LoadCustomXml(answer, false);
    const XmlNode row = isTable ? document.root().selectFirst(QStringLiteral("Righe/Riga")) : XmlNode();
    // A table carries the description in the third field of its first row, any other answer is the
    // description itself. With "A|B|Open orders" and the object "X;Y;07" the filter reads "Open
    // orders (07)".
    const QString description = row ? UI_ExtractString(value(row, "Fld"), 3, QLatin1Char('|')) : answer;
    m_page->fFiltroCodice = description.trimmed() + QStringLiteral(" (")
        + UI_ExtractString(object, 3, QLatin1Char(';')).trimmed() + QLatin1Char(')');
    m_page->SetFiltro(true);
}

void logForeignAnswer(const char *routine, const TFrmScheda &card)
{
    LogError(QString::fromUtf8(routine),
        QStringLiteral("Ricevuto Xml per altro Foglio. Scheda: ") + card.fNomeScheda + QStringLiteral(" Libreria: ")
            + card.fNomeLibreria,
        card.gCodFinestra);
}

QString mergedDocuments(const QString &text)
{
    if (!text.startsWith(QLatin1String("<multiplo"), Qt::CaseInsensitive))
        return text;
    const qsizetype begin = text.indexOf(QLatin1Char('>')) + 1;
    const qsizetype end = text.lastIndexOf(QLatin1String("</multiplo"), -1, Qt::CaseInsensitive);
    // Without a closing tag everything up to the end of the text is taken.
    const QString body = text.mid(begin, end < 0 ? -1 : end - begin);

    QStringList parts;
    // Each part runs from one declaration to the next; the search goes on 5 characters later to
    // get past the declaration just found. Text before the first declaration is dropped.
    for (qsizetype from = body.indexOf(QLatin1String("<?xml")); from >= 0;) {
        const qsizetype next = body.indexOf(QLatin1String("<?xml"), from + 5);
        parts << body.mid(from, next < 0 ? -1 : next - from).trimmed();
        from = next;
    }
    // A single document comes out as it is, without the wrapper; without any declaration the
    // received text goes back unchanged.
    if (parts.size() < 2)
        return parts.isEmpty() ? text : parts.first();

    XmlDocument merged;
    XmlNode root = merged.setRoot(QStringLiteral("UiKorvo"));
    root.setAttribute(QStringLiteral("Testo"), QStringLiteral("MULTIPLE XML MERGING"));
    for (const QString &text : parts) {
        tSchedaDomDocument part;
        // A part that cannot be loaded is left out and the others are still merged. Attributes of
        // the parts' root elements are not carried over.
        if (part.LoadCustomXml(text, true)) {
            for (const XmlNode &child : part.root().children())
                root.appendCopy(child);
        }
    }
    return xmlDeclaration() + merged.toXml();
}

// Cuts twice, first the value of Funzione, then its first header part. Upper case lets the code
// match the element names that setupCode is used for: "F(exb;X;Y)" also gives "EXB".
QString GetFunParam(const QString &text)
{
    const QString function = UI_ExtractStringBetween(text, QStringLiteral("Funzione=\""), QStringLiteral("\""), false);
    return UI_ExtractStringBetween(function, QStringLiteral("F("), QStringLiteral(";"), false).toUpper();
}
