/*
 * Keeps the basic life of a section page: it registers with its card and page control, holds
 * caption, icon and cover, and empties itself before a rebuild. Setters store the value first and
 * then update the tab, if the page stands in a page control at that time. Reload requests arrive
 * as window messages and go on to LoadTabSheet unless the state flags show a load in progress or a
 * page being destroyed. The card is held by a QPointer because it may be gone before the page.
 */
#include "section_page.h"

#include "common/card/component_roles.h"
#include "common/images/coded_icon.h"
#include "common/images/image_provider.h"
#include "common/log/guarded.h"
#include "graphic/shell/card_window.h"
#include "section_cover.h"
#include "section_page_control.h"
#include "section_title_label.h"
#include "toolkit/core/liveness.h"
#include "toolkit/focus/focus_scopes.h"
#include "toolkit/messages/window_messages.h"
#include "toolkit/tabs/tab_strip.h"
#include "window_numbers.h"

#include <QLabel>
#include <QTimer>
#include <QUuid>

using toolkit::isAlive;

tSchedaTabSheet::tSchedaTabSheet(tSchedaPageControl *owner, TFrmScheda *card)
    : QWidget(nullptr)
    , TargetsOnEvent(std::make_shared<tTargetsOnEvent>())
    , m_card(card)
    , m_originalControl(owner)
{
    // The text form of a QUuid has braces around it, 38 characters in all. RequestMark relies on
    // this when it cuts the last one off.
    IdentString = QUuid::createUuid().toString().toUpper();
    SetupNodes.LoadCustomXml(QStringLiteral("<Setups/>"));
    UserSetupNodes.LoadCustomXml(QStringLiteral("<UserSetups/>"));
    TargetsOnEvent->fSheet = this;
    hide();
    // Without an owner the page stays a hidden widget with no parent, and PageControl() returns
    // null.
    if (owner)
        owner->insertPage(-1, this, QString());
    if (card)
        card->addSheet(this);
    toolkit::FocusScopes::watch(this, {[this] { EnterTabSheet(); }, [this] { ExitTabSheet(); }});
}

tSchedaTabSheet::~tSchedaTabSheet()
{
    state |= tsDestroying;
    // What is still listed under this page's mark is taken out, so that no entry outlives the page
    // that asked.
    if (m_card) {
        m_card->removeSheet(this);
        m_card->RemoveFromMessageList(RequestMark());
    }
}

TFrmScheda *tSchedaTabSheet::card() const
{
    return m_card;
}

int tSchedaTabSheet::handle() const
{
    return toolkit::WindowMessages::handleOf(const_cast<tSchedaTabSheet *>(this));
}

// Taken from the present parent, so it is null while the page stands anywhere but in a page
// control. Callers have to test it; OriginalPageControl keeps the control given at construction.
tSchedaPageControl *tSchedaTabSheet::PageControl() const
{
    return qobject_cast<tSchedaPageControl *>(parentWidget());
}

tSchedaPageControl *tSchedaTabSheet::OriginalPageControl() const
{
    return m_originalControl;
}

void tSchedaTabSheet::SetXmlLoaded(bool loaded)
{
    fXmlLoaded = loaded;
    // The tabs show by colour whether a section is loaded, so they have to be painted again.
    if (tSchedaPageControl *control = PageControl())
        control->strip().update();
}

void tSchedaTabSheet::SetTabVisible(bool visible)
{
    if (tSchedaPageControl *control = PageControl())
        control->setTabVisible(this, visible);
}

void tSchedaTabSheet::SetCaption(const QString &caption)
{
    if (tSchedaPageControl *control = PageControl())
        control->setCaption(this, caption);
    // A title label that already exists has to follow the new caption; none is created here.
    if (m_titleLabel)
        BuildTitleLabel();
}

QString tSchedaTabSheet::Caption() const
{
    const tSchedaPageControl *control = PageControl();
    return control ? control->caption(this) : QString();
}

void tSchedaTabSheet::SetComponente(QWidget *component)
{
    m_component = component;
}

void tSchedaTabSheet::SetSheetType(tSheetType type)
{
    m_sheetType = type;
}

void tSchedaTabSheet::SetFinalItemName(const QString &tag)
{
    m_finalItemName = tag;
}

