/*
 * Loads a document into a card window: CaricaXml keeps the text and kind, and loadDocument reads
 * the header, places the window, brings the document into card form, then sets variables and
 * styles and builds panels and sections. The order matters, since the header supplies the window
 * codes that placing, caption and variables use. Sections can end the card while they are built,
 * so a guarded pointer is checked before members are touched again. A load that fails asks the
 * host for the card once more; a second failure in a row goes to the caller.
 */
#include "card_controls.h"
#include "card_placement.h"
#include "card_window.h"
#include "common/card/init_datas.h"
#include "common/functions/function_groups.h"
#include "common/log/guarded.h"
#include "common/messages/message_service.h"
#include "common/text/references.h"
#include "common/text/translated_texts.h"
#include "common/widgets/loading_panel.h"
#include "common/xml/xml_attributes.h"
#include "communication_log.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/section_page.h"
#include "graphic/card/section_scrollbox.h"
#include "module_card_wrapper.h"
#include "toolkit/core/liveness.h"
#include "toolkit/layout/align_layout.h"

#include <QScreen>

using toolkit::isAlive;

namespace {

QString value(const XmlNode &node, const char *name)
{
    return GetAttributeString(node, QString::fromLatin1(name));
}

// Raises what is given to the window's smallest size; 0 stays "the whole screen".
int atLeast(int size, int smallest)
{
    return size > 0 ? std::max(size, smallest) : 0;
}

void readLayoutSettings(const XmlNode &node, CardDisplay &display, const QSize &screen, const QSize &smallest)
{
    // Attributes that the node lacks leave their field as it was, so values set by readHeader or
    // an earlier load stay in force.
    const auto text = [&node](const char *name, QString &field) {
        if (node.hasAttribute(QString::fromLatin1(name)))
            field = value(node, name);
    };
    const auto flag = [&node](const char *name, bool &field) {
        if (node.hasAttribute(QString::fromLatin1(name)))
            field = value(node, name) == QLatin1String("Yes");
    };
    // Sizes are read even without an attribute: a missing one gives 0, the whole screen. With a
    // screen height of 1000 and a smallest height of 400, "30%" gives 300 and is raised to 400.
    display.sH = atLeast(ParseScreenSize(value(node, "Height"), screen.height()), smallest.height());
    display.sW = atLeast(ParseScreenSize(value(node, "Width"), screen.width()), smallest.width());
    text("PosX", display.PositionX);
    text("PosY", display.PositionY);
    flag("Hide", display.NotVisible);
    flag("TreeIndex", display.TreeIndex);
    flag("ShowBtns", display.ShowButtonBar);
    flag("ShowMenu", display.ShowMenuBar);
    // ShowHeader counts just while both bars are off; otherwise fShowHeaderbar keeps its value.
    if (!display.ShowButtonBar && !display.ShowMenuBar)
        flag("ShowHeader", display.fShowHeaderbar);
    flag("Modal", display.fIsModal);
    flag("Dialog", display.ShowDialogMode);
    flag("Detail", display.fIsDetailWindow);
    flag("AutoFit", display.fAutoFit);
    flag("AutoPos", display.fAutoPos);
    // A dialog is modal as well, which keeps hideCaller from hiding the window it stands in front
    // of.
    display.fIsModal = display.fIsModal || display.ShowDialogMode;
}

int levelOf(const QString &stackCode)
{
    return stackCode.section(QLatin1Char('-'), 1).toInt();
}

QString levelBelow(const QString &stackCode)
{
    return stackCode.section(QLatin1Char('-'), 0, 0) + QLatin1Char('-') + QString::number(levelOf(stackCode) - 1);
}

// "Sistema S1 Ambiente E1 Utente U1 ", as far as the host has words for it.
QString sessionTitle(const TInitDatas &datas)
{
    const auto word = [](const char *key) { return translatedTexts().GetStringByName(QString::fromLatin1(key)); };
    const QStringList parts = {word("DLP.0013"), datas.Sys, word("DLP.0014"), datas.Env, word("DLP.0015"), datas.User};
    return parts.join(QLatin1Char(' ')).simplified() + QLatin1Char(' ');
}

} // namespace

void TFrmScheda::readHeader(const XmlNode &root)
{
    const XmlNode service = root.child(QStringLiteral("Service"));
    if (!service)
        return; // a card without one keeps what it has
    // The code in the document wins; without one a code from before stays, and a new card starts
    // as "0-1".
    if (const QString code = value(service, "CodiceFinestra"); !code.isEmpty())
        gCodFinestra = code;
    else if (gCodFinestra.isEmpty())
        gCodFinestra = QStringLiteral("0-1");
    ParentCodFinestra = value(service, "CodiceFinestraRichiedente");
    XmlHeader.rFunzione = value(service, "Funzione");
    RecF = ParseFunzione(XmlHeader.rFunzione);
    const QString typed = GetFunctionKeyValue(RecF.Input, QStringLiteral("K1"));
    // With K1 holding 4711 in the input group, "Ordine [k1]" becomes "Ordine 4711"; an empty value
    // removes the mark.
    const auto withTyped = [&typed](QString text) {
        return text.replace(QLatin1String("[K1]"), typed, Qt::CaseInsensitive);
    };
    XmlHeader.rTitolo1 = withTyped(value(service, "Titolo1"));
    XmlHeader.rTitolo2 = withTyped(value(service, "Titolo2"));
    RecF.objects[0].code = withTyped(RecF.objects[0].code);

    // These modes turn on both switches before placeWindow runs, where AutoFit and AutoPos
    // attributes can still turn either off.
    const QString mode = value(service, "ModoGrafico");
    if (mode == QLatin1String("NFIR") || mode == QLatin1String("DLGR"))
        fAutoFit = fAutoPos = true;
}

