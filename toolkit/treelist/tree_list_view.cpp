/*
 * Joins the store of nodes to the banded view: visible nodes become rows, keys and clicks become
 * expanding, focusing and sorting, and values become totals for the footer. m_nodes reports
 * changes through onChanged and onRemoving, while the sorting they call for waits for
 * prepareRows() or the end of the outermost update. Handlers may delete nodes or the view, so code
 * that still has work after one goes on only if tell() or outlives() allows it, and holds its node
 * in a TreeNodeRef.
 */
#include "tree_list_view.h"

#include <QKeyEvent>

namespace toolkit {
namespace {

int compareValues(const QVariant &one, const QVariant &other)
{
    // Any valid value but a string counts as a number. So 9 comes before 10 as numbers, but "10"
    // before "9" as texts, and a number against a text is compared as text too.
    const auto isNumber = [](const QVariant &value) { return value.isValid() && value.typeId() != QMetaType::QString; };
    if (isNumber(one) && isNumber(other)) {
        const double difference = one.toDouble() - other.toDouble();
        return difference < 0 ? -1 : difference > 0 ? 1 : 0;
    }
    return one.toString().compare(other.toString(), Qt::CaseInsensitive);
}

} // namespace

TreeListView::TreeListView(QWidget *parent)
    : BandedView(static_cast<const RowSource &>(*this), parent)
{
    BandedColumn tree;
    tree.width = 200;
    tree.hidable = false;
    columns().add(tree);
    m_nodes.onChanged = [this] { rowsChanged(); };
    m_nodes.onRemoving = [this](TreeNode &node) { nodeRemoved(node); };
}

TreeListView::~TreeListView() = default;

// --- Updates ---

void TreeListView::beginUpdate()
{
    if (m_updates++ == 0)
        viewport()->setUpdatesEnabled(false);
}

void TreeListView::endUpdate()
{
    // An end without a beginning is ignored. After two beginnings the first end only counts down,
    // and the second one does the work.
    if (m_updates == 0 || --m_updates > 0)
        return;
    viewport()->setUpdatesEnabled(true);
    // A new sorting goes through the whole tree and so covers the changed nodes too; otherwise
    // only the parents noted as unsorted are sorted.
    if (std::exchange(m_sortingChanged, false))
        sortNodes();
    else
        m_nodes.sortChanges();
}

void TreeListView::releaseUpdates()
{
    // A depth of 3 becomes 1, which endUpdate() brings to 0. A depth of 0 stays, and nothing
    // happens.
    m_updates = qMin(m_updates, 1);
    endUpdate();
}

// What came without an update is sorted in before it is seen.
void TreeListView::prepareRows()
{
    // During an update the sorting is left to endUpdate(). The comparison may be the program's own
    // and throw.
    if (m_updates == 0)
        paintSafely([this] { m_nodes.sortChanges(); });
}

// The focus leaves before its node goes: to the node that takes its place or, as more may go, to none in an update.
void TreeListView::nodeRemoved(const TreeNode &node)
{
    // A node takes everything below it along, so a focus deeper down is affected as well.
    if (!m_focused || (m_focused != &node && !m_focused->isBelow(&node)))
        return;
    // clear() passes the invisible root here, which has the index -1 and therefore gets no heir.
    const int row = m_nodes.visibleIndexOf(&node);
    TreeNode *heir = nullptr;
    if (m_updates == 0 && row >= 0) {
        // The heir is the next sibling of the node or of its nearest ancestor that has one, as
        // those below the node go with it. Behind the last of all, the row above takes over, and
        // there is none above row 0.
        for (const TreeNode *above = &node; above && !heir; above = above->parent())
            heir = above->nextSibling();
        if (!heir)
            heir = nodeAt(row - 1);
    }
    // canFocus may refuse the heir, which leaves the focus on a node about to go. Taking it away
    // altogether asks nobody and so cannot be refused.
    if (outlives([&] { focusNode(heir); }) && (m_focused == &node || (m_focused && m_focused->isBelow(&node))))
        focusNode(nullptr);
}

// --- Expanding ---

void TreeListView::expand(TreeNode *node)
{
    if (!node || node->isExpanded() || !node->hasChildren())
        return;
    const TreeNodeRef ref(node);
    bool allow = true;
    // The handler may have fetched other children, or expanded the node itself.
    if (!tell(nodeHandlers.expanding, node, allow) || !allow || !ref || node->isExpanded() || !node->hasChildren())
        return;
    m_nodes.setExpanded(node, true);
    tell(nodeHandlers.expanded, node);
}

void TreeListView::collapse(TreeNode *node)
{
    if (!node || !node->isExpanded())
        return;
    const TreeNodeRef ref(node);
    bool allow = true;
    if (!tell(nodeHandlers.collapsing, node, allow) || !allow || !ref || !node->isExpanded())
        return;
    m_nodes.setExpanded(node, false);
    // The focus must not stay on a row that is no longer shown, so it moves up to the collapsed
    // node. Its handlers may delete that node, and then there is nothing left to report.
    if (m_focused && m_focused->isBelow(node) && (!outlives([&] { focusNode(node); }) || !ref))
        return;
    tell(nodeHandlers.collapsed, node);
}

void TreeListView::expandAll(TreeNode *top)
{
    const TreeNodeRef ref(top);
    // By index, as the handlers may add children and delete any node.
    for (int index = qMax(0, m_nodes.indexOf(top));; ++index) {
        // Children that the handler adds come right behind their parent in this order, so the loop
        // reaches and expands them too. It ends behind the last node or at the first one outside
        // top.
        TreeNode *node = m_nodes.at(index);
        if (!node || (top && (!ref || (node != top && !node->isBelow(top)))))
            return;
        if (!outlives([&] { expand(node); }))
            return;
    }
}

void TreeListView::collapseAll(TreeNode *top)
{
    const TreeNodeRef ref(top);
    const int first = qMax(0, m_nodes.indexOf(top));
    // Ends one behind the last node below top: with top at 4 and two nodes below it, first is 4
    // and last 7, and the loop further down visits 6, 5 and 4.
    int last = first;
    while (const TreeNode *node = m_nodes.at(last)) {
        if (top && node != top && !node->isBelow(top))
            break;
        ++last;
    }
    // From the last to the first: children before their parents.
    for (int index = last - 1; index >= first; --index) {
        if (!outlives([&] { collapse(m_nodes.at(index)); }))
            return;
    }
}

// --- Focus ---

bool TreeListView::focusNode(TreeNode *node)
{
    const TreeNodeRef wanted(node);
    // Only a move to another node can be refused, not taking the focus away or confirming it.
    if (node && node != m_focused) {
        bool allow = true;
        if (!tell(nodeHandlers.canFocus, node, allow) || !allow || !wanted)
            return false;
    }
    // Even when the focus stays where it is, this selects the node again after removeSelection().
    m_selected = node;
    viewport()->update();
    if (node == m_focused)
        return true;
    // Read only now, as canFocus may have moved the focus or deleted the node that had it.
    TreeNode *before = m_focused;
    m_focused = wanted;
    showRow(focusedRow());
    // The new focus is in place before the handler runs. If the handler moves it on, the answer is
    // false.
    return tell(nodeHandlers.focusedNodeChanged, before, node) && m_focused == node;
}

void TreeListView::focusColumn(int column)
{
    m_focusedColumn = column;
    showColumn(column);
    viewport()->update();
}

void TreeListView::removeSelection()
{
    m_selected = false;
    viewport()->update();
}

void TreeListView::showNode(TreeNode *node)
{
    const TreeNodeRef ref(node);
    // From the parent upwards; expand() passes over those already open. A handler may delete the
    // ancestor or the node itself, and either ends the walk.
    for (TreeNodeRef above = node ? node->parent() : nullptr; above && ref; above = above->parent()) {
        if (!outlives([&] { expand(above); }) || !above)
            return;
    }
    if (ref)
        showRow(m_nodes.visibleIndexOf(node));
}

void TreeListView::moveFocus(int row, int column)
{
    // Handlers of the focus want to know the clicked column already.
    const int before = std::exchange(m_focusedColumn, column < 0 ? m_focusedColumn : column);
    TreeNode *node = nodeAt(row);
    bool moved = false;
    if (!outlives([&] { moved = focusNode(node); }))
        return;
    // When the node was refused the column goes back as well, unless a handler has chosen another
    // one meanwhile.
    if (moved)
        showColumn(m_focusedColumn);
    else if (m_focusedColumn == column)
        m_focusedColumn = before;
}

// --- Input ---

int TreeListView::searchColumn() const
{
    const QList<int> shown = columns().visible();
    return shown.isEmpty() ? -1 : shown.first();
}

bool TreeListView::useKey(QKeyEvent &event)
{
    TreeNode *node = m_focused;
    const bool isOnTree = m_focusedColumn == 0;
    // While typing searches, plus, minus and asterisk from the main keyboard are text to look for,
    // and only those of the keypad expand and collapse.
    const bool isTyped = options().searches && !(event.modifiers() & Qt::KeypadModifier);
    // Without a focus the key is 0, which matches no branch, so none of them touches the missing
    // node.
    const int key = node ? event.key() : 0;
    if (key == Qt::Key_Right && isOnTree && node->hasChildren() && !node->isExpanded())
        expand(node);
    else if (key == Qt::Key_Left && isOnTree && node->isExpanded())
        collapse(node);
    else if (key == Qt::Key_Left && isOnTree && node->parent())
        focusNode(node->parent());
    else if (key == Qt::Key_Plus && !isTyped)
        expand(node);
    else if (key == Qt::Key_Minus && !isTyped)
        collapse(node);
    else if (key == Qt::Key_Asterisk && !isTyped)
        expandAll(node);
    else
        return BandedView::useKey(event);
    return true;
}

// A hidden focus, which a refusal left below a collapsed node, counts as being there.
int TreeListView::startOfKeys() const
{
    const TreeNode *node = m_focused;
    // Climbs to the nearest ancestor that is shown. Without a focus the answer is -1.
    while (node && m_nodes.visibleIndexOf(node) < 0)
        node = node->parent();
    return m_nodes.visibleIndexOf(node);
}

void TreeListView::toggle(TreeNode *node)
{
    if (node->isExpanded())
        collapse(node);
    else
        expand(node);
}

void TreeListView::pressRows(const BandedHit &hit, QMouseEvent &event)
{
    if (hit.part == HitPart::ExpandButton && event.button() == Qt::LeftButton)
        toggle(nodeAt(hit.row));
    else
        BandedView::pressRows(hit, event);
}

void TreeListView::doubleClickRows(const BandedHit &hit)
{
    // The button is left out because pressRows() already toggles the node there.
    if (hit.column == 0 && hit.isOnCell() && hit.part != HitPart::ExpandButton)
        toggle(nodeAt(hit.row));
}

void TreeListView::clickHeader(int column, Qt::KeyboardModifiers modifiers)
{
    focusColumn(column);
    if (!outlives([&] { BandedView::clickHeader(column, modifiers); }) || !m_headerSorts)
        return;
    const ColumnSort clicked{column, orderAfterClick(columns()[column].sort, modifiers)};
    // A plain click starts a new sorting. With a modifier a known column keeps its rank: in a
    // sorting by 2 and then 0, a click on 0 changes its order but leaves it second.
    QList<ColumnSort> sorting = modifiers == Qt::NoModifier ? QList<ColumnSort>() : m_sorting;
    const auto known =
        std::find_if(sorting.begin(), sorting.end(), [&](const auto &sort) { return sort.column == column; });
    if (known != sorting.end())
        *known = clicked;
    else
        sorting.append(clicked);
    sorting.removeIf([](const ColumnSort &sort) { return sort.order == SortOrder::None; });
    setSorting(sorting);
}

// Values, totals, editors, sorting and focus are all kept by column number, so each has to close
// the gap.
void TreeListView::columnRemoved(int column)
{
    m_nodes.removeColumn(column);
    if (column < m_totals.size())
        m_totals.removeAt(column);
    if (size_t(column) < m_editors.size())
        m_editors.erase(m_editors.begin() + column);
    m_sorting.removeIf([column](const ColumnSort &sort) { return sort.column == column; });
    // Sorting by columns 1 and 4 becomes 1 and 3 when column 2 goes.
    for (ColumnSort &sort : m_sorting)
        sort.column -= sort.column > column ? 1 : 0;
    if (m_focusedColumn >= column)
        m_focusedColumn = qMax(0, m_focusedColumn - 1);
}

// --- Sorting and totals ---

void TreeListView::setSorting(const QList<ColumnSort> &sorting)
{
    m_sorting = sorting;
    for (int column = 0; column < columns().count(); ++column)
        columns().change(column).sort = SortOrder::None;
    for (const ColumnSort &sort : sorting)
        columns().change(sort.column).sort = sort.order;
    if (m_updates > 0)
        m_sortingChanged = true;
    else
        sortNodes();
}

void TreeListView::sortNodes()
{
    // Without a comparison the nodes return to the order of appending. compareNodes is therefore
    // asked only while the sorting names some column.
    if (m_sorting.isEmpty())
        m_nodes.sort(nullptr);
    else
        m_nodes.sort([this](const TreeNode &one, const TreeNode &other) { return compare(one, other); });
    showRow(focusedRow());
}

int TreeListView::compare(const TreeNode &one, const TreeNode &other) const
{
    // The handler's answer is taken as it is: a descending order is not turned round for it.
    if (nodeHandlers.compareNodes)
        return nodeHandlers.compareNodes(one, other);
    for (const ColumnSort &sort : m_sorting) {
        // The first column in which the two differ decides; later ones only break ties.
        const int order = compareValues(one.value(sort.column), other.value(sort.column));
        if (order != 0)
            return sort.order == SortOrder::Descending ? -order : order;
    }
    return 0;
}

void TreeListView::setTotal(int column, TotalKind kind, const QString &mask)
{
    if (m_totals.size() <= column)
        m_totals.resize(column + 1);
    m_totals[column] = {kind, mask, {}, {}};
    // The nodes have not changed, so only an empty revision makes the new total be worked out.
    m_totalsRevision.reset();
    viewport()->update();
}

const TreeListView::Total &TreeListView::totalOf(int column) const
{
    static const Total none;
    return column < m_totals.size() ? m_totals[column] : none;
}

QVariant TreeListView::totalValue(int column) const
{
    calculateTotals();
    return totalOf(column).value;
}

QString TreeListView::totalText(int column) const
{
    calculateTotals();
    return totalOf(column).text;
}

// Only when somebody asks after a change.
void TreeListView::calculateTotals() const
{
    // Expanding and new pictures leave the revision alone, so the totals survive them.
    if (m_totalsRevision == m_nodes.revision())
        return;
    m_totalsRevision = m_nodes.revision();
    for (int column = 0; column < m_totals.size(); ++column) {
        Total &total = m_totals[column];
        if (total.kind == TotalKind::None)
            continue;
        ColumnTotal sum(total.kind);
        // Goes through collapsed nodes too, so a total does not depend on what is shown.
        for (const TreeNode *node = m_nodes.after(nullptr); node; node = m_nodes.after(node)) {
            if (!node->isPlaceholder())
                sum.add(node->value(column));
        }
        total.value = sum.value();
        total.text = sum.text(total.mask);
    }
}

// --- Rows ---

int TreeListView::rowHeight(int row) const
{
    // Stays negative, for the usual height, when there is no handler.
    int height = -1;
    if (nodeHandlers.nodeHeight)
        paintSafely([&] { height = nodeHandlers.nodeHeight(*nodeAt(row)); });
    return height;
}

QString TreeListView::text(int row, int column) const
{
    const TreeNode &node = *nodeAt(row);
    // A copy: displayText changes what is shown, while sorting and totals keep using the value.
    QString text = node.text(column);
    if (nodeHandlers.displayText)
        paintSafely([&] { nodeHandlers.displayText(column, node, text); });
    return text;
}

} // namespace toolkit
