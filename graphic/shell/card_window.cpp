/*
 * Sets up a card window and runs its time on screen: the loading overlay, coming to the front,
 * keys, window messages and the refusal to close. Messages carry answers and orders from elsewhere
 * and are handed to the section, refresh and return code. The overlay ends when the request
 * counters are complete or its ticks run out, whichever comes first. Work that would disturb a
 * running event is queued to the window and checks the situation again when it runs.
 */
#include "card_window.h"

#include "card_controls.h"
#include "common/desktop/window_focus.h"
#include "common/log/guarded.h"
#include "common/text/translated_texts.h"
#include "common/widgets/loading_panel.h"
#include "graphic/card/component_constructor.h"
#include "graphic/card/graphic_session.h"
#include "graphic/card/section_page.h"
#include "graphic/card/section_page_control.h"
#include "graphic/card/section_scrollbox.h"
#include "graphic/card/window_numbers.h"
#include "request_counters.h"
#include "toolkit/core/liveness.h"
#include "toolkit/core/virtual_keys.h"
#include "toolkit/desktop/desktop_services.h"
#include "toolkit/messages/window_messages.h"
#include "toolkit/tabs/tab_strip.h"

#include <QCloseEvent>
#include <QKeyEvent>
#include <QScreen>

using toolkit::isAlive;

namespace {

// Only counts up, so a number is not given out again after its card has gone.
int nextFormId = 0;

constexpr QSize Smallest(800, 600);
constexpr int OverlayTickMilliseconds = 300;
// At 300 ms a tick, the third one takes the overlay away after about 900 ms, even with answers
// outstanding.
constexpr int LongestOverlayTicks = 3;

} // namespace

// The counters and the overlay are made from m_controls, so the header must declare it before
// them: members are initialised in the order of declaration, not of this list.
TFrmScheda::TFrmScheda()
    : m_controls(std::make_unique<CardControls>(*this))
    , m_counters(std::make_unique<RequestCounters>(*m_controls, fFromTimerRefresh))
    , m_constructor(std::make_unique<tSchedaComponentConstructor>(*this))
    , m_overlay(new tSchedaLoadingPanel(this, m_controls->StartPanel))
{
    FormId = nextFormId++;
    setMinimumSize(Smallest);
    resize(Smallest);
    setAcceptDrops(true);

    const DisplaySettings &display = GraphicSession::current().display;
    TreeIndex = display.treeIndex;
    PositionX = display.positionX;
    PositionY = display.positionY;
    fShowHeaderbar = display.showHeader;
    ShowButtonBar = display.showButtons;
    ShowMenuBar = display.showMenu;
    ShowDialogMode = display.dialog;
    fIsModal = display.modal;

    m_overlay->Testo =
        translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0337"), QStringLiteral("Caricamento in corso ..."));
    m_overlayTimer.setInterval(OverlayTickMilliseconds);
    connect(&m_overlayTimer, &QTimer::timeout, this, &TFrmScheda::overlayTick);
    m_counters->onComplete = [this] { endOverlayWhenComplete(); };
    // Single shot: one start goes back once, with no data for the caller and no section.
    m_undoTimer.setSingleShot(true);
    connect(&m_undoTimer, &QTimer::timeout, this, [this] { UndoForm({}, nullptr); });
}

TFrmScheda::~TFrmScheda()
{
    // Pages tell their card that they end: none of that may reach a half destroyed window.
    const QList<QPointer<tSchedaTabSheet>> pages = std::exchange(m_sheets, {});
    // A page that calls removeSheet as it ends finds m_sheets already empty, so this loop's list
    // stays untouched. A page deleted along with an earlier one has become null here, and deleting
    // null does nothing.
    for (const QPointer<tSchedaTabSheet> &page : pages)
        delete page;
    FirstFocused = LastSheet = nullptr;
}

int TFrmScheda::handle() const
{
    return toolkit::WindowMessages::handleOf(const_cast<TFrmScheda *>(this));
}

