/*
 * Handles what a section does when the focus comes and goes. SetFocusRect reserves a margin, which
 * paintEvent takes as its sign to draw the frame, and puts the section's events into the status
 * bar. ShowTabSheet and TabOnShow pass the focus on to the component, EnterTabSheet tells the card
 * which section had it last, and ExitTabSheet lets the component commit its input.
 */
#include "common/card/component_roles.h"
#include "graphic/shell/card_controls.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"
#include "section_scrollbox.h"
#include "section_title_label.h"
#include "toolkit/core/liveness.h"
#include "toolkit/layout/align_layout.h"
#include "toolkit/messages/window_messages.h"
#include "window_numbers.h"

#include <QPainter>

using toolkit::isAlive;

namespace {

constexpr int FrameWidth = 2;
constexpr int EventsPanel = 3; // of the status bar

// What can happen in the section, for those who write cards: " s" marks targets that wait, "*" the component's own way.
QString eventsOf(const tSchedaTabSheet &page)
{
    QStringList words;
    const auto add = [&words](const QString &word) {
        if (!words.contains(word))
            words << word;
    };
    // Duplicates are dropped by the finished word, so an event X with a waiting and a plain target
    // appears twice, as "sX X", while two plain targets give one "X".
    for (const tTargetOnEvent &target : page.TargetsOnEvent->targets()) {
        if (target.GetEnabledState() == QLatin1String("Yes"))
            add((target.fSync ? QStringLiteral("s") : QString())
                + tTargetOnEvent::EventTypetoString(target.fEventType));
    }
    if (!page.XmlUiPopup.isEmpty())
        add(QStringLiteral("POPUP"));
    // Left out if the same word is listed already; "sX" does not count as the same, so "*X" can
    // stand beside it.
    if (const QString own = page.GetComponentDefaultAction(); !own.isEmpty() && !words.contains(own))
        add(QLatin1Char('*') + own);
    return words.join(QLatin1Char(' '));
}

} // namespace

// The frame tells the user where the keys go.
void tSchedaTabSheet::SetFocusRect(bool active)
{
    const bool shown = active && fXmlLoaded && m_sheetType != SchTabTree && m_sheetType != SchScheda;
    // With ShowFocusRect off only the frame is missing; the title label and the status bar still
    // follow the focus.
    const int margin = shown && ShowFocusRect ? FrameWidth : 0;
    setContentsMargins(margin, margin, margin, margin);
    if (m_titleLabel)
        m_titleLabel->setSelected(active);
    toolkit::AlignLayout::of(this).arrange();
    update();
    if (isAlive(m_originalControl) && isAlive(m_card))
        m_card->controls().setStatus(EventsPanel, shown ? eventsOf(*this) : QString());
}

void tSchedaTabSheet::paintEvent(QPaintEvent *)
{
    if (contentsMargins().isNull())
        return;
    QPainter painter(this);
    painter.setPen(QPen(palette().color(QPalette::Highlight), FrameWidth));
    // The pen is centred on the line. In a width of 100 the lines run at 1 and 99 and cover 0 to 2
    // and 98 to 100, which is just the margin.
    painter.drawRect(rect().adjusted(1, 1, -1, -1));
}

// Once the component is there, the card's first section gets the focus: the user can begin at once.
void tSchedaTabSheet::ShowTabSheet()
{
    if (ShowedCount > 0 || !isAlive(m_component) || !isAlive(m_originalControl) || !isAlive(m_card)
        || m_card->FirstFocused != this)
        return;
    // Set before the focus moves, so that later calls leave the user's own choice of focus alone.
    ShowedCount = 1;
    m_component->setFocus();
}

void tSchedaTabSheet::TabOnShow()
{
    if (!isAlive(m_component))
        return;
    const bool isFirst = isAlive(m_card) && m_card->FirstFocused == this;
    // An input section gets a posted message instead of setFocus(), so it picks its field when the
    // message is handled, after this method has returned.
    if (m_sheetType == SchInput && (fCompFocus || isFirst))
        toolkit::WindowMessages::post(toolkit::WindowMessages::handleOf(m_component), FocusInputField);
    else if (fCompFocus)
        m_component->setFocus();
    // The wish for focus holds for one showing only.
    fCompFocus = false;
}

void tSchedaTabSheet::EnterTabSheet()
{
    tSchedaPageControl *control = PageControl();
    if (!isAlive(this) || !control)
        return;
    // StopFocus swallows a single entry: the card keeps its last focused section this time and is
    // told again from the next one on.
    if (control->StopFocus)
        control->StopFocus = false;
    else if (isAlive(m_card))
        m_card->SetLastFocusedSheet(this);
    control->StartFocus = false;
}

void tSchedaTabSheet::ExitTabSheet()
{
    if (auto *input = dynamic_cast<CommitsOnExit *>(m_component.data()); input && isAlive(m_component))
        input->CommitOnExit();
}

bool tSchedaTabSheet::IsSectionVisible() const
{
    const tSchedaPageControl *control = PageControl();
    // Only a page control that sits directly in a scrollbox counts; in a control placed elsewhere,
    // such as the one for an expanded section, the answer is false.
    const auto *box = control ? qobject_cast<tSchedaScrollbox *>(control->parentWidget()) : nullptr;
    return box && !box->isHidden();
}
