/*
 * Covers a widget with a caption and a moving bar while work is going on. A panel made with a
 * given widget is a master and counts ShowPanel against HidePanel; any other looks for its widget
 * at each showing and goes at the first unlocked HidePanel. While shown, the panel follows its
 * widget through an event filter, and two timers run: one moves the bar, the other calls HidePanel
 * after timerInterval. takeDown undoes all of this.
 */
#include "loading_panel.h"

#include <QEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace {

constexpr QSize Logo(155, 63);
constexpr QSize Bar(220, 19);
constexpr int Gap = 4;
constexpr int NarrowestCovered = 230;
constexpr int AnimationMilliseconds = 40;
const QColor Accent(0x2f, 0x6f, 0xae);

QFont captionFont(const QWidget &widget)
{
    QFont font = widget.font();
    font.setPointSize(10);
    font.setBold(true);
    return font;
}

// Replaces the two characters backslash and "n" as they stand in the text, not a real line break.
QString asOneLine(const QString &text)
{
    return QString(text).replace(QLatin1String("\\n"), QLatin1String(" "));
}

void paintLogo(QPainter &painter, const QRect &area)
{
    const QRectF badge(area.center().x() - 24, area.top() + 7, 48, 48);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Accent);
    painter.drawRoundedRect(badge, 10, 10);
    painter.setPen(QPen(Qt::white, 5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const QPointF middle = badge.center();
    painter.drawLine(middle + QPointF(-8, -12), middle + QPointF(-8, 12));
    painter.drawPolyline(QPolygonF({middle + QPointF(10, -12), middle + QPointF(-5, 0), middle + QPointF(10, 12)}));
}

// A block of a third of the track moves 6 pixels per step, from just outside the left end to the
// right end. For a width of 220 the cycle is 293 pixels, about 49 steps or 2 seconds.
void paintBar(QPainter &painter, const QRect &area, int step)
{
    const QRectF track = QRectF(area).adjusted(0, 7, 0, -7);
    QPainterPath clip;
    clip.addRoundedRect(track, 2.5, 2.5);
    // Saved and restored so that the clip, which cuts the block at the ends of the track, does not
    // also cut the caption painted afterwards.
    painter.save();
    painter.setClipPath(clip);
    painter.fillRect(track, QColor(0xe3, 0xe9, 0xf0));
    const qreal width = track.width() / 3;
    const qreal at = track.left() - width + (step * 6) % int(track.width() + width);
    painter.fillRect(QRectF(at, track.top(), width, track.height()), Accent);
    painter.restore();
}

} // namespace

tSchedaLoadingPanel::tSchedaLoadingPanel(QWidget *container)
    : QWidget(container)
{
    hide();
    // Qt then does not clear the background, so paintEvent must fill the whole area itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    connect(&m_safety, &QTimer::timeout, this, &tSchedaLoadingPanel::HidePanel);
    connect(&m_animation, &QTimer::timeout, this, [this] {
        ++m_step;
        update();
    });
}

// The covered widget must be a direct child of the window, since ShowPanel copies its geometry
// unchanged.
tSchedaLoadingPanel::tSchedaLoadingPanel(QWidget *window, QWidget *covered)
    : tSchedaLoadingPanel(window)
{
    m_isMaster = true;
    m_covered = covered;
}

// Takes the last child widget of the container, which is the topmost one, and passes over separate
// windows and the panel itself. The panel needs a parent for this.
QWidget *tSchedaLoadingPanel::findCovered() const
{
    QWidget *last = nullptr;
    for (QObject *child : parentWidget()->children()) {
        auto *widget = qobject_cast<QWidget *>(child);
        if (!widget || widget == this || widget->isWindow())
            continue;
        if (qobject_cast<tSchedaLoadingPanel *>(widget))
            return nullptr; // another one looks after this container
        last = widget;
    }
    return last;
}

// Goes outward from the parent of the container and stops at the window. A showing panel on the
// way makes a second one inside it needless.
bool tSchedaLoadingPanel::isInsideCoveredPanel() const
{
    for (QWidget *outer = parentWidget()->parentWidget(); outer && !outer->isWindow(); outer = outer->parentWidget()) {
        for (tSchedaLoadingPanel *panel : outer->findChildren<tSchedaLoadingPanel *>(Qt::FindDirectChildrenOnly)) {
            if (panel->Showing())
                return true;
        }
    }
    return false;
}

