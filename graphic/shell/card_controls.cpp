/*
 * Creates the frame of a card: a header with two titles docked at the top, a status bar with four
 * panels at the bottom and StartPanel in the room between. The constructor builds and docks the
 * widgets; the other methods change texts, header visibility and progress on those same widgets.
 */
#include "card_controls.h"

#include "toolkit/layout/align_layout.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QProgressBar>
#include <QStatusBar>

using toolkit::AlignLayout;

namespace {

constexpr int HeaderHeight = 44;
constexpr int StatusHeight = 22;
// Each width is the panel's stretch factor and, for the first three, its upper limit too: panel 0
// stays between 160 and 200 pixels, panel 1 between 140 and 280, panel 2 between 100 and 400.
constexpr int PanelWidths[] = {200, 280, 400, 50};
constexpr int SmallestWidths[] = {160, 140, 100, 180}; // in which their usual texts fit

QLabel *titleLabel(QWidget *parent, int points, bool bold, const QColor &colour)
{
    auto *label = new QLabel(parent);
    QFont font = label->font();
    font.setPointSize(points);
    font.setBold(bold);
    label->setFont(font);
    QPalette palette = label->palette();
    palette.setColor(QPalette::WindowText, colour);
    label->setPalette(palette);
    return label;
}

} // namespace

// The titles are created as children of m_header, so that member has to stay declared before them:
// members are initialized in the order of their declaration.
CardControls::CardControls(QWidget &card)
    : StartPanel(new QWidget(&card))
    , m_header(new QWidget(&card))
    , m_title(titleLabel(m_header, 13, true, QColor(0x1f, 0x2a, 0x37)))
    , m_subtitle(titleLabel(m_header, 10, false, QColor(0x5b, 0x66, 0x73)))
    , m_statusBar(new QStatusBar(&card))
    , m_progress(new QProgressBar)
{
    m_header->resize(card.width(), HeaderHeight);
    m_header->setAutoFillBackground(true);
    QPalette palette = m_header->palette();
    palette.setColor(QPalette::Window, QColor(0xe4, 0xe6, 0xea));
    m_header->setPalette(palette);
    auto *row = new QHBoxLayout(m_header);
    row->setContentsMargins(16, 0, 16, 0);
    row->setSpacing(12);
    row->addWidget(m_title);
    row->addWidget(m_subtitle, 1, Qt::AlignBaseline);

    m_statusBar->resize(card.width(), StatusHeight);
    for (int i = 0; i < 4; ++i) {
        m_panels[i] = new QLabel;
        m_panels[i]->setMinimumWidth(SmallestWidths[i]);
        if (i < 3) // the last one takes what is left
            m_panels[i]->setMaximumWidth(PanelWidths[i]);
        m_statusBar->addWidget(m_panels[i], PanelWidths[i]);
    }
    // The bar lives inside the label of panel 1, so a text set there shares its room with the
    // progress.
    auto *progressRoom = new QHBoxLayout(m_panels[1]);
    progressRoom->setContentsMargins(0, 0, 0, 0);
    progressRoom->addWidget(m_progress);
    m_progress->setRange(0, ProgressMaximum);
    m_progress->setTextVisible(false);
    m_progress->setMaximumHeight(8);
    m_progress->hide();

    AlignLayout &layout = AlignLayout::of(&card);
    layout.dock(m_header, AlignLayout::Top);
    layout.dock(m_statusBar, AlignLayout::Bottom);
    layout.dock(StartPanel, AlignLayout::Client);
}

void CardControls::setTitles(const QString &first, const QString &second)
{
    m_title->setText(first);
    m_subtitle->setText(second);
}

void CardControls::setHeaderVisible(bool visible)
{
    m_header->setVisible(visible);
    AlignLayout::of(m_header->parentWidget()).arrange();
}

void CardControls::setStatus(int panel, const QString &text)
{
    m_panels[panel]->setText(text);
}

void CardControls::showProgress(int position)
{
    m_progress->setValue(position);
    m_progress->setVisible(position > 0);
}
