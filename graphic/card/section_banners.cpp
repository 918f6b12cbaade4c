/*
 * Shows up to two coloured strips at the top of a section, one for paging and one for a filter.
 * The two setters store the state, let showBanner create or update their label, and then call
 * arrangeBanners, which shares out the height and lays the page out again. While fShowInfoPanel is
 * off they return before storing anything, so the flags keep their old values too.
 */
#include "common/paint/colours.h"
#include "common/text/translated_texts.h"
#include "section_page.h"
#include "toolkit/layout/align_layout.h"

#include <QLabel>

using toolkit::AlignLayout;

namespace {

constexpr int Height = 26;
constexpr int HeightOfTwo = 18;

void showBanner(QWidget &page, QPointer<QLabel> &banner, bool visible, const QString &text, BgrColour colour)
{
    // The label is built when it is first shown and reused afterwards. Its colour is set only
    // here, so another colour in a later call would have no effect.
    if (!banner && visible) {
        banner = new QLabel(&page);
        banner->setAlignment(Qt::AlignCenter);
        banner->setAutoFillBackground(true);
        QPalette palette = banner->palette();
        palette.setColor(QPalette::Window, colour.toQColor());
        palette.setColor(QPalette::WindowText, Qt::white);
        banner->setPalette(palette);
        QFont font = banner->font();
        font.setBold(true);
        banner->setFont(font);
        banner->resize(page.width(), Height);
        AlignLayout::of(&page).dock(banner, AlignLayout::Top);
    }
    // Hiding a banner that was never shown creates nothing.
    if (!banner)
        return;
    banner->setText(text);
    banner->setVisible(visible);
}

} // namespace

void tSchedaTabSheet::SetPaginazione(bool paging)
{
    if (!fShowInfoPanel)
        return;
    fPaginazione = paging;
    const QString text = translatedTexts().GetStringByNameDef(
        QStringLiteral("DLP.0421"), QStringLiteral("Paginazione attiva (Non tutti i dati sono stati caricati)"));
    showBanner(*this, m_pagingBanner, paging, text, BgrColour::fromRgb(255, 0, 0));
    arrangeBanners();
}

void tSchedaTabSheet::SetFiltro(bool filtered)
{
    if (!fShowInfoPanel)
        return;
    fFiltro = filtered;
    // Has to come before the text is put together, which reads fFiltroCodice. For the same reason
    // a caller sets the code before it switches the filter on.
    if (!filtered)
        fFiltroCodice.clear();
    QString text = translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0499"), QStringLiteral("Filtro"));
    if (!fFiltroCodice.isEmpty())
        text += QStringLiteral(": ") + fFiltroCodice;
    showBanner(*this, m_filterBanner, filtered, text, BgrColour::fromRgb(24, 184, 231));
    arrangeBanners();
}

void tSchedaTabSheet::arrangeBanners()
{
    // isHidden() rather than isVisible(): a label on a page that is itself out of sight is not
    // visible, but it still needs its share of the height.
    const auto isShown = [](const QPointer<QLabel> &banner) { return banner && !banner->isHidden(); };
    // Two banners take 2 × 18 = 36 pixels together instead of 52; one alone gets 26.
    const int height = isShown(m_pagingBanner) && isShown(m_filterBanner) ? HeightOfTwo : Height;
    for (QLabel *banner : {m_pagingBanner.data(), m_filterBanner.data()}) {
        if (banner)
            banner->resize(banner->width(), height);
    }
    AlignLayout::of(this).arrange();
}