void TFrmScheda::placeWindow(const XmlNode &root)
{
    const QSize available = screen()->availableSize();
    // Cleared here because a window may be loaded more than once, and a layout node that is absent
    // would leave the old values standing.
    sH = sW = 0;
    NotVisible = false;
    if (const XmlNode layout = root.selectFirst(QStringLiteral("Setup/Program/EXD/LAY")))
        readLayoutSettings(layout, *this, available, minimumSize());

    QPoint position = cardPosition(*this, available);
    // A caller at (100, 80) puts this card at (120, 100); an XOffset of 300 changes that to (300,
    // 100). An offset of 0 counts as not given, and without a caller the card starts at (0, 0).
    if (fAutoPos) {
        const TFrmScheda *caller = GraphicSession::current().host->GetFormByStackCode(ParentCodFinestra);
        position = caller ? caller->pos() + QPoint(20, 20) : QPoint();
        if (caller && caller->XOffset)
            position.setX(caller->XOffset);
        if (caller && caller->YOffset)
            position.setY(caller->YOffset);
    }
    const QRect place = cardPlace(*this, position, available);
    setWindowState(place.isEmpty() ? Qt::WindowMaximized : Qt::WindowNoState);
    // The sections are sized by the window before it is shown.
    setGeometry(place.isEmpty() ? QRect(QPoint(), available) : place);
    m_controls->setHeaderVisible(ShowButtonBar);
    toolkit::AlignLayout::of(this).arrange();
}

QString TFrmScheda::caption() const
{
    if (fIsDetailWindow)
        return translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0317"), QStringLiteral("Dettaglio"));
    const TInitDatas &datas = initDatas();
    QString text = clientVariable(QStringLiteral("TITFIN"));
    if (text.isEmpty())
        text = clientVariable(QStringLiteral("*TITFIN"));
    if (text.isEmpty())
        text = sessionTitle(datas);
    const QString window = datas.SesID + QLatin1Char('-') + gCodFinestra; // by which the host client finds it
    text += QStringLiteral("- [") + window + QLatin1Char(']');
    return expandReferences(text, [&](const Reference &reference) -> ReferenceValue {
        static const QStringList names = {QStringLiteral("*TITLE1"), QStringLiteral("*TITLE2"), QStringLiteral("*ENV"),
            QStringLiteral("*USER"), QStringLiteral("*SYSTEM")};
        const QStringList values = {XmlHeader.rTitolo1, XmlHeader.rTitolo2, datas.Env, datas.User, datas.Sys};
        // The window code stands in brackets like a reference, so it has to be answered first and
        // left as it is. The five names are compared in upper case, and a reference that yields no
        // text stays visible in the title.
        if (reference.text == window)
            return {{}, ReferenceValue::KeepReference};
        const qsizetype known = names.indexOf(reference.text.toUpper());
        const QString found = known >= 0 ? values.at(known) : clientVariable(reference.text);
        return {found, found.isEmpty() ? ReferenceValue::KeepReference : ReferenceValue::InsertAndExpand};
    });
}

void TFrmScheda::ShowCaption()
{
    setWindowTitle(caption());
}

void TFrmScheda::readVariables(const XmlNode &root)
{
    fVariables.set(QStringLiteral("*WINDOWID"), initDatas().SesID + QLatin1Char('-') + gCodFinestra);
    if (const XmlNode declared = root.selectFirst(QStringLiteral(".//Setup/Variables"))) {
        for (const XmlNode &variable : declared.elements(QStringLiteral("SetVar")))
            ImpostaVariabiliDefault(variable, nullptr);
    }
    ImpostaParametriDefault(value(root.child(QStringLiteral("Service")), "Funzione"));
}

void TFrmScheda::readStyles(const XmlNode &root)
{
    fDisplayAttributes.AddDefaultStyles();
    fDisplayAttributes.LoadFromXmlNode(globalStylesNode());
    fDisplayAttributes.LoadFromXmlNode(root.child(QStringLiteral("Styles")));
}