bool tSchedaLoadingPanel::fits(const QSize &size) const
{
    // With a caption 16 high, the covered widget must be higher than 63 + 35 + 18 = 116 with the
    // logo, or at least 35 + 10 = 45 without.
    const int texts = Bar.height() + QFontMetrics(captionFont(*this)).height();
    return ImageVisible ? size.width() > NarrowestCovered && size.height() > Logo.height() + texts + 18
                        : size.width() >= NarrowestCovered && size.height() >= texts + 10;
}

void tSchedaLoadingPanel::ShowPanel(const QString &text)
{
    if (!Enabled)
        return;
    // Counted before the checks below, so a call that shows nothing new still has its counterpart
    // in HidePanel.
    if (m_isMaster && !Locked)
        ++m_counter;
    // A further call leaves the caption as it is; ChangeCaption is there to replace it.
    if (m_showing)
        return;
    if (!m_isMaster)
        m_covered = findCovered();
    if (!m_covered || !fits(m_covered->size()) || (!m_isMaster && isInsideCoveredPanel()))
        return;

    m_caption = text.isEmpty() ? Testo : asOneLine(text);
    m_showing = true;
    m_covered->installEventFilter(this);
    setGeometry(m_covered->geometry());
    show();
    raise();
    m_safety.start(timerInterval);
    m_animation.start(AnimationMilliseconds);
    repaint(); // the work that follows may keep the event loop busy
}

void tSchedaLoadingPanel::HidePanel()
{
    if (!Enabled)
        return;
    if (m_isMaster)
        --m_counter;
    // The counter of a panel that is no master is not raised, so one call suffices there. The
    // safety timer comes through here too and is bound by the same conditions.
    if (m_showing && !Locked && m_counter <= 0)
        takeDown();
}

// Pays no regard to Locked or the counter; HidePanel checks them before, a double click on the
// logo does not.
void tSchedaLoadingPanel::takeDown()
{
    m_counter = 0;
    m_showing = false;
    m_safety.stop();
    m_animation.stop();
    if (m_covered)
        m_covered->removeEventFilter(this);
    hide();
}

void tSchedaLoadingPanel::ChangeCaption(const QString &text)
{
    if (text.isEmpty() || asOneLine(text) == m_caption)
        return;
    m_caption = asOneLine(text);
    // Painted at once, for the same reason as in ShowPanel.
    repaint();
}

bool tSchedaLoadingPanel::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == m_covered && (event->type() == QEvent::Resize || event->type() == QEvent::Move))
        setGeometry(m_covered->geometry());
    // The event is passed on, so the covered widget still handles its own move or resize.
    return QWidget::eventFilter(watched, event);
}

void tSchedaLoadingPanel::mouseDoubleClickEvent(QMouseEvent *event)
{
    const QRect logo(QPoint((width() - Logo.width()) / 2, height() / 2 - Logo.height()), Logo);
    if (ImageVisible && logo.contains(event->position().toPoint()))
        takeDown();
}

void tSchedaLoadingPanel::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(rect(), Qt::white);
    painter.setFont(captionFont(*this));
    const int textHeight = painter.fontMetrics().height();

    // Centres the whole stack: for a height of 206, text 16 high and the logo, top is (206 - 19 -
    // 16 - 4 - 67) / 2 = 50, the bar follows at 117 and the caption at 140.
    int top = (height() - Bar.height() - textHeight - Gap - (ImageVisible ? Logo.height() + Gap : 0)) / 2;
    // Each call hands out the next place, centred across, and moves top below it; the order of the
    // calls therefore decides the layout.
    const auto next = [&](int width, int height) {
        const QRect place((this->width() - width) / 2, top, width, height);
        top += height + Gap;
        return place;
    };
    const auto paintCaption = [&] {
        painter.setPen(QColor(0x60, 0x68, 0x70));
        painter.drawText(next(width(), textHeight), Qt::AlignCenter, m_caption);
    };
    if (ImageVisible) {
        paintLogo(painter, next(Logo.width(), Logo.height()));
        paintBar(painter, next(Bar.width(), Bar.height()), m_step);
        paintCaption();
    } else {
        paintCaption();
        paintBar(painter, next(Bar.width(), Bar.height()), m_step);
    }
}
