/*
 * Keeps a list of pages and the tabs of a strip in the same order, so that one index serves both;
 * each insertion, removal and move has to change the two together. A click travels from the
 * strip's chosen signal through pageChosen to setActivePage, which ends with pageShown. Only the
 * active page is given a place.
 */
#include "tab_pages.h"

#include "tab_strip.h"
#include "toolkit/layout/align_layout.h"

#include <QChildEvent>
#include <QPointer>

namespace toolkit {

TabPages::TabPages(QWidget *parent)
    : QWidget(parent)
    , m_strip(new TabStrip(this))
{
    connect(m_strip, &TabStrip::chosen, this, [this](int index) {
        // A handler of pageChosen may delete this widget or the page, or remove the page; the
        // guarded pointers and the second look into the list catch all three.
        const QPointer<TabPages> self(this);
        const QPointer<QWidget> page = m_pages.value(index);
        emit pageChosen(page);
        if (self && page && m_pages.contains(page))
            setActivePage(page);
    });
}

int TabPages::indexOf(const QWidget *page) const
{
    return int(m_pages.indexOf(const_cast<QWidget *>(page)));
}

void TabPages::insertPage(int index, QWidget *page, const QString &caption)
{
    if (auto *former = qobject_cast<TabPages *>(page->parentWidget()))
        former->removePage(page);
    // The strip corrects an index out of range, and the list has to use the corrected one to stay
    // in step.
    index = m_strip->insertTab(index, caption);
    m_pages.insert(index, page);
    page->setParent(this);
    page->hide();
    arrange();
}

void TabPages::removePage(QWidget *page)
{
    const int index = indexOf(page);
    if (index < 0)
        return;
    // Forgetting comes first: setParent sends a child event, which then finds no such page and
    // does nothing.
    forget(index);
    page->hide();
    page->setParent(nullptr);
}

void TabPages::forget(int index)
{
    // Cleared before arrange, which would otherwise touch a page that may be half destroyed. No
    // other page takes its place.
    if (m_pages.at(index) == m_active)
        m_active = nullptr;
    m_pages.removeAt(index);
    m_strip->removeTab(index);
    arrange();
}

void TabPages::childEvent(QChildEvent *event)
{
    // A page that is deleted or taken by another parent without our knowledge.
    const int index = event->removed() ? int(m_pages.indexOf(static_cast<QWidget *>(event->child()))) : -1;
    if (index >= 0)
        forget(index);
    QWidget::childEvent(event);
}

void TabPages::movePage(QWidget *page, int index)
{
    const int from = indexOf(page);
    if (from < 0 || index < 0 || index >= pageCount())
        return;
    m_pages.move(from, index);
    m_strip->moveTab(from, index);
}

QWidget *TabPages::activePage() const
{
    return m_active;
}

void TabPages::setActivePage(QWidget *page)
{
    if (page && !m_pages.contains(page))
        return;
    QWidget *before = m_active;
    // Null is allowed and shows no page. The new page gets its geometry before it is shown, and
    // the old one is hidden last, so no gap appears between them.
    m_active = page;
    m_strip->setCurrent(indexOf(page));
    arrange();
    if (page)
        page->show();
    if (before && before != page)
        before->hide();
    if (page && before != page)
        emit pageShown(page);
}

void TabPages::setTabVisible(const QWidget *page, bool visible)
{
    if (const int index = indexOf(page); index >= 0) {
        m_strip->setTabVisible(index, visible);
        // Hiding a tab may save a row and so move the page up; the page itself stays active.
        arrange();
    }
}

void TabPages::setCaption(const QWidget *page, const QString &caption)
{
    if (const int index = indexOf(page); index >= 0)
        m_strip->setText(index, caption);
}

QString TabPages::caption(const QWidget *page) const
{
    const int index = indexOf(page);
    return index < 0 ? QString() : m_strip->tab(index).text;
}

QRect TabPages::pageArea() const
{
    // With two rows of 28 pixels the area starts 56 lower.
    return contentsRect().adjusted(0, m_strip->heightFor(contentsRect().width()), 0, 0);
}

void TabPages::arrange()
{
    const QRect area = contentsRect();
    const int height = m_strip->heightFor(area.width());
    m_strip->setGeometry(area.x(), area.y(), area.width(), height);
    if (!m_active)
        return;
    m_active->setGeometry(pageArea());
    if (auto *inner = qobject_cast<AlignLayout *>(m_active->layout()))
        inner->arrange();
}

void TabPages::resizeEvent(QResizeEvent *)
{
    arrange();
}

bool TabPages::event(QEvent *event)
{
    // The strip's updateGeometry arrives here, for example after a longer caption. It settles,
    // because an unchanged size causes no further resize of the strip.
    if (event->type() == QEvent::LayoutRequest)
        arrange();
    return QWidget::event(event);
}

} // namespace toolkit
