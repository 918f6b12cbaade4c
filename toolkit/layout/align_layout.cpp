/*
 * Computes the geometry of a widget's children. dock() and anchor() record their settings in
 * m_entries, and place() turns them into positions, whether it is reached through arrange() or
 * from Qt through setGeometry(). It cuts a strip off the remaining area for each visible docked
 * child and gives the final rest to the Client ones. m_placedSize keeps the size of the last pass,
 * and follow() uses the difference to move or stretch children that are not docked.
 */
#include "align_layout.h"

#include <QWidget>
#include <algorithm>

namespace toolkit {
namespace {

// A layout of a hidden widget gets no resize events: hand the new size down by hand.
void setPlace(QWidget *child, const QRect &place)
{
    child->setGeometry(place);
    if (auto *inner = qobject_cast<AlignLayout *>(child->layout()))
        inner->arrange();
}

} // namespace

AlignLayout::AlignLayout(QWidget *parent)
    : QLayout(parent)
{
    setContentsMargins(0, 0, 0, 0);
    // Keeps the layout from setting size limits on the parent.
    setSizeConstraint(QLayout::SetNoConstraint);
}

AlignLayout &AlignLayout::of(QWidget *parent)
{
    auto *layout = qobject_cast<AlignLayout *>(parent->layout());
    return layout ? *layout : *new AlignLayout(parent);
}

AlignLayout::Entry *AlignLayout::find(const QWidget *child)
{
    const auto found = std::find_if(
        m_entries.begin(), m_entries.end(), [&](const Entry &entry) { return entry.item->widget() == child; });
    return found == m_entries.end() ? nullptr : &*found;
}

const AlignLayout::Entry *AlignLayout::find(const QWidget *child) const
{
    return const_cast<AlignLayout *>(this)->find(child);
}

void AlignLayout::dock(QWidget *child, Edge edge, int rank)
{
    Entry *entry = find(child);
    if (!entry) {
        // Qt also calls a child hidden that was never shown. Only an explicit hide() is kept; the
        // others are shown right away, since place() skips hidden children.
        const bool wasHidden = child->testAttribute(Qt::WA_WState_ExplicitShowHide) && child->isHidden();
        addWidget(child);
        child->setHidden(wasHidden);
        entry = find(child);
    }
    entry->edge = edge;
    entry->rank = rank;
    arrange();
}

void AlignLayout::anchor(QWidget *child, Qt::Edges edges)
{
    // A child already in the layout keeps its edge. New anchors count from the next change of
    // size, so setting them places nothing.
    if (!find(child))
        dock(child, None);
    find(child)->anchors = edges;
}

AlignLayout::Edge AlignLayout::edgeOf(const QWidget *child) const
{
    const Entry *entry = find(child);
    return entry ? entry->edge : None;
}

int AlignLayout::rankOf(const QWidget *child) const
{
    const Entry *entry = find(child);
    return entry ? entry->rank : 0;
}

void AlignLayout::arrange()
{
    if (parentWidget())
        place(parentWidget()->contentsRect());
}

void AlignLayout::setGeometry(const QRect &area)
{
    QLayout::setGeometry(area);
    place(area);
}

void AlignLayout::place(const QRect &area)
{
    std::vector<const Entry *> order;
    for (const Entry &entry : m_entries) {
        if (!entry.item->widget()->isHidden())
            order.push_back(&entry);
    }
    std::stable_sort(order.begin(), order.end(), [](const Entry *a, const Entry *b) { return a->rank < b->rank; });

    // In an area of 200 x 100, a Top child 20 high leaves 200 x 80 below it. A Left child 50 wide
    // that comes next gets 50 x 80 and leaves 150 x 80.
    QRect rest = area;
    for (const Entry *entry : order) {
        QWidget *child = entry->item->widget();
        QRect place = rest;
        switch (entry->edge) {
        case Top:
            place.setHeight(child->height());
            rest.setTop(place.bottom() + 1);
            break;
        case Bottom:
            // QRect::bottom() is the last row inside: with a bottom of 99 and a height of 10, the
            // child starts at 90 and the rest ends at 89.
            place.setTop(rest.bottom() - child->height() + 1);
            rest.setBottom(place.top() - 1);
            break;
        case Left:
            place.setWidth(child->width());
            rest.setLeft(place.right() + 1);
            break;
        case Right:
            place.setLeft(rest.right() - child->width() + 1);
            rest.setRight(place.left() - 1);
            break;
        case None:
            follow(*entry, m_placedSize, area.size());
            continue;
        case Client:
            continue;
        }
        // What no longer fits keeps its size and is cut off by the parent.
        place.setSize(place.size().expandedTo(QSize(0, 0)));
        setPlace(child, place);
    }
    rest.setSize(rest.size().expandedTo(QSize(0, 0)));
    // Only now is the rest final, so Client children wait for this second pass whatever their
    // rank.
    for (const Entry *entry : order) {
        if (entry->edge == Client)
            setPlace(entry->item->widget(), rest);
    }
    m_placedSize = area.size();
}

void AlignLayout::follow(const Entry &entry, const QSize &before, const QSize &now) const
{
    // The first pass has no earlier size to compare with, so the children stay where they were
    // put.
    if (!before.isValid() || before == now)
        return;
    QRect place = entry.item->widget()->geometry();
    // When the area grows from 200 to 260, a child 100 wide held left and right becomes 160 wide,
    // and one held only right moves by 60.
    const int wider = now.width() - before.width();
    const int higher = now.height() - before.height();
    // Held at both edges the child grows, at the far one alone it moves.
    if (entry.anchors.testFlags(Qt::LeftEdge | Qt::RightEdge))
        place.setWidth(std::max(0, place.width() + wider));
    else if (entry.anchors.testFlag(Qt::RightEdge))
        place.translate(wider, 0);
    if (entry.anchors.testFlags(Qt::TopEdge | Qt::BottomEdge))
        place.setHeight(std::max(0, place.height() + higher));
    else if (entry.anchors.testFlag(Qt::BottomEdge))
        place.translate(0, higher);
    setPlace(entry.item->widget(), place);
}

void AlignLayout::addItem(QLayoutItem *item)
{
    m_entries.push_back({std::unique_ptr<QLayoutItem>(item)});
}

QLayoutItem *AlignLayout::itemAt(int index) const
{
    return index >= 0 && index < count() ? m_entries[size_t(index)].item.get() : nullptr;
}

QLayoutItem *AlignLayout::takeAt(int index)
{
    if (index < 0 || index >= count())
        return nullptr;
    // The layout owned the item since addItem(); from here on the caller does.
    QLayoutItem *item = m_entries[size_t(index)].item.release();
    m_entries.erase(m_entries.begin() + index);
    return item;
}

int AlignLayout::count() const
{
    return int(m_entries.size());
}

QSize AlignLayout::sizeHint() const
{
    return parentWidget() ? parentWidget()->size() : QSize();
}

QSize AlignLayout::minimumSize() const
{
    return {};
}

} // namespace toolkit