// The section's own icon, or the badge of its user level.
void tSchedaTabSheet::LoadIcon()
{
    // An own icon wins over the badge. Level "0" gets neither, and level "3" is padded to "03" for
    // the image name.
    if (!fIco.isEmpty())
        fIcon = codedIcon(fIco);
    else if (fUsr != QLatin1String("0"))
        fIcon = TUIGetImage::shared().GetImage(
            QStringLiteral("V2"), QStringLiteral("USRLV"), fUsr.rightJustified(2, QLatin1Char('0')), ImgIcon);
}

void tSchedaTabSheet::SetCover(const XmlNode &cover)
{
    fDataCoverNode = cover;
    fHasCover = bool(cover);
    // The node and the flag are kept even without a tab; the page control reads them when the icon
    // is clicked.
    if (tSchedaPageControl *control = PageControl()) {
        control->strip().setHint(control->indexOf(this), coverText(cover));
        control->setCaption(this, Caption()); // its width may have changed
    }
}

QString tSchedaTabSheet::GetComponentDefaultAction() const
{
    // Types that are not listed have no default action and give an empty string.
    switch (m_sheetType) {
    case SchImage:
    case SchImageList:
    case SchLabel:
    case SchButtons:
        return QStringLiteral("CLICK");
    case SchTree:
    case SchTabTree:
    case SchChart:
    case SchMatrix:
    case SchInput:
        return QStringLiteral("DBLCLICK");
    default:
        return {};
    }
}

void tSchedaTabSheet::DestroyControls(bool freeAll)
{
    guarded("tSchedaTabSheet.DestroyControls", [&] {
        // The focus waits here for the next component; otherwise it would go on to another section.
        if (QWidget *focused = window()->focusWidget(); focused && isAncestorOf(focused))
            setFocus();
        // What was clicked may stand in here and still be running: it goes when the event loop is back.
        const QObjectList before = children();
        // The loop runs over a copy of the list, since retiring a widget may change the children
        // of the page.
        for (QObject *child : before) {
            auto *widget = qobject_cast<QWidget *>(child);
            if (!isAlive(widget))
                continue;
            widget->hide();
            // A survivor is hidden like the rest but stays a child of the page. With freeAll
            // nothing is spared.
            const bool survives = !freeAll && dynamic_cast<SurvivesRefresh *>(widget);
            if (!survives)
                toolkit::retire(widget);
        }
        // Retired widgets live on for a while, so their QPointers would not be null yet. Cleared
        // here, they keep SetCaption from rebuilding a label for a page that has just been
        // emptied.
        m_titleLabel = nullptr;
        m_pagingBanner = nullptr;
        m_filterBanner = nullptr;
    });
}

void tSchedaTabSheet::DisableAllControls()
{
    // Direct children are enough: in Qt a disabled widget disables everything inside it.
    for (QWidget *child : findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly))
        child->setEnabled(false);
}

void tSchedaTabSheet::EnableAllControls()
{
    const QList<QWidget *> widgets = findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly);
    for (QWidget *child : widgets)
        child->setEnabled(true);
    // Only the first child is offered the focus, and only if its policy accepts it.
    if (!widgets.isEmpty() && widgets.first()->focusPolicy() != Qt::NoFocus)
        widgets.first()->setFocus();
}

void tSchedaTabSheet::StartTimer()
{
    // On a timer that already runs, start() begins the interval anew and so puts the reload off.
    if (fTimer)
        fTimer->start();
}

void tSchedaTabSheet::customEvent(QEvent *event)
{
    // Null for an event that carries no window message. For ReloadXml the first value is the
    // source handle and the second the load mode; the shorter LoadTabSheet is used, so this does
    // not count as a refresh.
    const toolkit::WindowMessage *message = toolkit::windowMessageIn(event);
    if (message && message->number == TakeScreenshot && isAlive(m_card))
        m_card->ShowScreenShot(GeneraSScreenshot());
    // A load that runs has not read what this message would change: it is dropped, as is one to a dying page.
    if (message && message->number == ReloadXml && !(state & (tsLoading | tsDestroying)))
        LoadTabSheet(int(message->first), int(message->second));
}