void TFrmScheda::SetBusy(bool busy)
{
    toolkit::setBusy(busy);
}

void TFrmScheda::addSheet(tSchedaTabSheet *page)
{
    m_sheets << page;
}

void TFrmScheda::removeSheet(tSchedaTabSheet *page)
{
    // Entries whose page has already died are dropped on the same occasion.
    m_sheets.removeIf([page](const QPointer<tSchedaTabSheet> &entry) { return !entry || entry == page; });
}

tSchedaTabSheet *TFrmScheda::GetLastFocusedSheet() const
{
    return isAlive(m_lastFocused) ? m_lastFocused.data() : nullptr;
}

void TFrmScheda::SetLastFocusedSheet(tSchedaTabSheet *page)
{
    // While the host holds the focus the change is dropped, not kept for later.
    const CardHost *host = GraphicSession::current().host;
    if (page == m_lastFocused || (host && host->HoldFocus))
        return;
    // Recorded before the next check: a focus set by the program still counts as the last one,
    // only the frames and tab strips are left as they were.
    const QPointer<tSchedaTabSheet> before = std::exchange(m_lastFocused, page);
    if (ProgrammaticFocused)
        return;
    if (isAlive(before))
        before->SetFocusRect(false);
    if (isAlive(page))
        page->SetFocusRect(true);
    // The two sections may stand in different page controls, so both strips are repainted.
    for (tSchedaTabSheet *shown : {before.data(), page}) {
        if (isAlive(shown) && shown->PageControl())
            shown->PageControl()->strip().update();
    }
}

// The overlay hides the card while its sections arrive; a section that takes long must not keep the others from sight.
void TFrmScheda::showOverlay()
{
    m_overlay->Locked = true;
    m_overlay->ShowPanel();
    // A second call while the overlay is up gives it the full time again, as start() also restarts
    // a running timer.
    m_overlayTicks = 0;
    m_overlayTimer.start();
}

void TFrmScheda::overlayTick()
{
    if (m_counters->isComplete() || ++m_overlayTicks >= LongestOverlayTicks)
        endOverlay();
}

// Once the events of this moment are done: the last answer is built then, and may have asked for more.
void TFrmScheda::endOverlayWhenComplete()
{
    QMetaObject::invokeMethod(
        this,
        [this] {
            // An active timer means the overlay is still up. A tick may have ended it since this
            // was queued, or new requests may have made the counters incomplete again.
            if (m_overlayTimer.isActive() && m_counters->isComplete())
                endOverlay();
        },
        Qt::QueuedConnection);
}

void TFrmScheda::endOverlay()
{
    m_overlayTimer.stop();
    m_overlay->Locked = false;
    m_overlay->HidePanel();
    fAutoFit = false;
    if (isAlive(FirstFocused)) {
        FirstFocused->ShowedCount = 0;
        FirstFocused->ShowTabSheet();
    }
}

void TFrmScheda::ConditionalShow()
{
    guarded("tFrmScheda.ConditionalShow", QStringLiteral("Generico"), gCodFinestra, [&] {
        TFrmScheda *caller = fIsModal ? GraphicSession::current().host->GetFormByStackCode(ParentCodFinestra) : nullptr;
        if (caller && !caller->isVisible())
            caller->show();
        // Transparent instead of hidden, so that the window is still shown, raised and activated
        // like any other.
        if (fNotShowable)
            setWindowOpacity(0);
        // Clears only the minimised bit; a maximised card stays maximised.
        setWindowState(windowState() & ~Qt::WindowMinimized);
        show();
        raise();
        activateWindow();
        // With this number the caller's FormActivate can bring this card to the front when the
        // user clicks on the caller.
        if (caller)
            caller->fDialogHandle = winId();
        vFormValido = true;
    });
}

void TFrmScheda::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    // Not in the middle of the change: another window may have to come to the front instead.
    if (event->type() == QEvent::ActivationChange && isActiveWindow())
        QMetaObject::invokeMethod(this, &TFrmScheda::FormActivate, Qt::QueuedConnection);
}

