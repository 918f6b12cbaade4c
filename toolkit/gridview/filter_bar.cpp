/*
 * Builds the bar out of a check box, a label and three buttons, and passes on as signals what the
 * user does with them. showFilter fills the bar from outside; the recent filters it stores are
 * what showRecent later offers in a menu, and recentChosen gives a place in that same list.
 */
#include "filter_bar.h"

#include "toolkit/banded/banded_look.h"
#include "toolkit/core/call_handler.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenu>
#include <QPainter>
#include <QToolButton>

namespace toolkit {

FilterBar::FilterBar(QWidget *parent)
    : QWidget(parent)
    , m_active(new QCheckBox)
    , m_text(new QLabel)
    , m_recentButton(new QToolButton)
{
    auto *change = new QToolButton;
    change->setText(tr("Change…"));
    auto *clear = new QToolButton;
    clear->setText(tr("Clear"));
    m_recentButton->setArrowType(Qt::DownArrow);
    m_recentButton->setToolTip(tr("Filters used before"));
    // However long the filter's text is, it does not widen the bar; the tool tip has it in full.
    m_text->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);

    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(6, 1, 6, 0);
    layout->setSpacing(4);
    layout->addWidget(m_active);
    layout->addWidget(m_text, 1);
    for (QToolButton *button : {m_recentButton, change, clear}) {
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus);
        layout->addWidget(button);
    }
    m_active->setFocusPolicy(Qt::NoFocus);

    // setChecked does not emit clicked, so showFilter does not set off activated.
    connect(m_active, &QCheckBox::clicked, this, [this](bool on) { callHandler([&] { emit activated(on); }); });
    connect(change, &QToolButton::clicked, this, [this] { callHandler([this] { emit changeWanted(); }); });
    connect(clear, &QToolButton::clicked, this, [this] { callHandler([this] { emit cleared(); }); });
    connect(m_recentButton, &QToolButton::clicked, this, &FilterBar::showRecent);
}

void FilterBar::showFilter(const QString &text, bool active, const QStringList &recent)
{
    m_active->setChecked(active);
    m_text->setText(text);
    m_text->setToolTip(text);
    m_recent = recent;
    m_recentButton->setVisible(!recent.isEmpty());
}

QSize FilterBar::sizeHint() const
{
    return {100, fontMetrics().height() + 10};
}

void FilterBar::showRecent()
{
    auto *menu = new QMenu(this);
    // popup returns at once, so the menu has to delete itself.
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (int place = 0; place < m_recent.size(); ++place) {
        QString text = m_recent.at(place);
        // A single "&" would mark a shortcut letter: "A & B" goes in as "A && B" and shows as it
        // was written.
        menu->addAction(text.replace(QLatin1Char('&'), QLatin1String("&&")), this,
            [this, place] { callHandler([&] { emit recentChosen(place); }); });
    }
    // Opens upwards: the menu's lower edge meets the upper edge of the button.
    menu->popup(m_recentButton->mapToGlobal(QPoint(0, -menu->sizeHint().height())));
}

void FilterBar::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const BandedLook look(palette(), false);
    painter.fillRect(rect(), look.header);
    // The layout's upper margin of 1 keeps this line free.
    painter.fillRect(QRect(0, 0, width(), 1), look.edge);
}

} // namespace toolkit