void TFrmScheda::buildLayout(const XmlNode &layout)
{
    // Created even when the layout is missing: the load goes on after the message, and
    // buildSections hands this panel to ElaboraSezioni.
    MainPanel = new tSchedaScrollbox(m_controls->StartPanel);
    MainPanel->fLoadingPanel->Enabled = false; // the card's own overlay covers it
    toolkit::AlignLayout::of(m_controls->StartPanel).dock(MainPanel, toolkit::AlignLayout::Client);
    MainPanel->show();
    if (layout)
        CreaPannelli(MainPanel, layout, false);
    else
        UI_ShowMessage(translatedTexts().GetStringByNameDef(
            QStringLiteral("DLP.0031"), QStringLiteral("La scheda non ha un layout.")));
}

void TFrmScheda::buildSections(const QList<XmlNode> &sections)
{
    if (sections.isEmpty())
        logTraffic(translatedTexts().GetStringByNameDef(
                       QStringLiteral("DLP.0032"), QStringLiteral("La scheda non ha sezioni.")),
            "Socket IN ->");
    // self is tested before MainPanel, which is a member of this card and must not be read once
    // the card is gone.
    const QPointer<TFrmScheda> self(this);
    ElaboraSezioni(MainPanel, sections, nullptr);
    if (isAlive(self) && isAlive(MainPanel))
        toolkit::AlignLayout::of(m_controls->StartPanel).arrange();
}

// A new level of a stack takes the place of the one below it on the screen.
void TFrmScheda::hideCaller()
{
    // A modal card leaves its caller in view, and levels up to 1 are left out; "0-3" hides "0-2".
    if (fIsModal || levelOf(gCodFinestra) <= 1)
        return;
    if (TFrmScheda *caller = GraphicSession::current().host->GetFormByStackCode(levelBelow(gCodFinestra)))
        caller->hide();
}

bool TFrmScheda::CaricaXml(const QString &text, const tSchedaDomDocument &document, TKorModulo kind)
{
    const QPointer<TFrmScheda> self(this);
    // Kept before loading starts: loadDocument works from both, and RefreshForm falls back on the
    // text when the host answers nothing.
    fModuleType = kind;
    vXMLBase = text;
    try {
        guarded("tFrmScheda.CaricaXml", QStringLiteral("Generico"), gCodFinestra, [&] { loadDocument(document); });
    } catch (const std::exception &) {
        // justrefreshed is still set when the load that followed a refresh fails too, so the error
        // goes on to the caller instead of starting an endless round of refreshes.
        if (!isAlive(self) || justrefreshed)
            throw;
        LogError(
            QStringLiteral("tFrmScheda.CaricaXml"), QStringLiteral("Tentativo di refresh automatico"), gCodFinestra);
        justrefreshed = true;
        RefreshForm({});
    }
    return true;
}

void TFrmScheda::loadDocument(const tSchedaDomDocument &document)
{
    const QPointer<TFrmScheda> self(this);
    const auto step = [this](const char *name, const std::function<void()> &body) {
        guarded("tFrmScheda.CaricaXml", QString::fromLatin1(name), gCodFinestra, body);
    };
    // A timer left from an earlier load must not run out while the card is being rebuilt.
    m_undoTimer.stop();
    readHeader(document.root());
    placeWindow(document.root());
    tSchedaDomDocument card = document;
    step("Elaborazione Caricamento XML", [&] {
        m_controls->setTitles(XmlHeader.rTitolo1, XmlHeader.rTitolo2);
        ShowCaption();
        if (fModuleType == kmCard)
            ReformXml(card, vXMLBase);
        else if (const QString wrapped = wrappedCard(vXMLBase, document, fModuleType); wrapped != vXMLBase)
            card.LoadCustomXml(wrapped, true);
    });
    // Taken after the step above, which may have loaded a different text into card; header and
    // placement used the document as it came.
    const XmlNode root = card.root();
    step("Elaborazione Sezioni di Servizio", [&] {
        if (NotVisible)
            hide();
        else
            ConditionalShow();
        fNomeScheda = value(root.child(QStringLiteral("Layout")), "Scheda");
        fNomeLibreria = value(root.child(QStringLiteral("Layout")), "Lib");
        readVariables(root);
    });
    showOverlay();
    step("Stili, Pannelli, Sezioni e Popup", [&] {
        step("Stili", [&] { readStyles(root); });
        step("Creazione pannelli layout", [&] { buildLayout(root.child(QStringLiteral("Layout"))); });
        step("Creazione Sezioni", [&] { buildSections(root.elements(QStringLiteral("Sez"))); });
    });
    if (!isAlive(self))
        return;
    hideCaller();
    startUndoTimer();
    // Cleared at the end of a complete load, so that a later failure gets its own single refresh.
    justrefreshed = false;
    endOverlayWhenComplete();
}

void TFrmScheda::startUndoTimer()
{
    // Timer is in seconds: 30 starts 30000 ms. A missing, unreadable or negative value starts
    // none.
    const int seconds = GetFunctionKeyValue(RecF.SG, QStringLiteral("Timer")).toInt();
    if (seconds > 0)
        m_undoTimer.start(seconds * 1000);
}
