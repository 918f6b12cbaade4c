/*
 * Lays out and paints the tree column: indent, dotted lines, expand button and picture, with the
 * cell's own content to the right of them. paintContent() draws these parts, partOfCell() finds
 * them again under the mouse and contentWidth() adds their width. All three build on indentOf()
 * and imageOf(), so what is painted and what is clicked stay in step when a measure changes there.
 */
#include "tree_list_view.h"

#include <QBitmap>
#include <QPainter>

namespace toolkit {

void TreeListView::setCellEditor(int column, std::unique_ptr<CellEditor> editor)
{
    if (m_editors.size() <= size_t(column))
        m_editors.resize(size_t(column) + 1);
    m_editors[size_t(column)] = std::move(editor);
    viewport()->update();
}

int TreeListView::addImage(const QPixmap &image)
{
    QPixmap shown = image;
    // A picture with transparency of its own keeps its white pixels.
    if (!shown.hasAlpha())
        shown.setMask(shown.createMaskFromColor(Qt::white));
    m_images.append(shown);
    return int(m_images.size()) - 1;
}

void TreeListView::clearImages()
{
    // Nodes keep their numbers; imageOf() answers -1 for them until pictures with these numbers
    // are added again.
    m_images.clear();
    viewport()->update();
}

void TreeListView::setTreeLines(bool lines)
{
    m_treeLines = lines;
    viewport()->update();
}

void TreeListView::setRootLines(bool lines)
{
    m_rootLines = lines;
    viewport()->update();
}

int TreeListView::indentOf(const TreeNode &node) const
{
    // With root lines a node at level 2 is indented by (2 + 1) * 18 = 54, without them by 36, and
    // a top node by 0.
    return (node.level() + (m_rootLines ? 1 : 0)) * IndentWidth;
}

// Empty where the node has none.
QRect TreeListView::buttonRect(const QRect &cell, const TreeNode &node) const
{
    const int indent = indentOf(node);
    // The button takes the last step of the indent: with an indent of 36 it covers 18 to 35. A top
    // node without root lines has no indent and so no button.
    return node.hasChildren() && indent > 0
        ? QRect(cell.left() + indent - IndentWidth, cell.top(), IndentWidth, cell.height())
        : QRect();
}

int TreeListView::imageOf(const TreeNode &node) const
{
    const int image = &node == m_focused ? node.focusedImage() : node.image();
    // A number without a picture becomes -1, so callers may index m_images with any answer that is
    // not negative.
    return image >= 0 && image < m_images.size() ? image : -1;
}

HitPart TreeListView::partOfCell(const BandedHit &hit) const
{
    const TreeNode &node = *nodeAt(hit.row);
    const ColumnLayout::Place *place = columnLayout().placeOf(hit.column);
    if (hit.column != 0 || !place)
        return HitPart::Cell;
    // One pixel high at the pointer's own height, as only the horizontal place decides which part
    // is hit.
    const QRect cell(place->span.left, hit.point.y(), place->span.width(), 1);
    if (buttonRect(cell, node).contains(hit.point))
        return HitPart::ExpandButton;
    const int image = imageOf(node);
    const int x = hit.point.x() - cell.left() - indentOf(node);
    return image >= 0 && x >= 0 && x < int(m_images[image].deviceIndependentSize().width()) ? HitPart::Image
                                                                                            : HitPart::Cell;
}

void TreeListView::paintContent(const CellPaint &cell) const
{
    CellPaint content = cell;
    if (cell.column == 0) {
        const TreeNode &node = *nodeAt(cell.row);
        paintTreeParts(cell, node);
        // Editors and plain text alike get only the space that the tree parts leave.
        content.rect.setLeft(cell.rect.left() + textStart(node));
    }
    const CellEditor *editor = size_t(cell.column) < m_editors.size() ? m_editors[size_t(cell.column)].get() : nullptr;
    if (editor)
        editor->paint(content, look(), value(cell.row, cell.column));
    else
        BandedView::paintContent(content);
}

// The text's own margin stands behind it.
int TreeListView::textStart(const TreeNode &node) const
{
    const int image = imageOf(node);
    // In device independent pixels: a picture 32 pixels wide with a ratio of 2 takes up 16.
    const int width = image < 0 ? 0 : int(m_images[image].deviceIndependentSize().width());
    return indentOf(node) + width - (width == 0 && indentOf(node) > 0 ? BandedLook::TextMargin / 2 : 0);
}

void TreeListView::paintTreeParts(const CellPaint &cell, const TreeNode &node) const
{
    if (m_treeLines)
        paintTreeLines(cell, node);
    const QRect button = buttonRect(cell.rect, node);
    if (!button.isEmpty())
        look().drawExpandButton(
            *cell.painter, button, node.isExpanded(), cell.hot && hotHit().part == HitPart::ExpandButton);
    const int image = imageOf(node);
    if (image >= 0) {
        const QSize size = m_images[image].deviceIndependentSize().toSize();
        const int top = cell.rect.top() + (cell.rect.height() - size.height()) / 2;
        cell.painter->drawPixmap(cell.rect.left() + indentOf(node), top, m_images[image]);
    }
}

// Dots from the middle of each button's place to those of the neighbours, where there are any.
void TreeListView::paintTreeLines(const CellPaint &cell, const TreeNode &node) const
{
    const QBrush dots(look().edge, Qt::Dense4Pattern);
    const QRect &rect = cell.rect;
    const auto drawDown = [&](int middle, int top, int bottom) {
        cell.painter->fillRect(QRectF(middle, top, 1, bottom - top), dots);
    };
    // The middle of the button's place: an indent of 36 gives 36 - 9 = 27 from the cell's edge.
    int middle = rect.left() + indentOf(node) - IndentWidth / 2;
    const int centre = rect.top() + rect.height() / 2;
    const int gap = node.hasChildren() ? BandedLook::ExpandButtonSize / 2 : 0;
    if (middle < rect.left())
        return; // a top node without root lines
    // Only the very first top node has nothing above it to be joined to.
    if (node.parent() || node.previousSibling())
        drawDown(middle, rect.top(), centre - gap);
    if (node.nextSibling())
        drawDown(middle, centre + gap, rect.bottom() + 1);
    if (!node.hasChildren())
        cell.painter->fillRect(QRectF(middle, centre, IndentWidth / 2, 1), dots);
    // An ancestor with a further sibling needs its line to run through this whole row. Each step
    // goes one indent to the left; without root lines the top ancestor's line would fall outside
    // the cell and is left out.
    for (const TreeNode *above = node.parent(); above; above = above->parent()) {
        middle -= IndentWidth;
        if (above->nextSibling() && middle > rect.left())
            drawDown(middle, rect.top(), rect.bottom() + 1);
    }
}

int TreeListView::contentWidth(int row, int column) const
{
    return BandedView::contentWidth(row, column) + (column == 0 ? textStart(*nodeAt(row)) : 0);
}

} // namespace toolkit