// A card with a dialog over it, its own or one of the host client, hands the front on to that.
void TFrmScheda::FormActivate()
{
    // The call was queued, so another window may have become active in the meantime.
    if (!isActiveWindow())
        return;
    try {
        TFrmScheda *caller =
            fIsDetailWindow ? GraphicSession::current().host->GetFormByStackCode(ParentCodFinestra) : nullptr;
        if (caller && caller->isMinimized())
            caller->setWindowState(caller->windowState() & ~Qt::WindowMinimized);
        // Looked up at each activation; when no window has the title, the number known so far is
        // kept.
        if (const WindowHandle dialog = UI_FindWindowByTitle(fStringDialogHandle))
            fDialogHandle = dialog;
        // A window that cannot be brought to the front is forgotten, so later activations do not
        // try that number again.
        if (fDialogHandle && !UI_BringWindowToFront(fDialogHandle))
            fDialogHandle = 0;
    } catch (const std::exception &error) {
        LogError(QStringLiteral("tFrmScheda.FormActivate"), QStringLiteral("Generico"), gCodFinestra, &error);
    }
}

// The window never closes by itself: the host decides what leaving a card means.
void TFrmScheda::closeEvent(QCloseEvent *event)
{
    // Refused before anything else, so the window stays whatever the handlers below do.
    event->ignore();
    guarded("tFrmScheda.FormClose", QStringLiteral("Generico"), gCodFinestra, [&] {
        // "0-2" goes back to its caller, and so does "0-1" when it is a detail window. Otherwise
        // "0-1" is hidden if *NOCLOSE is exactly "Yes", or takes the way of the close button.
        if (gCodFinestra != QLatin1String("0-1") || fIsDetailWindow)
            btnRitornaClick();
        else if (clientVariable(QStringLiteral("*NOCLOSE")) == QLatin1String("Yes"))
            hide();
        else
            btnChiudiClick();
    });
}

void TFrmScheda::keyPressEvent(QKeyEvent *event)
{
    const bool shift = event->modifiers() & Qt::ShiftModifier;
    // F5 and F12 work with any modifier, F11 only with Shift; without it the key goes on to
    // QWidget.
    if (event->key() == Qt::Key_F5)
        btnRefreshClick();
    else if (event->key() == Qt::Key_F11 && shift)
        btnChiudiClick();
    else if (event->key() == Qt::Key_F12 || (event->key() == Qt::Key_F4 && (event->modifiers() & Qt::AltModifier)))
        btnRitornaClick();
    else if (event->key() == Qt::Key_Print && (event->modifiers() & Qt::ControlModifier))
        UI_ScreenShot();
    else
        QWidget::keyPressEvent(event);
}

// A function may name a key instead of a program: it is as if the user had pressed it.
void TFrmScheda::pressFunctionKey(int key)
{
    const toolkit::KeyWithShift pressed = toolkit::unshiftedKey(key);
    QKeyEvent event(
        QEvent::KeyPress, toolkit::qtKeyOf(pressed.virtualKey), pressed.shift ? Qt::ShiftModifier : Qt::NoModifier);
    // Called directly, not posted: the handler has run by the time this returns, whichever widget
    // has the focus. Only Shift is passed on, so the Alt and Ctrl combinations cannot be reached
    // this way.
    keyPressEvent(&event);
}

void TFrmScheda::customEvent(QEvent *event)
{
    toolkit::WindowMessage *message = toolkit::windowMessageIn(event);
    if (!message)
        return;
    switch (message->number) {
    case AnswerForSection:
        // An empty answer is ignored, while a reload below is passed on even with empty text.
        if (!message->text.isEmpty())
            XmlReceived(message->text);
        break;
    case ReloadXml:
        XmlRefresh(message->text);
        break;
    case RefreshIfAllowed:
    case RefreshCard:
        RefreshForm({});
        break;
    case LeaveCard:
        UndoForm({}, nullptr);
        break;
    case HideAndRelease:
        hide();
        toolkit::retire(this);
        break;
    default:
        break;
    }
}
