#include "section_title_label.h"

#include "common/paint/colours.h"
#include "graphic/shell/card_window.h"
#include "section_page.h"
#include "section_page_control.h"
#include "toolkit/layout/align_layout.h"

#include <QMouseEvent>
#include <cmath>

namespace {

constexpr int UsualSize = 18; // of the text, in pixels
constexpr int AboveAll = -1;

int heightFor(int fontSize)
{
    const int size = fontSize < 1 ? UsualSize : fontSize;
    return size + int(std::nearbyint(size * 0.18));
}

} // namespace

SectionTitleLabel::SectionTitleLabel(tSchedaTabSheet &page)
    : tSchedaLabel(&page)
    , m_page(page)
{
    LabelSettings look;
    look.active = true;
    look.backColour = BgrColour::fromRgb(255, 204, 102);
    look.fontSize = page.fLabelFontSize * 3 / 4; // points
    setSettings(look);
    resize(page.width(), heightFor(page.fLabelFontSize));
}

void SectionTitleLabel::mousePressEvent(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton && m_page.PageControl())
        m_page.PageControl()->choose(&m_page);
}

void SectionTitleLabel::mouseReleaseEvent(QMouseEvent *)
{
}

void SectionTitleLabel::mouseDoubleClickEvent(QMouseEvent *)
{
    if (m_page.PageControl())
        m_page.PageControl()->toggleExpansion(&m_page);
}

void tSchedaTabSheet::BuildTitleLabel()
{
    const QString title = Caption().trimmed();
    const bool wanted = fEnableAltLabel && PageControl() && !title.isEmpty() && title != QLatin1String("*NONE");
    if (!m_titleLabel && wanted) {
        m_titleLabel = new SectionTitleLabel(*this);
        toolkit::AlignLayout::of(this).dock(m_titleLabel, toolkit::AlignLayout::Top, AboveAll);
    }
    if (!m_titleLabel)
        return;
    m_titleLabel->setText(title);
    m_titleLabel->setIcon(fHasCover ? QImage() : fIcon);
    m_titleLabel->setLoaded(fXmlLoaded);
    m_titleLabel->setSelected(card() && card()->GetLastFocusedSheet() == this);
    m_titleLabel->setVisible(wanted);
    toolkit::AlignLayout::of(this).arrange();
}
